/*
 * Marks an entity by its mere presence, with no fields and nothing to save.
 */
#pragma once
#include "game/game.h"

namespace game {

struct VisibleComponent {
    void Saved(auto&) {}
};

}  // namespace game
