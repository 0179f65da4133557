#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
template <class T>
struct AttackResult;

struct BattleScoreLog {
    int entryDayNumber = 0;
    int64_t point = 0;
    int rank = 0;  // 0 until it is known

    void Saved(auto& io) { io(entryDayNumber, rank, point); }
};

// The score of the day: the damage that the realm has done in fights, less the damage that it has
// taken. A score that the player sends in gets its rank on the next day of the real calendar.
class BattleScoreSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static constexpr int MAX_SCORE_LOG_NUM = 30;

    void Init(World& world) override;

    // Call it before the blow reduces the receiver's health.
    void UpdateBattleScore(const AttackResult<Entity>& blow, bool allysAttack);
    void UpdateBattleScore(int damage, int receiverHp, bool allysAttack);
    static int CalcBattlePoint(int damage, int receiverHp);
    void AddBattleScore(int64_t point);
    void SubBattleScore(int64_t point) { AddBattleScore(-point); }
    static void ResetBattleScore();
    static int64_t GetBattleScore();

    static bool IsSentBattleScoreToday();
    static bool IsEnabledTime();  // scores can be sent in; not when the day changes
    const List<BattleScoreLog>& GetBattleScoreLog() const { return battleScoreLogs_; }
    void AddBattleScoreLog(int day, int64_t point);
    void UpdateBattleScoreRanking(int dayNumber, int rank);
    static int GetTreasureRank(int currentRank, int allNum);  // of the prize: 0 to 6

    // Opens yesterday's result if it is due; at most once a day unless forced.
    void CheckRanking(bool force);
    bool IsResultDue() const;  // yesterday's place and prize have not arrived yet
    bool IsBattleScoreChecked = false;

    void Saved(auto& io) {
        io(frame_);
        io.Count(battleScoreLogs_);
        for (BattleScoreLog& log : battleScoreLogs_) io(log);
    }

  private:
    int frame_ = 0;
    int todayNumber_ = -1;
    int64_t askAgainAt_ = 0;                // on the host's clock: not at each return to the town
    List<BattleScoreLog> battleScoreLogs_;  // the newest day first
};

}  // namespace game
