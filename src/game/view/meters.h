#pragma once

#include "game/game.h"

namespace morvo {
class Graphics;
class ResourceManager;
}  // namespace morvo

namespace game::AppData {

// Meters are sprites: layer 0 is the frame, layer 1 the filling, layer 2 covers an empty meter.
// `ratio` is in percent.
enum { METER_LEFT = 1, METER_RIGHT = 4 };
void DrawHorizontalMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y,
                         int ratio, int frame = 0, int from = METER_LEFT);
void DrawHorizontalMeter(Graphics& g, int sebId, int x, int y, int ratio, int frame = 0,
                         int from = METER_LEFT);
void DrawHorizontalRedZoneMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y,
                                int ratio, int redZoneRatio);
void DrawVerticalMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y, int ratio,
                       int frame = 0);

// For a list of `max` lines. `numView` lines are visible, starting at `pos`.
void DrawScrollBar(Graphics& g, int x, int y, int width, int height, int max, int numView, int pos,
                   int alpha, bool alwaysShow);
void DrawHorizontalScrollBar(Graphics& g, int x, int y, int width, int height, int max, int numView,
                             int pos, int alpha, bool alwaysShow);

}  // namespace game::AppData
