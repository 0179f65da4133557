#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
struct MapChipData;

// Draws a building, road or piece of furniture as it looks on the map, with its front cell at x, y.
// `dir` is its direction. Details are walls and the contents of a warehouse.
void DrawScaledChipModel(morvo::Graphics& g, const MapChipData& model, int x, int y,
                         int scale = 100, int dir = 0, bool drawsDetail = true);

// The scale at which the building fits into a picture as wide as a window. An airship is too high.
int ScaleForWindow(const MapChipData& model);

// … as large as the area allows, at its lower edge.
void DrawFittingChipModel(morvo::Graphics& g, const MapChipData& model, const morvo::Rect& area);

}  // namespace game
