#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <map>

#include "game/common/save_fields.h"
#include "game/data/facility_effects.h"
#include "game/ecs/entity.h"

namespace game {
struct EventData;
struct FacilityData;

// A working building: its record, its town, the people who work in it.
struct FacilityComponent {
    enum Flag : int {
        FLAG_LOCK = 1,
        FLAG_UPGRADING = 2,
        FLAG_RECOVERING = 4,
        FLAG_USE_COUNT_LOCK = 8,
    };
    struct AroundEffectCache {
        std::map<int, int> ValueTable;  // by type of effect
    };

    int dataId = 0;
    int64_t upgradeFinishTimeMillis = 0;   // town halls; others share the time of their record
    int64_t recoveryFinishTimeMillis = 0;  // mines
    Entity* belongTown = nullptr;          // null where it is independent
    Entity* parent = nullptr;              // the facility of which it is a part
    int flag = 0;
    Entities staffs;     // one place for each person, null where it is free
    bool moves = false;  // while it is carried elsewhere: whoever is busy there goes on
    // Rebuilt: what the neighbours do for it, by category.
    std::array<AroundEffectCache, 5> aroundEffects_;

    static bool Moves(const Entity& e);
    FacilityData& GetData() const;
    // The level belongs to the whole kind; here it goes no higher than the rank of the town.
    int limitLevel() const;  // that rank; 0 without a town
    int level() const;
    int maxLevel() const;
    bool isReachedLimitLevel() const;
    bool isIndependence() const { return !belongTown; }
    bool isUpgrading() const;
    bool isRecovering() const { return Check(FLAG_RECOVERING); }
    bool isUseCountLocked() const { return Check(FLAG_USE_COUNT_LOCK); }
    bool isAvailable() const;      // to the residents
    EventData* hintEvent() const;  // somebody has something to say about it
    int64_t remainingUpgradeTimeMillis() const;
    int remainingUpgradeTimeSeconds() const { return int(remainingUpgradeTimeMillis() / 1000); }
    int64_t remainingRecoveryTimeMillis() const;  // below 0 once it is over
    int remainingRecoveryTimeSeconds() const { return int(remainingRecoveryTimeMillis() / 1000); }

    bool Check(int bits) const { return flag & bits; }
    void FlagOn(int bits) { flag |= bits; }
    void FlagOff(int bits) { flag &= ~bits; }

    // Its posts. That of somebody who is gone is free again. Each answers the post, or −1.
    int IndexOf(const Entity* staff) const;
    int GetEmptyStaffIndex() const;
    int AssignStaff(Entity* staff);
    int UnassignStaff(const Entity* staff);
    void UnassignAllStaffs() { std::ranges::fill(staffs, nullptr); }
    bool HasEmptyStaffSlot() const { return GetEmptyStaffIndex() != -1; }
    bool IsAssigned(const Entity* staff) const { return IndexOf(staff) != -1; }
    Entity* GetFirstStaff() const;
    Entities EnumerateAssignedStaffs() const;
    int GetAssignedStaffsNum() const { return int(std::ranges::count_if(staffs, &IsAlive)); }
    bool AnyStaff() const { return GetFirstStaff(); }
    bool NotAnyStaff() const { return !AnyStaff(); }

    int GetAroundEffectValue(int category, int type) const;
    void AddAroundEffect(const FacilityAroundEffect& effect);
    void RemoveAroundEffect(const FacilityAroundEffect& effect);
    void ClearAroundEffects() { aroundEffects_ = {}; }

    // What it gives to its users, with the help of its neighbours.
    int GetRecoveryRate(int paramId) const;
    int GetBonusParamExp(int paramId) const;
    bool HasBonusParam(int paramId) const { return GetBonusParamExp(paramId) > 0; }
    List<FacilityBonusParam> GetAvailableBonusParams() const;
    int GetAttackPriority() const;  // how much raiders like it

    void Saved(auto& io) {
        io(Short(dataId), upgradeFinishTimeMillis, recoveryFinishTimeMillis, belongTown, parent,
           flag, staffs);
    }
};

}  // namespace game
