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

}  // namespace game
