/*
 * Buys curios through the shop list and the confirmation screen, and checks that payment and stock
 * change together. Diamonds are taken from the purse, goods from their own stock.
 */
#include <doctest/doctest.h>

#include "game/data/item_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/my_coin.h"
#include "game/fixture/stage.h"
#include "game/screens/shops/open.h"

namespace game {
namespace {

ValuableData& Rarity(std::string_view name) {
    for (ValuableData& valuable : Data::valuableData)
        if (valuable.name == name) return valuable;
    throw std::out_of_range("no such rarity");
}

}  // namespace

TEST_CASE("a rare thing is bought once, for diamonds") {
    Stage stage;
    // The purse holds exactly the price, so 0 must remain after the purchase.
    MyCoin::GetInstance().NewGame();
    MyCoin::GetInstance().AddCoin(300);
    stage.Open(CreateValuableListShop());
    CHECK(stage.Shows("Curios for sale: 1"));
    stage.Tap("Builder's globe");
    stage.Tap("300");
    CHECK(stage.Shows("for 300 diamonds?"));
    stage.Tap("300");
    stage.Wait(50);
    CHECK(stage.Shows("GET!"));
    CHECK(MyCoin::GetInstance().GetCoin() == 0);
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(Rarity("Builder's globe").stock() == 1);
    CHECK(stage.Shows("No curios here."));
    stage.Tap("Ours");
    CHECK(stage.Shows("Builder's globe"));
}

TEST_CASE("a rare thing with a price in goods takes only those goods") {
    Stage stage;
    ValuableData& gift = Rarity("Unopened present");
    // The second number of a term is the id of the item to pay with.
    ItemData& peppermints = Data::itemData.Get(gift.buyTerm[0][1]);
    stage.Open(CreateValuableConfirm(gift.id));
    stage.Tap("Swap");
    CHECK(gift.stock() == 0);
    peppermints.AddStock(7);
    stage.Wait();
    stage.Tap("Swap");
    // The exchange has to be complete although its result is not watched to the end: 5 of the 7
    // peppermints are gone.
    stage.Leave();  // while the result is shown
    CHECK(gift.stock() == 1);
    CHECK(peppermints.stock() == 2);
}

}  // namespace game
