#pragma once
#include "game/ecs/system.h"

namespace game {

// Scores of battles.
class BattleScoreSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
