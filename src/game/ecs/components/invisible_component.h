#pragma once
#include "game/game.h"

namespace game {

// Takes part in everything but is not drawn.
struct InvisibleComponent {
    void Saved(auto&) {}
};

}  // namespace game
