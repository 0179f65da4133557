#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Parties in dungeons.
class DungeonConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static bool CanJoin(const Entity& member, bool isFriend);

    void Saved(auto& io) {
        io(createdConquestsNum_);
        io.NoneYet("conquests");  // their number, then a number and a record for each
    }

  private:
    int createdConquestsNum_ = 0;
};

}  // namespace game
