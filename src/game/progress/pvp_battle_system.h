#pragma once
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/system.h"

namespace game {

// Battles against the teams of other players.
class PvPBattleSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static int PvPJoinMax() {  // the size of a team
        return 2 + ValuableSystem::GetSpEffect(
                       ValuableData::VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX);
    }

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
