#pragma once
#include "game/ecs/system.h"

namespace game {

// Parties against bosses.
class BossConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(createdBossConquestsNum_);
        // The conquests: their number, then a number and a record for each.
        int32_t conquests = 0;
        io(conquests);
    }

  private:
    int createdBossConquestsNum_ = 0;
};

}  // namespace game
