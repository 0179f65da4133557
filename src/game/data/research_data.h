/*
 * Describes a research subject: columns from the table, plus a level that rises during the game
 * and sets its costs and duration. Only the level is saved beyond the base data; the cost rows are
 * built from the columns in NewGame.
 */
#pragma once
#include <cstdint>

#include "game/data/base_data.h"

namespace game {

struct ResearchData : BaseData {
    enum Category : int { CATEGORY_FACILITY, CATEGORY_EQUIP, CATEGORY_ITEM };
    enum Flag : int { FLAG_INIT_FIND = 1 };

    // Columns
    std::string name;
    int category = 0, iconU = 0, iconV = 0, minLevel = 0, maxLevel = 0,
        findTermTextReleaseTownRank = 0;
    Ints minCosts, maxCosts;
    int minTimeSeconds = 0, maxTimeSeconds = 0, rebirthTimeSeconds = 0, researchMax = 0;
    Ints2 findTermScript, effectScript;
    std::string explain, findTermText;

    int level() const { return level_; }
    bool LevelUp();
    // Research::checkResearchCount asks this before it compares the count, since no count is below
    // -1.
    bool infiniteResearch() const { return researchMax == -1; }

    // At most two kinds of costs. Each grows with the level, from its first to its second value.
    int costTypeNum() const { return int(costTable_.size()); }
    int GetCostType(int index) const;
    int GetFirstCostType() const { return GetCostType(0); }
    int GetSecondCostType() const { return GetCostType(1); }
    // For the current level; -1 if there is no such row.
    int GetCost(int index) const;
    int GetTimeSeconds() const;
    int64_t GetTimeMillis() const { return GetTimeSeconds() * int64_t(1000); }
    int64_t rebirthTimeMs() const { return rebirthTimeSeconds * int64_t(1000); }

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(level_);
    }

  private:
    // type is the index in minCosts plus 1. min and max are the costs at the first and the last
    // level.
    struct CostRow {
        int type, min, max;
    };
    int Grown(int min, int max) const;
    int level_ = 1;
    List<CostRow> costTable_;
};

}  // namespace game
