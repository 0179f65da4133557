#pragma once
#include "game/game.h"

// How much of everything the player has, and how it becomes more or less. Points are materials of a
// town (a Param); where a town is left out, the current one is meant. What belongs to a town counts
// as 0 where there is none.
namespace game {
class Entity;
struct ItemData;
}  // namespace game
namespace game::AppData {

int GetPoint(int type, const Entity* town = nullptr);
int GetMaxPoint(int type, const Entity* town = nullptr);
bool CheckPoint(int type, int cost, const Entity* town = nullptr);
int AddPoint(int type, int value, Entity* town = nullptr);  // what did not fit
void SubPoint(int type, int value);  // of the current town: what lies in its stores goes first

// Diamonds
int GetCoin();
int GetMaxCoin();
int AddCoin(int add);  // the new balance
int SubCoin(int sub);
bool CheckCoin(int coin);

// Energy, which all towns share
int GetStamina();
int GetMaxStamina();
int AddStamina(int add);  // what did not fit
int SubStamina(int sub);  // what is left
bool CheckStamina(int stamina);

// Things. Some lie in a town, others belong to the realm, where the town does not matter.
int AddItem(Entity* town, ItemData& item, int num);  // what did not fit
bool SubItem(Entity* town, ItemData& item, int num);
int GetItemStock(const Entity* town, const ItemData& item);
bool CheckItem(const Entity* town, const ItemData& item, int num);
bool HasItem(const Entity* town, const ItemData& item);

// Gold, silver and copper, named by their items
bool CheckCoinDeposit(const Entity* town, const ItemData& coin, int value);
int GetCoinDeposit(const Entity* town, const ItemData& coin);
int AddCoinDeposit(Entity* town, const ItemData& coin, int value);  // what did not fit
bool SubCoinDeposit(Entity* town, const ItemData& coin, int value);

int AddTicket(int add);  // thanks of a friend: it comes in diamonds
int SubTicket(int sub);

// Tickets for a draw, by GachaType
ItemData* GetTicketData(int gachaType);  // null: it has none
int GetGachaTicketsNum(int gachaType);
bool CheckGachaTicket(int gachaType, int num);
bool UseGachaTicket(int gachaType, int num);
int SubGachaTicket(int gachaType, int sub);
int AddGachaTicket(int gachaType, int add);

}  // namespace game::AppData
