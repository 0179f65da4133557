#pragma once
#include "game/ecs/system.h"

namespace game {

// Monsters in the wild and how many there may be.
class MonsterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        // The monster farm: its size, then the records.
        int32_t monsters = 0;
        io(monsters);
    }
};

}  // namespace game
