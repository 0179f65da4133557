#pragma once
#include "game/game.h"

namespace game {

// The player can also buy goods that shops in the towns have made. There is a tab for each kind of
// shop.
enum TownShopTab {
    TOWN_SHOP_TAB_ITEM,
    TOWN_SHOP_TAB_EQUIP,
    TOWN_SHOP_TAB_FURNITURE,
    TOWN_SHOP_TAB_SKILL,
    TOWN_SHOP_TAB_END,
};
bool IsThereTownShop(int tab);  // in any town

}  // namespace game
