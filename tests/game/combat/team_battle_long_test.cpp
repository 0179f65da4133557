// Complete battles of two teams.
#include <doctest/doctest.h>

#include "game/fixture/boss_fights.h"
#include "game/fixture/team_battle.h"
#include "trials.h"

TEST_CASE("ten thousand battles end, and no two fighters stand in the same place") {
    // The same check as in the short test, which has a fixed 200 battles. Here Trials decides the
    // number.
    game::FightBattles(Trials(10'000));
}

TEST_CASE("everybody comes home once after a fight against a boss, with the prizes") {
    game::FightBosses(Trials(10'000));
}
