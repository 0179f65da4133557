/*
 * Computes the rank-up time after the valuables' cut: 90 seconds with a cut of 25 give 90 * 75 /
 * 100 = 67.
 */
#include "game/data/rank_data.h"

#include <algorithm>

#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"

namespace game {

int RankData::GetRankupTimeSeconds() const {
    int cut = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_TIME_CUT_DOWN);
    return std::max(1, rankupTimeSeconds * (100 - cut) / 100);
}

}  // namespace game
