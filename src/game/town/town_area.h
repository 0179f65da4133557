#pragma once
#include "base/coordinate.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

// A piece of land that a town has gained or lost, and the building that brought it.
struct TownArea {
    morvo::Rect rect;
    Entity* centerChip = nullptr;
    Entity* town = nullptr;
};

// Only these functions change the land of a town. They are called when a building that brings land
// is finished, extends its reach, or is about to be removed. They send the events for it
// (DEVELOPERS.md).
void GainLand(Entity& town, Entity& by);
void LoseLand(Entity& town, Entity& by);
// Removes the clouds over land that a town can reach, because nobody could be sent there to remove
// them later. In areas that are still closed the clouds stay until the area opens.
void UncoverLand(World& world, const morvo::Rect& land);
// The town on whose land a building stands with at least one of its cells, or would stand after
// this step. Null: there is none.
Entity* TownUnder(const Entity& building, morvo::Location step = {});

}  // namespace game
