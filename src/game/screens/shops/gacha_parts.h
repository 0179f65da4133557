#pragma once
#include <string>
#include <vector>

#include "game/data/gacha_prize.h"

namespace morvo {
class Graphics;
}
namespace game {

// What the screens of the lottery share.
constexpr GachaType GACHA_TYPES[] = {GachaType::Job, GachaType::Equip, GachaType::MapChip,
                                     GachaType::Item, GachaType::Friend};

BaseData& RecordOf(const GachaPrize& prize);
// A prize standing at x, y. Of people `index` makes every other one a woman.
void DrawGachaPrize(morvo::Graphics& g, const GachaPrize& prize, int x, int y, int frame,
                    int index = 0);
// How far apart they stand beside each other.
int GetGachaPrizeWidth(GachaType type);

// Prizes of rank S can be had: a balloon that comes and goes.
bool HasRankS(GachaType type, const std::vector<GachaPrize>& prizes);
void DrawGachaRankSFukidashi(morvo::Graphics& g, int x, int y, int frame);
// "<pic=money>400", or the ticket that pays for one draw
std::string GetGachaPriceText(GachaType type, int count);

}  // namespace game
