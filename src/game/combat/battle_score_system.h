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
class BattleScoreSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int frame_ = 0;
    List<BattleScoreLog> battleScoreLogs_;  // the newest day first
};

}  // namespace game
