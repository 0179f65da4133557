#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Camps of monsters and their raids.
class EnemyBaseSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) { io(frame_, attacked_, enemyBases_, attackEnemies_); }

  private:
    int frame_ = 0;
    bool attacked_ = false;  // tonight's raid has begun
    Entities enemyBases_;
    Entities attackEnemies_;  // monsters on their way to a town
};

}  // namespace game
