#pragma once
#include "game/game.h"

namespace game {

// Shows the same frame as all others of its sprite set.
struct SyncAnimationComponent {
    void Saved(auto&) {}
};

}  // namespace game
