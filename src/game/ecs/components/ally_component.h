#pragma once
#include "game/game.h"

namespace game {

// Fights for the realm.
struct AllyComponent {
    void Saved(auto&) {}
};

}  // namespace game
