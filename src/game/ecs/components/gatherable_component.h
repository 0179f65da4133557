#pragma once
#include "game/ecs/entity.h"

namespace game {

// Can be picked up.
struct GatherableComponent {
    Entity* carrier = nullptr;  // who has reserved or taken it
    int lifeFrame = 0;

    bool isFree() const { return !IsAlive(carrier); }
    bool Reserve(Entity* by) { return isFree() && (carrier = by, true); }
    void Saved(auto& io) { io(carrier, lifeFrame); }
};

}  // namespace game
