#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for shops and deliveries.
void PrepareShops(DebugForm& menu, const Keys& keys);  // everything is crafted, and there is money
std::string GiftChoice(DebugForm& menu);
void SendGift(DebugForm& menu, const Keys& keys);
void EarnDiamonds(DebugForm& menu, const Keys& keys);  // as if an offer had brought them
void TellSale(DebugForm& menu, const Keys& keys);      // … and more for a while

}  // namespace game
