/*
 * Runs monsters in a small world and checks where they go and what they leave behind. They must
 * roam without entering hidden cells, walk out of a town founded around them, and take along the
 * entity of their snore when they die asleep. Each test builds its own Realm, puts monsters in
 * with CallMonster and lets time pass with Run.
 */
#include <doctest/doctest.h>

#include "base/deref.h"
#include "game/ai/ai_system.h"
#include "game/combat/battle_helper.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/debug/fight_rows.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/realm.h"
#include "game/map/chip_place_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_system.h"

using namespace game;

TEST_CASE("monsters walk around near their birthplace, but never into the mist") {
    constexpr int kEdge = 112, kUpdates = 2000;  // the first row that is no longer hidden
    Realm realm;
    const auto& territory = realm.world.system<TerritorySystem>();
    Entities monsters;
    // Six monsters, at x 132 to 147, start on the edge itself, where one step up is already
    // hidden.
    for (int x = 132; x < 150; x += 3) {
        REQUIRE(territory.IsTerritory(x, kEdge));
        REQUIRE_FALSE(territory.IsTerritory(x, kEdge - 1));
        monsters.push_back(&CallMonster(realm.world, {x, kEdge}));
    }
    int steps = 0, hidden = 0;
    for (int i = 0; i < kUpdates; i++) {
        realm.Run(1);
        for (Entity* e : monsters) {
            if (!IsAlive(e)) continue;
            // Counts the updates a monster spends off its first row. Without such movement, hidden
            // would stay 0 and prove nothing.
            steps += At(*e).y != kEdge;
            hidden += !territory.IsTerritory(At(*e).x, At(*e).y);
        }
    }
    CHECK(steps > 0);
    CHECK(hidden == 0);
}

TEST_CASE("a monster leaves the land on which a town is founded") {
    Realm realm;
    World& world = realm.world;
    const Location at{139, 124};
    Entity& monster = CallMonster(world, at);
    const MapChipData& hall =
        Deref(MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWN_HALL));
    REQUIRE(ChipPlaceSystem::PlaceChip(
        world, {.xi = at.x - 2, .yi = at.y - 2, .chip = &hall, .constructEnd = true}));
    auto isInTown = [&] {
        return world.system<TownSystem>().IsTownTerritory(At(monster).x, At(monster).y);
    };
    REQUIRE(isInTown());
    for (Entity& e : world.GetSubSet(ComponentType::Human)) e.Destroy();  // nobody fights it
    // 3000 is just a limit; the loop ends as soon as the monster is outside.
    for (int i = 0; i < 3000 && IsAlive(&monster) && isInTown(); i++) realm.Run(1);
    CHECK_FALSE(isInTown());
}

TEST_CASE("a monster that dies in its sleep takes its snore along") {
    Realm realm;
    World& world = realm.world;
    Entity& sleeper = CallMonster(world, {140, 120});
    Entity& hunter = CallMonster(world, {141, 120});
    AISystem::ChangeState(sleeper, MonsterComponent::STATE_SLEEP, 0);
    realm.Run(1);
    // Taken before the blow, while the sleeper still remembers it.
    const Entity* snore = Recall(sleeper, BKL::ZZZ_ENTITY_ID);
    REQUIRE(snore);
    world.Send(EventType::Attack,
               List<AttackResult<Entity>>{
                   {.Attacker = &hunter, .Receiver = &sleeper, .Hit = true, .Damage = 1'000'000}});
    realm.Run(60);
    CHECK_FALSE(IsAlive(&sleeper));
    CHECK_FALSE(IsAlive(snore));
}
