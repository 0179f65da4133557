#pragma once

#include <cstdint>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}

// The list of things to draw for a world. Systems fill it during the update. When the form paints,
// they are drawn from back to front.
namespace game::AppData {

enum ZSortType { ZSOP_TYPE_DYNAMIC, ZSOP_TYPE_STATIC, ZSOP_TYPE_END };

// One layer of a sprite. −1 means the value of the sprite itself.
struct ZSortObject {
    int res, seb;
    int x, y;   // position of the drawing point in the view
    int depth;  // larger values are nearer to the viewer
    int frame = 0, layer = 0;
    int imgRes = -1, img = -1;               // another picture
    int w = -1, h = -1;                      // drawn size
    int sx = -1, sy = -1, sw = -1, sh = -1;  // part of the picture
    int alpha = 255;  // below 1000: opacity; 1000 + strength: mix, 2000 +: darken, 3000 +: lighten
    int32_t color = -1;  // tint
    int angle = 0;       // turned around the drawing point
};
void InsertZSortObject(const ZSortObject& object, ZSortType type = ZSOP_TYPE_DYNAMIC);
// A number made of digit sprites, and a gauge made of a frame and a filling (rate in percent).
void InsertZSortNum(int res, int seb, int x, int y, int depth, std::string_view text, int anchor);
void InsertZSortGauge(int res, int seb, int x, int y, int depth, int rate, bool horizontal = true);

// Sorts from back to front; equal depths keep their order. DrawZSortObjects does not need this.
void Zsort();
void Zsort(ZSortType type);

// Call it inside a section of the drawing context, which sorts everything.
void DrawZSortObjects(Graphics& g, ZSortType type, int baseDepthLayer = 0);
void ClearZSortObjects();
int GetMaxDepthLayer();  // highest layer of the last drawing; later things use the next one

}  // namespace game::AppData
