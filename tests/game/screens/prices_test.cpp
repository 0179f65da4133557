// Prices, and what the player gets for them.
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/currency.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/fight_rows.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/fixture/belongings.h"
#include "game/fixture/lived_in.h"
#include "game/progress/gacha_system.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"

using namespace game;

namespace {

using Account = std::map<std::string, int64_t>;

// Counts the belongings before and after the deed and keeps just the differences: an entry that
// falls from 100 to 70 gives -30. An unchanged count gets no entry, so accounts can be compared as
// whole maps, and an empty one means that nothing changed.
Account ChangeBy(const std::function<void()>& deed) {
    Belongings before = Belongings::Count();
    deed();
    Belongings now = Belongings::Count();
    Account change;
    for (auto part : {&Belongings::purse, &Belongings::goods})
        for (const auto& [what, count] : now.*part)
            if (int64_t more = count - (before.*part)[what]) change[what] = more;
    return change;
}

void Choose(Stage& stage, std::string_view goods) {
    stage.Tap(goods);
    stage.Press(KEY_SELECT);
    stage.Wait();
}

void BuildFences(LivedIn& realm, int num) {
    ChipPlaceSystem::PayCost(num, ChipCalled("Palisade"), [] { return true; });
    realm.stage.Wait();
}
void BuyHammers(LivedIn& realm, int num) {
    realm.stage.Open(CreateTownShop());
    realm.stage.Tap("Gear");
    Choose(realm.stage, "Hammer");
    for (int more = 1; more < num; more++) realm.stage.Press(KEY_UP);
    realm.stage.Tap("Purchase");
    realm.GoHome();
}

}  // namespace

TEST_CASE("five things cost five times as much as one") {
    LivedIn realm;
    for (auto* deed : {BuildFences, BuyHammers}) {
        Account one = ChangeBy([&] { deed(realm, 1); });
        Account five = ChangeBy([&] { deed(realm, 5); });
        // Two empty accounts would also be equal after the scaling, so this makes sure that the
        // deed has changed something.
        CHECK_FALSE(one.empty());
        // Spending and gain are scaled alike: -30 becomes -150 and 1 becomes 5.
        for (auto& [what, count] : one) count *= 5;
        CHECK(five == one);
    }

    auto& dispatchs = realm.world.system<DispatchSystem>();
    Entities out = TownSystem::GetResidents(realm.world, &realm.town());
    std::erase_if(out, [](const Entity* e) { return !DispatchSystem::CanDispatch(*e); });
    // The list must hold at least five people who can be sent out, because resize would fill a
    // shorter one with null pointers, and the loop below dereferences them.
    out.resize(5);
    int sum = 0;
    for (Entity* explorer : out) {
        DispatchAreaSelectSystem::SendOut(*explorer, WildCells(realm.world).front());
        sum += dispatchs.GetResumeCost({explorer});
    }
    CHECK(sum > 0);
    // The price for the whole group must match the five prices that were asked one by one. The
    // check above rules out that both are zero.
    CHECK(dispatchs.GetResumeCost(out) == sum);

    for (auto type : {GachaType::Job, GachaType::Equip, GachaType::MapChip, GachaType::Item}) {
        int one = GachaSystem::GetBaseCoinCost(type, GachaSystem::One);
        int ten = GachaSystem::GetBaseCoinCost(type, GachaSystem::Ten);
        // Ten draws must cost more than one, but no more than ten single draws: with 30 for one,
        // 31 to 300 would pass.
        CHECK((one < ten && ten <= 10 * one));
    }
}

TEST_CASE("shops take the price that they show, and some prices rise each time") {
    LivedIn realm;
    Stage& stage = realm.stage;
    const EquipData& hammer =
        *Data::equipData.First([](const EquipData& equip) { return equip.name == "Hammer"; });
    int held = hammer.stock();
    stage.Open(CreateBuyerShop());
    stage.Tap("Gear");
    Choose(stage, "Hammer");
    // One sale hands over a whole lot, so a stock of 5 with a lot of 2 must end at 3.
    CHECK(hammer.stock() == held - hammer.copperCoinExchangeRateNum);
    realm.GoHome();

    stage.Open(CreateEquipExchange());
    stage.Tap("For: Long sword");
    auto exchange = [&] {
        for (int press = 0; press < 2; press++) {  // the second press closes the receipt
            stage.Press(KEY_SELECT);
            stage.Wait();
        }
    };
    Account first = ChangeBy(exchange), second = ChangeBy(exchange);
    REQUIRE(first.size() == 2);
    // Gains are positive and must stay the same. Payments are negative, so a higher price is a
    // smaller number: -10 followed by -12 passes, -10 twice fails.
    for (const auto& [what, count] : first)
        CHECK((count > 0 ? second[what] == count : second[what] < count));
}

TEST_CASE("diamonds can replace missing materials and waiting time") {
    LivedIn realm;
    auto wood = [] { return AppData::GetPoint(Param::Wood); };
    // Asks for 40 more wood than there is, so the wood runs out and diamonds have to cover the
    // other 40.
    realm.stage.Open(
        CreatePayCost([] { return true; }, {{wood() + 40, AppData::CURRENCY_POINT, Param::Wood}}));
    realm.stage.Tap("Spend");
    CHECK(wood() == 0);
    realm.GoHome();

    // Read after the first dialog, so that diamonds spent there do not count in the check of the
    // 7.
    int diamonds = AppData::GetCoin();
    bool isDone = false;
    realm.stage.Open(MakeTimeShorteningDialog(
        "", 7, [] { return 3600; }, [&] { isDone = true; }));
    realm.stage.Tap("Spend");
    CHECK(isDone);
    CHECK(AppData::GetCoin() == diamonds - 7);
}

TEST_CASE("a new level uses the items that it needs") {
    LivedIn realm;
    realm.town().parameter()[Param::Rank].Store(50);
    Build(realm.world, "Goods yard");
    Entity& well = Build(realm.world, "Well");
    FacilityData& data = well.facility().GetData();
    // Asks the data anew at each call, so the loop below can raise the level until at least two
    // kinds of items are needed. Such a level must exist, or the loop would not end.
    auto needed = [&] { return data.EnumerateLevelupItems(well.facility().limitLevel()); };
    while (needed().size() < 2) data.level++;
    auto things = needed();
    auto held = [&](int id) {
        return AppData::GetItemStock(&realm.town(), Data::itemData.Get(id));
    };
    // Adds exactly what is needed on top of the stock. With 3 held and 2 needed, 5 are there and
    // num turns from 2 into 3.
    for (auto& [id, num] : things) {
        AppData::AddItem(&realm.town(), Data::itemData.Get(id), num);
        num = held(id) - num;  // the number that must be left
    }
    realm.stage.Open(CreateFacilityLvupConfirm(&well));
    realm.stage.Press(KEY_SELECT);
    CHECK(well.facility().isUpgrading());
    for (auto [id, left] : things) CHECK(held(id) == left);
}

TEST_CASE("each purchase in a shop asks for the town") {
    LivedIn realm;
    Stage& stage = realm.stage;
    Entity& first = realm.town();
    for (const char* name : {"Town hall", "Goods yard"}) Build(realm.world, name);
    realm.world.system<TownSystem>().SetCurrentTown(&first);
    ItemData& porridge = *Data::itemData.First([&](const ItemData& item) {
        return item.category == ItemData::CATEGORY_ITEM && item.IsCrafted() &&
               AppData::IsTownToChoose(realm.world, item);
    });
    // Sums over the towns, so the test holds whichever of them receives the goods.
    auto held = [&] {
        int sum = 0;
        for (const Entity* town : realm.world.system<TownSystem>().towns())
            sum += AppData::GetHeld(town, porridge);
        return sum;
    };
    int before = held();
    stage.Open(CreateTownShop());
    stage.Tap(porridge.name);
    // Buys twice without opening the shop again: the question must come both times, and the shop
    // must be back on top after each answer.
    for (int i = 0; i < 2; i++) {
        for (int press = 0; press < 2; press++) {  // the second press closes the message
            stage.Press(KEY_SELECT);
            stage.Wait();
        }
        REQUIRE(stage.top()->type_ == TYPE_ITEM_ADD_TO_TOWN_SELECT);
        stage.Press(KEY_SELECT);
        stage.Wait();
        CHECK(stage.top()->type_ == TYPE_TOWN_SHOP);
    }
    CHECK(held() == before + 2);
}
