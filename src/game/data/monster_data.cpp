/*
 * Computes what a monster is worth at a level and keeps the player's counters for it. Parameters
 * and experience are derived from the table columns on each call, while defeats, purchases and
 * stock are stored and kept within bounds as they change. Meeting a monster or adding it to the
 * stock also marks it as found.
 */
#include "game/data/monster_data.h"

#include <algorithm>
#include <climits>

#include "base/list_util.h"
#include "base/random.h"
#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/material_data.h"
#include "game/data/treasure_data.h"

namespace game {
namespace {

void AddSaturated(int& sum, int value) {
    // Adding in 64 bits before the clamp lets a full counter stay at INT_MAX instead of wrapping
    // to a negative number.
    sum = int(std::clamp<int64_t>(int64_t(sum) + value, 0, INT_MAX));
}

}  // namespace

int MonsterData::ParamIdToParamArrayIndex(int paramId) {
    // Rows go by position in PARAM_IDS, not by id: 13 gives row 2, and 12 is not listed, so it
    // throws.
    int index = IndexOf(PARAM_IDS, paramId);
    if (index < 0) throw std::out_of_range(fmt::format("monsters have no parameter {}", paramId));
    return index;
}

int MonsterData::GetParameter(int paramId, int level) const {
    const Ints& row = parameters[ParamIdToParamArrayIndex(paramId)];
    int low = row[0], middle = row[1], high = row[2];
    if (level < 1) return low;
    if (level > Define::MAX_MONSTER_LEVEL) return high;
    // Multiplying before dividing keeps the precision. With low 10 and middle 109, level 51 gives
    // 10 + 99 * 50 / 99 = 60. Both formulas give middle at level 100, so there is no jump.
    if (level <= 100) return low + (middle - low) * (level - 1) / 99;
    return middle + (high - middle) * (level - 100) / 900;
}

int MonsterData::GetExp(int paramId, int level) const {
    return level * exps[ParamIdToExpArrayIndex(paramId)] * Define::MONSTER_EXP_RATE / 100;
}

int MonsterData::RandomChoiceExpParamId(int level) const {
    Ints ids;
    // These ids run from Param::HP to Param::Love, so exps needs 13 entries. Parameters that give
    // no experience at this level are left out of the draw.
    for (int id = 10; id <= 22; id++)
        if (GetExp(id, level) > 0) ids.push_back(id);
    return Random::PickOr(ids, -1);
}

BaseData* MonsterData::GetDropData() const {
    if (dropDataType == DROP_DATA_TYPE_TREASURE) return Data::treasureData.Find(dropDataId);
    if (dropDataType == DROP_DATA_TYPE_MATERIAL) return Data::materialData.Find(dropDataId);
    return nullptr;
}

int MonsterData::GetMaxAddableSkillSlotNum(int rank) {
    // Ranks 1 to 4 give 1, 5 to 8 give 2 and 9 to 12 give 3. A rank outside 1 to 12, including 0,
    // gives 4.
    return rank >= 1 && rank <= 12 ? (rank + 3) / 4 : 4;
}

int MonsterData::GetItemNumToAddSkillSlot(int currentSlotNum) {
    constexpr int kLast = std::size(Define::MONSTER_SKILL_ADDITIONAL_ITEM_NUMS) - 1;
    // The first entry is the price with one slot; 0 slots also use it, and counts past the table
    // use the last entry.
    return Define::MONSTER_SKILL_ADDITIONAL_ITEM_NUMS[std::clamp(currentSlotNum - 1, 0, kLast)];
}

void MonsterData::Meet() {
    if (isUnfound()) Find(false);
}
void MonsterData::AddDefeatCount(int value) { AddSaturated(defeatCount_, value); }
void MonsterData::AddBuyCount(int value) { AddSaturated(buyCount_, value); }
void MonsterData::UpdateLastBuyDay() { lastBuyDay_ = AppData::GetDayNumber(); }

void MonsterData::AddStock(int value) {
    // Whatever exceeds maxStock() is dropped without notice to the caller.
    stock_ = std::min(stock_ + value, maxStock());
    if (isUnfound()) Find(true);
}
void MonsterData::SubStock(int value) { stock_ = std::max(stock_ - value, 0); }

}  // namespace game
