#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Fences around plots and town halls, and barriers that connect to their neighbours. They are not
// map chips but children of the chip that they stand on.
class FencePlaceSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;

    static int GetFenceImgId(const Entity& land);
    static void PlaceLandFence(Entity& boundary);
    static void PlaceTownhallFence(Entity& boundary);

    // On one side there is a rail; where several sides meet there is a post. `sides` has a bit for
    // each direction. Null: there are no sides.
    static Entity* PlaceFences(Entity& chip, int sides, int img, bool adjustDepth);
    static Entity& PlaceFence(Entity& chip, int dir, int img, bool adjustDepth);  // 4: a post
    static Entity& PlaceBarrier(Entity& chip, int sides, int img);
    // Changes the fence or barrier that already stands on a chip.
    static void ChangeFenceDir(const Entity& chip, int dir);
    static Entity* ChangeBarrierFrame(const Entity& chip, int sides);
    static int ConnectToGate(const Entity& gate);  // the barriers beside it; how many have changed
    static void AddModifyAnimation(Entity* fence, int frame = 0);  // pops up; below 0 with a delay
    static void AddModifyAnimations(const Entities& fences);       // one after the other

  private:
    void OnPlaceMapChip(Entity* chip) { OnPlaceMapChips({chip}); }
    void OnPlaceMapChips(const Entities& chips);
};

}  // namespace game
