/*
 * Starts battles from the developer menu. FightInArena fills a new battle world with two random
 * teams: MakeTeam chooses between MakeHuman and MakeMonster for each place, and both draw their
 * data with PickWhere. FightBoss takes a boss that is already in the world and the town's
 * residents, and describes the fight in a conquest record. FindNearestBoss starts no battle; it
 * opens the area if needed, has the boss created, clears the land around it and moves the camera
 * there.
 */
#include "game/debug/battles.h"

#include "base/deref.h"
#include "base/errors.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/app_data.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/battle_form.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"

namespace game {
namespace {

// Collects all fitting records first and then draws one of them. The result points into the table,
// so it is valid only as long as the table is, and it is null if nothing fits.
template <class Record>
const Record* PickWhere(const auto& table, const std::function<bool(const Record&)>& fits) {
    std::vector<const Record*> found;
    for (const Record& record : table)
        if (fits(record)) found.push_back(&record);
    return found.empty() ? nullptr : Random::Pick(found);
}

// Fighters learn skills here without changing the player's stock.
void Teach(Entity& e, int slot, int skillId) {
    e.skill().SetSkillAt(slot, skillId, e, false, false);
    e.skill().SetInvocationLevelAt(slot, 0);
}

Entity* MakeHuman(World& world, bool ally) {
    const JobData* job = PickWhere<JobData>(Data::jobData, [](const JobData&) { return true; });
    Entity* e = world.CreateHuman(
        {.job = job->id, .at = Location{}, .gender = Random::Rand(2), .isAlly = ally});
    if (!e) return nullptr;
    e->equip().SetEquipData(EquipComponent::SLOT_WEAPON, job->weapon, false);
    // Comes after equipping because it uses the weapon now held.
    AISystem::ChangeWeaponImage(*e, e->equip().weapon());
    // Each slot draws on its own, so a fighter can get the same skill twice. Resurrection is left
    // out.
    for (int slot = 0; slot < e->skill().maxSlotNum; slot++)
        if (const SkillData* skill = PickWhere<SkillData>(Data::skillData, [](const SkillData& s) {
                return s.IsForBattle() && s.type != SkillData::TYPE_RESURRECTION;
            }))
            Teach(*e, slot, skill->id);
    return e;
}

Entity* MakeMonster(World& world, bool ally) {
    const MonsterData* kind = PickWhere<MonsterData>(
        Data::monsterData,
        [](const MonsterData& monster) { return monster.type == MonsterData::TYPE_MONSTER; });
    if (!kind) return nullptr;
    NewMonster monster{.id = kind->id, .at = Location{}, .maxLevel = 1000};
    Entity* e =
        ally ? world.CreateAllyMonster(monster) : world.CreateEnemyMonster(monster, nullptr, {});
    if (e) Teach(*e, 0, kind->skillId);
    return e;
}

// Chooses each fighter by chance: a rate of 100 asks for humans only, 0 for monsters only. Failed
// creations are skipped, so the team can be smaller than asked or even empty, and then no leader
// is set.
TeamMember MakeTeam(World& world, int members, int humanRate, bool ally) {
    constexpr int kStrength = 100;
    TeamMember team;
    for (int i = 0; i < members; i++) {
        Entity* e = Random::Hits(humanRate) ? MakeHuman(world, ally) : MakeMonster(world, ally);
        if (!e) continue;
        // Fighters that have these parameters get 100 of each, whatever their job or kind gave
        // them.
        for (int id : {Param::MP, Param::HP}) {
            if (Parameter* strength = e->parameter().Get(id))
                strength->SetMaxValue(kStrength), strength->Set(kStrength, kStrength, false);
        }
        team.Entities.push_back(e);
    }
    if (!team.Entities.empty()) team.Leader = team.Entities.back();
    return team;
}

}  // namespace

void FightInArena(DebugForm& menu, int pattern) {
    struct Rates {
        int own, opponents;  // percent of humans
    };
    // Indexed by pattern, in the order of BATTLE_PATTERN_NAMES: pattern 1 sets a team with 50
    // percent humans against monsters only. The assertion below catches a missing row but not a
    // wrong order.
    constexpr Rates kRates[] = {{100, 0}, {50, 0}, {100, 100}, {50, 50}, {0, 0}};
    static_assert(std::size(kRates) == std::size(BATTLE_PATTERN_NAMES));
    auto world = BattleForm::CreateWorld();
    TeamMember own = MakeTeam(*world, menu.choice.battleMembers, kRates[pattern].own, true);
    TeamMember opponents =
        MakeTeam(*world, menu.choice.battleMembers, kRates[pattern].opponents, false);
    menu.ReplaceBy(BattleForm::CreatePvPBattle(world, std::move(own), std::move(opponents)));
}

void FightBoss(DebugForm& menu, int areaId) {
    const AreaData& area = Data::areaData.Get(areaId);
    World& realm = menu.world();
    const Entity* boss = nullptr;
    // The first match is kept. Both the area's monster number and the boss flag must fit.
    for (Entity& e : realm.GetSubSet(ComponentType::Monster))
        if (!boss && e.monster().dataId == area.boss &&
            e.monster().Check(MonsterComponent::FLAG_BOSS))
            boss = &e;
    auto& towns = realm.system<TownSystem>();
    if (!boss || !towns.currentTown()) return menu.Message("該当エリアのボスがいません");
    auto conquest = std::make_shared<BossConquest>();
    conquest->id = 99999;
    conquest->areaDataId = area.id;
    conquest->bossId = boss->id();
    conquest->level = area.level;
    conquest->townId = towns.currentTown()->town().id;
    // The king stays out of the fight.
    for (const Entity* e : towns.residents())
        if (!e->human().job().isKing()) conquest->memberIds.push_back(e->id());
    conquest->followerDataIds = BossConquestSystem::ChoiceFollowerIdsRandomly(area);
    // The menu is removed before the battle is pushed, so that it does not lie beneath the battle.
    menu.Pop();
    AppData::Push(BattleForm::CreateBossBattle(conquest, false));
}

// Finds the nearest boss and removes the mist around it, as an explorer would do.
void FindNearestBoss(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    World& world = menu.world();
    auto& areas = menu.Sys<AreaSystem>();
    const Entity* town = menu.Sys<TownSystem>().currentTown();
    if (!IsAlive(town)) throw MorvoException("ﾀｳﾝﾎｰﾙなし");
    Entity* nearest = nullptr;
    int way = INT_MAX;
    for (const AreaData& data : Data::areaData) {
        // A boss of -1 means that the area has none. Explored areas are passed over, but closed
        // ones count and are opened below.
        Entity* area = data.boss == -1 ? nullptr : areas.GetArea(data);
        if (!area || AreaSystem::GetAreaState(area) == AreaData::STATE_EXPLORED) continue;
        // Measured to the centre of the area, since the boss of a closed area may not exist yet.
        int away = Distance(At(*town->town().townhall), areas.GetCenter(*areas.GetAreaIndex(area)));
        if (away < way) nearest = area, way = away;
    }
    if (!nearest) throw MorvoException("該当エリアのボスがいません");
    if (AreaSystem::GetAreaState(nearest) == AreaData::STATE_CLOSED) areas.OpenArea(nearest);
    // Creates the boss of a newly opened area now and not in a later update; the search below
    // depends on it.
    menu.Sys<LazyEntityCreationSystem>().Update(0);
    Entity* boss =
        Deref(menu.Sys<BossConquestSystem>().SearchConquest(nearest->area().GetData())).boss();
    Location at = At(Deref(boss));
    // First the boss's own cell, then the cells around it.
    AreaSystem::ToTerritory(world, at.x, at.y, 0);
    for (Location offset : Direction::OCTAGONAL_OFFSETS)
        AreaSystem::ToTerritory(world, at.x + offset.x, at.y + offset.y, 0);
    menu.Sys<CameraScrollSystem>().StartScrollCamera(at.x, at.y);
    world.Send(EventType::BossFound, boss);
}

}  // namespace game
