/*
 * Computes what a kind of facility costs, yields and does at its current level. NewGame turns the
 * cost and around-effect columns into two small tables, which the getters then read. Most values
 * that grow go through Grown, which caps the level at the town's rank and interpolates between the
 * columns' minimum and maximum. Build costs follow the best town rank instead. Discounts from
 * valuables are applied last, to build costs and level-up times.
 */
#include "game/data/facility_data.h"

#include <algorithm>

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/item_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "graphics/graph.h"

namespace game {

// Defined here and not in the header, so other files can't use it as a compile-time constant.
const int FacilityData::MAX_LEVEL = Define::FACILITY_MAX_LEVEL;

namespace {

struct AroundEffectTexts {
    const char *name, *value, *text;
};
// Indexed by FacilityAroundEffect::Kind, so the rows must keep the order of that enum. The empty
// third row is CategoryWarehouseCapacity, which has no texts.
constexpr AroundEffectTexts kAroundEffects[FacilityData::AroundEffect::CategoriesNum] = {
    {"経験値量", "+<0>%", "<0> EXP"},  {"回復量", "+<0>%", "<0>回復"},   {"", "", ""},
    {"耐久上限", "+<0>%", "耐久上限"}, {"狙われ度", "-<0>%", "標的ｺｽﾄ"},
};

// Gives empty strings for an unknown category. The -1 of an unused effect ends up here, so callers
// get a valid pointer without a check of their own.
const AroundEffectTexts& TextsOf(int category) {
    static constexpr AroundEffectTexts kNone = {"", "", ""};
    bool known = category >= 0 && category < FacilityData::AroundEffect::CategoriesNum;
    return known ? kAroundEffects[category] : kNone;
}

}  // namespace

const char* FacilityData::AroundEffect::GetCategoryName(int category) {
    return TextsOf(category).name;
}
const char* FacilityData::AroundEffect::GetCategoryValueFormat(int category) {
    return TextsOf(category).value;
}
const char* FacilityData::AroundEffect::GetCategoryTextFormat(int category) {
    return TextsOf(category).text;
}

// Built once, on the first call, and shared by all callers through a reference that can be written
// to, so a change would show everywhere. NewGame is not run on it: costTable_ stays empty, which
// makes its build costs 0 and its cost types -1. The infinite stock makes CheckStock succeed for
// any number.
FacilityData& FacilityData::nullData() {
    static FacilityData data = [] {
        FacilityData none;
        none.dataId = none.wall = -1;
        // One row for each of the parameter ids 10 to 22. The zeros keep them all out of
        // GetAvailableBonusParams.
        none.bonusParameters.assign(13, {0, 0});
        none.aroundEffects_.assign(3, {0, 0, 0, 0});
        none.prices = {0, 0};
        none.explain = "---";
        none.flag = FLAG_INFINITE_STOCK;
        return none;
    }();
    return data;
}

// Resets the level and stock and builds the tables that Saved does not store, so it has to run
// before costs or around effects are read, even if a saved game is loaded afterwards.
void FacilityData::NewGame() {
    level = 1;
    stock_ = initNum;
    costTable_.clear();
    // Takes the first two types of point that cost anything. With minCosts {0, 50, 0, 20} and
    // maxCosts {0, 500, 0, 200} the rows are {1, 50, 500} and {3, 20, 200}. maxCosts must be at
    // least as long as minCosts.
    for (size_t type = 0; type < minCosts.size() && costTable_.size() < 2; type++)
        if (minCosts[type] > 0 || maxCosts[type] > 0)
            costTable_.push_back({int(type), minCosts[type], maxCosts[type]});
    // Unused effects, with category -1, keep their row, so that an index always means the same set
    // of columns.
    aroundEffects_ = {
        {aroundEffectCategory1, aroundEffectType1, aroundEffectMinValue1, aroundEffectMaxValue1},
        {aroundEffectCategory2, aroundEffectType2, aroundEffectMinValue2, aroundEffectMaxValue2},
        {aroundEffectCategory3, aroundEffectType3, aroundEffectMinValue3, aroundEffectMaxValue3}};
}

// Anything above maxStock() is dropped without notice, and infinite stock is left untouched.
void FacilityData::AddStock(int value) {
    if (!infiniteStock()) stock_ = std::min(stock_ + value, maxStock());
}

// Taking 5 from a stock of 3 leaves 0 and reports nothing, so ask CheckStock first if the full
// number is needed.
void FacilityData::SubStock(int value) {
    if (!infiniteStock()) stock_ = std::max(stock_ - value, 0);
}

int FacilityData::GetCost(size_t row, int bestTownRank) const {
    if (row >= costTable_.size()) return 0;
    // Rank 1 is step 0 of 98, so it gives the minimum.
    int cost = Graph::Easing(costTable_[row].min, costTable_[row].max, 98, bestTownRank - 1, 0);
    int discount = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_BUILD_COST_DOWN);
    // The discount is in percent: 10 off a cost of 250 gives 90 * 250 / 100 = 225. The division
    // rounds down, and the floor of 1 keeps a large discount from making a small cost free.
    return std::max(1, (100 - discount) * cost / 100);
}

int FacilityData::CostNow(size_t row) const {
    return row < costTable_.size() ? GetCost(row, AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK))
                                   : 0;
}

// Shifts levels to steps that start at 0, so level 1 gives exactly `min` and MAX_LEVEL is the last
// step.
int FacilityData::EasingByLevel(int min, int max, int level) {
    return Graph::Easing(min, max, MAX_LEVEL - 1, level - 1, 0);
}

// Level 30 with a limit of 20 counts as 20; with a limit of 0 it stays 30.
int FacilityData::Capped(int level, int limitLevel) {
    return limitLevel == 0 ? level : std::min(level, limitLevel);
}

int FacilityData::Grown(int min, int max, int limitLevel) const {
    return EasingByLevel(min, max, Capped(level, limitLevel));
}

// Changes the level alone. Paying the costs, waiting and clearing isUpgrading are left to the
// caller.
bool FacilityData::Levelup() {
    if (level >= MAX_LEVEL) return false;
    level++;
    return true;
}

// Read from the current level, so it is the time to leave that level and must be asked before
// Levelup. A cut of 25 turns 200 seconds into 150, and the result is at least 1.
int FacilityData::GetLevelupTimeSeconds(int limitLevel) const {
    int time = Grown(minLvupTimeSeconds, maxLvupTimeSeconds, limitLevel);
    int cut = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_TIME_CUT_DOWN);
    return std::max(1, (100 - cut) * time / 100);
}

int64_t FacilityData::GetLevelupTimeMillis(int limitLevel) const {
    // The int64_t factor widens the product. In int, anything above about 24 days would overflow.
    return GetLevelupTimeSeconds(limitLevel) * int64_t(1000);
}

// Does not look at isUpgrading. It gives 0 for a finished upgrade and also for one that never
// began, so the flag is needed to tell them apart.
int64_t FacilityData::remainingUpgradeTimeMillis() const {
    return std::max<int64_t>(0, upgradeFinishTimeMillis - AppData::GetTimeMillis());
}

// Types that cost nothing stay in the list as 0, because the position is the type. minLvupCosts
// and maxLvupCosts must match in length.
Ints FacilityData::EnumerateLvupCost(int limitLevel) const {
    Ints costs;
    for (size_t type = 0; type < minLvupCosts.size(); type++)
        costs.push_back(Grown(minLvupCosts[type], maxLvupCosts[type], limitLevel));
    return costs;
}

List<std::pair<int, int>> FacilityData::EnumerateLevelupItems(int limitLevel) const {
    List<std::pair<int, int>> items;
    const auto& byLevel = Data::itemGroupData.Get(levelupItemGroupId).items;
    // Level 1 is entry 0. The item group needs an entry for each level that can occur here after
    // capping.
    for (const Ints& row : byLevel[Capped(level, limitLevel) - 1])
        items.push_back({row[0], row[1]});
    return items;
}

int64_t FacilityData::GetProductTimeMillis(int limitLevel) const {
    return Grown(minProductTimeSeconds, maxProductTimeSeconds, limitLevel) * int64_t(1000);
}
int FacilityData::GetProductCapacity(int limitLevel) const {
    return Grown(minProductCapacity, maxProductCapacity, limitLevel);
}
int FacilityData::GetWorkCost(int limitLevel) const {
    return Grown(minWorkCost, maxWorkCost, limitLevel);
}
int FacilityData::GetWorkEffect(int limitLevel) const {
    return Grown(minWorkEffect, maxWorkEffect, limitLevel);
}
int FacilityData::GetWorkTimeSeconds(int limitLevel) const {
    return Grown(minWorkTimeSeconds, maxWorkTimeSeconds, limitLevel);
}
int FacilityData::GetUseCountLimit(int limitLevel) const {
    return Grown(minUseCountLimit, maxUseCountLimit, limitLevel);
}
// The parameter hides the member of the same name, so a level other than the current one can be
// asked for.
int FacilityData::GetMaxHp(int level, int limitLevel) const {
    return EasingByLevel(minHp, maxHp, Capped(level, limitLevel));
}
int FacilityData::hpType() const {
    return MapChipData::IsShelfForStore(type) ? HP_TYPE_STOCK : HP_TYPE_HP;
}

int FacilityData::GetRecoveryRate(int paramId) const {
    // Ids 10 to 12 map to entries 0 to 2. The size of recoveryRates is not checked, so it needs
    // three entries.
    return paramId >= 10 && paramId <= 12 ? recoveryRates[paramId - 10] : 0;
}

bool FacilityData::HasAvailableRecoveryRate() const {
    return std::ranges::any_of(recoveryRates, [](int r) { return r > 0; });
}

int FacilityData::GetBonusParamExp(int paramId, int level, int limitLevel) const {
    size_t row = size_t(GetParamIndex(paramId));
    if (row >= bonusParameters.size()) return 0;
    // The first number is the value at level 1, the second is added for each further level. With
    // {5, 2}, level 4 and a limit of 3 the result is 5 + 2 * 2 = 9. Ids outside the table have
    // already given 0, because a negative index wraps to a huge size_t.
    return bonusParameters[row][0] + bonusParameters[row][1] * (Capped(level, limitLevel) - 1);
}

List<FacilityData::BonusParam> FacilityData::GetAvailableBonusParams(int level,
                                                                     int limitLevel) const {
    List<BonusParam> bonuses;
    // Adding 10 to the row undoes GetParamIndex. Values of 0 or less are left out.
    for (int row = 0; row < int(bonusParameters.size()); row++)
        if (int value = GetBonusParamExp(row + 10, level, limitLevel); value > 0)
            bonuses.push_back({row + 10, value});
    return bonuses;
}

// Reads the columns and not aroundEffects_, so it works before NewGame too.
bool FacilityData::HasAroundEffect() const {
    return aroundEffectCategory1 != -1 || aroundEffectCategory2 != -1 ||
           aroundEffectCategory3 != -1;
}

// Points into aroundEffects_, which NewGame replaces, so the pointer is for immediate use only.
const FacilityData::AroundRow* FacilityData::Around(int index) const {
    return index >= 0 && index < int(aroundEffects_.size()) ? &aroundEffects_[index] : nullptr;
}

int FacilityData::GetAroundEffectCategory(int index) const {
    const AroundRow* row = Around(index);
    return row ? row->category : -1;
}
int FacilityData::GetAroundEffectType(int index) const {
    const AroundRow* row = Around(index);
    return row ? row->type : -1;
}
int FacilityData::GetAroundEffectValue(int index, int limitLevel) const {
    const AroundRow* row = Around(index);
    // An unused row still yields a number here. Check the category for -1 first.
    return row ? Grown(row->min, row->max, limitLevel) : -1;
}
const char* FacilityData::GetAroundEffectCategoryTextFormat(int index) const {
    return TextsOf(GetAroundEffectCategory(index)).text;
}
const char* FacilityData::GetAroundEffectCategoryValueFormat(int index) const {
    return TextsOf(GetAroundEffectCategory(index)).value;
}

List<FacilityData::AroundEffect> FacilityData::EnumerateAroundEffects(int limitLevel) const {
    List<AroundEffect> effects;
    // Skipping unused rows closes the gaps, so positions in the result need not match the indexes
    // of the getters above. Categories 3, -1, 0 give two effects, the second of which is index 2
    // there.
    for (const AroundRow& row : aroundEffects_)
        if (row.category != -1)
            effects.push_back({row.category, row.type, Grown(row.min, row.max, limitLevel)});
    return effects;
}

// A chip with two directions uses mirrored pictures instead of pictures from behind.
int FacilityData::GetOffsetX(int dir, int rotation) const {
    // Together with GetOffsetZ this turns the offset by quarter turns. With offsetX 2 and offsetZ
    // 5, directions 0 to 3 give (2, 5), (-5, 2), (-2, -5) and (5, -2). With two directions, 0
    // gives the same as 2, and 1 the same as 3.
    bool twoWay = rotation == MapChipData::ROTATION_2_WAY;
    switch (dir) {
        case 0:
            return twoWay ? -offsetX : offsetX;
        case 1:
            return -offsetZ;
        case 2:
            return -offsetX;
        case 3:
            return twoWay ? -offsetZ : offsetZ;
        default:
            return offsetX;
    }
}

// The same for every direction. It takes the parameters only to match the other two.
int FacilityData::GetOffsetY(int, int) const { return offsetY; }

int FacilityData::GetOffsetZ(int dir, int rotation) const {
    bool twoWay = rotation == MapChipData::ROTATION_2_WAY;
    switch (dir) {
        case 0:
            return twoWay ? -offsetZ : offsetZ;
        case 1:
            return twoWay ? -offsetX : offsetX;
        case 2:
            return -offsetZ;
        case 3:
            return -offsetX;
        default:
            return offsetZ;
    }
}

// Does nothing unless Config::DEBUG is set. The offsets are not in Saved, so a change is not kept
// with the game.
void FacilityData::SetOffsetX(int value) {
    if (Config::DEBUG) offsetX = value;
}
void FacilityData::SetOffsetY(int value) {
    if (Config::DEBUG) offsetY = value;
}
void FacilityData::SetOffsetZ(int value) {
    if (Config::DEBUG) offsetZ = value;
}

}  // namespace game
