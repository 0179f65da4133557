#pragma once
#include "game/game.h"

namespace game {

// The realm as a whole.
struct OstrelComponent {
    int peaceRate = 0;  // 10000: the whole island

    void Saved(auto& io) { io(peaceRate); }
};

}  // namespace game
