// Prices and the contents of towns, without screens.
#include "game/economy/costs.h"
#include "game/common/currency.h"
#include "game/data/data_cache.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"

using namespace game;
using namespace game::AppData;

// Each row fills the stores, takes its costs one after the other, gives everything back and then
// checks that every store holds its first amount again, whether the price was paid or not.
TEST_CASE("a price in several currencies comes from different stores and returns there") {
    FirstTown realm;
    Entity &store = realm.Build("木の倉"), &gold = realm.Build("金貨箱"),
           &barrel = realm.Build("エナジーの樽");
    auto wood = [&] { return store.parameter()[Param::Wood].value(); };
    constexpr Cost kWood{30, CURRENCY_POINT, Param::Wood}, kGold{4, CURRENCY_GOLD_COIN},
        kEnergy{50, CURRENCY_STAMINA}, kDiamonds{10, CURRENCY_COIN};

    struct Case {
        std::string what;
        int ofTown, inStore, coins, energy, diamonds;
        std::vector<Cost> costs;
        bool paid;
    };
    // In the rows with several costs that cannot be paid, the failing one comes last, so the
    // earlier ones have already been taken and must be returned. A ticket price is refused even at
    // 0, while 7 points of parameter -1 and 0 money cost nothing.
    const Case cases[] = {
        {"all there", 20, 10, 4, 50, 10, {kWood, kGold, kEnergy, kDiamonds}, true},
        {"wood is short by one", 20, 9, 4, 50, 10, {kDiamonds, kGold, kWood}, false},
        {"gold is short", 20, 10, 3, 50, 10, {kWood, kDiamonds, kGold}, false},
        {"energy is short", 20, 10, 4, 49, 10, {kWood, kGold, kEnergy}, false},
        {"diamonds are short", 20, 10, 4, 50, 9, {kWood, kGold, kDiamonds}, false},
        {"nobody has money", 20, 10, 4, 50, 10, {kWood, {1, CURRENCY_MONEY}}, false},
        {"tickets buy nothing", 20, 10, 4, 50, 10, {{0, CURRENCY_TICKET}}, false},
        {"free", 0, 0, 0, 0, 0, {{7, CURRENCY_POINT, -1}, {0, CURRENCY_MONEY}}, true},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        Entity& hall = *realm.town().town().townhall;
        realm.town().parameter()[Param::Wood].Store(c.ofTown);
        store.parameter()[Param::Wood].Store(c.inStore);
        gold.parameter()[Param::GoldCoin].Store(c.coins);
        // The barrel gets a fifth and the hall the rest, so rounding loses nothing: 50 becomes 40
        // and 10, 49 becomes 40 and 9.
        hall.parameter()[Param::Stamina].Store(c.energy - c.energy / 5);
        barrel.parameter()[Param::Stamina].Store(c.energy / 5);
        // Must come before AddCoin, or diamonds left from the previous row would count in this
        // one.
        MyCoin::GetInstance().NewGame();
        MyCoin::GetInstance().AddCoin(c.diamonds);

        Payment payment;
        bool paid = true;
        // After the first refusal nothing more is taken.
        for (const Cost& cost : c.costs) paid = paid && payment.Take(cost);
        CHECK(paid == c.paid);
        // Giving back has to happen before CheckCost, which would otherwise judge the reduced
        // stores. It must agree with taking the costs one by one.
        CHECK(paid == [&] {
            payment.GiveBack();
            return CheckCost(c.costs);
        }());
        // The total covers the town and the store: 20 + 10 is just enough for a price of 30.
        CHECK(GetPoint(Param::Wood) == c.ofTown + c.inStore);
        CHECK(wood() == c.inStore);
        CHECK(GetCoinDeposit(&realm.town(), *DataCache::goldCoin()) == c.coins);
        CHECK(GetStamina() == c.energy);
        CHECK(barrel.parameter()[Param::Stamina].value() == c.energy / 5);
        CHECK(GetCoin() == c.diamonds);
    }

    // The stores pay first.
    realm.town().parameter()[Param::Wood].Store(20);
    // The price of 15 empties the store of its 10 and takes 5 of the 20 in the town, which leaves
    // 15.
    store.parameter()[Param::Wood].Store(10);
    CHECK(PayCost({15, CURRENCY_POINT, Param::Wood}));
    CHECK(wood() == 0);
    CHECK(GetPoint(Param::Wood) == 15);
    // Numbers below and above the known currencies are refused.
    for (int unknown : {-1, CURRENCY_COPPER_COIN + 1, 1 << 20}) CHECK_FALSE(PayCost({1, unknown}));
}

TEST_CASE("without a town nothing can be stored or paid") {
    Realm realm;
    CHECK(GetPoint(Param::Wood) == 0);
    // The result is the amount that found no room, here all 5.
    CHECK(AddPoint(Param::Wood, 5) == 5);
    CHECK_FALSE(CheckCost({1, CURRENCY_POINT, Param::Wood}));
    CHECK_FALSE(CheckCost({1, CURRENCY_GOLD_COIN}));
    CHECK_FALSE(CheckCost({1, CURRENCY_STAMINA}));
    CHECK(GetItemStock(nullptr, *DataCache::goldCoin()) == 0);
    CHECK(AddItem(nullptr, *DataCache::goldCoin(), 3) == 3);
}

TEST_CASE("diamonds replace missing things") {
    Realm realm;
    // Here 7 wood cost 21 diamonds, or 3 each. 250 copper coins cost 2, but 50 still cost 1. An
    // egg has no price in diamonds, which gives -1.
    const struct {
        Cost cost;
        int diamonds;
    } cases[] = {
        {{0, CURRENCY_POINT, Param::Wood}, 0},
        {{7, CURRENCY_POINT, Param::Wood}, 21},
        {{3, CURRENCY_POINT, Param::MagicStone}, 30},
        {{250, CURRENCY_COPPER_COIN}, 2},
        {{50, CURRENCY_COPPER_COIN}, 1},
        {{2, CURRENCY_GOLD_COIN}, 200},
        {{5, CURRENCY_STAMINA, Param::Stamina}, 10},
        {{5, CURRENCY_POINT, Param::Egg}, -1},
    };
    for (const auto& c : cases) {
        CAPTURE(c.cost.Currency);
        CAPTURE(c.cost.Value);
        // The first argument is the missing amount, here the whole price.
        CHECK(CalcCostSubstituteCoin(c.cost.Value, c.cost) == c.diamonds);
    }
}
