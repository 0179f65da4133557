#pragma once
#include "game/ecs/system.h"

namespace game {

// Battles against the teams of other players.
class PvPBattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(frame_);
        // The logs of defence and attack, then the teams that towns have registered; none yet.
        int32_t logs = 2, defences = 0, offences = 0, teams = 0;
        io(logs, defences, offences, teams);
    }

  private:
    int frame_ = 0;
};

}  // namespace game
