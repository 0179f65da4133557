#pragma once
#include "base/list.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {
class World;

// Where the boards of plots that wait for something stand on the screen.
morvo::List<morvo::Rect> BoardsInView(World& world);

}  // namespace game
