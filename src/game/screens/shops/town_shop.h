#pragma once
#include "game/game.h"

namespace game {

// What the towns' own shops have made is for sale to the ruler, too, by the kind of shop.
enum TownShopTab {
    TOWN_SHOP_TAB_ITEM,
    TOWN_SHOP_TAB_EQUIP,
    TOWN_SHOP_TAB_FURNITURE,
    TOWN_SHOP_TAB_SKILL,
    TOWN_SHOP_TAB_END,
};
bool IsThereTownShop(int tab);  // in any town

}  // namespace game
