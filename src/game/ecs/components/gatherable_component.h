#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Can be picked up.
struct GatherableComponent {
    Entity* carrier = nullptr;  // who has reserved or taken it
    int lifeFrame = 0;

    bool Reserve(Entity* by);  // false if somebody else has
    void Saved(auto& io) { io(carrier, lifeFrame); }
};

}  // namespace game
