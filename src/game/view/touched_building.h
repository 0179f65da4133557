#pragma once
#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

// What the player means by a tap on the world. All systems ask here, so that one tap means one
// thing: first somebody who stands there, people before monsters …
Entity* TouchedCharacter(World& world, const Vector2D<int>& point);
// … then the building on that cell, or else the foremost one whose picture reaches up to there, or
// else the ground. Null: a character, or no land.
Entity* TouchedBuilding(World& world, const Vector2D<int>& point);

}  // namespace game
