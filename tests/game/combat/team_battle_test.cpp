// Complete battles of two teams.
#include <doctest/doctest.h>

#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/fixture/team_battle.h"
#include "game/view/touch_kind.h"

TEST_CASE("two hundred battles end, and no two fighters stand in the same place") {
    game::FightBattles(200);
}

TEST_CASE("everybody in a fight, team by team") {
    using namespace game;
    Realm realm;
    auto somebody = [] {
        return Worlds::Instance().Main.CreateHuman({.job = 1, .at = Location{80, 80}});
    };
    Entity *a = somebody(), *b = somebody(), *c = somebody();
    // Both a and c are named twice in their team, once alone and once in the list. The result must
    // hold them once, in the order of the lists, with team 0 first.
    Team teams[] = {{0, {a, {b, a}}}, {1, {c, {c}}}};
    CHECK(BattleSystem::GetAllMembers(teams) == Entities{b, a, c});
}

TEST_CASE("an archer shoots between two steps forward") {
    using namespace game;
    // Fills two rows and puts one more fighter into the third.
    constexpr int kThreeRows = 2 * FighterSystem::COLUMN_NUM + 1;
    Realm realm;
    TeamBattle battle(kThreeRows, 1);
    while (battle.battle().IsBeforeFight()) battle.Step();
    auto stateOf = [](const Entity& e) { return FighterSystem::StateOf(e); };
    Entity* bowman = nullptr;
    for (Entity* e : battle.fighters().OwnTeam().Member.Entities) {
        int grid = e->ai().bi.Get(BKI::BATTLE_GRID, -1);
        // The last grid number, 2 * COLUMN_NUM, is the first column of the third row. The fighters
        // at 0 and COLUMN_NUM stand before him in that column, so they are sent away to clear his
        // path.
        if (grid == kThreeRows - 1)
            bowman = e;
        else if (grid % FighterSystem::COLUMN_NUM == 0)
            e->ai().bi.Set(BKI::BATTLE_STATE, FighterSystem::Leaving);
    }
    REQUIRE(bowman);
    // Any weapon that reaches farther than one cell makes him an archer. The last one found stays
    // in the slot.
    for (const EquipData& weapon : Data::equipData)
        if (weapon.shootingRange > 1)
            bowman->equip().dataIds[EquipComponent::SLOT_WEAPON] = weapon.id;
    bowman->ai().bi.Set(BKI::BATTLE_STATE, FighterSystem::Waiting);
    battle.Step();
    REQUIRE(stateOf(*bowman) == FighterSystem::Moving);
    // The first loop below waits until he has left this row, the second while he moves within the
    // next one. If he took a second step without shooting, he would still be Moving and the check
    // would fail.
    int row = bowman->cell().yi;
    while (bowman->cell().yi == row) battle.Step();
    while (stateOf(*bowman) == FighterSystem::Moving && bowman->cell().yi == row - 1) battle.Step();
    CHECK(stateOf(*bowman) == FighterSystem::Charging);
}

TEST_CASE("if nobody is standing, no potion is used") {
    using namespace game;
    Realm realm;
    TeamBattle battle(2, 1);
    ItemData& kettle = *Data::itemData.First(
        [](const ItemData& item) { return item.Check(ItemData::FLAG_BOSS_BATTLE_USEABLE); });
    AppData::AddItem(nullptr, kettle, 2);
    // Read after adding, so the checks do not depend on what was in stock before.
    int stock = AppData::GetItemStock(nullptr, kettle);
    auto button = std::make_shared<morvo::TouchComponent>();
    button->id = ID_BUTTON, button->value = VALUE_UI_BUTTON;
    Entities team = battle.fighters().OwnTeam().Member.Entities;
    for (Entity* e : team) e->AddResident({});
    auto leftAfterTap = [&] {
        // Low HP and no MP before each tap give the potion something to restore. Without that, an
        // unused potion would prove nothing.
        for (Entity* e : team) Param::SetValue(e, Param::HP, 1), Param::SetValue(e, Param::MP, 0);
        battle.battle().world().Send(EventType::TouchEvent,
                                     {.type = morvo::TouchEvent::TYPE_CLICK, .component = button});
        return AppData::GetItemStock(nullptr, kettle);
    };
    CHECK(leftAfterTap() == stock - 1);
    // HP is set to 1 again before the second tap, so the state of the fighters is what must keep
    // the potion from being used.
    for (Entity* e : team) e->ai().bi.Set(BKI::BATTLE_STATE, FighterSystem::KnockingDown);
    CHECK(leftAfterTap() == stock - 1);
}
