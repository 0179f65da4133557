/*
 * Describes a kind of facility: table columns, the state shared by all buildings of that kind, and
 * getters that combine the two. The level belongs to the kind, so one level-up changes the results
 * for each of its buildings, while the limitLevel passed in holds a building back to its town's
 * rank. An upgrade is recorded as a flag and a finishing time. The private tables for costs and
 * around effects are rebuilt by NewGame and are not saved.
 */
#pragma once
#include <cstdint>
#include <utility>

#include "game/common/time_units.h"
#include "game/data/base_data.h"
#include "game/data/facility_effects.h"
#include "game/data/traits.h"

namespace game {

struct FacilityData : BaseData, IStock, IPrice {
    // Bits 0 to 30 are all taken. Only the sign bit of a 32-bit int is left, so a further flag
    // needs a wider type or a second column.
    enum Flag : int {
        FLAG_INFINITE_STOCK = 1,
        FLAG_TOWN_AREA_EXPAND = 2,
        FLAG_USE = 4,
        FLAG_CRAFTABLE = 8,
        FLAG_INIT_LOCK = 16,
        FLAG_NO_LVUP = 32,
        FLAG_BELONG = 64,
        FLAG_NO_FACILITY_COMPONENT = 128,
        FLAG_GUEST_USABLE = 256,
        FLAG_LAND_S = 512,
        FLAG_LAND_M = 1024,
        FLAG_LAND_L = 2048,
        FLAG_LAND_XL = 4096,
        FLAG_ASSIGNABLE = 8192,
        FLAG_RESEARCHABLE = 16384,
        FLAG_LODGER_ASSIGNABLE = 32768,
        FLAG_MONSTER_EGG_SETTABLE = 65536,
        FLAG_FOR_MONSTER = 131072,
        FLAG_FOR_ADVENTURER = 262144,
        FLAG_FOR_FRIEND = 524288,
        FLAG_NO_VALUABLE_EFFECT = 1048576,
        FLAG_NO_AROUND_EFFECT = 2097152,
        FLAG_USER_FLIP_HORIZONTAL = 4194304,
        FLAG_USER_FLIP_FRONT_AND_BACK = 8388608,
        FLAG_TREASURE_ANALYZABLE = 16777216,
        FLAG_SPECIAL_FACILITY = 33554432,
        FLAG_FULL_RECOVERY_FACILITY = 67108864,
        FLAG_EXTRA_RECOVERY_FACILITY = 134217728,
        FLAG_SURVEYABLE = 268435456,
        FLAG_AUTO_SERVICE = 536870912,
        FLAG_EVOLUTION_ONLY = 1073741824,
    };
    enum Combination : int { COMBINATION_NONE, COMBINATION_STACK, COMBINATION_NEIGHBOR };
    enum { HP_TYPE_HP, HP_TYPE_STOCK };
    // Indexed by HP_TYPE_HP and HP_TYPE_STOCK, the values that hpType returns.
    static constexpr const char* HP_TYPE_NAMES[] = {"耐久度", "在庫"};
    static const int MAX_LEVEL;
    static constexpr int LEVEL_UP_TYPES_NUM_MAX = 4, QUEUE_INFINITE = -1;

    using AroundEffect = FacilityAroundEffect;
    using BonusParam = FacilityBonusParam;

    // Columns
    int type = 0, exp = 0;
    // minCosts and maxCosts are indexed by type of point and belong together entry by entry.
    // prices is indexed by SellTarget and is no part of the cost of building.
    Ints minCosts, maxCosts, prices;
    int dataId = 0, combinatoin = 0, parentChipId = 0;
    Ints chips;
    int wall = 0, constructionTime = 0, minHp = 0, maxHp = 0, initNum = 0, validRange = 0,
        usePriority = 0, motion = 0, offsetX = 0, offsetY = 0, offsetZ = 0,
        recoveryIntervalFrame = 0;
    // Entries 0 to 2 belong to the parameter ids 10 to 12.
    Ints recoveryRates;
    // Row 0 is parameter id 10. Each row holds the value at level 1 and the gain per level, so
    // this growth has no maximum column.
    Ints2 bonusParameters;
    // Three sets of the same four columns. A category of -1 marks an unused set; 0 is a real
    // category.
    int aroundEffectCategory1 = 0, aroundEffectType1 = 0, aroundEffectMinValue1 = 0,
        aroundEffectMaxValue1 = 0, aroundEffectCategory2 = 0, aroundEffectType2 = 0,
        aroundEffectMinValue2 = 0, aroundEffectMaxValue2 = 0, aroundEffectCategory3 = 0,
        aroundEffectType3 = 0, aroundEffectMinValue3 = 0, aroundEffectMaxValue3 = 0,
        levelupItemGroupId = 0;
    // Indexed by type of point, like the building costs, but with no limit on how many types may
    // be used.
    Ints minLvupCosts, maxLvupCosts;
    // In the pairs below, the minimum applies at level 1 and the maximum at MAX_LEVEL. Durations
    // are in seconds, and the getters convert them to milliseconds or frames.
    int minLvupTimeSeconds = 0, maxLvupTimeSeconds = 0, minProductCapacity = 0,
        maxProductCapacity = 0, minProductTimeSeconds = 0, maxProductTimeSeconds = 0,
        workCostType = 0, minWorkCost = 0, maxWorkCost = 0, minWorkEffect = 0, maxWorkEffect = 0,
        minWorkTimeSeconds = 0, maxWorkTimeSeconds = 0, capacity = 0, maxQueue = 0,
        minUseCountLimit = 0, maxUseCountLimit = 0, useCountLimitUnlockItemId = 0,
        useCountLimitUnlockItemNum = 0, craftTermStudioLevel = 0, craftTermIntelligence = 0,
        craftTimeSeconds = 0, attackPriority = 0, maxUseCountOneDay = 0, craftGroup = 0;
    std::string explain;
    int hintEvent = 0, evolutionChipId = 0, vehicleId = 0;

    // Used for everything that has no facility.
    static FacilityData& nullData();

    // These belong to the whole kind, not to one building. They are saved.
    int level = 1;
    bool isUpgrading = false;
    // A point in time on the clock of AppData::GetTimeMillis, not a duration, so the remaining
    // time needs no updating while it runs.
    int64_t upgradeFinishTimeMillis = 0;
    int64_t remainingUpgradeTimeMillis() const;

    bool infiniteStock() const { return Check(FLAG_INFINITE_STOCK); }
    bool hasStock() const { return CheckStock(1); }
    // With infinite stock the counter is ignored and may hold any value.
    bool CheckStock(int num) const { return infiniteStock() || stock_ >= num; }
    int stock() const override { return stock_; }
    // Sets the number as given, without the bounds that AddStock and SubStock keep and without
    // regard to infinite stock.
    void SetStock(int value) { stock_ = value; }
    void AddStock(int value) override;
    void SubStock(int value) override;
    // The index is not checked, so prices needs an entry for each target used.
    int GetPrice(SellTarget target) const override { return prices[size_t(target)]; }

    // The price to build it, which depends on the best rank of any town so far. It has at most two
    // kinds of points.
    int costTypeNum() const { return int(costTable_.size()); }
    // Gives -1 if there is no such row, while the matching cost is then 0. costTypeNum tells how
    // many rows are real.
    int GetFirstCostType() const { return CostType(0); }
    int GetSecondCostType() const { return CostType(1); }
    int GetFirstCost() const { return CostNow(0); }
    int GetSecondCost() const { return CostNow(1); }
    // Takes the rank as an argument, so a price can be worked out for a rank other than the
    // current best. A row that doesn't exist costs 0.
    int GetCost(size_t row, int bestTownRank) const;

    // A value that grows with the level. `min` is for level 1, `max` for level 100.
    static int EasingByLevel(int min, int max, int level);
    // `limitLevel` is the rank of the building's town. Levels above it have no effect. 0 means no
    // limit.
    bool Levelup();
    int GetLevelupTimeSeconds(int limitLevel) const;
    int64_t GetLevelupTimeMillis(int limitLevel) const;
    Ints EnumerateLvupCost(int limitLevel) const;                           // index: type of point
    List<std::pair<int, int>> EnumerateLevelupItems(int limitLevel) const;  // {item id, number}
    int64_t GetProductTimeMillis(int limitLevel) const;
    int GetProductCapacity(int limitLevel) const;
    int GetWorkCost(int limitLevel) const;
    int GetWorkEffect(int limitLevel) const;
    int GetWorkTimeSeconds(int limitLevel) const;
    int GetWorkTimeFrames(int limitLevel) const {
        return Lib::SecToFrame(GetWorkTimeSeconds(limitLevel));
    }
    int GetUseCountLimit(int limitLevel) const;
    int GetMaxHp(int level, int limitLevel) const;
    // Uses the level of the kind. The overload above serves callers that bring their own level.
    int GetMaxHp(int limitLevel) const { return GetMaxHp(level, limitLevel); }
    int hpType() const;
    bool forMonster() const { return Check(FLAG_FOR_MONSTER); }
    bool forAdventurer() const { return Check(FLAG_FOR_ADVENTURER); }
    bool forFriend() const { return Check(FLAG_FOR_FRIEND); }

    // Effects on its users.
    int GetRecoveryRate(int paramId) const;
    bool HasAvailableRecoveryRate() const;
    static int GetParamIndex(int paramId) { return paramId - 10; }
    int GetBonusParamExp(int paramId, int level, int limitLevel) const;
    // The arguments of the two overloads are easy to mix up: with two, the second is the limit and
    // not a level.
    int GetBonusParamExp(int paramId, int limitLevel) const {
        return GetBonusParamExp(paramId, level, limitLevel);
    }
    List<BonusParam> GetAvailableBonusParams(int level, int limitLevel) const;

    // Effects on its neighbours.
    bool HasAroundEffect() const;
    // An index outside the table gives -1 from these three getters, and empty strings from the two
    // format getters.
    int GetAroundEffectCategory(int index) const;
    int GetAroundEffectType(int index) const;
    int GetAroundEffectValue(int index, int limitLevel) const;
    const char* GetAroundEffectCategoryTextFormat(int index) const;
    const char* GetAroundEffectCategoryValueFormat(int index) const;
    List<AroundEffect> EnumerateAroundEffects(int limitLevel) const;

    // The offset of its picture in the direction `dir`. `rotation` is that of the map chip.
    int GetOffsetX(int dir, int rotation) const;
    int GetOffsetY(int dir, int rotation) const;
    int GetOffsetZ(int dir, int rotation) const;
    void SetOffsetX(int value);  // these three only in the developer's build
    void SetOffsetY(int value);
    void SetOffsetZ(int value);

    void NewGame() override;
    // Lists only what play changes. The columns are left out, and so are the derived tables.
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(level, stock_, isUpgrading, upgradeFinishTimeMillis);
    }

  private:
    // One type of point that building costs, with the two ends of its price range.
    struct CostRow {
        int type, min, max;
    };
    // Keeps the range of an effect, where the public AroundEffect carries the value already worked
    // out for one level.
    struct AroundRow {
        int category, type, min, max;
    };
    // The common path of the level-dependent getters: cap the level of the kind, then interpolate.
    int Grown(int min, int max, int limitLevel) const;
    int CostType(size_t row) const { return row < costTable_.size() ? costTable_[row].type : -1; }
    int CostNow(size_t row) const;
    static int Capped(int level, int limitLevel);
    const AroundRow* Around(int index) const;

    int stock_ = 0;
    // Holds only types that cost something, so a row number is not a type of point.
    List<CostRow> costTable_;
    List<AroundRow> aroundEffects_;
};

}  // namespace game
