/*
 * Describes a job from three sides: something sold in the job shop, a number of people who can be
 * invited, and a set of parameters that grow by level. The shop side compares purchaseCount_ with
 * saleCount, and the inviting side uses recruitChancesNum_; neither count changes the other. The
 * columns must be loaded before NewGame or Deserialized runs, because both take the length of the
 * highest-level list from them.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/saved_array.h"
#include "game/data/traits.h"

namespace game {
class Entity;
struct EquipData;
struct JobGroupData;

struct JobData : BaseData, IName, IStock, IGroup, IRank, IThrow {
    enum Type : int { TYPE_RESIDENT, TYPE_ENEMY, TYPE_SPECIAL, TYPE_TOURIST };
    enum Category : int { CATEGORY_WORKER, CATEGORY_FIGHTER, CATEGORY_TRADER };
    // Indexed by Category, so the order must match.
    static constexpr const char* CATEGORY_NAMES[] = {"雑用系", "戦闘系", "お店系"};
    enum Flag : int {
        FLAG_INIT_FIND = 1,
        FLAG_KING = 2,
        FLAG_RESCUABLE = 4,
        FLAG_RECOVERABLE = 8,
        FLAG_WANDERER = 16,
        FLAG_RECRUIT = 32,
        FLAG_GACHA = 64,
        FLAG_ALL_JOB_AWAKABLE = 128,
        FLAG_AIRSHIP_ONLY = 256,
        FLAG_HAS_SILVER_COIN = 512,
        FLAG_UNRELEASED = 1024,
    };
    enum Gender : int { Man, Woman };
    static constexpr int PARAMETER_MAX_LEVEL = 999;
    // Thirteen ids without a gap, which lets GetParamIndex find the row by subtracting 10: id 14
    // is row 4.
    static constexpr int PARAM_IDS[] = {10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22};
    static const int JOB_PRICE_LIST[7];  // in diamonds; index: rank

    // Columns
    int type = 0, category = 0, recruitCost = 0, saleCount = 0, restockCopperCoinCost = 0;
    Ints2 saleCond;
    int initRecruitChancesNum = 0, resHead = 0;
    Ints imgHeads;
    int resBody = 0;
    Ints imgBodys;
    int resHand = 0;
    Ints imgHands;
    int resFoot = 0;
    Ints imgFoots;
    int weapon = 0, shield = 0, life = 0, slotsNum = 0, searchingRange = 0,
        dispatchExploreRange = 0, cloudDispelRange = 0, conquestExtraCost = 0,
        dispatchExtraCost = 0;
    // One row for each id in PARAM_IDS. A row holds the highest level, the experience percentage,
    // the start value and the increase, in this order.
    Ints2 parameters;
    Ints skills;
    std::string explain;

    int jobRank() const { return rank; }  // the column of this name
    bool isKing() const { return Check(FLAG_KING); }
    bool isWanderer() const { return Check(FLAG_WANDERER); }
    bool isUnreleased() const { return Check(FLAG_UNRELEASED); }

    // For the job shop.
    bool IsBuyLimit() const { return RestBuyCount() < 1; }
    // With saleCount 3 and 3 purchases this is 0, and IsBuyLimit becomes true.
    int RestBuyCount() const { return saleCount - purchaseCount_; }
    void AddPurchaseCount() { ++purchaseCount_; }
    void Restock(int num);
    bool canRestock() const { return restockCopperCoinCost != -1; }
    // The cost rises by 1 with each one in the town: a base of 5 and 3 in town give 8.
    int GetRecruitCost(int numInTown) const { return numInTown + recruitCost; }
    // The rank must be 0 to 6, because it is used as an index without a check.
    static int CalcJobPurchaseCost(int rank, bool discounts);

    // The stock of a job is the number of people who can be invited.
    int recruitChancesNum() const { return recruitChancesNum_; }
    void AddRecruitChance(int num) { recruitChancesNum_ += num; }
    void SubRecruitChance(int num);
    int stock() const override { return recruitChancesNum_; }
    void AddStock(int value) override { AddRecruitChance(value); }
    void SubStock(int value) override { SubRecruitChance(value); }

    JobGroupData* GetJobGroup() const;
    int GetAffinity(const Entity* entity, const EquipData& equip) const;  // JobGroupData::Affinity

    // Parameters with levels.
    static int GetParamIndex(int paramId) { return paramId - 10; }
    const Ints& GetParam(int paramId) const { return parameters[GetParamIndex(paramId)]; }
    int GetParamMaxLevel(int paramId) const { return GetParam(paramId)[0]; }
    int GetParamInitValue(int paramId) const { return GetParam(paramId)[2]; }
    int GetParamRaiseValue(int paramId) const { return GetParam(paramId)[3]; }
    int GetParamNeedExp(int paramId, int level) const;
    int GetParamNeedExpTotal(int paramId, int fromLevel, int toLevel) const;
    static bool ParamHasMaxValue(int paramId);
    int GetParamHighestLevel(int paramId) const;
    // Can also lower the level; UpdateParamHighestLevel only raises it.
    void SetParamHighestLevel(int paramId, int level);
    bool UpdateParamHighestLevel(int paramId, int level);

    void NewGame() override;
    // Loading needs the same order as saving. Deserialized then fits the list of levels to the
    // table.
    void Saved(auto& io) {
        BaseData::Saved(io);
        SavedArray(io, paramHighestLevels_);
        io(recruitChancesNum_, purchaseCount_, isThrowingLocked);
    }
    // Saved levels are kept and rows that are new in the table start at 1: 11 saved levels and 13
    // rows add two entries.
    void Deserialized() override { paramHighestLevels_.resize(parameters.size(), 1); }

  private:
    Ints paramHighestLevels_;
    int recruitChancesNum_ = 0, purchaseCount_ = 0;
};

}  // namespace game
