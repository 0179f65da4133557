// Prices of buildings, and goods for towns.
#include "game/data/collection_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/economy/trade.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"
#include "game/program/patch_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/town/open.h"
#include "game/town/coin_system.h"

namespace game {

// The level is tried twice: with one wood less than its price and no diamonds, where the screen
// has to refuse, and then with twice the price, where two clicks in a row must still pay only
// once.
TEST_CASE("a level costs once, however often the player taps") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& hall = Build(world, "Town hall");
    Entity& town = *hall.facility().belongTown;
    Entity& tower = Build(world, "Watchtower");
    town.parameter()[Param::Rank].Store(2);
    FacilityData& data = tower.facility().GetData();
    // This is the wood for level 2. It has to be above zero, or price - 1 below would be a
    // negative stock instead of a small shortage.
    int price = data.EnumerateLvupCost(2)[Param::Wood];
    REQUIRE(price > 0);

    // There is too little wood, and there are no diamonds to replace it.
    MyCoin::GetInstance().NewGame();
    town.parameter()[Param::Wood].Store(price - 1);
    stage.Open(CreateFacilityLvupConfirm(&tower));
    CHECK(stage.Shows("Watchtower Lv.1/2"));
    stage.Press(KEY_SELECT);
    CHECK(stage.Shows("Short of"));
    stage.Tap("Spend");
    CHECK_FALSE(tower.facility().isUpgrading());
    CHECK(AppData::GetPoint(Param::Wood) == price - 1);
    // Whatever the refusal left open is cleared, so that the check for an empty top at the end
    // concerns the second attempt alone.
    AppData::PopAllSubForms();
    stage.Wait();

    // This is enough for two payments, so a double charge would show: with a price of 10, the 20
    // become 10 after one payment and 0 after two.
    town.parameter()[Param::Wood].Store(2 * price);
    stage.Open(CreateFacilityLvupConfirm(&tower));
    // The first click goes straight to the canvas and the second follows at once, as from a player
    // who taps twice.
    Canvas::GetInstance().KeyClick(KEY_SELECT);
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(tower.facility().isUpgrading());
    CHECK(AppData::GetPoint(Param::Wood) == price);
    CHECK(stage.top() == nullptr);
}

// The first round turns to the second town and confirms. The second round closes the screen
// without an answer, and the goods then go to the first town, which is the one selected on
// opening.
TEST_CASE("goods for a chosen town are given, however the player leaves the screen") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& first = *Build(world, "Town hall").facility().belongTown;
    Build(world, "Goods yard");
    Entity& second = *Build(world, "Town hall").facility().belongTown;
    Build(world, "Goods yard");
    ItemData* item = nullptr;
    // The loop does not stop at a match, so the last item of this category is used.
    for (ItemData& candidate : Data::itemData)
        if (candidate.category == ItemData::CATEGORY_ITEM) item = &candidate;

    stage.Open(CreateItemAddToTownSelect(item, 3));
    CHECK(stage.Shows("Goods yards 0/"));
    stage.Press(KEY_RIGHT);
    stage.Tap("Confirm");
    CHECK(AppData::GetItemStock(&second, *item) == 3);
    stage.Open(CreateItemAddToTownSelect(item, 2));
    // The form is popped without a confirmation. The 2 goods must still arrive, and the 3 in the
    // second town must stay as they are.
    stage.top()->Pop();
    stage.Wait();
    CHECK(AppData::GetItemStock(&first, *item) == 2);
    CHECK(AppData::GetItemStock(&second, *item) == 3);
}

// The case is filled with one fish, then the same list is opened again to replace it. The fish
// inside may only change after a "Yes".
TEST_CASE("a piece in a glass case is only lost to another one if the player agrees") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Location hall = At(Build(world, "Town hall")), at{hall.x - 4, hall.y - 4};
    REQUIRE(ChipPlaceSystem::PlaceChip(
        world, {.xi = at.x, .yi = at.y, .chip = &ChipCalled("Glass case"), .constructEnd = true}));
    Entity& glass = *MapSystem::GetMapChip(world, at.x, at.y, true);
    // The plot only needs a house that may show exhibits. It is passed to the list next to the
    // case, and its house id is changed at the end to provoke the refusal.
    Entity& plot = world.CreateEntity().AddLand({});
    for (const HouseData& house : Data::houseData)
        if (house.category == HouseData::CATEGORY_AQUARIUM) plot.land().houseId = house.id;
    // Two fish get one piece each. The checks use fish[0] and fish[1], so the data must hold at
    // least two of them.
    std::vector<CollectionData*> fish;
    for (CollectionData& piece : Data::collectionData)
        if (piece.category == CollectionData::CATEGORY_FISH && fish.size() < 2) {
            piece.AddStock(1);
            fish.push_back(&piece);
        }
    // The case can have other children too, so the piece is found as the living child that has a
    // product. The result is null while the case is empty.
    auto piece = [&] {
        return Search(glass.cell().children,
                      [](const Entity* e) { return IsAlive(e) && e->hasProduct(); });
    };
    auto shown = [&] { return piece() ? piece()->product().GetData<CollectionData>() : nullptr; };
    // Placing a fish uses up its single piece, so the same key press finds fish[0] on the first
    // call and fish[1] on the next.
    auto choose = [&] {  // the first one that the realm has
        stage.Open(CreateCollectionList(COLLECTION_LIST_MODE_EXHIBITION_SELECT, &glass, &plot));
        stage.Press(KEY_RIGHT);
    };
    choose();
    stage.Press(KEY_SELECT);
    CHECK(shown() == fish[0]);
    // The height that placing gave the piece is kept as the expected value. The patch has to bring
    // the overwritten 24 back to it.
    float inside = piece()->position().y;
    piece()->position().y = 24;  // as in older realms
    world.system<PatchSystem>().Init(world);
    CHECK(piece()->position().y == inside);
    choose();
    // After "No" the list is still open, so the second round can press the key again without
    // another choose(). In both rounds the old fish must still be inside while the question is
    // shown.
    for (const char* answer : {"No", "Yes"}) {
        stage.Press(KEY_SELECT);
        CHECK(stage.Shows(fish[0]->name + " will not come back"));
        CHECK(shown() == fish[0]);
        stage.Tap(answer);
    }
    CHECK(shown() == fish[1]);
    CHECK(fish[1]->stock() == 0);
    CHECK_FALSE(stage.Shows("Collections"));

    // The house is checked before the list appears: the player gets the message and no collection
    // to choose from.
    plot.land().houseId = 0;  // a cottage
    choose();
    CHECK_FALSE(stage.Shows("Collections"));
    CHECK(stage.Shows("This house cannot show exhibits"));
}

TEST_CASE("removing a box with coins needs a confirmation") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& box = Build(world, "Copper box");
    CoinSystem::AddDeposit(box, *ItemData::CopperCoinItem(), 40000);
    auto& mode = world.system<DestructSystem>();
    mode.SetEnabled(true);
    // The click has to be registered before the update, because the update is what lets the mode
    // react to it. The question must name the deposit, so 40000 appears as 40,000.
    auto remove = [&](std::string_view answer) {
        MoveCursor(world, At(box));
        Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
        mode.Update(0);
        stage.Wait();
        CHECK(stage.Shows("40,000"));
        stage.Tap(answer);
    };
    // After "No" both the box and its coins must be unchanged, which also lets the second call
    // start from the same state.
    remove("No");
    CHECK(IsAlive(&box));
    CHECK(CoinSystem::GetDeposit(box) == 40000);
    remove("Yes");
    CHECK_FALSE(IsAlive(&box));
    mode.SetEnabled(false);
}

// The first and third towns get a coin box and the second gets none. With one box there is nothing
// to choose; the box of the third town makes the question necessary.
TEST_CASE("coins go to a town with a coin box, and the player is only asked if there are several") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    const ItemData& coin = *ItemData::CopperCoinItem();
    Build(world, "Town hall");
    Build(world, "Copper box");
    Build(world, "Town hall");
    CHECK_FALSE(AppData::IsTownToChoose(world, coin));
    Entity& third = *Build(world, "Town hall").facility().belongTown;
    Build(world, "Copper box");
    REQUIRE(AppData::IsTownToChoose(world, coin));

    int before = AppData::GetCoinDeposit(&third, coin);
    stage.Open(CreateItemAddToTownSelect(&coin, 3));
    // There are three towns, but only the two with a box are counted. One step to the right
    // therefore leads from the first town to the third.
    CHECK(stage.Shows("1/2"));
    stage.Press(KEY_RIGHT);
    stage.Tap("Confirm");
    CHECK(AppData::GetCoinDeposit(&third, coin) == before + 3);
}

TEST_CASE("in the menu and among the trophies, the arrow keys also turn to the next town") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Build(world, "Town hall");
    for (auto create : {CreateMenu, CreateTrophy}) {
        stage.Open(create());
        // The town is read after the screen has opened, so a change made by opening it would not
        // be taken for the effect of the key.
        const Entity* before = world.system<TownSystem>().currentTown();
        stage.Press(KEY_RIGHT);
        CHECK(world.system<TownSystem>().currentTown() != before);
        stage.Press(KEY_LEFT);
        CHECK(world.system<TownSystem>().currentTown() == before);
        stage.Leave();
    }
}

// A change costs 20 diamonds here, so the 25 pay for one and leave 5. Choosing the present town,
// or a town for a building that has none, costs nothing.
TEST_CASE("a building can change its town for diamonds; its first town is free") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& first = *Build(world, "Town hall").facility().belongTown;
    Entity& tower = Build(world, "Watchtower");
    Entity& second = *Build(world, "Town hall").facility().belongTown;
    MyCoin::GetInstance().NewGame();
    MyCoin::GetInstance().AddCoin(25);

    // The function returns the town that the tower has afterwards. Forms that are still open, such
    // as after a refused choice, are removed so that the next call starts afresh.
    auto choose = [&](bool other) {
        stage.Open(CreateBelongTownSelect(&tower));
        if (other) stage.Press(KEY_RIGHT);
        stage.Press(KEY_SELECT);
        stage.Wait();
        AppData::PopAllSubForms();
        stage.Wait();
        return tower.facility().belongTown;
    };
    CHECK(choose(false) == &first);
    CHECK(AppData::GetCoin() == 25);
    CHECK(choose(true) == &second);
    CHECK(AppData::GetCoin() == 5);
    // The 5 diamonds left are less than a change costs, so the tower has to stay in the second
    // town.
    CHECK(choose(true) == &second);
    // Without a town the tower counts as new again: it joins the first one and the 5 diamonds
    // remain.
    tower.facility().belongTown = nullptr;
    CHECK(choose(false) == &first);
    CHECK(AppData::GetCoin() == 5);
}

}  // namespace game
