#pragma once
#include "game/common/time_units.h"
#include "game/data/define.h"
#include "game/ecs/entity.h"

namespace game {

// A thing that people can pick up.
struct GatherableComponent {
    Entity* carrier = nullptr;  // has reserved or taken it
    // Updates until it disappears from the ground
    int lifeFrame = Lib::SecToFrame(Define::DROP_LIFE_TIME_SECOND);

    bool isFree() const { return !IsAlive(carrier); }
    bool isBusy() const { return IsAlive(carrier); }
    bool Reserve(Entity* by) { return isFree() && (carrier = by, true); }
    void Cancel(const Entity* by) {  // null: any carrier
        if (!IsAlive(by) || by == carrier) carrier = nullptr;
    }
    void Saved(auto& io) { io(carrier, lifeFrame); }
};

}  // namespace game
