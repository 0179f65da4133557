#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Fences around plots and town halls, and barriers that join up with their neighbours. They are no
// chips of their own, but children of the chip that they stand on.
class FencePlaceSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;

    static int GetFenceImgId(const Entity& land);
    static void PlaceLandFence(Entity& boundary);
    static void PlaceTownhallFence(Entity& boundary);

    // One side has rails; where several meet stands a post that joins them. `sides` has a bit for
    // each direction; null: there is none.
    static Entity* PlaceFences(Entity& chip, int sides, int img, bool adjustDepth);
    static Entity& PlaceFence(Entity& chip, int dir, int img, bool adjustDepth);  // 4: a post
    static Entity& PlaceBarrier(Entity& chip, int sides, int img);
    // Of the fence or barrier that stands on a chip already.
    static void ChangeFenceDir(const Entity& chip, int dir);
    static Entity* ChangeBarrierFrame(const Entity& chip, int sides);
    static void AddModifyAnimation(Entity* fence, int frame = 0);  // pops up; below 0 it waits
    static void AddModifyAnimations(const Entities& fences);       // one after the other

  private:
    void OnPlaceMapChip(Entity* chip) { OnPlaceMapChips({chip}); }
    void OnPlaceMapChips(const Entities& chips);
};

}  // namespace game
