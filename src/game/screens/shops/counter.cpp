/*
 * Draws the parts that shop screens share and builds the receipts shown after a purchase. The
 * drawing functions keep no state of their own; DrawPurse looks up the current town of the main
 * world on each call. The receipts form a chain: the one for coins composes a text, the one for
 * goods adds a callback for the icon, and the basic one wraps both for the message belt.
 */
#include "game/screens/shops/counter.h"

#include "game/common/colors.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/traits.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/screens/open.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/parameter_diff.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
void DrawPurse(Graphics& g, std::string_view shop, const ItemData& coin) {
    constexpr int x = 140, y = 53, w = 78, h = 17;  // at the end of the board
    g.DrawString(shop, 72, 55, Graphics::ANCHOR_CENTER, AppData::ColorWhite);
    DrawBox(g, x, y, w, h, {AppData::Rgb(0xFF, 0xF1, 0xE2), AppData::Rgb(0xBF, 0xA1, 0x82)});
    const Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    // The result of the conversion is dereferenced, so `coin` has to be one of the coin items.
    DrawCoin(g, x + 10, y + h / 2, *ItemData::ItemDataToCoinType(coin));
    DrawNumImage(g, AppData::GetHeld(town, coin), RESCOM_SEB_NUM_M_02, x + w - 5, y + h / 2,
                 {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE});
}

// Goods that do not implement IThrow cannot carry the mark and count as not kept.
bool IsKept(const BaseData& goods) {
    auto* thing = dynamic_cast<const IThrow*>(&goods);
    return thing && thing->isThrowingLocked;
}

// The frames run against the coin types: Copper has frame 0 and the type one below it frame 1. A
// type above Copper would give a negative frame.
void DrawCoin(Graphics& g, int x, int y, int coinType, int scale) {
    DrawSprite(g, Sprites(), RESCOM_SEB_COINS, x, y,
               {.frame = ItemData::Copper - coinType, .scale = scale, .anchor = kMiddle});
}

void DrawDiamond(Graphics& g, int x, int y) {
    DrawSprite(g, Sprites(), RESCOM_SEB_COIN_MINI, x, y, {.anchor = kMiddle});
}

void DrawGoodsPopup(Graphics& g, int frame, const BaseData* goods, std::string_view question) {
    if (!goods) return DrawAssistPopup(g, frame, question);
    // Equipment leaves here with a popup of its own. Other goods must implement IName, because the
    // cast to a reference below throws std::bad_cast if they do not.
    if (auto* equip = dynamic_cast<const EquipData*>(goods))
        return DrawParameterDiffPopup(g, frame, nullptr, equip, nullptr);
    std::string_view explain;
    std::string name = Language::LT(dynamic_cast<const IName&>(*goods).name);
    if (auto* item = dynamic_cast<const ItemData*>(goods)) {
        explain = item->explain;
        // The picture is added if the bonus stands for exactly one parameter. With none or several
        // the name stays as it is.
        if (item->bonusCategory == ItemData::BONUS_CATEGORY_EXP_GET &&
            Param::GetMatchsParams(item->bonusType).size() == 1)
            name += fmt::format(" <pic={}>", Param::PicKeys[item->bonusType]);  // what it teaches
    } else if (auto* skill = dynamic_cast<const SkillData*>(goods))
        explain = skill->explain;
    else if (auto* chip = dynamic_cast<const MapChipData*>(goods))
        explain = chip->GetExplain();
    DrawAssistPopup(g, frame, fmt::format("{}<br>{}", name, Language::LT(explain)));
}

SubFormRef CreateReceipt(DrawContent drawIcon, std::string_view text) {
    // The text is copied because the belt draws after this function has returned, when the
    // characters behind the view may be gone.
    return CreateMessageBelt([drawIcon, text = std::string(text)](Graphics& g, int x, int y) {
        drawIcon(g, x + 38, y + 32);
        TextLayout::Draw(g, text, x + 67, y, 169, 64, AppData::ColorWhite, 4,
                         Graphics::ANCHOR_MIDDLE);
    });
}
SubFormRef CreateReceipt(const BaseData& goods, std::string_view text) {
    return CreateReceipt(
        [&goods](Graphics& g, int x, int y) { DrawGoodsIcon(g, x, y, goods, 200); }, text);
}

// Call this after the coins have been added, since the total is read here once. With 4 held before
// and 1 bought, the text names 1 and 5.
SubFormRef CreateCoinReceipt(const ItemData& coin, int num, const Entity* town) {
    return CreateReceipt(coin, Language::LT("<0>を<1>枚入手<br>計<2>枚になった", coin.name, num,
                                            AppData::GetHeld(town, coin)));
}

}  // namespace game
