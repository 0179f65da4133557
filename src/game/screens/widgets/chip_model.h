#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
struct MapChipData;

// A building, road or piece of furniture as it stands on the map, its front cell at x, y. `dir` is
// the way it faces; details are walls and what a warehouse holds.
void DrawScaledChipModel(morvo::Graphics& g, const MapChipData& model, int x, int y,
                         int scale = 100, int dir = 0, bool drawsDetail = true);

// … as large as there is room for it, standing in the area.
void DrawFittingChipModel(morvo::Graphics& g, const MapChipData& model, const morvo::Rect& area);

}  // namespace game
