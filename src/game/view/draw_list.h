#pragma once

#include <cstdint>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}

// The picture of a world: what its systems want to show is collected while it is updated and drawn
// from back to front when its form paints.
namespace game::AppData {

enum ZSortType { ZSOP_TYPE_DYNAMIC, ZSOP_TYPE_STATIC, ZSOP_TYPE_END };

// One layer of a sprite. −1 stands for what the sprite says itself.
struct ZSortObject {
    int res, seb;
    int x, y;   // of the drawing point, on the view
    int depth;  // the larger, the further in front
    int frame = 0, layer = 0;
    int imgRes = -1, img = -1;               // another picture
    int w = -1, h = -1;                      // drawn size
    int sx = -1, sy = -1, sw = -1, sh = -1;  // part of the picture
    int alpha =
        255;  // below 1000 strength alone; 1000 + strength mixes, 2000 + darkens, 3000 + lights
    int32_t color = -1;  // tint
    int angle = 0;       // about the drawing point
};
void InsertZSortObject(const ZSortObject& object, ZSortType type = ZSOP_TYPE_DYNAMIC);
// A number from the digits of a sprite set, and a gauge from its frame and filling (rate in
// percent).
void InsertZSortNum(int res, int seb, int x, int y, int depth, std::string_view text, int anchor);
void InsertZSortGauge(int res, int seb, int x, int y, int depth, int rate, bool horizontal = true);

// From back to front, what lies equally deep as it came. DrawZSortObjects needs it not.
void Zsort();
void Zsort(ZSortType type);

// Inside a section of the drawing context, which puts everything into its order.
void DrawZSortObjects(Graphics& g, ZSortType type, int baseDepthLayer = 0);
void ClearZSortObjects();
int GetMaxDepthLayer();  // of all that was drawn last; what comes above takes the next

}  // namespace game::AppData
