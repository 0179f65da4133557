// Caves that are entered from their own screens.
#include "expected_errors.h"
#include "game/ai/character_factories.h"
#include "game/combat/define.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/guerrilla_system.h"
#include "game/data/data_cache.h"
#include "game/data/guerrilla_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/special_boss_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/program/battle_form.h"
#include "game/screens/parties/open.h"
#include "io/record_store.h"

namespace game {
namespace {

// Two people, and a hall with more energy than a new town can have.
struct RestedTown {
    // The maximum is raised first, so that the amount added next is no larger than it. The hall
    // and the town can be used here because the member initializers have run before this body.
    explicit RestedTown(int stamina) {
        (*hall.parameter().paramSet)[Param::Stamina].SetMaxValue(stamina);
        AppData::AddStamina(stamina);
        for (int i = 0; i < 2; i++) {
            Entity& e = *world.CreateHuman({.job = 1, .at = At(hall), .town = &town});
            e.AddResident({.town = &town});
            people.push_back(&e);
        }
    }
    // Needs a cave's screen on top, and leaves it with both people of the town as the party.
    void Choose(Stage& stage) {
        stage.Tap("Choose the party");
        for (const Entity* e : people) stage.Tap(e->human().name);
        stage.Tap("Confirm");
    }

    // The order of these members matters: the hall is built in the world and the town is read from
    // the hall, so each must stand below the one it uses.
    World& world = Worlds::Instance().Main;
    Entity& hall = Build(world, "Town hall");
    Entity& town = *hall.facility().belongTown;
    Entities people;
};

}  // namespace

// The price for two is 350 + 2 * 8 = 366. It is checked on the screen and again in the energy that
// is really taken.
TEST_CASE("the endless cave takes one party at a time, for 350 energy and 8 for each member") {
    Stage stage;
    RestedTown realm(1000);
    auto& dungeons = realm.world.system<DungeonConquestSystem>();
    auto& towns = realm.world.system<TownSystem>();
    Entity* other = Build(realm.world, "Town hall").facility().belongTown;
    towns.SetCurrentTown(&realm.town);
    stage.Open(CreateEndlessDungeon(&realm.hall));
    stage.Tap("Go for it");  // the party is still empty
    CHECK(dungeons.conquests().empty());
    realm.Choose(stage);
    CHECK(stage.Shows("366"));
    towns.SetCurrentTown(other);  // as if the list of people showed another town
    stage.Wait();
    CHECK(stage.Shows("366"));
    towns.SetCurrentTown(&realm.town);
    // Read just before the tap, so that the difference is the price alone.
    int before = AppData::GetStamina();
    stage.Tap("Go for it");
    CHECK(AppData::GetStamina() == before - 366);
    auto run = dungeons.SearchConquest(DungeonConquest::kEndlessId);
    REQUIRE(run);
    CHECK(run->state == DungeonConquest::WaitingForMember);
    CHECK(run->membersNum() == 2);
    CHECK(run->dungeonObjectQueue.size() > 2);
}

// Two people cost 366, which is above the maximum of 300, so the tap on "Go for it" leads to an
// offer that "Spend" accepts. The energy at hand is used up as well, which is why 0 remains.
TEST_CASE("diamonds can replace energy for the endless cave") {
    Stage stage;
    RestedTown realm(300);
    AppData::AddCoin(1000);
    stage.Open(CreateEndlessDungeon(&realm.hall));
    realm.Choose(stage);
    stage.Tap("Go for it");
    stage.Tap("Spend");
    CHECK(realm.world.system<DungeonConquestSystem>().SearchConquest(DungeonConquest::kEndlessId));
    CHECK(AppData::GetStamina() == 0);
}

TEST_CASE("the price of Tolliver's cellar depends on the maximum of energy, not on the party") {
    Stage stage;
    RestedTown realm(200);
    AppData::LoadResource(AppData::RSRES_MONSTER);
    GuerrillaSystem::isAlwaysOpen = true;
    // Not every record can be placed in this town, so the first one that succeeds ends the loop.
    for (const GuerrillaData& data : Data::guerrillaData)
        if (realm.world.system<GuerrillaSystem>().PlaceTolliverDungeon(data)) break;
    GuerrillaSystem::openMorvoRoom = true;  // also in a town with a low rank
    // A whole-number division: a maximum of 200 would give 200 * 60 / 100 = 120.
    int cost = AppData::GetMaxStamina() * 60 / 100;
    stage.Open(CreateGuerrillaDungeon(realm.world.system<GuerrillaSystem>().tolliverDungeon()));
    // Without this loss the energy would be full already, and the check after sharing would prove
    // nothing.
    AppData::SubStamina(cost);  // a player who shares the cellar gets the energy back, once
    stage.Tap("Share");
    stage.Tap("Yes");
    stage.Wait(40);
    CHECK(AppData::GetStamina() == AppData::GetMaxStamina());
    CHECK_FALSE(stage.Shows("Share"));
    CHECK(stage.Shows(std::to_string(cost)));
    // Sharing has filled the energy by now. The same number serves twice: an empty party must
    // leave it alone, and the real start must lower it by the cost.
    int before = AppData::GetStamina();
    stage.Tap("Go for it");
    CHECK(AppData::GetStamina() == before);
    realm.Choose(stage);
    // The party now has two members and the price is still the same, unlike in the endless cave.
    CHECK(stage.Shows(std::to_string(cost)));

    // The guest leaves one chest and disappears.
    for (Entity* e : realm.people)
        for (auto id : {Param::HP, Param::Attack, Param::Defense})
            e->parameter()[id].Set(9'999, 9'999, true);
    auto count = [&](int type) { return realm.world.GetSubSet(type).count(); };
    // Both numbers are taken before the fight and compared with the same counts after it.
    int chests = count(ComponentType::Treasure), monsters = count(ComponentType::Monster);
    RecordStore::Setup("/proc/no such folder");  // the fight must continue with a full disk
    // Has to live until the end of the test, because saving can fail at any moment from here on.
    ExpectedErrors errors;
    stage.Tap("Go for it");
    CHECK(AppData::GetStamina() == before - cost);
    // The cast gives null if another form is on top, and REQUIRE stops the test before the pointer
    // is used.
    auto* fight = dynamic_cast<BattleForm*>(FormManager::GetInstance().GetTopForm());
    REQUIRE(fight);
    // This refers into the battle world. The loop that presses a key runs until that world is
    // gone, so the result has to be read before it.
    auto& battle = Worlds::Instance().Battle->system<BattleSystem>();
    // The limit turns a fight that never ends into a failed check instead of a test that hangs.
    for (int i = 0; i < 20'000 && battle.state() != BattleSystem::STATE_ENDING; i++)
        fight->Update();
    CHECK(battle.result() == BattleSystem::Result::Victory);
    while (Worlds::Instance().Battle) stage.Press(KEY_SELECT);
    realm.world.Update(0);
    CHECK(count(ComponentType::Treasure) == chests + 1);
    CHECK(count(ComponentType::Monster) == monsters);
    // Both switches are static and would stay on for the tests that follow.
    GuerrillaSystem::isAlwaysOpen = GuerrillaSystem::openMorvoRoom = false;
}

// Asks the system for the price directly, without a screen. In the second row 40 is the part for
// five members, 5 * 8, on top of 650 for difficulty 3. The endless cave gives 0 here although its
// screen asks for energy, so that price is not part of this calculation.
TEST_CASE("the price of a fight against a guest") {
    Stage stage;
    RestedTown realm(200);
    int most = AppData::GetMaxStamina();
    struct {
        int cave, difficulty, members, cost;
    } cases[] = {
        {MapChipData::CATEGORY_DUNGEON_MORVO, 0, 0, 300},
        {MapChipData::CATEGORY_DUNGEON_MORVO, 3, 5, 650 + 40},
        {DataCache::tolliverDungeon()->category, 0, 5,
         most * Define::GUERRILLA_TOLLIVER_DUNGEON_COST_PER[0] / 100},
        {MapChipData::CATEGORY_DUNGEON_ENDLESS, 0, 5, 0},
    };
    for (auto [category, difficulty, members, cost] : cases) {
        CAPTURE(category);
        MapChipData cave;
        cave.category = category;
        SpecialBossData guest;
        guest.difficulty = difficulty;
        CHECK(realm.world.system<GuerrillaSystem>().GetStaminaCost(cave, guest, members) == cost);
    }
}

}  // namespace game
