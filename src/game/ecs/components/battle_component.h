#pragma once
#include <deque>

#include "base/ordered_set.h"
#include "game/game.h"

namespace game {
class Entity;

// Who fights a monster on the map, and whom it turns to next.
struct BattleComponent {
    OrderedSet<Entity*> opponents;
    std::deque<Entity*> opponentQueue;

    void Saved(auto& io) { io(opponents, opponentQueue); }
};

}  // namespace game
