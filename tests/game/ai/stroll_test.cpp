/*
 * Watches how people move on small maps drawn as text: whether a queued state ends a stroll, what
 * becomes of a reservation without a path, how a closed fence is left, and whether a crowd keeps
 * off the fences. The tests settle people by cell, give them a state or a Plan, run the town and
 * then read place and state.
 */
#include <doctest/doctest.h>

#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/town.h"

using namespace game;

TEST_CASE("somebody who was stopped does not start again") {
    Town town("....\n....");
    Entity& ann = town.Settle({1, 1});
    // With 0 the new state is the first command in the queue, with 3 a wait stands before it; the
    // run lasts 1 or 4 steps.
    for (int pause : {0, 3}) {
        CAPTURE(pause);
        AISystem::ChangeState(ann, HumanComponent::STATE_WANDER, 0);
        ann.ai().RemoveAllCommands();
        if (pause) Plan(ann).Wait(pause);
        Plan(ann).State(HumanComponent::STATE_THINKING);
        town.Run(pause + 1);
        CHECK(ann.ai().state == HumanComponent::STATE_THINKING);
        CHECK(ann.ai().scripts.empty());
    }
}

TEST_CASE("nobody uses a building from afar if no way leads to it") {
    Town town(R"(H.........
..........
.....####.
.....#L.#.
.....#..#.
.....####.)");
    Entity& ann = town.Settle({3, 4});
    Entity& behindFence = town.BuildingAt({6, 3});
    AppData::Saved(AppData::SAVEI_TIME) = 13 * 3600;
    Remember(ann, BKL::USE_FACILITY_ENTITY_ID, behindFence);
    AISystem::ChangeState(ann, HumanComponent::STATE_USE_OUTDOOR_FACILITY, 0);
    // The building is reserved as soon as the state begins, before she has looked for a path, so
    // the check at the end proves a release.
    REQUIRE(behindFence.facility().IsAssigned(&ann));
    town.Run(20);
    CHECK_FALSE(behindFence.facility().IsAssigned(&ann));
}

TEST_CASE("somebody around whom a fence was finished steps over it, and nobody steps in") {
    Town town(R"(..........
..####....
..#..#....
..#..#....
..####....
..........)");
    // Both rounds must end at {8, 4}: the first has it as goal, the second starts there and has
    // the fenced {3, 2} as goal.
    for (bool inside : {true, false}) {
        CAPTURE(inside);
        Location within{3, 2}, without{8, 4}, goal = inside ? without : within;
        Entity& ann = town.Settle(inside ? within : without);
        Halt(ann);
        // The wait is longer than the 300 steps, so she does not stroll off again before the
        // check.
        Plan(ann).Walk({Town::kCorner.x + goal.x, Town::kCorner.y + goal.y}).Wait(1000);
        town.Run(300);
        CHECK(Town::PlaceOf(ann) == without);
    }
}

TEST_CASE("five hundred people walk through a town for a day") {
    Town town(R"(........................
........................
......####..............
......#..#..............
......#..#......##......
......####......##......
........................
........................)");
    Entities people;
    // They start in the top and bottom rows, which have no fence: number 30 stands in column 6 of
    // row 7.
    for (int i = 0; i < 500; i++) people.push_back(&town.Settle({i % 24, i / 24 % 2 * 7}));
    std::vector<int> visited(people.size());
    std::vector<Location> last(people.size());
    for (int hour = 0; hour < 24; hour++) {
        town.Run(180);
        for (size_t i = 0; i < people.size(); i++) {
            Location place = Town::PlaceOf(*people[i]);
            // A visit counts if the place differs from the one 180 steps earlier. The first sample
            // is compared with a default Location, so it can count without a walk.
            visited[i] += std::exchange(last[i], place) != place;
            if (!town.Contains(place)) FAIL("somebody left the town");
            const Entity* ground = town.world.map().mapChips[At(*people[i]).y][At(*people[i]).x];
            if (ground->mapChip().GetData().type == MapChipData::TYPE_BARRIER)
                FAIL("somebody stands in a fence");
        }
    }
    // Everybody was in several places.
    CHECK(*std::ranges::min_element(visited) >= 5);

    // Loaded twice with the same seed, they walk the same ways.
    Bytes saved = town.Save();
    auto goOn = [&] {
        // Seeded before loading, so that random numbers drawn while loading are the same in both
        // runs, too.
        Random::Seed(7);
        town.Load(saved);
        town.Run(300);
        return town.Save();
    };
    Bytes once = goOn();
    CHECK(goOn() == once);
}
