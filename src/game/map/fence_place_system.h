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

  private:
    void OnPlaceMapChip(Entity* chip) { OnPlaceMapChips({chip}); }
    void OnPlaceMapChips(const Entities& chips);
};

}  // namespace game
