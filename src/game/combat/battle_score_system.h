#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

struct BattleScoreLog {
    int entryDayNumber = 0;
    int64_t point = 0;
    int rank = 0;  // 0 until it is known

    void Saved(auto& io) { io(entryDayNumber, rank, point); }
};

// Scores of battles.
class BattleScoreSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(frame_);
        io.Count(battleScoreLogs_);
        for (BattleScoreLog& log : battleScoreLogs_) io(log);
    }

  private:
    int frame_ = 0;
    List<BattleScoreLog> battleScoreLogs_;  // the newest day first
};

}  // namespace game
