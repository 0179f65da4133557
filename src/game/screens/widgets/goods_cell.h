#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class BaseData;

// A cell for whatever can be owned: its icon, its name and how many there are. Drawing a new one
// counts as having seen it; what the player has none of is not new yet.
struct GoodsCell {
    static constexpr int kWidth = 54, kHeight = 56;

    BaseData* goods = nullptr;  // an item, equipment, a skill, a treasure or a map chip
    int count = -1;             // −1: none is shown
    bool veiled = false;        // not to be had now
    int frame = 0;              // of the "new" mark
};
void DrawGoodsCell(morvo::Graphics& g, int x, int y, const GoodsCell& cell);
// The icon alone, in the middle of x, y.
void DrawGoodsIcon(morvo::Graphics& g, int x, int y, const BaseData& goods, int scale = 100);

}  // namespace game
