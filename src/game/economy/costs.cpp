#include "game/economy/costs.h"

#include <algorithm>
#include <array>

#include "base/deref.h"
#include "game/data/chara_data.h"
#include "game/data/param.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/main/app_data.h"
#include "game/main/currency.h"
#include "game/main/number_text.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"

namespace game::AppData {
namespace {

struct Rate {
    int units, coins;  // so many coins for each so many units
};
constexpr Rate COST_SUBSTITUTE_RATE_TABLE[] = {{1, 1}, {1, 3},  {1, 3}, {1, 3},
                                               {1, 5}, {1, 10}, {1, 2}};
constexpr Rate GOLD_COIN_SUBSTITUTE_RATES = {1, 100}, SILVER_COIN_SUBSTITUTE_RATES = {1, 4},
               COPPER_COIN_SUBSTITUTE_RATES = {100, 1};

Rate RateOf(const Cost& cost) {
    switch (cost.Currency) {
        case CURRENCY_POINT:
        case CURRENCY_STAMINA:
            return size_t(cost.PointType) < std::size(COST_SUBSTITUTE_RATE_TABLE)
                       ? COST_SUBSTITUTE_RATE_TABLE[cost.PointType]
                       : Rate{1, 1};
        case CURRENCY_GOLD_COIN:
            return GOLD_COIN_SUBSTITUTE_RATES;
        case CURRENCY_SILVER_COIN:
            return SILVER_COIN_SUBSTITUTE_RATES;
        case CURRENCY_COPPER_COIN:
            return COPPER_COIN_SUBSTITUTE_RATES;
        default:
            return {1, 1};
    }
}

}  // namespace

int GetPoint(int type, Entity* town) {
    if (type == Param::Coin) return GetCoin();
    if (!town) town = Deref(Worlds::Instance().Main.findSystem<TownSystem>()).currentTown();
    return town ? Param::GetValue(town, type) : 0;
}
bool CheckPoint(int type, int cost, Entity* town) { return GetPoint(type, town) >= cost; }
int GetCoin() { return MyCoin::GetInstance().GetCoin(); }

bool IsPaidInCoins(const Cost& cost) {
    return cost.Currency == CURRENCY_MONEY || cost.Currency == CURRENCY_COIN ||
           (cost.Currency == CURRENCY_POINT && cost.PointType == Param::Coin);
}

int GetHeld(const Cost& cost) {
    if (cost.Currency == CURRENCY_COIN) return GetCoin();
    return cost.Currency == CURRENCY_POINT ? GetPoint(cost.PointType) : 0;
}

bool CheckCost(const Cost& cost) {
    bool free = cost.Currency == CURRENCY_POINT && cost.PointType == -1;
    return free || cost.Value < 1 || GetHeld(cost) >= cost.Value;
}

int CalcCostSubstituteCoin(int missing, const Cost& cost) {
    if (missing < 1) return 0;
    auto [units, coins] = RateOf(cost);
    return DiscountCoinCost(coins * std::max(missing / units, 1));
}

void ExecNotEnoughEvent(int currency) {
    constexpr const char* kCoins[] = {"coin_gold", "coin_silver", "coin_copper"};
    if (currency >= CURRENCY_GOLD_COIN)
        Push(MakeTalkForm(CharaData::ID_ASSIST, "<0>が足りないようです。",
                          fmt::format("<pic={}>", kCoins[currency - CURRENCY_GOLD_COIN]),
                          CharaData::TYPE_SPECIAL));
    else
        ExecEvent(NOT_ENOUGH_EVENTS[currency]);
}

bool Payment::Take(const Cost& cost) {
    if (!CheckCost(cost)) return false;
    if (IsPaidInCoins(cost)) MyCoin::GetInstance().UseCoin(cost.Value);
    return true;
}

void Payment::GiveBack() { MyCoin::GetInstance() = purse_; }

}  // namespace game::AppData
