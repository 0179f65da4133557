#pragma once
#include <string>
#include <string_view>
#include "game/screens/screen_ref.h"

// What the shops have in common.
namespace game {
class BaseData;
struct ItemData;

// Below the panel of the town: which shop this is, and what the town can pay with there.
void DrawPurse(morvo::Graphics& g, std::string_view shop, const ItemData& coin);
void DrawCoin(morvo::Graphics& g, int x, int y, int coinType = 2, int scale = 100);
void DrawDiamond(morvo::Graphics& g, int x, int y);
// At the bottom of the screen: the name of goods and what they are good for. Null: `question`.
void DrawGoodsPopup(morvo::Graphics& g, int frame, const BaseData* goods,
                    std::string_view question);
// A belt across the screen: a picture, and what the player has got for his money.
SubFormRef CreateReceipt(DrawContent drawIcon, std::string_view text);
SubFormRef CreateReceipt(const BaseData& goods, std::string_view text);
// "Copper: 1 more, 26 now"
SubFormRef CreateCoinReceipt(const ItemData& coin, int num, const Entity* town);

}  // namespace game
