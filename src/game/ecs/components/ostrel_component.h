#pragma once
#include "game/game.h"

namespace game {

// The realm as a whole.
struct OstrelComponent {
    int peaceRate = 0;  // 10000 is all of the island

    void Saved(auto& io) { io(peaceRate); }
};

}  // namespace game
