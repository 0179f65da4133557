/*
 * Describes a kind of monster: its growth, what it yields when beaten, how it hatches and sells,
 * and the player's history with it. Two id schemes meet here. The rows of parameters follow the
 * PARAM_IDS list, while exps is indexed by the distance from id 10, so each array needs its own
 * conversion function.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {

struct MonsterData : BaseData, IStock {
    enum Type : int { TYPE_MONSTER, TYPE_ANIMAL };
    enum Size : int { SIZE_S, SIZE_M, SIZE_L, SIZE_XL };
    enum DropDataType : int {
        DROP_DATA_TYPE_NONE,
        DROP_DATA_TYPE_MATERIAL,
        DROP_DATA_TYPE_TREASURE
    };
    enum Flag : int {
        // Each flag is a separate bit, so one record can combine them: 5 is FLAG_ENDLESS_MONSTER
        // with FLAG_FOR_ZOO.
        FLAG_ENDLESS_MONSTER = 1,
        FLAG_ENDLESS_BOSS = 2,
        FLAG_FOR_ZOO = 4,
        FLAG_UNRELEASED = 8,
    };
    static constexpr int IMAGE_HEIGHTS[] = {60, 60, 60, 105};  // index: size
    // The ids of its parameters, in the order of the rows of `parameters`.
    static constexpr int PARAM_IDS[] = {10, 11, 13, 14, 15, 16, 19};

    // Columns
    std::string name;
    int res = 0, img = 0, type = 0, size = 0, group = 0;
    // One row for each entry of PARAM_IDS, with the values at level 1, level 100 and the top
    // level. GetParameter reads three numbers from a row without checking its length.
    Ints2 parameters;
    Ints exps;
    Ints2 saleCond;
    int terrain = 0, areaLevelMin = 0, areaLevelMax = 0, dropDataType = 0, dropDataId = 0,
        maxDropCount = 0, dropNum = 0, dropTakeTimeSeconds = 0, dropRate = 0, eggId = 0,
        hatchCategory = 0, minHatchBasis = 0, maxHatchBasis = 0, allyExpRate = 0, skillId = 0,
        skillAdditionItemId = 0;
    std::string bossComment;
    int silverPrice = 0;

    int GetParameter(int paramId, int level) const;  // linear from level 1 to 100, then to 1000
    static int ParamIdToParamArrayIndex(int paramId);
    // Covers consecutive ids, so Param::HP (10) is index 0 and Param::Love (22) is index 12.
    // Unlike ParamIdToParamArrayIndex it does not check the id.
    static int ParamIdToExpArrayIndex(int paramId) { return paramId - 10; }
    int GetExp(int paramId, int level) const;  // experience for beating it
    int RandomChoiceExpParamId(int level) const;
    BaseData* GetDropData() const;  // a MaterialData or a TreasureData, or null
    bool isUnreleased() const { return Check(FLAG_UNRELEASED); }
    static int GetMaxAddableSkillSlotNum(int rank);
    static int GetItemNumToAddSkillSlot(int currentSlotNum);

    int defeatCount() const { return defeatCount_; }
    int buyCount() const { return buyCount_; }
    int lastBuyDay() const { return lastBuyDay_; }
    void Meet();  // the player has seen it now
    void AddDefeatCount(int value);
    void AddBuyCount(int value);
    void UpdateLastBuyDay();

    int stock() const override { return stock_; }
    void AddStock(int value) override;
    void SubStock(int value) override;

    void Saved(auto& io) {
        BaseData::Saved(io);
        io(defeatCount_, buyCount_, lastBuyDay_);
        // Older saves hold no stock, so reading it from them would take bytes that belong to the
        // next value. New fields need a version check of the same kind.
        if (io.version() >= 158) io(stock_);
    }

  private:
    int defeatCount_ = 0, buyCount_ = 0, lastBuyDay_ = 0, stock_ = 0;
};

}  // namespace game
