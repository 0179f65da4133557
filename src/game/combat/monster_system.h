#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Monsters in the wild and how many there may be.
class MonsterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static Entities SearchAllyMonstersInHouse(const Entity& /*owner*/) { return {}; }

    void Saved(auto& io) {
        io.NoneYet("monsters in the farm");  // their number, then the records
    }
};

}  // namespace game
