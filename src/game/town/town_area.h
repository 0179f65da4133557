#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace game {
class Entity;
class World;

// A piece of land that a town has gained or lost, and the building that it belongs to.
struct TownArea {
    morvo::Rect rect;
    Entity* centerChip = nullptr;
    Entity* town = nullptr;
};

// The land of a town changes by these alone, whatever has happened: a building that brings some has
// come, reaches further now, or is about to go. They tell all who go by it (DEVELOPERS.md).
void GainLand(Entity& town, Entity& by);
void LoseLand(Entity& town, Entity& by);
// No cloud stays over land that a town can reach: nobody could be sent there any more. What nobody
// has seen yet waits until its area opens.
void UncoverLand(World& world, const morvo::Rect& land);

}  // namespace game
