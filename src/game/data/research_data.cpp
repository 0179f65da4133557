/*
 * Grows the costs and the time of a research subject with its level. NewGame resets the level and
 * builds the cost rows that the cost getters read, so they find no costs before it has run.
 */
#include "game/data/research_data.h"

#include <algorithm>

#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "graphics/graph.h"

namespace game {

bool ResearchData::LevelUp() {
    if (level_ >= maxLevel) return false;
    level_++;
    return true;
}

int ResearchData::GetCostType(int index) const {
    return index >= 0 && index < costTypeNum() ? costTable_[index].type : -1;
}

int ResearchData::GetCost(int index) const {
    if (index < 0 || index >= costTypeNum()) return -1;
    return Grown(costTable_[index].min, costTable_[index].max);
}

int ResearchData::Grown(int min, int max) const {
    // Level 1 is step 0 and maxLevel is the last step.
    return Graph::Easing(min, max, maxLevel - 1, level_ - 1, 0);
}

int ResearchData::GetTimeSeconds() const {
    int cut = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_TIME_CUT_DOWN);
    return std::max(1, (100 - cut) * Grown(minTimeSeconds, maxTimeSeconds) / 100);
}

void ResearchData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
    level_ = minLevel;
    costTable_.clear();
    // Takes the first two kinds that have a cost and numbers them from 1: minCosts of 0, 50, 0, 20
    // give the types 2 and 4.
    for (size_t type = 0; type < minCosts.size() && costTable_.size() < 2; type++)
        if (minCosts[type] > 0 || maxCosts[type] > 0)
            costTable_.push_back({int(type) + 1, minCosts[type], maxCosts[type]});
}

}  // namespace game
