#pragma once
#include <deque>

#include "base/ordered_set.h"
#include "game/game.h"

namespace game {
class Entity;

// The opponents of a monster on the map, and the one that it will attack next.
struct BattleComponent {
    OrderedSet<Entity*> opponents;
    std::deque<Entity*> opponentQueue;

    void Saved(auto& io) { io(opponents, opponentQueue); }
};

}  // namespace game
