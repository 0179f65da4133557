/*
 * Answers whether a price can be paid, takes it, and turns a shortage into a number of diamonds or
 * a message. Payment::Take asks CheckCost first, which compares the price with GetHeld; then it
 * either uses diamonds from MyCoin or walks through the holders listed by PursesOf and lowers
 * their parameters. The Payment notes what it lowered, so that GiveBack can reverse it. PayCost
 * uses a temporary Payment and calls ExecNotEnoughEvent on a refusal. Currency values serve as
 * indexes and range limits here, so their order matters.
 */
#include "game/economy/costs.h"

#include <algorithm>

#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/data/chara_data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/define.h"
#include "game/economy/valuable_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/progress/event_scripts.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"
#include "host/host.h"

namespace game::AppData {
namespace {

// Each pair is {units, diamonds that replace them}.
constexpr int kOneToOne[] = {1, 1};
// Indexed by Cost::PointType, so the rows must stay in the order of the Param ids, starting from
// 0.
constexpr const int (*COST_SUBSTITUTE_RATE_TABLE[])[2] = {
    &kOneToOne,
    &Define::GRASS_SUBSTITUTE_RATES,
    &Define::WOOD_SUBSTITUTE_RATES,
    &Define::FOOD_SUBSTITUTE_RATES,
    &Define::IRON_SUBSTITUTE_RATES,
    &Define::MAGIC_STONE_SUBSTITUTE_RATES,
    &Define::STAMINA_SUBSTITUTE_RATES,
};

// Null: diamonds cannot replace it.
const int (*RateOf(const Cost& cost))[2] {
    switch (cost.Currency) {
        case CURRENCY_POINT:
            // The cast turns a PointType of -1 into a huge number, so one comparison rejects both
            // negative ids and ids past the table.
            return size_t(cost.PointType) < std::size(COST_SUBSTITUTE_RATE_TABLE)
                       ? COST_SUBSTITUTE_RATE_TABLE[cost.PointType]
                       : nullptr;
        case CURRENCY_STAMINA:
            return &Define::STAMINA_SUBSTITUTE_RATES;
        case CURRENCY_GOLD_COIN:
            return &Define::GOLD_COIN_SUBSTITUTE_RATES;
        case CURRENCY_SILVER_COIN:
            return &Define::SILVER_COIN_SUBSTITUTE_RATES;
        case CURRENCY_COPPER_COIN:
            return &Define::COPPER_COIN_SUBSTITUTE_RATES;
        default:
            return &kOneToOne;
    }
}

// Holds only while the gold, silver and copper coins are the last currencies.
bool IsOfCoinBoxes(const Cost& cost) { return cost.Currency >= CURRENCY_GOLD_COIN; }
ItemData::CoinType CoinTypeOf(const Cost& cost) {
    return ItemData::CoinType(cost.Currency - CURRENCY_GOLD_COIN);
}

Entity* CurrentTown() {
    auto* towns = Worlds::Instance().Main.findSystem<TownSystem>();
    return towns ? towns->currentTown() : nullptr;
}

// All currencies except diamonds are parameters of stores, halls and coin boxes, and of the town
// itself, which pays last. Energy is taken from all stores of the realm in random order, from town
// halls last.
struct Purses {
    int paramId = -1;
    Entities holders;
};
// Lists who pays, in the order of paying. An empty result means that there is no living owner.
Purses PursesOf(const Cost& cost) {
    World& world = Worlds::Instance().Main;
    Entity* town = CurrentTown();
    if (IsOfCoinBoxes(cost))
        return {PointTypeOf(cost),
                world.system<CoinSystem>().SearchCoinBoxes(town, CoinTypeOf(cost))};
    int paramId = PointTypeOf(cost);
    // True for both ways to write an energy price, because PointTypeOf maps CURRENCY_STAMINA to
    // the same Param.
    bool ofRealm = paramId == Param::Stamina;
    Entity* owner = ofRealm ? world.ostrelEntity() : town;
    if (!IsAlive(owner)) return {};
    // A copy, so that dropping dead stores and shuffling leave the owner's own list as it is.
    Entities holders = owner->parameter().extras;
    std::erase_if(holders, &IsNullOrDestroyed);
    if (ofRealm) {
        Random::Shuffle(holders);
        // Must follow the shuffle, which would mix the town halls in again. The stable variant
        // keeps the random order within both groups. The owner is added only afterwards, so it is
        // never asked for a map chip here.
        std::ranges::stable_partition(
            holders, [](const Entity* e) { return !e->mapChip().GetData().IsTownHall(); });
    }
    holders.push_back(owner);
    return {paramId, std::move(holders)};
}

void ShowStock(Entity& holder) {
    // A holder can also be the town or the realm itself, so the map chip is tested before the
    // warehouse.
    if (holder.hasMapChip() && WarehouseSystem::IsWarehouse(holder))
        WarehouseSystem::UpdateWarehouseMaterialSebLayer(holder);
}

}  // namespace

bool IsPaidInCoins(const Cost& cost) {
    return cost.Currency == CURRENCY_MONEY || cost.Currency == CURRENCY_COIN ||
           (cost.Currency == CURRENCY_POINT && cost.PointType == Param::Coin);
}

int PointTypeOf(const Cost& cost) {
    // Needs the three coin Params in a row, in the order of CoinType: silver is GoldCoin + 1,
    // copper GoldCoin + 2.
    if (IsOfCoinBoxes(cost)) return Param::GoldCoin + int(CoinTypeOf(cost));
    return cost.Currency == CURRENCY_STAMINA ? int(Param::Stamina) : cost.PointType;
}

int GetHeld(const Cost& cost) {
    switch (cost.Currency) {
        case CURRENCY_POINT:
            return GetPoint(cost.PointType);
        case CURRENCY_COIN:
            return GetCoin();
        case CURRENCY_STAMINA:
            return GetStamina();
        case CURRENCY_GOLD_COIN:
        case CURRENCY_SILVER_COIN:
        case CURRENCY_COPPER_COIN: {
            constexpr ItemData* (*kCoins[])() = {DataCache::goldCoin, DataCache::silverCoin,
                                                 DataCache::copperCoin};
            // kCoins must keep the order of CoinType. A coin without data counts as none held.
            const ItemData* coin = kCoins[CoinTypeOf(cost)]();
            return coin ? GetCoinDeposit(CurrentTown(), *coin) : 0;
        }
        default:  // there is no money, and tickets pay no costs
            return 0;
    }
}

bool CheckCost(const Cost& cost) {
    // This comes before the test for free prices, so even a ticket price of 0 is refused.
    if (cost.Currency < CURRENCY_POINT || cost.Currency > CURRENCY_COPPER_COIN ||
        cost.Currency == CURRENCY_TICKET)
        return false;
    // A point price with type -1 asks for nothing, whatever its value.
    bool free = cost.Currency == CURRENCY_POINT && cost.PointType == -1;
    return free || cost.Value < 1 || GetHeld(cost) >= cost.Value;
}

bool CheckCost(const std::vector<Cost>& costs) {
    // Prices in the same currency are not added up: with 40 grass, two prices of 30 both pass. An
    // empty list passes too.
    return std::ranges::all_of(costs, [](const Cost& cost) { return CheckCost(cost); });
}

bool PayCost(const Cost& cost) {
    // The temporary Payment is gone after this line and nothing can call GiveBack on it, so the
    // price is final.
    if (Payment().Take(cost)) return true;
    ExecNotEnoughEvent(cost.Currency);
    return false;
}

int CalcCostSubstituteCoin(int missing, const Cost& cost) {
    if (missing < 1) return 0;
    auto* rate = RateOf(cost);
    if (!rate) return -1;
    auto [units, coins] = *rate;
    // Whole groups of units are counted, with a minimum of one. With copper at {100, 1}, 250
    // missing give 250 / 100 = 2 diamonds and 50 missing give 1, both before the discount.
    return DiscountCoinCost(coins * std::max(missing / units, 1));
}

void ExecNotEnoughEvent(int currency) {
    // Only the currency is known here, so a shortage of any point type runs the grass event.
    constexpr int NOT_ENOUGH_EVENTS[] = {EVENT_GRASS_NOT_ENOUGH, EVENT_MONEY_NOT_ENOUGH,
                                         EVENT_MONEY_NOT_ENOUGH, EVENT_STAMINA_NOT_ENOUGH,
                                         EVENT_ITEM_NOT_ENOUGH};  // index 0: CURRENCY_POINT
    struct Coin {
        const char *picture, *source;
    };
    constexpr Coin kCoins[] = {
        {"coin_gold", "金貨ショップで、<br>ほかのコインと替えられます。"},
        {"coin_silver", "飛行船のお客さんが<br>持ってきます。銀貨をくれる<br>頼みごともあります。"},
        {"coin_copper", "港の門で船を呼ぶと、<br>お客さんが持ってきます。"}};
    if (currency < CURRENCY_POINT || currency > CURRENCY_COPPER_COIN) return;  // it has no event
    // Coins have no event. The assistant tells where to get them instead, and gold is row 0 of
    // kCoins.
    if (currency >= CURRENCY_GOLD_COIN) {
        const Coin& coin = kCoins[currency - CURRENCY_GOLD_COIN];
        return void(Push(MakeTalkForm(
            CharaData::ID_ASSIST, fmt::format("<0>が足りないようです。\t{}", coin.source),
            fmt::format("<pic={}>", coin.picture), CharaData::TYPE_SPECIAL)));
    }
    int event = NOT_ENOUGH_EVENTS[currency];
    // The dialog lies under the message of the event, so the player sees it second.
    if (event == EVENT_MONEY_NOT_ENOUGH && Host::Get().GetOffers().Connected())
        Push(MakeDialog("オファーでダイヤをもらいますか？", "いいえ\tはい", [](int answer) {
            // Answers count from 0, so 1 is the second choice, "はい".
            if (answer == 1) Push(CreateTapjoy(MyTapjoy::CONTENT_TYPE_OFFERWALL));
        }));
    ExecEvent(event);
}

bool Payment::Take(const Cost& cost) {
    // Comes before any purse is touched, so a refused price changes nothing.
    if (!CheckCost(cost)) return false;
    if (cost.Value < 1 || (cost.Currency == CURRENCY_POINT && cost.PointType == -1)) return true;
    if (IsPaidInCoins(cost)) {
        // Not noted in taken_, because GiveBack restores diamonds from the copy in purse_.
        MyCoin::GetInstance().UseCoin(cost.Value);
        return true;
    }
    int left = cost.Value;
    auto [paramId, holders] = PursesOf(cost);
    for (Entity* holder : holders) {
        Parameter* stock = holder->parameter().Get(paramId);
        // A holder without this parameter gives 0 and is skipped. For a price of 50 and stores
        // with 30 and 40, the first gives 30 and the second min(40, 20) = 20.
        int value = stock ? std::min(stock->value(), left) : 0;
        if (value < 1) continue;
        stock->Sub(value);
        taken_.push_back({holder, paramId, value});
        ShowStock(*holder);
        if ((left -= value) < 1) break;
    }
    return true;
}

void Payment::GiveBack() {
    for (const Taken& taken : taken_) {
        // The store may have been destroyed since it paid; its share is then skipped.
        if (!IsAlive(taken.from)) continue;
        Param::AddValue(taken.from, taken.paramId, taken.value);
        ShowStock(*taken.from);
    }
    // Without this a second call would add the same amounts again.
    taken_.clear();
    // The purse goes back to its state at the construction of this Payment; the price is not added
    // to it.
    MyCoin::GetInstance() = purse_;
}

}  // namespace game::AppData
