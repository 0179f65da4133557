#pragma once
#include "game/game.h"

// The amounts of everything that the player has, and functions to change them. Points are materials
// of a town (a Param). Without a `town` the current one is used. If there is no town, the amounts
// of its things are 0.
namespace game {
class Entity;
struct ItemData;
}  // namespace game
namespace game::AppData {

int GetPoint(int type, const Entity* town = nullptr);
int GetMaxPoint(int type, const Entity* town = nullptr);
bool CheckPoint(int type, int cost, const Entity* town = nullptr);
int AddPoint(int type, int value, Entity* town = nullptr);  // returns what did not fit
void SubPoint(int type, int value);  // of the current town; its stores pay first

// Diamonds
int GetCoin();
int GetMaxCoin();
int AddCoin(int add);  // the new balance
int SubCoin(int sub);
bool CheckCoin(int coin);

// Energy, shared by all towns
int GetStamina();
int GetMaxStamina();
int AddStamina(int add);  // returns what did not fit
int SubStamina(int sub);  // returns what is left
bool CheckStamina(int stamina);

// Items. Some are stored in a town, others belong to the realm; then `town` has no meaning.
int AddItem(Entity* town, ItemData& item, int num);  // returns what did not fit
bool SubItem(Entity* town, ItemData& item, int num);
int GetItemStock(const Entity* town, const ItemData& item);
bool CheckItem(const Entity* town, const ItemData& item, int num);
bool HasItem(const Entity* town, const ItemData& item);

// Gold, silver and copper coins, given by their items
bool CheckCoinDeposit(const Entity* town, const ItemData& coin, int value);
int GetCoinDeposit(const Entity* town, const ItemData& coin);
int AddCoinDeposit(Entity* town, const ItemData& coin, int value);  // returns what did not fit
bool SubCoinDeposit(Entity* town, const ItemData& coin, int value);

int AddTicket(int add);  // thanks from a friend, paid in diamonds
int SubTicket(int sub);

// Tickets for a draw, by GachaType
ItemData* GetTicketData(int gachaType);  // null: it has none
int GetGachaTicketsNum(int gachaType);
bool CheckGachaTicket(int gachaType, int num);
bool UseGachaTicket(int gachaType, int num);
int SubGachaTicket(int gachaType, int sub);
int AddGachaTicket(int gachaType, int add);

}  // namespace game::AppData
