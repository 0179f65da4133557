#pragma once
#include <optional>

#include "base/list.h"
#include "base/rect.h"

namespace morvo {
class Graphics;
}

namespace game {
class Entity;
class World;

// The boards above plots that need a decision of the player.
void DrawLandBoards(morvo::Graphics& g, World& world);
// The place of the boards above a plot, or nothing if it needs no decision
std::optional<morvo::Rect> BoardAreaOf(const Entity& land);
morvo::List<morvo::Rect> BoardsInView(World& world);  // the same for all, in pixels of the screen
// Drawn above the small menu of a plot: the town, the house, and the owner.
void DrawLandHeader(morvo::Graphics& g, const Entity& land, int x, int y);

}  // namespace game
