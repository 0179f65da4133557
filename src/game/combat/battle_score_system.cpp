/*
 * Turns the damage of fights into a daily score in the saved data and follows it until its rank
 * arrives. Blows become points, and AddBattleScore starts again from 0 when the day number has
 * changed. A log in this object keeps points and ranks by day. CheckRanking compares the day of
 * sending with today to decide whether to ask for a result, drop a late score or do nothing.
 */
#include "game/combat/battle_score_system.h"

#include <algorithm>

#include "base/clock.h"
#include "base/list_util.h"
#include "game/combat/battle_helper.h"
#include "game/combat/define.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/event_data.h"
#include "game/data/param.h"
#include "game/progress/event_scripts.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"

namespace game {

using namespace AppData;
static auto& Kept(auto key) { return AppData::Saved(key); }

void BattleScoreSystem::Init(World&) { todayNumber_ = GetDayNumber(); }

void BattleScoreSystem::UpdateBattleScore(const AttackResult<Entity>& blow, bool allysAttack) {
    UpdateBattleScore(blow.Damage, Param::GetValue(blow.Receiver, Param::HP), allysAttack);
}
void BattleScoreSystem::UpdateBattleScore(int damage, int receiverHp, bool allysAttack) {
    int points = CalcBattlePoint(damage, receiverHp);
    AddBattleScore(allysAttack ? points : -points);
}

// Damage beyond the remaining health earns nothing: 250 damage against 87 health gives 87 / 10 = 8
// points.
int BattleScoreSystem::CalcBattlePoint(int damage, int receiverHp) {
    return std::min(damage, receiverHp) / 10;
}

void BattleScoreSystem::AddBattleScore(int64_t point) {
    if (!CheckStartFlag(DailyRankingStart)) return;
    if (Kept(SAVEI_BATTLE_SCORE_ADD_DAY) != GetDayNumber()) ResetBattleScore();
    // The total stops at 0 and a deficit is not carried on: 5 less 8 gives 0, and 10 more then
    // gives 10.
    Kept(SAVEL_BATTLE_SCORE) = std::max<int64_t>(Kept(SAVEL_BATTLE_SCORE) + point, 0);
}

void BattleScoreSystem::ResetBattleScore() {
    Kept(SAVEI_BATTLE_SCORE_ADD_DAY) = GetDayNumber();
    Kept(SAVEL_BATTLE_SCORE) = Kept(SAVEL_BATTLE_SCORE_SEND_POINT) = 0;
}

int64_t BattleScoreSystem::GetBattleScore() { return Kept(SAVEL_BATTLE_SCORE); }

bool BattleScoreSystem::IsSentBattleScoreToday() {
    int today = GetDayNumber();
    int32_t& sent = Kept(SAVEI_BATTLE_SCORE_SEND_DAY);
    if (today == -1) return false;
    sent = std::min(sent, today);  // the clock has been set back
    return sent == today;
}

bool BattleScoreSystem::IsEnabledTime() {
    constexpr int64_t kMargin = 5 * 60;
    int64_t second = (GetTimeSeconds() - kBaseTime) % kDaySeconds;
    return second >= kMargin && second < kDaySeconds - kMargin;
}

void BattleScoreSystem::AddBattleScoreLog(int day, int64_t point) {
    if (auto* log = Search(battleScoreLogs_, day, &BattleScoreLog::entryDayNumber))
        log->point = std::max(log->point, point);
    else
        battleScoreLogs_.push_back({day, point});
    // The best score is saved apart from the log, so it outlives an entry that the cut below
    // drops.
    int64_t& best = Kept(SAVEL_BEST_BATTLE_SCORE_POINT);
    best = std::max(best, point);
    std::ranges::stable_sort(battleScoreLogs_, std::greater(), &BattleScoreLog::entryDayNumber);
    if (battleScoreLogs_.size() > MAX_SCORE_LOG_NUM) battleScoreLogs_.resize(MAX_SCORE_LOG_NUM);
}

void BattleScoreSystem::UpdateBattleScoreRanking(int dayNumber, int rank) {
    auto* log = Search(battleScoreLogs_, dayNumber, &BattleScoreLog::entryDayNumber);
    // The first rank stays; a later call for the same day can still improve the best rank.
    if (log && log->rank == 0) log->rank = rank;
    int32_t& best = Kept(SAVEI_BEST_BATTLE_SCORE_RANK);
    if (rank >= 1 && (best < 1 || rank < best)) best = rank;
}

// With many players the percentage of beaten players decides, with few players the place.
int BattleScoreSystem::GetTreasureRank(int currentRank, int allNum) {
    constexpr int kRanks = int(std::size(Define::BATTLE_SCORE_RANKING_BORDER));
    int n = std::max(allNum, 1), rank = kRanks - 1;
    if (n <= kRanks) {
        // With seven ranks, place 1 of 5 gives 7 - 1 = 6 and place 5 gives 2.
        rank = kRanks - currentRank;
    } else if (n < 2 * kRanks) {
        // From 8 to 13 players, neighbouring places share a rank: 2 and 3 both give 6 - 1 = 5.
        rank -= currentRank / 2;
    } else {
        // With 200 players, a border of 90 would admit places up to 200 - 180 = 20. Rank 0 needs
        // no border.
        auto isBetter = [&](int border) { return n - int64_t(n) * border / 100 >= currentRank; };
        while (rank > 0 && !isBetter(Define::BATTLE_SCORE_RANKING_BORDER[rank])) rank--;
    }
    return std::clamp(rank, 0, kRanks - 1);
}

bool BattleScoreSystem::IsResultDue() const {
    int today = GetDayNumber();
    return !IsBattleScoreChecked && Kept(SAVEI_BATTLE_SCORE_SEND_DAY) == today - 1 &&
           Kept(SAVEI_BATTLE_SCORE_RECIEVE_DAY) != today;
}

void BattleScoreSystem::CheckRanking(bool force) {
    constexpr int kPause = 10 * 60'000;
    int today = GetDayNumber(), yesterday = today - 1;
    if (std::exchange(todayNumber_, today) != today || force) IsBattleScoreChecked = false;
    int sent = Kept(SAVEI_BATTLE_SCORE_SEND_DAY);
    if (IsBattleScoreChecked || sent < 1) return;
    if (sent == yesterday) {
        int64_t now = Clock::ElapsedMs();
        // The day stays unchecked here, so the question can be repeated after ten minutes until
        // today is marked as the day of receipt. Force skips the pause but not that mark.
        if (Kept(SAVEI_BATTLE_SCORE_RECIEVE_DAY) == today || (!force && now < askAgainAt_)) return;
        askAgainAt_ = now + kPause;
        return void(Push(CreateBattleScoreRankingResult()));
    }
    // No points were added after the day of sending. The reset moves the add day to today, so this
    // branch does not run again for the same score.
    if (sent < yesterday && sent == Kept(SAVEI_BATTLE_SCORE_ADD_DAY)) {
        ResetBattleScore();
        ExecEvent(EVENT_BATTLE_SCORE_LATE);
    }
    IsBattleScoreChecked = true;
}

}  // namespace game
