// Whole battles of two teams.
#include <doctest/doctest.h>

#include "game/fixture/team_battle.h"

TEST_CASE("two hundred battles end, and nobody stands on another's place") {
    game::FightBattles(200);
}

TEST_CASE("everybody in a fight, team by team") {
    using namespace game;
    Realm realm;
    auto somebody = [] {
        return Worlds::Instance().Main.CreateHuman({.job = 1, .at = Location{80, 80}});
    };
    Entity *a = somebody(), *b = somebody(), *c = somebody();
    Team teams[] = {{0, {a, {b, a}}}, {1, {c, {c}}}};
    CHECK(BattleSystem::GetAllMembers(teams) == Entities{b, a, c});
}
