#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

// Walls of houses, railings of bridges and doors of entrances. They are not map chips. Each is a
// child of the chip on whose edge it stands, and its direction tells which edge that is.
class BaseWallSystem : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;
    virtual void OnPlaceMapChips(const Entities& chips) = 0;
    virtual void OnDestructMapChips(const Entities& chips, bool byAttack) = 0;

  protected:
    static bool IsWallEnabled(const Entity* chip);
    static bool IsEntrance(const MapChipData& chip);
    static bool IsBridge(const MapChipData& chip);
};

}  // namespace game
