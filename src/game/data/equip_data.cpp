/*
 * Computes how a piece of equipment grows, what its locks cost and what it gives its wearer.
 * Experience raises level_ up to maxLevel_; OpenLock then moves that limit to the next lock level.
 * Rank selects one of two sets of lock tables, and LockStep finds the common index into them.
 * Parameter values grow with the level and shrink for a wearer with weak affinity.
 */
#include "game/data/equip_data.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/exp_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/param.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"

namespace game {
namespace {

constexpr int kHighRank = 4;  // from this rank on locks cost more

}  // namespace

const char* EquipData::partName() const {
    if (category == CATEGORY_WEAPON) return "武器";
    switch (type) {
        case TYPE_SHIELD:
            return "盾";
        case TYPE_BODY:
            return "服";
        case TYPE_HEAD:
            return "頭部";
        case TYPE_ACCESSORY:
            return "アクセサリー";
        default:
            return "";
    }
}

// An unlockEquip of -1 means that there is no such equipment.
EquipData* EquipData::equipDataForUnlock() const {
    return unlockEquip == -1 ? nullptr : Data::equipData[unlockEquip];
}

// Levels beyond the experience table use its last row.
int EquipData::GetMaxExp(int level) const {
    return Data::expData.Get(std::min(level, Data::expData.size() - 1)).exp;
}

bool EquipData::AddExpAndLevelup(int add) {
    bool grown = false;
    // One gain can raise several levels: each pass pays for one level and carries the rest over.
    for (exp_ += add; exp_ >= maxExp() && level_ < maxLevel_; grown = true) {
        exp_ -= maxExp();
        level_++;
    }
    // Experience left over at a lock is lost.
    if (IsGrowLock()) exp_ = 0;
    return grown;
}

int EquipData::GetNextLockRestExp() const {
    if (IsGrowLock()) return 0;
    int rest = maxExp() - exp_;
    // With level_ 3 and maxLevel_ 5 this adds the whole of level 4 to what is left of level 3.
    for (int level = level_ + 1; level < maxLevel_; level++) rest += GetMaxExp(level);
    return rest;
}

std::span<const int> EquipData::lockLevels() const {
    if (rank >= kHighRank) return Define::EQUIP_LOCK_LEVEL;
    return Define::EQUIP_LOCK_LEVEL_UNDER_RANK_C;
}
std::span<const int> EquipData::lockCondValues() const {
    if (rank >= kHighRank) return Define::EQUIP_LOCK_COND_VALUE;
    return Define::EQUIP_LOCK_COND_VALUE_UNDER_RANK_C;
}
std::span<const int> EquipData::lockCoinOpens() const {
    if (rank >= kHighRank) return Define::EQUIP_LOCK_COIN_OPEN;
    return Define::EQUIP_LOCK_COIN_OPEN_UNDER_RANK_C;
}

// Gives the index of the first lock level that is not below the maximum level: 20 gives 2. The
// search leaves out the last entry, so higher values end at index 10 and never run past the cost
// tables. All lock tables therefore need the same length.
size_t EquipData::LockStep() const {
    auto levels = lockLevels();
    auto step = std::lower_bound(levels.begin(), levels.end() - 1, maxLevel());
    return size_t(step - levels.begin());
}

int EquipData::GetOpenEquipCost() const { return lockCondValues()[LockStep()]; }
int EquipData::GetOpenCoinCost() const {
    return AppData::DiscountCoinCost(lockCoinOpens()[LockStep()]);
}

// Changes only the limit; the caller handles the costs. upper_bound takes the next greater level:
// 5 becomes 10, and 99 becomes MAX_LEVEL.
void EquipData::OpenLock() {
    auto levels = lockLevels();
    auto next = std::upper_bound(levels.begin(), levels.end(), maxLevel_);
    maxLevel_ = next == levels.end() ? MAX_LEVEL : *next;
}

std::span<const int> EquipData::CategoryParamIds(int category) {
    using namespace Param;
    static constexpr int kFight[] = {HP, MP, Energy, Attack, Defense, Agility, Luck};
    static constexpr int kWork[] = {Intelligence, Dexterity, Gathering, Movement, Love};
    if (category == CATEGORY_ACCESSORY) return kWork;
    return kFight;
}

// The row holds the value at level 1 and the gain per level: 10 and 3 give 22 at level 5. A level
// below 1 stands for the current one, and a missing row gives 0.
int EquipData::GetParamValue(int paramId, int level) const {
    const Ints* row = GetParam(paramId);
    return row ? (*row)[0] + (*row)[1] * ((level < 1 ? level_ : level) - 1) : 0;
}

int EquipData::GetParamValue(const Entity* wearer, const EquipData& equip, int paramId, int level) {
    int value = equip.GetParamValue(paramId, level);
    if (!IsAlive(wearer) || !wearer->hasHuman()) return value;
    const JobData& job = Data::jobData.Get(wearer->human().jobId);
    if (job.GetAffinity(wearer, equip) != JobGroupData::EQUIPMENT_AFFINITY_WEAK) return value;
    // Weak affinity halves the value, but a positive one stays at least 1: 7 becomes 3, 1 stays 1.
    return value < 1 ? 0 : std::max(value / 2, 1);
}

int EquipData::GetTotalParamValue(const Entity* wearer) const {
    int total = 0;
    for (int id : CategoryParamIds(category)) total += GetParamValue(wearer, *this, id, 0);
    return total;
}

int EquipData::Diff(const EquipData* src, const EquipData* dst, int paramId, const Entity* wearer) {
    int from = src ? GetParamValue(wearer, *src, paramId, 0) : 0;
    int to = dst ? GetParamValue(wearer, *dst, paramId, 0) : 0;
    return dst ? to - from : from;
}

// Stock stays between 0 and maxStock(): extra pieces are dropped, and taking too many leaves 0.
void EquipData::AddStock(int num) { stock_ = std::min(stock_ + num, maxStock()); }
void EquipData::SubStock(int num) { stock_ = std::max(stock_ - num, 0); }

void EquipData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
    level_ = 1;
    // The first lock is at level 5 in both rank tables.
    maxLevel_ = lockLevels()[0];
    stock_ = 0;
}

}  // namespace game
