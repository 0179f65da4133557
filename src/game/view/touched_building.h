#pragma once
#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

// What the player means by a tap on the town: whoever stands there, residents before monsters …
Entity* TouchedCharacter(World& world, const Vector2D<int>& point);
// … then the building on that cell, or else the foremost one whose picture reaches up to there.
// Null: neither.
Entity* TouchedBuilding(World& world, const Vector2D<int>& point);

}  // namespace game
