// Feeding, mixing and hatching of monsters: nothing is lost, however a screen closes.
#include "base/config.h"
#include "base/safe_file.h"
#include "expected_errors.h"
#include "game/ai/character_factories.h"
#include "game/combat/monster_system.h"
#include "game/common/save_keys.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/exp_data.h"
#include "game/data/item_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/progress/event_scripts.h"
#include "game/screens/monsters/open.h"
#include "game/screens/shops/open.h"
#include "game/town/egg_system.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "temporary_folder.h"

using namespace game;

namespace {

constexpr int kRam = 0, kPuffling = 12, kWoollyEgg = 0;

// A town with a hut, a box for eggs and a store for food.
struct Ranch {
    // Runs when the members below are ready, so the buildings already stand when the monster
    // resources are loaded and the farm is opened.
    Ranch() {
        AppData::LoadResource(AppData::RSRES_MONSTER);
        AppData::SetStartFlag(AppData::MonsterFarm, true);
    }
    // The maximum level of 40 is the starting point for the test in which eggs raise it.
    Entity& Call(int kind, int level) {
        return *world.CreateAllyMonster(
            {.id = kind, .at = Vector3{}, .dir = 1, .rank = 4, .level = level, .maxLevel = 40});
    }
    // Sends a new monster into the farm and returns the last entry of the farm's list. The entity
    // that was called first is destroyed, so callers must work with the returned one.
    Entity& Rest(int kind, int level) {
        Entity& e = Call(kind, level);
        REQUIRE(farm.AddMonsterToFarmAndDestroy(e));
        e.Destroy();
        return *farm.GetMonstersInFarm().back();
    }
    Entity& LayEgg(int rank) {
        Entity& egg = world.CreateEgg(Location{0, 0}, kWoollyEgg, kRam, 1);
        // Rank and level are set before the egg goes into the box. Tests that need a certain
        // amount of experience choose the rank for it.
        egg.egg().rank = rank, egg.egg().level = 1;
        REQUIRE(WarehouseSystem::PushGatherableToWarehouse(box, egg));
        return egg;
    }
    Entity& town() { return *world.system<TownSystem>().currentTown(); }

    // The order of these members matters, because they are initialised from top to bottom: the
    // stage first, then the world, then the farm and the buildings that are taken from that world.
    Stage stage;
    World& world = Worlds::Instance().Main;
    MonsterSystem& farm = world.system<MonsterSystem>();
    Entity& hall = Build(world, "Town hall");
    Entity &box = Build(world, "Egg box"), &hut = Build(world, "Monster hut");
};

// The sum of all experience.
int64_t Learnt(const Entity& e) {
    // The field holds only what was gained since the last level, so the cost of the levels below
    // is added. A monster of level 2 gets the table entries 0 and 1 on top.
    int64_t sum = e.monster().exp;
    for (int level = 0; level < e.monster().level; level++) sum += Data::expData.Get(level).exp;
    return sum;
}

}  // namespace

TEST_CASE("a mix adds the experience of all other monsters, even if its window closes at once") {
    for (bool waits : {true, false}) {
        CAPTURE(waits);
        Ranch ranch;
        Entity& grows = ranch.Rest(kRam, 2);
        // The expected sum is worked out before the mix, while the two others still exist and the
        // ram still has level 2.
        int64_t expected = Learnt(grows);
        for (int level : {13, 17})
            expected += MonsterSystem::CalcMixExp(grows, ranch.Rest(kPuffling, level));
        ranch.stage.Open(CreateMonsterGrow(&grows));
        ranch.stage.Press(KEY_SELECT);
        // The levels serve as names here. The first tap on a monster moves the selection to it and
        // the second one marks it, which gives two marked monsters out of ten places.
        for (const char* level : {"13", "13", "17", "17"}) ranch.stage.Tap(level);
        ranch.stage.Press(KEY_SOFT2);
        CHECK(ranch.stage.Shows("2/10"));
        ranch.stage.Tap("Mix");
        // Without this wait the window closes before the mix was shown, and the sum has to be the
        // same.
        if (waits) ranch.stage.Wait(600);
        ranch.stage.top()->Pop();
        ranch.stage.Wait();
        CHECK(Learnt(grows) == expected);
        // Three monsters were in the farm, and the two marked ones are used up.
        CHECK(ranch.farm.monstersNumInFarm() == 1);
    }
}

TEST_CASE("a monster swallows nobody more at its highest level") {
    for (int more : {0, 1}) {  // levels that it can still reach
        CAPTURE(more);
        Ranch ranch;
        Entity& grown = ranch.Rest(kRam, 2);
        grown.monster().maxLevel = 2 + more;
        ranch.Rest(kPuffling, 13), ranch.Rest(kPuffling, 17);
        ranch.stage.Open(CreateMonsterGrow(&grown));
        ranch.stage.Press(KEY_SELECT);
        for (const char* level : {"13", "13", "17", "17"}) ranch.stage.Tap(level);
        ranch.stage.Press(KEY_SOFT2);
        ranch.stage.Tap("Mix");
        ranch.stage.top()->Pop();  // the mix is finished at once
        ranch.stage.Wait();
        // At its highest level the ram swallows nobody and three monsters remain. With one level
        // to go the first meal is enough to reach the end, so the other monster is spared and two
        // remain.
        CHECK(ranch.farm.monstersNumInFarm() == 3 - more);
    }
}

TEST_CASE("a monster can eat eggs, and eggs of its own colour raise its maximum level") {
    for (bool waits : {true, false}) {
        CAPTURE(waits);
        Ranch ranch;
        // This screen is for a monster that lives outside, so the ram is brought back from the
        // farm into the hut.
        Entity& ram = *ranch.farm.RestoreMonsterEntity(ranch.Rest(kRam, 2), &ranch.hut);
        ranch.LayEgg(3), ranch.LayEgg(5);  // 150 and 250; the second one has a higher rank
        int64_t before = Learnt(ram);
        ranch.stage.Open(CreateAllyMonsterGrow(&ram));
        ranch.stage.Tap("EXP +150");
        ranch.stage.Tap("EXP +250");
        ranch.stage.Tap("Feed");
        if (waits) ranch.stage.Wait(100);
        ranch.stage.top()->Pop();
        ranch.stage.Wait();
        CHECK(Learnt(ram) == before + 400);
        // The ram started with a maximum of 40, so both eggs together raise it by one level.
        CHECK(ram.monster().maxLevel == 41);
        CHECK(ranch.world.system<EggSystem>().CountEggsInWarehouse(&ranch.town()) == 0);
    }
}

TEST_CASE("an egg gets the food after it was confirmed; otherwise the food stays in the store") {
    for (bool decides : {true, false}) {
        CAPTURE(decides);
        Ranch ranch;
        Build(ranch.world, "Goods yard");
        ItemData& bread = Data::itemData.Get(20);
        AppData::AddItem(&ranch.town(), bread, 3);
        Entity& egg = ranch.LayEgg(2);
        REQUIRE(EggSystem::SetEgg(ranch.hut, egg));
        ranch.stage.Open(CreateEggHatching(&egg));
        ranch.stage.Tap("Choose food");
        // Moves to the bread, adds a loaf twice and closes the list. The choice is two loaves, but
        // nothing has been taken from the store yet.
        for (int key : {KEY_RIGHT, KEY_SELECT, KEY_SELECT, KEY_SOFT2}) ranch.stage.Press(key);
        ranch.stage.Wait();
        if (decides) {
            ranch.stage.Tap("Confirm");
            // Closing the screen right after the confirmation must not lose the meal.
            ranch.stage.top()->Pop();
        } else {
            ranch.stage.Press(KEY_SOFT2);
            ranch.stage.Tap("Yes");  // leaves without feeding
        }
        ranch.stage.Wait();
        CHECK(!ranch.stage.Shows("An egg grows"));
        CHECK(egg.egg().itemChargeNum == (decides ? 2 : 0));
        CHECK(egg.egg().exp == (decides ? 2 * bread.eggBonusExp : 0));
        // Three loaves were stored, so one is left after the meal and three if the player backs
        // out.
        CHECK(AppData::GetItemStock(&ranch.town(), bread) == (decides ? 1 : 3));
    }
}

TEST_CASE("each tap on a dish adds one for the egg, up to the stock and the limit of the egg") {
    // The egg has already eaten seven of ten, so three more fit in even with nine loaves. With two
    // loaves the stock is the limit.
    for (auto [loaves, most] : {std::pair(9, 3), std::pair(2, 2)}) {
        Ranch ranch;
        Build(ranch.world, "Goods yard");
        ItemData& bread =
            *Data::itemData.First([](const ItemData& i) { return i.name == "Round loaf"; });
        bread.Find(false);
        // Gear with the same number as the bread must be known too, or its page would not show the
        // piece that is tapped below.
        Data::equipData.Get(bread.id).Find(false);
        AppData::AddItem(&ranch.town(), bread, loaves);
        Entity& egg = ranch.LayEgg(1);  // can eat ten
        egg.egg().AddChargeItem(7);
        // The test and the item box share this list, so each tap can be checked while the box is
        // still open.
        auto food = std::make_shared<FeedList::element_type>();
        ranch.stage.Open(CreateItemBox({.tab = ITEM_BOX_TAB_ITEM,
                                        .mode = ITEM_BOX_MODE_EGG_HATCH,
                                        .who = &egg,
                                        .feed = food,
                                        .townSwitch = false}));
        // With nine loaves the amounts are 1, 2, 3, 3 and with two loaves 1, 2, 2, 2. A tap beyond
        // the limit changes nothing.
        for (int expected : {1, 2, most, most}) {
            ranch.stage.Tap("Round");
            // Repeated taps raise the amount in the same entry instead of adding new ones.
            REQUIRE(food->size() == 1);
            CHECK(food->front()[1] == expected);
        }
        // The page of gear has a piece of the same id. It is no food, so no button takes it back.
        ranch.stage.Tap("Gear");
        const auto& piece = ranch.stage.Drawn(Data::equipData.Get(bread.id).name).area;
        constexpr int kToButton = 18;
        // Aims to the right of the middle of the name and at its lower edge, where a dish would
        // have its button.
        ranch.stage.Tap(PointF{(piece.left + piece.right) / 2 + kToButton, piece.bottom});
        CHECK(food->front()[1] == most);
    }
}

TEST_CASE("a monster hatches once, also when the disk is full") {
    Ranch ranch;
    Entity& egg = ranch.LayEgg(1);
    REQUIRE(EggSystem::SetEgg(ranch.hut, egg));
    TemporaryFolder folder;
    WriteFileSafely(folder.Path() / "file", {});
    // The store is pointed at a plain file instead of a folder, so nothing can be written below
    // it.
    RecordStore::Setup(folder.Path() / "file");
    ExpectedErrors errors;
    ranch.stage.Open(CreateMonsterBorn(&egg));
    // The hatching is done as soon as the screen opens, before any key. The messages only tell
    // about it, so a failed save cannot make the egg hatch again.
    CHECK_FALSE(IsAlive(&egg));
    CHECK(ranch.farm.allyMonstersNum() == 1);
    // The new monster has a place in the hut where the egg was.
    CHECK(ranch.hut.facility().AnyStaff());
    ranch.stage.Press(KEY_SELECT);  // closes the message
    ranch.stage.Wait(200);
    CHECK(ranch.stage.Shows("Somebody has hatched!"));
}

TEST_CASE("the shop sells each kind of monster once a day, for a silver coin") {
    Ranch ranch;
    // The rank of the town and the best rank in the save are both raised, so the shop sees 20
    // whichever it looks at.
    ranch.town().parameter()[Param::Rank].Store(20);
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 20;
    ranch.stage.Open(CreateMonsterShop());
    // The first tap selects the monster and the second one buys it.
    auto buy = [&] {
        ranch.stage.Tap("Kelpling");
        ranch.stage.Tap("Kelpling");
    };
    buy();  // there is no coin yet
    CHECK(ranch.farm.monstersNumInFarm() == 0);
    CHECK(ranch.stage.Shows("short of"));
    for (int press = 0; press < 4; press++) {  // two pages
        ranch.stage.Press(KEY_SELECT);
        ranch.stage.Wait(30);
    }
    Build(ranch.world, "Silver box");
    // Two coins are stored, so the check for one left shows that the price was taken exactly once.
    AppData::AddCoinDeposit(&ranch.town(), *DataCache::silverCoin(), 2);
    buy();
    CHECK(ranch.stage.Shows("Kelpling is yours now"));
    CHECK(ranch.farm.monstersNumInFarm() == 1);
    CHECK(AppData::GetCoinDeposit(&ranch.town(), *DataCache::silverCoin()) == 1);
    ranch.stage.Press(KEY_SELECT);
    ranch.stage.Wait();
    // The bars around the name match a text that consists of the name alone. The message about the
    // purchase contains the name as well and must not count.
    CHECK(ranch.stage.Texts().find("| Kelpling |") == std::string::npos);

    // The shop sells it again on the next day, also if the clock was ahead today.
    Config::DEBUG = true;
    // A date 300 days earlier must also count as another day. A shop that waited for a later date
    // would stay sold out for a player who corrects the clock.
    for (int days : {1, -300}) {
        CAPTURE(days);
        AppData::Get().debugRealTimeChangeDays = days;
        AppData::PopAllSubForms();
        ranch.stage.Open(CreateMonsterShop());
        CHECK(ranch.stage.Shows("Kelpling"));
    }
    // Both settings are global and would otherwise change the tests that run afterwards.
    AppData::Get().debugRealTimeChangeDays = 0;
    Config::DEBUG = false;
}

TEST_CASE("the shop says what is missing to raise the monsters on sale") {
    Ranch ranch;
    ranch.stage.Open(CreateSelectMonsterShop());
    ranch.stage.Tap("Raise the rank");
    // The ranch was never given this item, so the message has to name it.
    CHECK(ranch.stage.Shows(Data::itemData.Get(Define::MONSTER_SHOP_LEVEL_UP_ITEM).name +
                            ": not enough"));
}
