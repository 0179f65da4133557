/*
 * Puts a world into a chosen state for developers by changing the shared data and the systems
 * directly. PrepareIsland marks the events as done and completes the areas except that of the last
 * boss, while PrepareSeventhLamp stops at an earlier point. PrepareLastDays adds roads, monsters
 * and two parties under way to a world that already has its towns. Its party for the boss needs a
 * conquest for the area that PrepareIsland leaves uncompleted.
 */
#include <algorithm>

#include "base/errors.h"
#include "base/random.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/debug/fight_rows.h"
#include "game/debug/towns.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/promotion.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/camera_scroll_system.h"

// A realm near the end of the game. It is the largest one that the game has to support.
namespace game {
namespace {

constexpr int kLastBoss = 90;  // an area

// Chooses four residents without a task.
List<int64_t> PickParty(World& world, const Entity& town) {
    // Takes the first residents that fit, so the party can have fewer than four members or none.
    List<int64_t> party;
    for (const Entity* e : TownSystem::GetResidents(world, &town))
        if (party.size() < 4 && DungeonConquestSystem::CanJoin(*e, false) &&
            !e->human().Check(HumanComponent::FLAG_CONQUEST))
            party.push_back(e->id());
    return party;
}

void SendPartyToBoss(World& world, const Entity& town) {
    auto& conquests = world.system<BossConquestSystem>();
    BossConquest* conquest = conquests.SearchConquest(Data::areaData.Get(kLastBoss));
    if (!conquest) throw MorvoException("the last boss is not there");
    // PrepareIsland leaves out the last boss when it sets conquests to Found, so the state is set
    // here, before the start.
    conquest->state = BossConquest::Found;
    conquest->townId = town.town().id;
    conquest->memberIds = PickParty(world, town);
    conquests.StartConquest(*conquest);
}

void SendPartyToCave(World& world, const Entity& town) {
    auto& conquests = world.system<DungeonConquestSystem>();
    // One call of GenerateDungeon need not give a cave, so it is tried up to 1000 times. If there
    // is a cave already, the loop is skipped and the last one in the list is used.
    for (int i = 0; conquests.conquests().empty(); i++) {
        if (i == 1000) throw MorvoException("there is no room for a cave");
        world.system<EnemyBaseSystem>().GenerateDungeon();
    }
    DungeonConquest& conquest = *conquests.conquests().back();
    conquest.townId = town.town().id;
    conquest.memberIds = PickParty(world, town);
    conquests.StartConquest(conquest);
}

void CallMonsters(World& world, int count) {
    std::vector<Location> cells;
    for (Location at : world.system<TownSystem>().EnumerateLocationsOutOfTownTerritory())
        if (EnemyBaseSystem::CanPlaceDungeon(world, at.x, at.y, {MapChipData::CATEGORY_WATER}) &&
            EnemyBaseSystem::ChooseMonsterData(world, at, MonsterData::TYPE_MONSTER, false))
            cells.push_back(at);
    // The cells are collected once and picked from again and again, so several monsters can start
    // on the same cell.
    for (int i = 0; i < count; i++) CallMonster(world, Random::Pick(cells));
}

}  // namespace

void PrepareIsland(World& world) {
    auto& areas = world.system<AreaSystem>();
    for (EventData& event : Data::eventData) event.AddExeCount(1);  // marks all events as done
    for (const AreaData& area : Data::areaData) {
        areas.ToPlayable(area.group);
        areas.OpenArea(area.id);
        if (area.id != kLastBoss) areas.CompleteArea(area.id, false);
    }
    // No news of the opened areas: the towns are to be seen, not what was found there.
    AppData::Get().delayEvents_.clear();
    for (const auto& conquest : world.system<BossConquestSystem>().conquests())
        if (conquest->areaDataId != kLastBoss) conquest->state = BossConquest::Found;
}

void PrepareSeventhLamp(World& world) {
    constexpr int kFromTheSea = 9, kHalfTide = 11, kHeadGranny = 78;  // groups, an area
    constexpr int kLowTide = 167, kBreakfast = 171;                   // events
    // Leaves the events 167 to 171 undone, both ends included.
    for (EventData& event : Data::eventData)
        if (event.id < kLowTide || event.id > kBreakfast) event.AddExeCount(1);
    auto& areas = world.system<AreaSystem>();
    for (const AreaData& area : Data::areaData) {
        // Group 11 has to be tested first, as it also meets the condition below and would be
        // skipped. In groups up to 8 only area 78 is left out; 9, 10 and those above 11 stay
        // untouched.
        if (area.group == kHalfTide)
            areas.ToPlayable(area.group);
        else if (area.group >= kFromTheSea || area.id == kHeadGranny)
            continue;
        areas.OpenArea(area.id);
        areas.CompleteArea(area.id, false);
    }
    constexpr int kHour = 14;  // the tide changes in the morning
    // 14 * 3600 = 50400, the time of day in seconds.
    AppData::Saved(AppData::SAVEI_TIME) = kHour * 3600;
    constexpr int kPlayed = 24;  // hours; the event of the sea does not wait for more residents
    // 24 hours are 86,400,000 milliseconds. The factor has 64 bits, because a 32-bit product would
    // overflow from 597 hours on.
    AppData::Saved(AppData::SYSSAVEL_PLAY_TIME_MILLIS) = kPlayed * int64_t{3'600'000};
}

void PrepareLastDays(World& world) {
    constexpr int kMonsters = 300, kPromotions = 5;
    if (Entity* king = OstrelSystem::GetKing(world))
        for (int i = 0; i < kPromotions; i++) PromoteKing(*king);
    auto& towns = world.system<TownSystem>();
    Entities all = towns.towns();
    // Links the towns in a chain: three towns get two roads, from 0 to 1 and from 1 to 2.
    for (size_t i = 1; i < all.size(); i++)
        PaveWay(world, At(*all[i - 1]->town().townhall), At(*all[i]->town().townhall));
    towns.SetCurrentTown(all[0]);
    if (const Entity* port = OpenHarbour(world)) world.system<VisitorSystem>().CallShip(*port);
    CallMonsters(world, kMonsters);
    SendPartyToBoss(world, *all[0]);
    // The second party comes from another town, so it does not compete with the first for
    // residents. At least two towns are needed here.
    SendPartyToCave(world, *all[1]);
    if (!AppData::Get().frmGame_) return;          // for tests without a screen
    Location hall = At(*all[0]->town().townhall);  // not at the ship or the cave
    world.system<CameraScrollSystem>().StartScrollCamera(hall.x + 1, hall.y + 1, {}, 0, 1);
}

}  // namespace game
