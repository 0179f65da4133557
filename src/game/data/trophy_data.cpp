/*
 * Supplies the display texts of a trophy and marks flagged trophies as found in a new game.
 */
#include "game/data/trophy_data.h"

#include "game/common/number_text.h"

namespace game {

// Tests whether a progress was set, not its value, so a progress of 0 still gives a text.
std::string TrophyData::dispProgress() const { return progress_ ? AppData::Comma(*progress_) : ""; }

const char* TrophyData::RewardName(int rewardType) {
    return rewardType == REWARD_TYPE_COIN ? "<pic=money>" : "---";
}

void TrophyData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
}

}  // namespace game
