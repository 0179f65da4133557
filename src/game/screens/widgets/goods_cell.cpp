/*
 * Draws things of different types through one base class and finds the concrete type at run time.
 * DrawGoodsCell paints in layers: box, icon, name, new mark, number and finally the veil. Without
 * goods it stops after the box.
 */
#include "game/screens/widgets/goods_cell.h"

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

// The first matching cast decides, and an unknown type draws nothing. Equipment is drawn at twice
// the given scale, so 100 becomes 200.
void DrawGoodsIcon(Graphics& g, int x, int y, const BaseData& goods, int scale) {
    if (auto* item = dynamic_cast<const ItemData*>(&goods))
        DrawItemIcon(g, x, y, *item, kMiddle, scale);
    else if (auto* equip = dynamic_cast<const EquipData*>(&goods))
        DrawEquipIcon(g, x, y, *equip, kMiddle, 2 * scale);
    else if (auto* skill = dynamic_cast<const SkillData*>(&goods))
        DrawSkillIcon(g, x, y, *skill, kMiddle, scale);
    else if (auto* valuable = dynamic_cast<const ValuableData*>(&goods))
        DrawValuable(g, x, y, *valuable, kMiddle, scale);
    else if (auto* chip = dynamic_cast<const MapChipData*>(&goods))
        DrawMapChipIcon(g, x, y, *chip, kMiddle, scale);
}

void DrawGoodsCell(Graphics& g, int x, int y, const GoodsCell& cell) {
    constexpr int w = GoodsCell::kWidth, h = GoodsCell::kHeight;
    DrawSprite(g, Sprites(), RESCOM_SEB_SHOP_BOX, x, y);
    if (!cell.goods) return;
    DrawGoodsIcon(g, x + w / 2, y + 38, *cell.goods);
    // The name belongs to a separate interface, so goods that do not implement it get no text.
    if (auto* named = dynamic_cast<const IName*>(cell.goods)) {
        g.PushFont(8);
        DrawWalkingText(g, Language::LT(named->name),
                        {x + 1, y + 11, w - 2, cell.frame, AppData::ColorBrown, 11});
        g.PopFont();
    }
    // The two tests differ on purpose: -1 allows the mark but hides the number, while 0 shows "x0"
    // without a mark.
    if (cell.count != 0) DrawNewMark(g, x + 2, y + 23, *cell.goods, cell.frame);
    if (cell.count >= 0)
        DrawNumImage(g, AppData::LT("x<0>", cell.count), RESCOM_SEB_NUM_S_01, x + w - 3, y + h - 3,
                     {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM});
    // The veil has to come last to darken the number and the mark too.
    if (cell.veiled) Lib::FillAlpha(g, Graphics::BLACK, x, y, w, h, 96);
}

}  // namespace game
