#pragma once
#include <vector>

#include "base/coordinate.h"
#include "base/point.h"
#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class World;

// What edit modes draw onto the ground.
enum class CellMark { Outline = 0, Candidate = 5, First = 7, Free = 9, Blocked = 10 };
void DrawMark(morvo::Graphics& g, int x, int y, CellMark mark);

// What would be taken from the map: pulses.
void DrawPick(morvo::Graphics& g, World& world, const std::vector<Location>& cells, int frame);
// The land that a town has or would gain.
void DrawArea(morvo::Graphics& g, World& world, const Rect& area);

Pos ViewPoint(World& world, Location cell);   // in the world's picture
Pos PanelPoint(World& world, Location cell);  // on the screen, where its panels and buttons hang

}  // namespace game
