#pragma once
#include <string>
#include <string_view>
#include "game/screens/screen_ref.h"

// Drawing functions that several shops use.
namespace game {
class BaseData;
struct ItemData;

// Below the panel of the town: the name of the shop, and the coins that the town has for it.
void DrawPurse(morvo::Graphics& g, std::string_view shop, const ItemData& coin);
void DrawCoin(morvo::Graphics& g, int x, int y, int coinType = 2, int scale = 100);
void DrawDiamond(morvo::Graphics& g, int x, int y);
// At the bottom of the screen: the name of the goods and their use. If `goods` is null: `question`.
void DrawGoodsPopup(morvo::Graphics& g, int frame, const BaseData* goods,
                    std::string_view question);
// A band across the screen with a picture of the things that the player has just bought.
SubFormRef CreateReceipt(DrawContent drawIcon, std::string_view text);
SubFormRef CreateReceipt(const BaseData& goods, std::string_view text);
// Whether the player has marked these goods as things to keep. Then shops ask before they take
// them.
bool IsKept(const BaseData& goods);
constexpr std::string_view kGivesKept = "取っておく物です。<br>手放しますか？";
// "Copper: 1 more, 26 now"
SubFormRef CreateCoinReceipt(const ItemData& coin, int num, const Entity* town);

}  // namespace game
