#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class World;

// For developers: what the world knows of its cells and small things, drawn onto them. `scale` is
// the size of cell markers in percent.
void DrawMapChipRectInfo(morvo::Graphics& g, World& world, int scale);
void DrawGatherableInfo(morvo::Graphics& g, World& world, int scale);
void DrawTerritoryInfo(morvo::Graphics& g, World& world, int scale);
void DrawMapModifyInfo(morvo::Graphics& g, World& world, int scale);
void DrawMapChipColorInfo(morvo::Graphics& g, World& world, int scale);
void DrawCellInfo(morvo::Graphics& g, World& world, int scale);
void DrawAreaInfo(morvo::Graphics& g, World& world, int scale);
void DrawQueueInfo(morvo::Graphics& g, World& world, int scale);
void DrawTriggerInfo(morvo::Graphics& g, World& world, int scale);

// A diamond about a point: filled, or its edge.
void DrawIsometricBox(morvo::Graphics& g, float x, float y, float w, float h);
void DrawIsometricRect(morvo::Graphics& g, float x, float y, float w, float h);

}  // namespace game
