#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class BaseData;

// A cell for anything that the player can own: icon, name and number. When a new thing has been
// drawn, it no longer counts as new. Things that the player has none of are not marked as new.
struct GoodsCell {
    static constexpr int kWidth = 54, kHeight = 56;

    BaseData* goods = nullptr;  // an item, equipment, a skill, a treasure or a map chip
    int count = -1;             // −1: not shown
    bool veiled = false;        // not available now
    int frame = 0;              // animation of the mark "new"
};
void DrawGoodsCell(morvo::Graphics& g, int x, int y, const GoodsCell& cell);
// Only the icon, centred at x, y.
void DrawGoodsIcon(morvo::Graphics& g, int x, int y, const BaseData& goods, int scale = 100);

}  // namespace game
