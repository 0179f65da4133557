#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for shops and deliveries.
void PrepareShops(DebugForm& menu, const Keys& keys);  // all goods are known, and there is money
std::string GiftChoice(DebugForm& menu);
void SendGift(DebugForm& menu, const Keys& keys);
void EarnDiamonds(DebugForm& menu, const Keys& keys);  // like the reward of an offer
void TellSale(DebugForm& menu, const Keys& keys);  // … and announces larger rewards for a while

}  // namespace game
