/*
 * One place to ask for, add and take what the player owns: coins, energy, town points, items, coin
 * deposits and tickets. Most functions pass the call on to the system or singleton that keeps the
 * amount, always in the main world. The return values differ: adding points gives the rest that
 * did not fit, while adding or taking coins gives the new balance. Taking points or gacha tickets
 * reports no failure, so callers have to check the amount first.
 */
#include "game/economy/holdings.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/data_cache.h"
#include "game/data/gacha_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/item_system.h"
#include "game/economy/my_coin.h"
#include "game/economy/stamina_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"

namespace game::AppData {
namespace {

World& Realm() { return Worlds::Instance().Main; }
template <class T>
T& System() {
    return Realm().system<T>();
}

// The entity that has the parameter: the realm for energy, a town for all other points.
const Entity* OwnerOf(int type, const Entity* town) {
    // Asked before the town, so a town that is passed along has no effect on energy.
    if (type == Param::Stamina) return Realm().ostrelEntity();
    if (town) return town;
    // Looked up with findSystem, which may give null; reading an amount then yields 0 instead of
    // failing.
    auto* towns = Realm().findSystem<TownSystem>();
    return towns ? towns->currentTown() : nullptr;
}

// Other open screens also show these amounts, so they are drawn again.
void ShowChange() {
    if (!IsTopFormGame()) FormManager::GetInstance().DrawAllForms();
}

}  // namespace

// Coins are not a parameter of an entity and are read from MyCoin. A negative type, a missing
// owner and one that is no longer alive all give 0, so a check for a positive cost fails.
int GetPoint(int type, const Entity* town) {
    if (type == Param::Coin) return GetCoin();
    const Entity* owner = type < 0 ? nullptr : OwnerOf(type, town);
    return IsAlive(owner) ? owner->parameter().GetValueOrDefault(type, 0) : 0;
}
int GetMaxPoint(int type, const Entity* town) {
    if (type == Param::Coin) return GetMaxCoin();
    const Entity* owner = type < 0 ? nullptr : OwnerOf(type, town);
    return IsAlive(owner) ? owner->parameter().GetMaxValueOrDefault(type, 0) : 0;
}
bool CheckPoint(int type, int cost, const Entity* town) { return GetPoint(type, town) >= cost; }

// Returns the part that found no room. Coins report 0 here, whatever MyCoin does with the amount.
int AddPoint(int type, int value, Entity* town) {
    if (type == Param::Coin) return AddCoin(value), 0;
    if (type == Param::Stamina) return AddStamina(value);
    if (!town) town = System<TownSystem>().currentTown();
    // Without a town nothing can be stored, so the whole value comes back as the rest.
    if (!town) return value;
    int rest = Param::AddValue(town, type, value);
    // The town itself is filled first, then its warehouses one after another. Of 50 points with
    // room for 20 in the town and for 15 and 100 in two warehouses, the rest goes from 30 to 15 to
    // 0, and the loop ends.
    for (Entity* store :
         town->world().system<WarehouseSystem>().SearchEmptyWarehouses(town, type)) {
        if (rest < 1) break;
        rest = WarehouseSystem::AddMaterialToWarehouse(*store, type, rest);
    }
    return rest;
}

// Takes no town and returns nothing, so the amount has to be checked before, for example with
// CheckPoint. The screens are drawn again after the payment, when the new amount can be read.
void SubPoint(int type, int value) {
    Payment().Take({value, CURRENCY_POINT, type});
    ShowChange();
}

int GetCoin() { return MyCoin::GetInstance().GetCoin(); }
int GetMaxCoin() { return MyCoin::GetCoinMax(); }
int AddCoin(int add) { return MyCoin::GetInstance().AddCoin(add, MyCoin::LOGTYPE_GAME), GetCoin(); }
int SubCoin(int sub) { return MyCoin::GetInstance().UseCoin(sub, MyCoin::LOGTYPE_GAME), GetCoin(); }
// A price below 1 can be paid at any balance.
bool CheckCoin(int coin) { return coin < 1 || GetCoin() >= coin; }

int GetStamina() { return GetPoint(Param::Stamina); }
int GetMaxStamina() { return GetMaxPoint(Param::Stamina); }
// The result is passed through AddPoint as the rest, whereas SubStamina returns the energy that is
// left.
int AddStamina(int add) { return System<StaminaSystem>().AddStamina(add); }
int SubStamina(int sub) { return SubPoint(Param::Stamina, sub), GetStamina(); }
bool CheckStamina(int stamina) { return stamina < 1 || GetStamina() >= stamina; }

int AddItem(Entity* town, ItemData& item, int num) {
    return System<ItemSystem>().AddItem(town, item, num);
}
bool SubItem(Entity* town, ItemData& item, int num) {
    return System<ItemSystem>().SubItem(town, item, num);
}
int GetItemStock(const Entity* town, const ItemData& item) {
    return System<ItemSystem>().GetItemStock(town, item);
}
bool CheckItem(const Entity* town, const ItemData& item, int num) {
    return System<ItemSystem>().CheckItem(town, item, num);
}
bool HasItem(const Entity* town, const ItemData& item) {
    return System<ItemSystem>().HasItem(town, item);
}

// Coin items are counted as a deposit of the town by CoinSystem, not in the item stock. Callers
// have to choose by IsCoinItem(), as the level-up of facilities does.
bool CheckCoinDeposit(const Entity* town, const ItemData& coin, int value) {
    return System<CoinSystem>().CheckTownDeposit(town, coin, value);
}
int GetCoinDeposit(const Entity* town, const ItemData& coin) {
    return System<CoinSystem>().GetTownDeposit(town, coin);
}
int AddCoinDeposit(Entity* town, const ItemData& coin, int value) {
    return System<CoinSystem>().AddDepositToTown(town, coin, value);
}
bool SubCoinDeposit(Entity* town, const ItemData& coin, int value) {
    return System<CoinSystem>().SubDepositFromTown(town, coin, value);
}

int AddTicket(int add) { return AddCoin(add), ShowChange(), Saved(SAVEI_TICKET); }
int SubTicket(int sub) {
    // A reference into the saved values, so the assignment below changes the save data itself.
    int& tickets = Saved(SAVEI_TICKET);
    // Calculated in 64 bits, so that the subtraction cannot overflow before the clamp. Taking 8
    // from 5 leaves 0.
    tickets = int(std::clamp<int64_t>(int64_t(tickets) - sub, 0, 999));
    return ShowChange(), tickets;
}

// A number that matches no case gives null. The functions below rely on this: they then count 0
// tickets, refuse a payment, and add or take nothing.
ItemData* GetTicketData(int gachaType) {
    switch (GachaType(gachaType)) {
        case GachaType::Job:
            return DataCache::jobTicket();
        case GachaType::Equip:
            return DataCache::equipTicket();
        case GachaType::MapChip:
            return DataCache::chipTicket();
        case GachaType::Item:
            return DataCache::itemTicket();
        case GachaType::Friend:
            return DataCache::friendTicket();
    }
    return nullptr;
}
int GetGachaTicketsNum(int gachaType) {
    const ItemData* ticket = GetTicketData(gachaType);
    // Tickets are handled without a town throughout, so each of these calls passes null to the
    // item functions.
    return ticket ? GetItemStock(nullptr, *ticket) : 0;
}
bool CheckGachaTicket(int gachaType, int num) {
    const ItemData* ticket = GetTicketData(gachaType);
    return ticket && CheckItem(nullptr, *ticket, num);
}
// The safe way to pay: tickets are taken only if there are enough, and false means that none were
// taken.
bool UseGachaTicket(int gachaType, int num) {
    return CheckGachaTicket(gachaType, num) && (SubGachaTicket(gachaType, num), true);
}
// Ignores whether SubItem succeeded and returns the number of tickets now left, so the result does
// not tell if the payment worked.
int SubGachaTicket(int gachaType, int sub) {
    if (ItemData* ticket = GetTicketData(gachaType)) SubItem(nullptr, *ticket, sub);
    return GetGachaTicketsNum(gachaType);
}
int AddGachaTicket(int gachaType, int add) {
    if (ItemData* ticket = GetTicketData(gachaType)) AddItem(nullptr, *ticket, add);
    return GetGachaTicketsNum(gachaType);
}

}  // namespace game::AppData
