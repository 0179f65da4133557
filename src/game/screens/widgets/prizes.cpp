/*
 * Finds the record behind a prize by its table and id, then lets the class of that record decide
 * on name and picture. A new kind of prize needs a branch in DrawPrize only if the goods icon does
 * not suit it.
 */
#include "game/screens/widgets/prizes.h"

#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/treasure_info.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/view/figures.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

static const BaseData* FindRecord(const TreasureInfo& prize) {
    const BaseTable* table = Data::GetData(prize.DataType);
    return table ? table->Find(prize.DataId) : nullptr;
}

std::string GetTresureName(const TreasureInfo& prize) {
    // The cast of a null pointer is null too, so a missing record and one without a name both give
    // an empty text.
    auto* named = dynamic_cast<const IName*>(FindRecord(prize));
    return named ? Language::LT(named->name) : "";
}

void DrawPrize(Graphics& g, int x, int y, const TreasureInfo& prize) {
    const BaseData* goods = FindRecord(prize);
    if (!goods) return;
    if (auto* job = dynamic_cast<const JobData*>(goods)) {
        DrawHuman(g, *job, 0, x - 8, y + 13);
        DrawHuman(g, *job, 1, x + 8, y + 13);
    } else if (auto* item = dynamic_cast<const ItemData*>(goods);
               item && (item->category == ItemData::CATEGORY_DIA ||
                        item->category == ItemData::CATEGORY_POINT)) {
        // The picture keys are counted from TYPE_DIA, so that type has index 0 and the next one
        // index 1.
        g.DrawString2(fmt::format("<pic={}>", Param::PicKeys[item->type - ItemData::TYPE_DIA]), x,
                      y, kMiddle);
    } else {
        DrawGoodsIcon(g, x, y, *goods);
    }
}

}  // namespace game
