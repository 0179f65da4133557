/*
 * Answers questions about a building by joining the record of its kind with what belongs to the
 * building itself: its town, its staff and the effects of its neighbours. The level functions
 * build on limitLevel, where 0 means that no limit applies. Neighbour effects are summed by
 * category and type, and the last functions apply these sums as percentages to values from the
 * record.
 */
#include "game/ecs/components/facility_component.h"

#include "base/list_util.h"
#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/parameter_component.h"
#include "game/town/town_system.h"

namespace game {
namespace {

using AroundEffect = FacilityData::AroundEffect;
constexpr int kAnyType = -1;  // for effects without a type

}  // namespace

FacilityData& FacilityComponent::GetData() const { return Data::facilityData.Get(dataId); }

int FacilityComponent::limitLevel() const {
    const Parameter* rank =
        IsAlive(belongTown) ? belongTown->parameter().Get(Param::Rank) : nullptr;
    return rank ? rank->value() : 0;  // not GetValue: stores must not add to it
}

int FacilityComponent::level() const {
    // A kind at level 7 counts as level 5 in a town of rank 5, and as level 7 without a living
    // town.
    int limit = limitLevel(), level = GetData().level;
    return limit ? std::min(level, limit) : level;
}

int FacilityComponent::maxLevel() const {
    int limit = limitLevel();
    return limit ? limit : TownSystem::GetMaxTownRank();
}

bool FacilityComponent::isReachedLimitLevel() const {
    int limit = limitLevel();
    return limit && GetData().level >= limit;
}

bool FacilityComponent::isUpgrading() const {
    if (Check(FLAG_UPGRADING)) return true;
    // The record speaks for the whole kind, so a town hall goes by its own flag alone.
    return GetData().type != MapChipData::CATEGORY_TOWN_HALL && GetData().isUpgrading;
}

bool FacilityComponent::Moves(const Entity& e) {
    const FacilityComponent* facility = e.findFacility();
    return facility && facility->moves;
}

bool FacilityComponent::isAvailable() const {
    return GetData().Check(FacilityData::FLAG_USE) && !isUseCountLocked();
}

EventData* FacilityComponent::hintEvent() const {
    return Data::eventData.Find(GetData().hintEvent);
}

int64_t FacilityComponent::remainingUpgradeTimeMillis() const {
    // Without a finish time of its own, the building uses the time in its record.
    if (upgradeFinishTimeMillis == 0) return GetData().remainingUpgradeTimeMillis();
    return std::max<int64_t>(upgradeFinishTimeMillis - AppData::GetTimeMillis(), 0);
}

int64_t FacilityComponent::remainingRecoveryTimeMillis() const {
    return recoveryFinishTimeMillis - AppData::GetTimeMillis();
}

int FacilityComponent::IndexOf(const Entity* staff) const {
    // Null or a destroyed person asks for a free post, so IsAssigned(nullptr) is true while there
    // is one.
    if (!IsAlive(staff)) return GetEmptyStaffIndex();
    return morvo::IndexOf(staffs, staff);
}

int FacilityComponent::GetEmptyStaffIndex() const {
    return morvo::IndexOf(staffs, true, &IsNullOrDestroyed);
}

int FacilityComponent::AssignStaff(Entity* staff) {
    int post = IndexOf(staff);
    // A person who already has a post keeps it, so a second call does not take up another.
    if (post == -1) post = GetEmptyStaffIndex();
    if (post != -1) staffs[post] = staff;
    return post;
}

int FacilityComponent::UnassignStaff(const Entity* staff) {
    // Searches directly, because IndexOf would turn a destroyed person into the first free post
    // and leave the person's own entry in place.
    int post = staff ? morvo::IndexOf(staffs, staff) : -1;
    if (post != -1) staffs[post] = nullptr;
    return post;
}

Entity* FacilityComponent::GetFirstStaff() const { return Search(staffs, &IsAlive); }

Entities FacilityComponent::EnumerateAssignedStaffs() const {
    Entities assigned;
    std::ranges::copy_if(staffs, std::back_inserter(assigned), &IsAlive);
    return assigned;
}

int FacilityComponent::GetAroundEffectValue(int category, int type) const {
    const auto& values = aroundEffects_.at(category).ValueTable;
    auto found = values.find(type);
    return found == values.end() ? 0 : found->second;
}

void FacilityComponent::AddAroundEffect(const AroundEffect& effect) {
    // A type without an entry starts at 0, so effects of several neighbours add up.
    aroundEffects_.at(effect.Category).ValueTable[effect.Type] += effect.Value;
}

void FacilityComponent::RemoveAroundEffect(const AroundEffect& effect) {
    auto& values = aroundEffects_.at(effect.Category).ValueTable;
    auto found = values.find(effect.Type);
    // The subtraction happens inside the test. From a sum of 8, removing 3 leaves 5, and removing
    // 5 more erases the entry, which then reads as 0 again.
    if (found != values.end() && (found->second -= effect.Value) < 1) values.erase(found);
}

int FacilityComponent::GetRecoveryRate(int paramId) const {
    int help = GetAroundEffectValue(AroundEffect::CategoryRecovery, kAnyType);
    // A rate of 20 with help of 50 becomes 20 × 150 / 100 = 30.
    return GetData().GetRecoveryRate(paramId) * (100 + help) / 100;
}

int FacilityComponent::GetBonusParamExp(int paramId) const {
    int help = GetAroundEffectValue(AroundEffect::CategoryExp, paramId);
    // Multiplied in 64 bits, because 30,000,000 × 150 would not fit into an int, although the
    // result, 45,000,000, does.
    return int(int64_t{GetData().GetBonusParamExp(paramId, limitLevel())} * (100 + help) / 100);
}

List<FacilityData::BonusParam> FacilityComponent::GetAvailableBonusParams() const {
    List<FacilityData::BonusParam> bonuses;
    // Row 0 stands for Param::HP and the following rows for the ids after it, so both must keep
    // the same order.
    for (int row = 0; row < int(GetData().bonusParameters.size()); row++)
        if (int value = GetBonusParamExp(Param::HP + row); value > 0)
            bonuses.push_back({Param::HP + row, value});
    return bonuses;
}

int FacilityComponent::GetAttackPriority() const {
    int hidden = GetAroundEffectValue(AroundEffect::CategoryTargetCost, kAnyType);
    // With 30 hidden, a priority of 50 becomes 70 × 50 / 100 = 35. From 100 on the result is 0,
    // never negative.
    return std::max(100 - hidden, 0) * GetData().attackPriority / 100;
}

}  // namespace game
