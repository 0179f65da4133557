#pragma once
#include <string>

#include "base/list.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

// Where the boards of plots that wait for something stand on the screen.
morvo::List<morvo::Rect> BoardsInView(World& world);
// The question before a plot goes: it names what goes with it.
std::string AskToClear(const Entity& land);

}  // namespace game
