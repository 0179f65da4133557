#pragma once
#include <string>

#include "game/data/base_data.h"
#include "game/game.h"

namespace game {
class Entity;
class World;
struct ItemData;

// An amount of anything that the player can own: coins and goods of a town, or things of the realm.
struct Goods {
    BaseData* what = nullptr;  // null: nothing
    int num = 0;
};

// The number of silver or copper coins for one gold coin; −1: the coin is neither of them.
int GetPriceToExchangeForGoldCoin(const ItemData& coin);

namespace AppData {

int GetHeld(const Entity* town, const BaseData& what);
int GetRoom(const Entity* town, const BaseData& what);  // how many more fit in
// … of what a cart brings: a Param, and for goods a flag that they all have
bool HasRoomForCargo(const Entity* town, int type, int option);
// Whether the player has to choose the town that gets the item: there are several towns, and one of
// them has room.
bool IsTownToChoose(World& world, const ItemData& item);

// All shops use this to sell, buy and exchange. The town pays the price and gets as many of the
// goods as fit in. If nothing fits or the price cannot be paid, nothing changes and the result is
// the reason.
std::string Trade(Entity* town, const Goods& price, const Goods& goods);

}  // namespace AppData
}  // namespace game
