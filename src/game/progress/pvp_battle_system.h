#pragma once
#include "game/ecs/system.h"

namespace game {

// Battles against the teams of other players.
class PvPBattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(frame_);
        int32_t logs = 2;
        io(logs);
        io.NoneYet("defences");
        io.NoneYet("attacks");
        io.NoneYet("teams");  // that towns have registered
    }

  private:
    int frame_ = 0;
};

}  // namespace game
