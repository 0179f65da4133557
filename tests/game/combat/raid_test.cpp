// Monsters that attack a town.
#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/ai/fight.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/balloon_data.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"

using namespace game;

namespace {

// Raiders some cells west of the town hall. They are too strong for everybody.
Entities March(FirstTown& realm, int num) {
    constexpr int kLevel = 500;
    Location hall = At(*realm.town().town().townhall);
    Entities raiders;
    for (int i = 0; i < num; i++) {
        // Raider i stands 12 cells west of the hall and i cells further along y, so no two start
        // in the same cell.
        raiders.push_back(realm.world.CreateEnemyMonster(
            {.id = 0, .at = Location{hall.x - 12, hall.y + i}, .level = kLevel, .maxLevel = 1000},
            nullptr, {0, 0}));
        // Orders the attack directly, so the tests that use March need not set up a night in which
        // a raid begins by itself.
        realm.world.system<EnemyBaseSystem>().Attack(*raiders.back());
    }
    return raiders;
}

}  // namespace

TEST_CASE("when the town hall falls, the raiders leave with half of the town's goods") {
    FirstTown realm;
    Entity &town = realm.town(), &hall = *town.town().townhall;
    // An odd amount shows the rounding: of 7 wood, the town must keep 3.
    town.parameter()[Param::Wood].Store(7);
    // Read before the raid, because losing the hall must not change the rank.
    int rank = Param::GetValue(&town, Param::Rank);
    Entities raiders = March(realm, 4);
    realm.Run(500);
    CHECK(town.town().lossCount == 1);
    CHECK(std::ranges::none_of(raiders, &IsAlive));
    // The hall fell during the raid, yet it must be back at full HP by now.
    CHECK(Param::GetRate(&hall, Param::HP) == 100);
    CHECK(town.parameter()[Param::Wood].storedValue() == 3);
    CHECK(Param::GetValue(&town, Param::Rank) == rank);
}

TEST_CASE("raiders choose their targets in turn") {
    FirstTown realm;
    Entities raiders = March(realm, 10);
    // A raider has chosen once his blackboard holds the id of a facility to attack.
    auto chosen = [&] {
        return std::ranges::count_if(raiders, [](const Entity* e) {
            return e->ai().bl.ContainsKey(BKL::ATTACK_TARGET_FACILITY_ENTITY_ID);
        });
    };
    // Four raiders choose in one round at most. Of ten, 4 have a target after the first round, 8
    // after the second, and the last two follow in the third.
    for (int expected : {4, 8, 10}) {
        realm.Run(1);
        CHECK(chosen() == expected);
    }
}

TEST_CASE("a raid starts only once in its night") {
    constexpr int kFullMoon = 3;
    FirstTown realm;
    Location hall = At(*realm.town().town().townhall);
    // Unlike March, this does not call Attack. The monster just stands there, and the system
    // itself has to decide whether it marches.
    auto roam = [&]() -> Entity& {
        return *realm.world.CreateEnemyMonster(
            {.id = 0, .at = Location{hall.x - 12, hall.y}, .level = 1, .maxLevel = 1000}, nullptr,
            {0, 0});
    };
    auto marches = [](const Entity& e) {
        return e.ai().priorityState == MonsterComponent::STATE_ATTACK;
    };
    AppData::Saved(AppData::SAVEI_MONTH) = kFullMoon;
    AppData::Saved(AppData::SAVEI_TIME) = 21 * 3600;
    Entity& first = roam();
    realm.Run(1);
    CHECK(marches(first));
    // Arrives when the raid of this night has already begun, so it must not join, even after
    // several more rounds.
    Entity& late = roam();
    realm.Run(5);
    CHECK_FALSE(marches(late));
    // A round at noon separates the two nights. When the time is set to 21:00 again, it counts as
    // a new night and the late monster marches. The month stays the same throughout.
    AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
    realm.Run(1);
    CHECK_FALSE(marches(late));
    AppData::Saved(AppData::SAVEI_TIME) = 21 * 3600;
    realm.Run(1);
    CHECK(marches(late));
}

TEST_CASE("a raid ends when there is nothing left to destroy") {
    FirstTown realm;
    const auto& raids = realm.world.system<EnemyBaseSystem>();
    Location place = At(realm.Build("けいこ場"));
    // Looks the chip up by its place on each call, so the check after the raid sees what stands
    // there by then.
    auto yard = [&] { return MapSystem::GetMapChip(realm.world, place.x, place.y, true); };
    // With the yard at 1 HP and the hall already at 0, the raiders soon run out of targets.
    Param::SetValue(yard(), Param::HP, 1);
    Param::SetValue(realm.town().town().townhall, Param::HP, 0);
    Entities raiders = March(realm, 4);
    // The raid has to be seen running first. Otherwise the last check would also pass if it had
    // not begun at all.
    for (int i = 0; i < 300 && !raids.IsAttacking(); i++) realm.Run(1);
    CHECK(raids.IsAttacking());
    realm.Run(300);
    CHECK(yard()->hasConstruction());
    // The raiders survive here, in contrast to the raid that brings down the hall, after which
    // none of them is alive.
    CHECK(std::ranges::all_of(raiders, &IsAlive));
    CHECK_FALSE(raids.IsAttacking());
}

TEST_CASE("raiders have to pass the lookout") {
    FirstTown realm;
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    Entity &tower = realm.Build("見張り台"),
           &guard = *realm.world.CreateHuman({.at = At(tower), .town = &realm.town()});
    guard.AddResident({.town = &realm.town()});
    TownSystem::AttachStaff(tower, &guard, 0);
    realm.Run(300);  // until he is on the tower
    // The tower has to count as a target before the raider comes, or the fight below would not
    // show that the lookout stopped him.
    REQUIRE(Ai::IsAttackTarget(&tower, &realm.town()));
    March(realm, 1);
    auto fights = [&] { return guard.ai().state == HumanComponent::STATE_BATTLE; };
    // Stops in the round in which the guard starts to fight, so the hall's HP is checked at that
    // moment: the raider must not have reached it before.
    for (int i = 0; i < 1500 && !fights(); i++) realm.Run(1);
    CHECK(fights());
    CHECK(Param::GetRate(realm.town().town().townhall, Param::HP) == 100);
}

TEST_CASE("watchmen are on their towers when a raid begins") {
    constexpr int kFullMoon = 3;
    FirstTown realm;
    Entity &tower = realm.Build("見張り台"),
           &guard = *realm.world.CreateHuman({.at = At(tower), .town = &realm.town()});
    guard.AddResident({.town = &realm.town()});
    TownSystem::AttachStaff(tower, &guard, 0);
    AppData::Saved(AppData::SAVEI_MONTH) = kFullMoon;
    // Early enough for the watchman to be asleep still. He has to be on his tower by 20:00.
    AppData::Saved(AppData::SAVEI_TIME) = 17 * 3600;
    // Live also moves the clock, which the wait for 20:00 below depends on.
    realm.Live(400);
    REQUIRE(guard.ai().state == HumanComponent::STATE_SLEEP);
    Location hall = At(*realm.town().town().townhall);
    // Starts 40 cells west of the hall, much farther away than the raiders of March, and gets no
    // order to attack.
    realm.world.CreateEnemyMonster({.id = 0, .at = Location{hall.x - 40, hall.y}, .maxLevel = 1000},
                                   nullptr, {0, 0});
    while (AppData::GetHour() < 20) realm.Live(1);
    CHECK(Ai::IsAttackTarget(&tower, &realm.town()));
}

TEST_CASE("a watchman does not look for the way if a palisade stands before his ladder") {
    FirstTown realm;
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    Entity &tower = realm.Build("見張り台"),
           &guard = *realm.world.CreateHuman(
               {.at = At(*realm.town().town().townhall), .town = &realm.town()});
    guard.AddResident({.town = &realm.town()});
    // The ladder is on the side opposite to the tower's direction, so the inverted offset leads to
    // the cell in front of it.
    Location out = Direction::OFFSETS[Direction::Invert(tower.direction().dir)];
    Location front{At(tower).x + out.x, At(tower).y + out.y};
    // The palisade is placed as already built, so it blocks that cell from the first round. The
    // test means nothing without it, hence the REQUIRE.
    REQUIRE(ChipPlaceSystem::PlaceChip(
        realm.world, {.xi = front.x,
                      .yi = front.y,
                      .chip = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_BARRIER),
                      .range = {front},
                      .constructEnd = true}));
    TownSystem::AttachStaff(tower, &guard, 0);
    int asks = 0;
    // Height alone is not enough: he must be above the ground and also past phase 0.
    auto isOnTower = [&] { return guard.position().y > 0 && guard.ai().phase > 0; };
    for (int i = 0; i < 1500 && !isOnTower(); i++) {
        realm.Run(1);
        // Balloons are looked at after each round, since one that came and went would be missed at
        // the end. Counting the same balloon twice does no harm, because the sum must be 0.
        for (const Entity& balloon : realm.world.GetSubSet(ComponentType::Fukidashi))
            asks +=
                Data::balloonData.Get(balloon.fukidashi().dataId).CheckFlag(BalloonFlags::LostWay);
    }
    CHECK(isOnTower());
    CHECK(asks == 0);
}

TEST_CASE("a palisade holds raiders up on their way to the town hall") {
    FirstTown realm;
    Location fence = At(realm.Build("丸太の防壁"));
    // The chip at this place is read anew each time. The palisade is gone as soon as its type is
    // no longer a barrier.
    auto stands = [&] {
        const Entity* chip = MapSystem::GetMapChip(realm.world, fence.x, fence.y, true);
        return chip->mapChip().GetData().type == MapChipData::TYPE_BARRIER;
    };
    March(realm, 1);
    for (int i = 0; i < 3000 && stands(); i++) realm.Run(1);
    CHECK_FALSE(stands());
    // The loop ended in the round in which the palisade fell, so the hall must still be untouched.
    CHECK(Param::GetRate(realm.town().town().townhall, Param::HP) == 100);
}

TEST_CASE("what a raider leaves at a palisade can be fetched") {
    FirstTown realm;
    Location fence = At(realm.Build("丸太の防壁"));
    Entity& raider = *March(realm, 1)[0];
    for (int i = 0; i < 3000 && At(raider) != fence; i++) realm.Run(1);
    REQUIRE(At(raider) == fence);
    // Any kind that drops a treasure will do. The raider takes over its id, so that DropTreasure
    // has a chest to leave.
    const MonsterData* rich = Data::monsterData.First(
        [](const MonsterData& kind) { return kind.dropDataType == kind.DROP_DATA_TYPE_TREASURE; });
    raider.monster().dataId = rich->id;
    const Entity* chest = EnemyBaseSystem::DropTreasure(raider);
    realm.Run(60);
    // The raider stands on the cell of the palisade itself, so the chest must end up on a
    // neighbouring cell and not under it.
    CHECK(Distance(At(*chest), fence) == 1);
}

TEST_CASE("a hole for monsters calls a certain number in one night") {
    FirstTown realm;
    const Entity& hole = realm.Build("モンスターの穴");
    const FacilityComponent& facility = hole.facility();
    int most = facility.GetData().GetProductCapacity(facility.limitLevel());
    REQUIRE(most > 0);
    auto come = [&] {
        int count = 0;
        // Counts just the enemies that belong to this hole, so others on the map do not disturb
        // the result.
        for (const Entity& e : realm.world.GetSubSet(ComponentType::Enemy))
            count += e.enemy().enemyBase == &hole;
        return count;
    };
    // One night in order, across midnight. The previous hour is (hour + 23) % 24, which gives 19
    // for 20 and 23 for 0.
    for (int hour : {20, 21, 22, 23, 0, 1, 2, 3, 4}) {
        AppData::Saved(AppData::SAVEI_TIME) = hour * 3600;
        realm.world.Send(EventType::ChangeHour, (hour + 23) % 24, hour);
        // Some must have come by the first hour already. The full number is due at the end of the
        // night.
        CHECK(come() > 0);
    }
    CHECK(come() == most);
}

TEST_CASE("caves send no more monsters than the island can hold") {
    FirstTown realm;
    Location at = At(*realm.town().town().townhall);
    // Goes west from the hall, cell by cell, until a place accepts the cave.
    do at.x--;
    while (!realm.world.system<EnemyBaseSystem>().PlaceDungeon(at));
    // A reference to the live subset, so later counts include enemies created in the meantime.
    const Subset& wild = realm.world.GetSubSet(ComponentType::Enemy);
    AppData::Saved(AppData::SAVEI_TIME) = 21 * 3600;
    auto come = [&] {
        int before = wild.count();
        realm.world.Send(EventType::ChangeHour, 20, 21);
        return wild.count() - before;
    };
    CHECK(come() == 1);
    // The limit comes from the best rank that a town has reached. Once the island is filled up to
    // it, the same change of hour must bring nobody.
    int most = Data::rankData.Get(AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK)).maxEnemies;
    while (wild.count() < most)
        realm.world.CreateEnemyMonster({.id = 0, .at = at, .maxLevel = 1000}, nullptr, {0, 0});
    CHECK(come() == 0);
}
