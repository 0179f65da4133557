#pragma once
#include "game/map/base_wall_system.h"

namespace game {

// Removes the walls between neighbouring chips of one building.
class WallRemoveSystem final : public BaseWallSystem {
  public:
    using BaseWallSystem::BaseWallSystem;

    static void RemoveWall(Entity& chip, int dir);
    static Entity* GetAncestor(const Entity& chip);  // the ground below; null for the ground itself

    void OnPlaceMapChips(const Entities& chips) override;
    void OnDestructMapChips(const Entities& chips, bool byAttack) override;
};

}  // namespace game
