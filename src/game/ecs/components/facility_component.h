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

// A building in use: its record, its town, and its staff.
struct FacilityComponent {
    enum Flag : int {
        FLAG_LOCK = 1,
        FLAG_UPGRADING = 2,
        FLAG_RECOVERING = 4,
        FLAG_USE_COUNT_LOCK = 8,
    };
    struct AroundEffectCache {
        std::map<int, int> ValueTable;  // index: type of effect
    };

    int dataId = 0;
    int64_t upgradeFinishTimeMillis = 0;   // for town halls; others use the time in their record
    int64_t recoveryFinishTimeMillis = 0;  // mines
    Entity* belongTown = nullptr;          // null: it belongs to no town
    Entity* parent = nullptr;              // the facility that it is a part of
    int flag = 0;
    Entities staffs;     // one place for each person; null: free
    bool moves = false;  // it is being moved; its users go on
    // Rebuilt: effects of its neighbours, by category.
    std::array<AroundEffectCache, FacilityAroundEffect::CategoriesNum> aroundEffects_;

    static bool Moves(const Entity& e);
    FacilityData& GetData() const;
    // The level is that of the whole kind, but not higher than the rank of the building's town.
    int limitLevel() const;  // that rank; 0: no town
    int level() const;
    int maxLevel() const;
    bool isReachedLimitLevel() const;
    bool isIndependence() const { return !belongTown; }
    bool isUpgrading() const;
    bool isRecovering() const { return Check(FLAG_RECOVERING); }
    bool isUseCountLocked() const { return Check(FLAG_USE_COUNT_LOCK); }
    bool isAvailable() const;      // for residents
    EventData* hintEvent() const;  // somebody gives a hint about it
    int64_t remainingUpgradeTimeMillis() const;
    int remainingUpgradeTimeSeconds() const { return int(remainingUpgradeTimeMillis() / 1000); }
    int64_t remainingRecoveryTimeMillis() const;  // below 0: it is over
    int remainingRecoveryTimeSeconds() const { return int(remainingRecoveryTimeMillis() / 1000); }

    bool Check(int bits) const { return flag & bits; }
    void FlagOn(int bits) { flag |= bits; }
    void FlagOff(int bits) { flag &= ~bits; }

    // Posts for staff. If a person no longer exists, the post is free. The functions return the
    // index of the post, or −1.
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

    // Effects on its users, including the effects of its neighbours.
    int GetRecoveryRate(int paramId) const;
    int GetBonusParamExp(int paramId) const;
    bool HasBonusParam(int paramId) const { return GetBonusParamExp(paramId) > 0; }
    List<FacilityBonusParam> GetAvailableBonusParams() const;
    int GetAttackPriority() const;  // raiders prefer higher values

    void Saved(auto& io) {
        io(Short(dataId), upgradeFinishTimeMillis, recoveryFinishTimeMillis, belongTown, parent,
           flag, staffs);
    }
};

}  // namespace game
