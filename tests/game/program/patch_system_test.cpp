/*
 * Puts realms into states that an earlier run could have left behind, calls PatchSystem::Init and
 * looks at what it changed. Things that need a repair stand next to similar ones that must stay as
 * they are, often just on the other side of a limit. Each test case builds its own Realm and
 * finishes the faulty state before it calls Init. References and pointers taken before that call
 * are read after it, so the checks see the live objects. Language, Saved values and the list of
 * forms are global, and need care between cases.
 */
#include "game/program/patch_system.h"

#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/common/clock.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/realm.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "language/language.h"

using namespace game;

TEST_CASE("wrong data of older saves is repaired when the realm starts") {
    Realm realm;
    World& world = realm.world;
    auto settle = [&]() -> Entity& {
        return world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({});
    };
    Entity &lost = settle(), &busy = settle(), &stuck = settle();
    // One coordinate is below the map and one is beyond it. They become the nearest valid cells, 0
    // and 159, and the position must follow the cell: 159 * 24 = 3816.
    lost.cell().xi = -3, lost.cell().yi = 170;
    // Both sides of the limit: a list of 500 scripts is kept whole, and one of 501 is shortened.
    busy.ai().scripts.assign(500, {1});
    stuck.ai().scripts.assign(501, {1});
    int64_t now = AppData::GetTimeMillis(), day = 86'400'000;
    // Only the time that lies in the future is reset to 0. The collect time is a day in the past,
    // which is plausible, so it must survive.
    MiningComponent& pump =
        world.CreateEntity()
            .AddMining({.lastUpdateTimeMillis = now + day, .lastCollectTimeMillis = now - day})
            .mining();
    // A hatch time 366 days ahead is taken as wrong and brought to less than a day from now, while
    // one 364 days ahead is kept to the millisecond.
    EggComponent& egg = world.CreateEntity().AddEgg({.hatchTimeMillis = now + 366 * day}).egg();
    EggComponent& slow = world.CreateEntity().AddEgg({.hatchTimeMillis = now + 364 * day}).egg();
    Entity& ally = *world.CreateAllyMonster({.id = 0, .at = Location{100, 100}, .maxLevel = 90});
    ally.monster().level = 90;  // without the abilities of this level
    MapChipData& anvil = *Data::mapChipData.First(
        [](const MapChipData& chip) { return chip.category == MapChipData::CATEGORY_STUDIO; });
    anvil.AddStock(1);  // it was removed from a house, and is not in the list of things to build
    // If AddStock already marked the chip as found, the check after Init would prove nothing.
    REQUIRE(anvil.isUnfound());
    // A room with a wall in its doorway on the right
    Entity& floor = *MapSystem::GetMapChip(world, 100, 100, false);
    // The trigger depends on the cell to the right, which makes that side the doorway. Init must
    // remove the right wall only; the upper one blocks nothing and stays.
    floor.AddTrigger({.dependencyEntity = MapSystem::GetMapChip(world, 101, 100, false)});
    for (int dir : {Direction::UP, Direction::RIGHT})
        REQUIRE(WallPlaceSystem::PlaceWall(floor, dir, ChipCalled("板の間").wallData()));

    world.system<PatchSystem>().Init(world);
    CHECK(Param::GetMaxValue(&ally, Param::HP) ==
          ally.monster().data().GetParameter(Param::HP, 90));
    CHECK(lost.cell().xi == 0);
    CHECK(lost.cell().yi == 159);
    CHECK(lost.position().z == 159 * 24);
    CHECK(busy.ai().scripts.size() == 500);
    CHECK(stuck.ai().scripts.size() < 500);
    CHECK(pump.lastUpdateTimeMillis == 0);
    CHECK(pump.lastCollectTimeMillis == now - day);
    CHECK(egg.hatchTimeMillis < now + day);
    CHECK(slow.hatchTimeMillis == now + 364 * day);
    CHECK(!anvil.isUnfound());
    CHECK(WallPlaceSystem::GetWall(floor, Direction::UP));
    CHECK(!WallPlaceSystem::GetWall(floor, Direction::RIGHT));
}

TEST_CASE("objects without an owner are removed, and objects in use stay") {
    Realm realm;
    World& world = realm.world;
    Entity& person = world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({});
    auto goods = [&]() -> Entity& {
        return world.CreateProduct(Location{100, 100}, DataTypes::Item, 1, 1);
    };
    // Apart from the first, these products are each tied to something: a parent, a projectile, a
    // subject of a person or a remembered id. Init must recognise each of these ties, or it would
    // delete goods that are still in use.
    Entity &forgotten = goods(), &carried = goods(), &flying = goods(), &onCounter = goods(),
           &onOther = goods(), &finished = goods();
    flying.AddProjectile({});
    person.ai().subject2 = &onCounter;  // as guests do when they pay
    Remember(person, BKL::PRODUCT_ENTITY_ID, onOther);
    carried.position().parent = &person;
    world.CreateHuman({.job = 1, .at = Location{100, 100}})->ai().subject = &finished;
    Entity& aura = world.CreateEffect({0, 0, 0}, EffectIds::MONSTER_AURA, true);
    Entity& other = world.CreateEffect({0, 0, 0}, EffectIds::SMOKE, true);
    // The id belongs to a living entity, so testing whether it exists is not enough. Init must see
    // that it is a product and reset the field to -1.
    person.human().staffId = carried.id();  // this is not a workplace
    // Takes an area whose secret chip really exists, because the next line needs the facility of
    // that chip.
    AreaData& area = *Data::areaData.First(
        [](const AreaData& data) { return Data::mapChipData.Find(data.secretChipId); });
    FacilityData& secret = Data::mapChipData.Get(area.secretChipId).facilityData();
    // The area counts as explored, but its secret chip is neither in stock nor in the world.
    world.system<AreaSystem>().SetAreaState(AreaData::STATE_EXPLORED,
                                            world.system<AreaSystem>().GetArea(area));

    // Init runs at each start, so a second run must change nothing more. The stock of the secret
    // must still be 1, not 2.
    for (int start = 0; start < 2; start++) {
        world.system<PatchSystem>().Init(world);
        CHECK(!IsAlive(&forgotten));
        CHECK(IsAlive(&carried));
        CHECK(IsAlive(&finished));  // its maker takes it in the next update
        CHECK(IsAlive(&flying));
        CHECK(IsAlive(&onCounter));
        CHECK(IsAlive(&onOther));
        CHECK(!IsAlive(&aura));
        CHECK(IsAlive(&other));
        CHECK(person.human().staffId == -1);
        CHECK(secret.stock() == 1);  // it was lost, so it can be built again
    }
    // Takes the stock from 1 back to 0, as if the player had begun to build it. The construction
    // below must then count as the missing piece, or the player would get a second one.
    secret.AddStock(-1);
    world.CreateEntity().AddConstruction({.mapChipDataId = area.secretChipId});
    world.system<PatchSystem>().Init(world);
    CHECK(secret.stock() == 0);  // it is being built
}

TEST_CASE("a realm that began in Japanese gets English names for people and towns") {
    Realm realm;
    World& world = realm.world;
    int before = Language::Get();
    Language::Set(Language::ENGLISH);
    // Names are translated in parts: "ユアン・" and "モス" give "Ewan " and "Moss". "花子" has no entry,
    // so the whole name stays instead of becoming half English. In the last entry <0> stands for
    // the number, so "1つ目の街" gives "Town 1".
    Language::SetTextTable({{"ユアン・", "Ewan "}, {"モス", "Moss"}, {"<0>つ目の街", "Town <0>"}});
    auto born = [&](const char* name) {
        Entity& e = *world.CreateHuman({.job = 1, .at = Location{100, 100}});
        e.human().name = name;
        return &e.human().name;
    };
    auto founded = [&](int id, const char* name) {
        return &world.CreateEntity().Addtown({.id = id, .name = name}).town().name;
    };
    std::pair<const std::string*, const char*> names[] = {
        {born("ユアン・モス"), "Ewan Moss"},
        {born("ユアン・花子"), "ユアン・花子"},  // the player has chosen this name
        {born("Moss"), "Moss"},
        {founded(1, "1つ目の街"), "Town 1"},
        {founded(2, "みなと町"), "みなと町"},
    };
    world.system<PatchSystem>().Init(world);
    for (auto [now, expected] : names) CHECK(*now == expected);
    // Table and language are global, so they are put back for the tests that follow.
    Language::SetTextTable({});
    Language::Set(before);
}

TEST_CASE("a ruler gets the missing promotions, but only those") {
    Realm realm;
    Entity& king = realm.world.CreateHuman({.job = 0, .at = Location{100, 100}})->AddResident({});
    struct Case {
        int best, rank;  // rank of the best town, and of the ruler's job
        size_t missed;
    };
    // The numbers fit a rank of 1 + best / 15, with 6 as the highest. A best town of 75 gives 1 +
    // 5 = 6, so a ruler of rank 2 has missed 4 promotions. 90 would give 7, but a ruler of rank 6
    // gets nothing more.
    for (Case c : {Case{14, 1, 0}, {15, 1, 1}, {15, 2, 0}, {44, 3, 0}, {75, 2, 4}, {90, 6, 0}}) {
        CAPTURE(c.best);
        AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = c.best;
        king.human().jobId =
            Data::jobData
                .First([&](const JobData& job) { return job.isKing() && job.rank == c.rank; })
                ->id;
        realm.world.system<PatchSystem>().Init(realm.world);
        // Each missed promotion opens one form. The list is cleared afterwards, or the next case
        // would count these forms again.
        CHECK(FormManager::GetInstance().EnumerateForms().size() == c.missed);
        FormManager::GetInstance().Clear();
    }
}
