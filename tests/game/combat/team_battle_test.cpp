// Whole battles of two teams.
#include <doctest/doctest.h>

#include "game/data/equip_data.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/equip_component.h"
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

TEST_CASE("a bowman shoots between two steps forward") {
    using namespace game;
    constexpr int kThreeRows = 2 * FighterSystem::COLUMN_NUM + 1;
    Realm realm;
    TeamBattle battle(kThreeRows, 1);
    while (battle.battle().IsBeforeFight()) battle.Step();
    auto stateOf = [](const Entity& e) { return FighterSystem::StateOf(e); };
    Entity* bowman = nullptr;
    for (Entity* e : battle.fighters().OwnTeam().Member.Entities) {
        int grid = e->ai().bi.Get(BKI::BATTLE_GRID, -1);
        if (grid == kThreeRows - 1)
            bowman = e;
        else if (grid % FighterSystem::COLUMN_NUM == 0)
            e->ai().bi.Set(BKI::BATTLE_STATE, FighterSystem::Leaving);
    }
    REQUIRE(bowman);
    for (const EquipData& weapon : Data::equipData)
        if (weapon.shootingRange > 1)
            bowman->equip().dataIds[EquipComponent::SLOT_WEAPON] = weapon.id;
    bowman->ai().bi.Set(BKI::BATTLE_STATE, FighterSystem::Waiting);
    battle.Step();
    REQUIRE(stateOf(*bowman) == FighterSystem::Moving);
    int row = bowman->cell().yi;
    while (bowman->cell().yi == row) battle.Step();
    while (stateOf(*bowman) == FighterSystem::Moving && bowman->cell().yi == row - 1) battle.Step();
    CHECK(stateOf(*bowman) == FighterSystem::Charging);
}
