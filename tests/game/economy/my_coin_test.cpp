/*
 * Buys, spends and loses diamonds while the test moves the time by hand, and checks the balance,
 * the list of lots and the log. Calendar has to be built before the first purchase, because it
 * sets now and makes both clock sources return it. Pass then moves now and loads the coin from its
 * own saved bytes, so what expires is seen after a restart. The second test covers spending too
 * much, the log and a damaged save.
 */
#include "game/economy/my_coin.h"

#include <doctest/doctest.h>

#include "base/calendar.h"
#include "base/clock.h"

using namespace game;

namespace {

int64_t now;

struct Calendar {
    Calendar() {
        JCalendar noon(0);
        // Months count from 0, so this is a day in January.
        noon.Set(2026, 0, 10, 12, 0);
        now = noon.GetTimeInMillis();
        Clock::SetSource({[] { return now; }, [] { return now; }});
    }
};
void Pass(MyCoin& coin, int days) {  // and then starts the game again
    now += days * 86'400'000ll;
    coin.LoadGame(coin.WriteGame());
}

}  // namespace

TEST_CASE("bought diamonds last half a year, and those that expire first are spent first") {
    Calendar calendar;
    MyCoin coin(180);
    MyCoin::Product product{.id = 3, .orderId = "A-17", .consumable = true},
        keepsake{.id = 4, .consumable = false};
    coin.AddCoin(300);
    coin.AddCoin(100, MyCoin::LOGTYPE_SHOP, &product);
    Pass(coin, 20);
    coin.AddCoin(50, MyCoin::LOGTYPE_SHOP, &product);
    Pass(coin, 1);
    CHECK(coin.GetPayCoin() == 150);
    // Bought 21 days ago: 180 - 21 = 159.
    CHECK(coin.GetCoinList()[1].RemainDays == 159);
    CHECK(coin.GetCoinList()[2].RemainDays == 179);
    CHECK(coin.GetCoinList()[1].OrderId == "A-17");

    coin.UseCoin(110);
    // The older lot pays 100 and the newer one the other 10, so 40 of its 50 remain. The 300 free
    // diamonds are not touched while there are bought ones.
    CHECK(coin.GetCoinList()[1].Num == 0);
    CHECK(coin.GetCoinList()[2].Num == 40);
    CHECK(coin.GetFreeCoin() == 300);

    Pass(coin, 178);  // 199 days after the first day
    CHECK(coin.GetCoin() == 340);
    CHECK(coin.GetCoinList()[2].RemainDays == 1);
    size_t log = coin.GetLog().size();
    Pass(coin, 1);
    CHECK(coin.GetCoin() == 300);
    // Diamonds that expire leave the balance without an entry in the log.
    CHECK(coin.GetLog().size() == log);

    // If the clock is set back, diamonds neither return nor expire.
    Pass(coin, -400);
    CHECK(coin.GetCoin() == 300);
    // The product is not consumable, so these 10 are still there after 4000 days: 300 + 10.
    coin.AddCoin(10, MyCoin::LOGTYPE_SHOP, &keepsake);
    Pass(coin, 4000);
    CHECK(coin.GetCoin() == 310);
}

TEST_CASE("missing diamonds cannot be spent, and each change is logged") {
    MyCoin coin(-1);
    coin.AddCoin(3);
    coin.AddCoin(0, MyCoin::LOGTYPE_GAME);
    // Ten are asked for and three are there: the balance stops at 0, and the log shows 3 and 0.
    // The change of 0 above leaves no entry, hence two in all.
    coin.AddCoin(-10, MyCoin::LOGTYPE_GAME);
    CHECK(coin.GetCoin() == 0);
    REQUIRE(coin.GetLog().size() == 2);
    CHECK(coin.GetLog()[1].Before == 3);
    CHECK(coin.GetLog()[1].After == 0);
    Bytes damaged = coin.WriteGame();
    damaged.resize(9);
    CHECK_THROWS(coin.LoadGame(damaged));
}
