// Whole battles of two teams.
#include <doctest/doctest.h>

#include "game/fixture/boss_fights.h"
#include "game/fixture/team_battle.h"
#include "trials.h"

TEST_CASE("ten thousand battles end, and nobody stands on another's place") {
    game::FightBattles(Trials(10'000));
}

TEST_CASE("whoever fought a boss comes home once, with what he won") {
    game::FightBosses(Trials(10'000));
}
