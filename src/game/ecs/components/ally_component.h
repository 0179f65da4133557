#pragma once
#include "game/game.h"

namespace game {

// A monster that fights for the realm.
struct AllyComponent {
    void Saved(auto&) {}
};

}  // namespace game
