/*
 * Reads and writes scores in the saved data, either under a key for the whole installation or in
 * the property of one slot. The setters overwrite without comparing, so a caller that wants to
 * keep the best score must compare first.
 */
#include "game/common/high_scores.h"

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "io/property.h"

namespace game::AppData {

int64_t GetNetHighScore() { return Saved(SYSSAVEL_NET_HIGHSCORE); }
void SetNetHighScore(int64_t score) { Saved(SYSSAVEL_NET_HIGHSCORE) = score; }
int64_t GetMoneyHighScore() { return Saved(SYSSAVEL_MONEY_HIGHSCORE); }
void SetMoneyHighScore(int64_t score) { Saved(SYSSAVEL_MONEY_HIGHSCORE) = score; }
int64_t GettMoneyNetHighScore() { return Saved(SYSSAVEL_MONEY_NET_HIGHSCORE); }
void SettMoneyNetHighScore(int64_t score) { Saved(SYSSAVEL_MONEY_NET_HIGHSCORE) = score; }

morvo::Property& GetSysGame(int slot) { return Deref(Get().sysSave_.get()).pros[slot]; }
int GetMapHighscore(int slot) { return GetSysGame(slot).ints[SYSGAMESAVEI_HIGHSCORE]; }
void UpdateMapHighscore(int slot, int score) {
    GetSysGame(slot).ints[SYSGAMESAVEI_HIGHSCORE] = score;
}
int GetMapRank(int slot) {
    const auto& ints = GetSysGame(slot).ints;
    // A list that is too short to hold a rank gives 0, the same as no rank.
    return size_t(SYSGAMESAVEI_RANK) < ints.size() ? ints[SYSGAMESAVEI_RANK] : 0;
}

}  // namespace game::AppData
