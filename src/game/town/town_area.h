#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace game {
class Entity;

// A piece of land that a town has gained or lost, and the building that it belongs to.
struct TownArea {
    morvo::Rect rect;
    Entity* centerChip = nullptr;
    Entity* town = nullptr;
};

}  // namespace game
