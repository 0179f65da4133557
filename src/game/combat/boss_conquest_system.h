#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Parties against bosses.
class BossConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    bool IsFound(const Entity& /*boss*/) const { return false; }
    void Forget(const Entity& /*boss*/) {}  // the mist lies over it again

    void Saved(auto& io) {
        io(createdBossConquestsNum_);
        io.NoneYet("conquests");  // their number, then a number and a record for each
    }

  private:
    int createdBossConquestsNum_ = 0;
};

}  // namespace game
