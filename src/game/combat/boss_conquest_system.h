#pragma once
#include "game/ecs/system.h"

namespace game {

// Parties against bosses.
class BossConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(createdBossConquestsNum_);
        io.NoneYet("conquests");  // their number, then a number and a record for each
    }

  private:
    int createdBossConquestsNum_ = 0;
};

}  // namespace game
