#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Residents who have left their town and wait until another one calls them.
class RelocationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    const Entities& relocators() const { return relocators_; }
    int relocatorsCount() const { return int(relocators_.size()); }
    void AddRelocator(Entity& draft);
    bool RemoveRelocator(Entity& draft);  // whether it was there; it goes on living

    // What the player decides (screens/people): somebody goes with all that he has, and moves in
    // elsewhere.
    void SendAway(Entity& resident);
    Entity& MoveIn(Entity& relocator, Entity& town);

    void Saved(auto& io) { io.Drafts(relocators_); }

  private:
    Entities relocators_;  // drafts that live here until they have found a place
};

// Takes a resident out of town life: what is left is a draft, for whoever keeps him.
struct Farewell {
    bool returnsBelongings = false;  // equipment and skills go back into the realm's stores
};
Entity& LeaveTown(Entity& resident, Farewell farewell = {});

}  // namespace game
