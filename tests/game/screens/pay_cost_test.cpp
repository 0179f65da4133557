/*
 * Opens the payment screen with different prices and checks the purse and the delivery together. A
 * callback stands for the goods: it counts its calls and says whether they came, and diamonds are
 * taken only if they did. Missing goods of the town can be paid with diamonds after a question.
 * The second test looks at prices above what the stores can hold.
 */
#include <doctest/doctest.h>

#include "game/common/currency.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/open.h"

namespace game {

TEST_CASE("a price is paid completely or not at all") {
    using namespace AppData;
    // Each missing unit costs three diamonds. Seven units cost 21, so 30 diamonds leave 9 and 20
    // are too few. 333 units cost 999 and need one question, while 334 cost 1002 and need two.
    constexpr Cost kWood{7, CURRENCY_POINT, Param::Wood};  // there is no town with wood
    struct {
        std::string what;
        int coins;
        std::vector<Cost> costs;
        std::vector<std::string> taps;
        bool goodsCome;
        int bought, left;
    } cases[] = {
        {"nothing to pay", 5, {}, {}, true, 1, 5},
        {"diamonds", 120, {{120, CURRENCY_COIN}}, {}, true, 1, 0},
        {"too few", 119, {{120, CURRENCY_COIN}}, {}, true, 0, 119},
        {"two prices that pass alone",
         100,
         {{60, CURRENCY_COIN}, {60, CURRENCY_POINT}},
         {},
         true,
         0,
         100},
        {"the goods do not come", 120, {{120, CURRENCY_COIN}}, {}, false, 1, 120},
        {"diamonds for wood", 30, {kWood}, {"Spend"}, true, 1, 9},
        {"the player would rather not", 30, {kWood}, {"No"}, true, 0, 30},
        {"not enough for that either", 20, {kWood}, {"Spend"}, true, 0, 20},
        {"999 at once", 1000, {{333, CURRENCY_POINT, Param::Food}}, {"Spend"}, true, 1, 1},
        {"more is asked twice",
         2000,
         {{334, CURRENCY_POINT, Param::Food}},
         {"Spend"},
         true,
         0,
         2000},
        {"and paid then",
         2000,
         {{334, CURRENCY_POINT, Param::Food}},
         {"Spend", "Spend"},
         true,
         1,
         998},
    };
    Stage stage;
    MyCoin& purse = MyCoin::GetInstance();
    for (const auto& c : cases) {
        CAPTURE(c.what);
        // The stage and the purse serve all rows, so what the last row left must go first.
        purse.NewGame();
        purse.AddCoin(c.coins);
        int bought = 0;
        // The call is counted even if the goods do not come, hence that row expects one call and
        // an untouched purse.
        stage.Open(CreatePayCost([&] { return bought++, c.goodsCome; }, c.costs));
        for (const std::string& text : c.taps) stage.Tap(text);
        CHECK(bought == c.bought);
        CHECK(purse.GetCoin() == c.left);
        // Some rows end with an open question or message, which must not cover the next row's
        // screen.
        while (stage.top()) {
            stage.Press(KEY_SOFT2);
            stage.Press(KEY_SELECT);
        }
    }
}

TEST_CASE("a price that the stores cannot hold asks for more stores") {
    using namespace AppData;
    Stage stage;
    Build(Worlds::Instance().Main, "Town hall");
    int most = GetMaxPoint(Param::Wood);
    // A price equal to the limit can still be saved up; one more never fits into the stores.
    for (int price : {most, most + 1}) {
        stage.Open(CreatePayCost([] { return true; }, {{price, CURRENCY_POINT, Param::Wood}}));
        CHECK(stage.Shows("build more") == (price > most));
        stage.Leave();
    }
}

}  // namespace game
