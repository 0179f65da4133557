#pragma once
#include <string>

#include "game/data/base_data.h"
#include "game/game.h"

namespace game {
class Entity;
struct ItemData;

// So many of any record that can be owned: coins and goods that a town keeps, and what belongs to
// the realm.
struct Goods {
    BaseData* what = nullptr;  // null: nothing
    int num = 0;
};

// How many coins of that kind a gold coin is worth; −1: it is neither silver nor copper.
int GetPriceToExchangeForGoldCoin(const ItemData& coin);

namespace AppData {

int GetHeld(const Entity* town, const BaseData& what);
int GetRoom(const Entity* town, const BaseData& what);  // how many more find a place
// Whether the player says which town gets it: there are several, and room in one of them.
bool IsTownToChoose(const ItemData& item);

// Every shop sells, buys and swaps with this: the town gives the price and gets the goods, as many
// of them as find room. If none does or something is short, nothing moves and the answer says why.
std::string Trade(Entity* town, const Goods& price, const Goods& goods);

}  // namespace AppData
}  // namespace game
