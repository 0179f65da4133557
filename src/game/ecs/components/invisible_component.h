#pragma once
#include "game/game.h"

namespace game {

// The entity is not drawn, but everything else works.
struct InvisibleComponent {
    void Saved(auto&) {}
};

}  // namespace game
