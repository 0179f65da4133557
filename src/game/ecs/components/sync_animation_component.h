#pragma once
#include "game/game.h"

namespace game {

// Shows the same frame as all others with the same sprite.
struct SyncAnimationComponent {
    void Saved(auto&) {}
};

}  // namespace game
