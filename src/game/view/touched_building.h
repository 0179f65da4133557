#pragma once
#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

Location TouchedCell(World& world, const Vector2D<int>& point);  // the ground at this point

// Finds the thing that the player has tapped in the world. All systems use these functions, so that
// a tap has only one meaning. People come first, then monsters …
Entity* TouchedCharacter(World& world, const Vector2D<int>& point);
// … then the building that is seen there, then whatever is on that cell. Null: there is a
// character, or no land.
Entity* TouchedBuilding(World& world, const Vector2D<int>& point);

// The frontmost building with a visible pixel at the point; null if there is none.
Entity* BuildingSeenAt(World& world, const Vector2D<int>& point);

// Whether a building in front of the cell hides this point of the view. Numbers and other marks of
// what is there are drawn after all buildings, so they ask before.
bool IsBehindBuilding(World& world, Location cell, Pos at);

}  // namespace game
