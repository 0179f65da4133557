// Whole battles of two teams.
#include <doctest/doctest.h>

#include "game/fixture/team_battle.h"

TEST_CASE("two hundred battles end, and nobody stands on another's place") {
    game::FightBattles(200);
}
