/*
 * Lays out a shop row from its right edge inwards, so that the count and the prices take the width
 * they need and the name gets what is left.
 */
#include "game/screens/widgets/shop_row.h"

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/view/amount.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {

void DrawShopRow(Graphics& g, int x, int y, const ShopRow& row) {
    using AppData::Rgb;
    constexpr int kCell = 46, kPriceHeight = 16;
    int right = x + row.width - 6;
    DrawBox(g, x, y, row.width, ShopRow::kHeight - 2,
            {Rgb(0xA8, 0x6F, 0x48), Rgb(0xF3, 0xED, 0xDA)});
    DrawBox(g, x + 2, y + 2, kCell, ShopRow::kHeight - 6,
            {Rgb(0xCF, 0x9D, 0x60), Rgb(0xEB, 0xCA, 0x8E)});
    if (row.drawGoods) row.drawGoods(g, x + 2 + kCell / 2, y + ShopRow::kHeight / 2 - 1);

    int left = x + kCell + 8, nameEnd = right;
    // The returned width of the count shortens the name. In a row of 208 pixels the name has 202 −
    // 54 = 148; a count of 20 pixels leaves 128.
    if (row.owned >= 0)
        nameEnd -= DrawNumImage(g, AppData::LT("x<0>", row.owned), RESCOM_SEB_NUM_BLUE, right,
                                y + 6, {.anchor = Graphics::ANCHOR_RIGHT});
    g.SetColor(AppData::ColorBrown);
    g.DrawText(row.name, left, y + 5, nameEnd - left, kTopLeft);
    if (!row.note.empty()) {
        g.PushFont(10);
        TextLayout::Draw(g, row.note, left, y + 19, right - left, 26, Rgb(0x7A, 0x4A, 0x42), 2,
                         kTopLeft);
        g.PopFont();
    }
    int at = right;
    // Runs backwards because the last price stands at the right edge; the prices still read in the
    // order of the vector. An amount 30 pixels wide takes 30 + 16 with its icon, and after the gap
    // of 6 the next one ends at right − 52.
    for (auto price = row.prices.rbegin(); price != row.prices.rend(); ++price) {
        at -= DrawAmount(g, price->amount, price->enough, at, y + 33,
                         {.anchor = Graphics::ANCHOR_RIGHT}) +
              kPriceHeight;
        price->drawIcon(g, at + kPriceHeight / 2 - 2, y + 38);
        at -= 6;
    }
    if (row.veiled) Lib::FillAlpha(g, Graphics::BLACK, x, y, row.width, ShopRow::kHeight - 2, 96);
}

}  // namespace game
