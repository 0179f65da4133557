/*
 * Draws a prize, the rank S balloon and the price of a draw in the same way for each lottery
 * screen that calls these functions. Nothing is kept between calls: animation comes from the frame
 * number the caller passes in, and the price text looks at the player's tickets each time it is
 * made.
 */
#include "game/screens/shops/gacha_parts.h"

#include <algorithm>

#include "game/common/colors.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/holdings.h"
#include "game/progress/define.h"
#include "game/progress/gacha_system.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/view/figures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

BaseData& RecordOf(const GachaPrize& prize) {
    return Data::GetData(prize.DataType)->Get(prize.DataId);
}

void DrawGachaPrize(Graphics& g, const GachaPrize& prize, int x, int y, int frame, int index) {
    // The model gets a box centred on x that reaches from y - 40 to y + 4, so its base lies
    // slightly below the line on which people stand.
    constexpr int kChipWidth = 56, kChipHeight = 44;
    const BaseData& record = RecordOf(prize);
    if (auto* job = dynamic_cast<const JobData*>(&record))
        DrawHuman(g, *job, index % 2, x, y, {.seb = Pose::STANDS, .dir = 2, .frame = frame});
    else if (auto* chip = dynamic_cast<const MapChipData*>(&record))
        DrawFittingChipModel(g, *chip,
                             {x - kChipWidth / 2, y - kChipHeight + 4, kChipWidth, kChipHeight});
    else
        DrawGoodsIcon(g, x, y - 12, record);
}

// Must leave room for what DrawGachaPrize draws: the 60 for map chips holds the 56 wide box with 4
// to spare.
int GetGachaPrizeWidth(GachaType type) {
    switch (type) {
        case GachaType::MapChip:
            return 60;
        case GachaType::Item:
        case GachaType::Friend:
            return 36;
        default:
            return 26;
    }
}

bool HasRankS(GachaType type, const std::vector<GachaPrize>& prizes) {
    return type != GachaType::Friend && std::ranges::any_of(prizes, [](const GachaPrize& prize) {
               return prize.Rank == GachaPrize::RANK_S;
           });
}

void DrawGachaRankSFukidashi(Graphics& g, int x, int y, int frame) {
    // Shown for 40 frames, then hidden for 40: frames 0 to 39 draw and 40 to 79 return here.
    if (frame / 40 % 2 == 1) return;
    // Bobs by one pixel every 10 frames, so frames 10 to 19 are one lower than 0 to 9.
    y += frame / 10 % 2;
    DrawSprite(g, Sprites(), RESCOM_SEB_GACHA_RANK_S, x, y);
    g.PushFont(8);
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold("S級出現中", x + 27, y + 10, AppData::ColorBlack, kMiddle);
    g.PopFont();
}

std::string GetGachaPriceText(GachaType type, int count) {
    // A single friend draw shows the ticket price even if the player has none, since that lottery
    // has no coin price to fall back on.
    if (count == GachaSystem::One &&
        (type == GachaType::Friend ||
         AppData::CheckGachaTicket(int(type), Define::GACHA_TICKET_COST)))
        return fmt::format("<pic=ticket{}>{}", int(type), Define::GACHA_TICKET_COST);
    return fmt::format("<pic=money>{}", GachaSystem::GetCoinCost(type, count));
}

}  // namespace game
