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

// Marks that edit modes draw on the ground.
enum class CellMark { Outline = 0, Candidate = 5, First = 7, Free = 9, Blocked = 10 };
void DrawMark(morvo::Graphics& g, int x, int y, CellMark mark);

// A pulsing mark over things that would be removed from the map.
void DrawPick(morvo::Graphics& g, World& world, const std::vector<Location>& cells, int frame);
// The land that a town has or would gain.
void DrawArea(morvo::Graphics& g, World& world, const Rect& area);

Pos ViewPoint(World& world, Location cell);    // in pixels of the world
Pos GroundPoint(World& world, Location cell);  // … on a floor or a bridge, but under a building
// On the screen, for panels and buttons: below the cell, or above what is `tall` pixels high there
inline constexpr int kTall = 60;  // a building
Pos PanelPoint(World& world, Location cell, int tall = kTall, int gap = 0);
// For buttons that move or remove what stands there: below these cells, or above them at the lower
// edge of the view. `rise`: pixels of the picture above the cells
Pos ButtonPoint(World& world, const morvo::Rect& area, int rise = 0, int gap = 0);
inline constexpr int kBesideLine = 18;  // the gap that leaves room for a line to go on
int FreeBelowBars(int right);  // the first row under the bars at the top, for what ends at `right`

}  // namespace game
