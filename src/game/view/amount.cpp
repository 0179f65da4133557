/*
 * Draws stock counts and point prices, choosing the digit images by whether there is enough. A
 * single price is drawn together with its icon and hands back its width, which a row of prices
 * uses to place the next one. Where several prices share one anchor, their total width is measured
 * before the first is drawn.
 */
#include "game/view/amount.h"

#include <algorithm>
#include <array>

#include "game/common/number_text.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/costs.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kIconWidth = 14;  // icon of a point, with the space behind it

int DigitsOf(Digits digits, bool enough) {
    switch (digits) {
        case Digits::Light:
            return enough ? RESCOM_SEB_NUM_M_02 : RESCOM_SEB_NUM_SHORT;
        case Digits::Small:
            return enough ? RESCOM_SEB_NUM_S_01 : RESCOM_SEB_NUM_S_SHORT;
        default:
            return enough ? RESCOM_SEB_NUM_BLUE : RESCOM_SEB_NUM_RED;
    }
}

// The layout measures in blue digits even if the amount is then drawn in red, so it counts on both
// sets being equally wide.
int WidthOf(int64_t number) {
    return GetNumImageWidth(Sprites(), std::to_string(number), RESCOM_SEB_NUM_BLUE);
}

}  // namespace

int DrawAmount(Graphics& g, std::string_view number, bool enough, int x, int y,
               const AmountLook& look) {
    return DrawNumImage(g, number, DigitsOf(look.digits, enough), x, y, {.anchor = look.anchor});
}
int DrawAmount(Graphics& g, int64_t number, bool enough, int x, int y, const AmountLook& look) {
    return DrawAmount(g, std::to_string(number), enough, x, y, look);
}

int DrawItemStockAndNum(Graphics& g, int stock, int num, int x, int y, int anchor) {
    // A stock equal to the need is enough. With 12 of 30, both numbers and the slash get the
    // shortage digits.
    bool enough = stock >= num;
    AmountLook look{anchor, Digits::Small};
    int needWidth = GetNumImageWidth(Sprites(), std::to_string(num), RESCOM_SEB_NUM_S_01);
    int stockWidth = DrawAmount(g, AppData::LT("x<0>", stock), enough, x, y - 9, look);
    DrawAmount(g, num, enough, x + 1, y, look);
    int slashWidth = DrawAmount(g, "/", enough, x - needWidth, y, look);
    return std::max(stockWidth, needWidth + slashWidth);
}

int DrawPointCost(Graphics& g, int x, int y, int type, int cost, int anchor, int padding,
                  Entity* town) {
    return DrawNumImageWithHeader(g, RESCOM_SEB_POINTS, type, cost,
                                  DigitsOf(Digits::Normal, AppData::CheckPoint(type, cost, town)),
                                  x, y, anchor, 100, 0, padding);
}

void DrawPointCost(Graphics& g, int x, int y, std::span<const Cost> costs, int anchor) {
    constexpr int kRoomy = 2;  // amounts; with more, the numbers stand closer to their icons
    int width = 0, padding = costs.size() > kRoomy ? -2 : 0;
    for (const Cost& cost : costs) width += WidthOf(cost.Value) + kIconWidth + padding;
    int height = GetNumImageHeight(Sprites(), RESCOM_SEB_NUM_BLUE);
    auto [left, top] = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    // The anchor has been turned into a top left corner, so the prices run rightwards from there,
    // each moved on by the width just drawn.
    for (const Cost& cost : costs)
        left += DrawPointCost(g, left, top, cost.PointType, cost.Value, kTopLeft, padding);
}

void DrawChipCost(Graphics& g, int x, int y, int num, const MapChipData& chip, int anchor) {
    const FacilityData& facility = chip.facilityData();
    // Costs are per unit of the chip, not per cell: 8 cells of a 2×2 chip are 8 / 2 / 2 = 2 units.
    // Three cells give 0, which is raised to 1. A unit size of 0 counts as 1, which avoids a
    // division by zero.
    int units = std::max(num / std::max(chip.unitWidth, 1) / std::max(chip.unitHeight, 1), 1);
    int first = facility.GetFirstCost() * units, second = facility.GetSecondCost() * units;
    if (first < 1 && second < 1) return;
    if (facility.costTypeNum() == 1)
        return void(DrawPointCost(g, x, y, facility.GetFirstCostType(), first, anchor));
    // Both amounts side by side. The anchor applies to the pair.
    int half = (WidthOf(first) + WidthOf(second) + 33) / 2;
    // From here x is the middle of the pair. With a left anchor at 100 and a half of 40 it moves
    // to 140, so the prices span 100 to 180.
    if (anchor & Graphics::ANCHOR_LEFT) x += half;
    if (anchor & Graphics::ANCHOR_RIGHT) x -= half;
    // The horizontal flags are used up by the shift of x. A left flag kept here would clash with
    // the right anchor of the second price.
    int vertical =
        anchor & (Graphics::ANCHOR_TOP | Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM);
    DrawPointCost(g, x - half, y, facility.GetFirstCostType(), first, vertical);
    DrawPointCost(g, x + half, y, facility.GetSecondCostType(), second,
                  vertical | Graphics::ANCHOR_RIGHT);
}

}  // namespace game
