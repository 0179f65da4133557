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
    bool RemoveRelocator(Entity& draft);  // false: it was not there; the draft itself is kept

    // Decisions of the player (screens/people): a resident leaves with all possessions, and later
    // moves into another town.
    void SendAway(Entity& resident);
    Entity& MoveIn(Entity& relocator, Entity& town);

    void Saved(auto& io) { io.Drafts(relocators_); }

  private:
    Entities relocators_;  // drafts that this system owns until they have a new town
};

// Takes a resident out of the town. The caller owns the draft that remains.
struct Farewell {
    bool returnsBelongings = false;  // equipment and skills go back into the realm's stores
};
Entity& LeaveTown(Entity& resident, Farewell farewell = {});

}  // namespace game
