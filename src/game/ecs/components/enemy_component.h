#pragma once
#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class Entity;

// A wild monster: its origin and its area.
struct EnemyComponent {
    Entity* enemyBase = nullptr;
    Index areaIndex;

    void Saved(auto& io) { io(enemyBase, areaIndex.x, areaIndex.y); }
};

}  // namespace game
