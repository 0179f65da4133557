#pragma once
#include <array>
#include <cstdint>
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/save_fields.h"

namespace game {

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
    Entities staffs;  // one place for each person, null where it is free
    // Rebuilt: what the neighbours do for it, by category.
    std::array<AroundEffectCache, 5> aroundEffects_;

    int limitLevel() const;  // the rank of its town; 0 without one
    bool Check(int bits) const { return flag & bits; }
    void FlagOn(int bits) { flag |= bits; }
    void FlagOff(int bits) { flag &= ~bits; }
    void Saved(auto& io) {
        io(Short(dataId), upgradeFinishTimeMillis, recoveryFinishTimeMillis, belongTown, parent,
           flag, staffs);
    }
};

}  // namespace game
