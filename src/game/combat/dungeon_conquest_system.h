#pragma once
#include "game/ecs/system.h"

namespace game {

// Parties in dungeons.
class DungeonConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(createdConquestsNum_);
        // The conquests: their number, then a number and a record for each.
        int32_t conquests = 0;
        io(conquests);
    }

  private:
    int createdConquestsNum_ = 0;
};

}  // namespace game
