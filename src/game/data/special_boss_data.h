/*
 * Describes a special boss and counts its defeats. The count is the only field saved beyond the
 * base data; one defeat is enough for IsClear, and NewGame starts again at 0.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct SpecialBossData : BaseData {
    // Columns
    std::string title;
    int level = 0, bossLevel = 0, difficulty = 0, boss = 0;
    Ints3 enemyTable;
    int rewardGroupId = 0;
    Ints2 AppearTerm;
    int chipId = 0;
    std::string comment;

    bool IsClear() const { return defeatCount_ > 0; }
    int GetDefeatCount() const { return defeatCount_; }
    void AddDefeatCount(int add) { defeatCount_ += add; }

    void NewGame() override { defeatCount_ = 0; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(defeatCount_);
    }

  private:
    int defeatCount_ = 0;
};

}  // namespace game
