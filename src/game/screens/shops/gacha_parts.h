#pragma once
#include <string>
#include <vector>

#include "game/data/gacha_prize.h"

namespace morvo {
class Graphics;
}
namespace game {

// Functions that several lottery screens use.
constexpr GachaType GACHA_TYPES[] = {GachaType::Job, GachaType::Equip, GachaType::MapChip,
                                     GachaType::Item, GachaType::Friend};

BaseData& RecordOf(const GachaPrize& prize);
// Draws a prize with its feet at x, y. For people an odd or even `index` decides between man and
// woman.
void DrawGachaPrize(morvo::Graphics& g, const GachaPrize& prize, int x, int y, int frame,
                    int index = 0);
// The distance between two prizes in a row.
int GetGachaPrizeWidth(GachaType type);

// Draws a balloon from time to time that tells that there are prizes of rank S.
bool HasRankS(GachaType type, const std::vector<GachaPrize>& prizes);
void DrawGachaRankSFukidashi(morvo::Graphics& g, int x, int y, int frame);
// "<pic=money>400", or the ticket if the player has one
std::string GetGachaPriceText(GachaType type, int count);

}  // namespace game
