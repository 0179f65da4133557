/*
 * Moves explorers, people going home and party members through their states, one small step per
 * update. UpdateExplore first checks whether the trip still holds, then runs the function for
 * ai.phase. Such a function usually lays out a Plan whose last entry sets the next phase, and
 * meanwhile puts ai.phase on a value that has no step of its own, so that nothing is planned
 * twice. The cells still to visit wait in ai.path, and flags of the human carry facts across
 * interruptions, such as a missing route or a finished round. Going to town and joining a party
 * work the same way with fewer phases.
 */
#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/choices.h"
#include "game/ai/define.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/define.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/combat/skill_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/common/time_units.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/screens/menus/peace_rate.h"
#include "game/view/animation_set.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/info_system.h"
#include "language/language.h"

// Explorers in the mist, their way back to town, and the way of a party to a boss.
namespace game {
namespace {

using namespace AnimationSet;
using Human = HumanComponent;
using namespace Ai::JourneyPhase;

// kToStable, kTravels, kToCell and kWaits have no case in UpdateExplore. The first three last
// until the planned scripts set the next phase; kWaits lasts until something outside the phases,
// such as a moved flag or a recall, ends it.
enum Phase : int32_t {
    kSetOut,
    kToStable,
    kTravel,
    kTravels,
    kToCell = kNextCell + 1,
    kAtCell,
    kStrike,
    kWorks,
    kGoBack = 12,
    kWaits,
};
// At 20 updates a second, 500 seconds are 10000 updates. Only updates spent in kWorks are counted,
// so walking does not use up this time.
constexpr int kMostTime = Lib::SecToFrame(Define::MAX_EXPLORATION_TIME_SECONDS);

// ---- On the way

void SetOut(Entity& e) {
    AIComponent& ai = e.ai();
    // Scripts left from before must run out first, or the new way would mix with them.
    if (!ai.scripts.empty()) return;
    e.human().FlagOff(Human::FLAG_EXPLORED_ROUND);
    ai.phase = kTravel;
    if (IsOnVehicle(e)) return;
    ai.subject = nullptr;
    // Success leaves the stable in ai.subject, which the walk below needs. Without a vehicle the
    // phase stays kTravel and the explorer goes on foot.
    if (!Ai::ReserveToRentVehicleAndSetAISubject(e)) return;
    Plan(e)
        .Animate(BEHAVIOR_EQUIP_WALK)
        .Walk(At(*ai.subject))
        .Animate(BEHAVIOR_HAND)
        .Phase(kTravel);
    // Replaces the kTravel set above; the end of the plan brings it back once the stable is
    // reached.
    ai.phase = kToStable;
}

void Travel(Entity& e) {
    constexpr int kSearchEvery = 20;  // searching for a way is slow
    AIComponent& ai = e.ai();
    Human& human = e.human();
    // Without this flag no new way to the dispatch cell is needed, so the round starts from where
    // the explorer stands.
    if (!human.Check(Human::FLAG_NO_ROUTE)) {
        Mount(e);
        ai.phase = kPlanRound;
        return;
    }
    if (ai.loopCounter % kSearchEvery) return;
    Mount(e);
    Location goal{human.dispatchXi, human.dispatchYi};
    const Entity* there = MapSystem::GetMapChip(e.world(), goal.x, goal.y, true);
    // If a map chip wider than one cell lies there, the goal moves one cell along x. This changes
    // the local copy and leaves dispatchXi, around which the round is planned, as it was.
    if (IsAlive(there) && there->hasMapChipRect() && there->mapChipRect().width > 1) goal.x++;
    // Teleport is tried first, then flight, then a walk. If no walk can start, a wait of 20 takes
    // its place and the round follows all the same.
    if (!UseTeleportIfSatisfyConditions(e, goal.x, goal.y)) {
        Spot to = goal;
        const PositionComponent& p = e.position();
        if (AISystem::CanMoveInAir(e))
            Plan::First(e).Add(
                {SCR_FLY, int(to.x), int(to.z), 0, int(p.x), int(p.y), int(p.z), int(p.y)});
        else if (!MoveStart(e, Ground::Walk, int(to.x), int(to.z), 0, false))
            Plan(e).Wait(20);
        ChangeAnimation(e, BEHAVIOR_EQUIP_WALK, false);
    }
    // Cleared whichever way was taken, so that the search is not repeated. A moved flag or
    // TurnBack sets it again.
    human.FlagOff(Human::FLAG_NO_ROUTE);
    Plan(e).Phase(kPlanRound);
    ai.phase = kTravels;
}

// ---- Cells around the flag, one ring after another

void PlanRound(Entity& e) {
    Human& human = e.human();
    // With this skill one finished round ends the dispatch. Without it the next round is planned
    // from the same centre.
    if (human.Check(Human::FLAG_EXPLORED_ROUND) && HasSkill(e, SkillData::TYPE_DISPATCH_ONE_LAP))
        return e.world().system<DispatchSystem>().CancelExplore(e);
    auto& path = e.ai().path;  // after a rest at home, the same round goes on
    if (!path || path->empty()) path = Ai::CellsToExplore(e, {human.dispatchXi, human.dispatchYi});
    e.ai().phase = kNextCell;
}

void GoToNextCell(Entity& e) {
    AIComponent& ai = e.ai();
    if (ai.bl.Get(BKL::EXPLORATION_ELAPSED_FRAMES) >= kMostTime) {
        Halt(e);
        ChangeAnimation(e, BEHAVIOR_EQUIP_WAIT, false);
        ai.phase = kGoBack;
        return;
    }
    if (ai.path && !ai.path->empty()) {
        Location cell = ai.path->front();  // stays there until it is reached: a fight may intervene
        Plan(e).Animate(BEHAVIOR_EQUIP_WALK).Walk(cell).Phase(kAtCell);
        AISystem::ShowWornEquipment(e);
        ai.phase = kToCell;
        return;
    }
    // A path that has run empty means a finished round. With no path at all nothing was visited,
    // so the flag stays off.
    if (ai.path) e.human().FlagOn(Human::FLAG_EXPLORED_ROUND);
    ai.phase = kPlanRound;
}

Entity* SmokeAt(World& world, Location cell) {
    return MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, cell.x, cell.y, true));
}

// Explorers also clear what lies next to their cells.
bool IsMistInReach(const Entity& e, Location flag) {
    // One more than the dispatch range: with a range of 3, mist 4 cells from the flag still
    // counts.
    int reach = DispatchAreaSelectSystem::GetDispatchRange(e) + 1;
    return std::ranges::any_of(
        CellUtil::GetRange(flag.x, flag.y, reach, true),
        [&](const CellUtil::Ring& ring) { return SmokeAt(e.world(), ring.cell); });
}

void GoBack(Entity& e) {
    Human& human = e.human();
    Location flag{human.dispatchXi, human.dispatchYi};
    // An explorer who already stands at the flag gets no walk.
    if (At(e) != flag) Plan(e).Animate(BEHAVIOR_EQUIP_WALK).Walk(flag).Animate(BEHAVIOR_EQUIP_WAIT);
    e.ai().phase = kWaits;
    if (human.Check(Human::FLAG_EXPLORE_SUSPENDED)) return;  // told before the last night
    human.FlagOn(Human::FLAG_EXPLORE_SUSPENDED);
    bool isAllPeace = e.world().system<AreaSystem>().CalcPeaceRate() >= kPeaceEverywhere;
    // Mist in reach takes precedence, which happens when time ran out before the work did; the
    // text then says that the explorer waits to go on. Otherwise the peace rate decides between
    // everything having been seen and this surrounding being clear.
    std::string_view news = IsMistInReach(e, flag) ? "<0>さん 探検の再開待ち"
                            : isAllPeace           ? "<0>さん もう全部見ました"
                                                   : "<0>さん もやは全部晴れました";
    InfoSystem::AddPopupAt(e.world(), Language::LT(news, human.name), flag);
}

// ---- At a cell

bool IsBarrierOutside(World& world, Location cell) {
    const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, true);
    // Barriers inside the territory are left alone.
    return IsAlive(chip) && chip->mapChip().GetData().category == MapChipData::CATEGORY_BARRIER &&
           world.system<TerritorySystem>().IsOutOfTerritory(cell.x, cell.y);
}

// True: something next to the explorer can be struck.
bool BeginToStrike(Entity& e) {
    World& world = e.world();
    Location here = At(e);
    // The first direction with mist or a barrier wins, so the order of DIRECTIONS decides when
    // several neighbours qualify.
    for (int dir : Direction::DIRECTIONS) {
        Location cell{here.x + Direction::OFFSETS[dir].x, here.y + Direction::OFFSETS[dir].y};
        bool smoke = SmokeAt(world, cell);
        if (!smoke && !IsBarrierOutside(world, cell)) continue;
        // A barrier is struck with the person's own weapon, mist with the first torch in the
        // equipment data. Without a tool the motion stays as it is, but the strike still begins.
        const EquipData* tool = e.equip().weapon();
        if (smoke)
            tool = Data::equipData.First(
                [](const EquipData& piece) { return piece.Check(EquipData::FLAG_TORCH); });
        e.direction().dir = dir;
        e.human().targetXi_ = cell.x, e.human().targetYi_ = cell.y;
        AISystem::ChangeWeaponImage(e, tool);
        if (tool) ChangeAnimation(e, tool->motion, false);
        // Strike counts its updates in work1 to time the blows, so the count has to start at 0.
        e.ai().work1 = 0;
        e.ai().phase = kStrike;
        return true;
    }
    return false;
}

void WorkAtCell(Entity& e) {
    // The cell leaves the path only now that it is reached; a walk broken off earlier finds it
    // still at the front.
    if (auto& path = e.ai().path; path && !path->empty()) path->pop_front();
    Ai::SearchSpecialTreasure(e);
    // Striking is considered only when there was nothing to gather, and AttemptGathering only when
    // there was nothing to strike either.
    if (!Ai::SearchAndGather(e)) {
        if (BeginToStrike(e)) return;
        Ai::AttemptGathering(e);
    }
    e.ai().phase = kWorks;
}

// ---- The torch

void ShowBoss(World& world, Location cleared) {
    for (Location offset : Direction::OCTAGONAL_OFFSETS)
        for (Entity* e : Entities(world.system<CellCullingSystem>().GetCellEntities(
                 cleared.x + offset.x, cleared.y + offset.y))) {
            if (IsAlive(e) && e->hasHuman() && e->human().Check(Human::FLAG_POW)) e->RemoveColor();
            if (IsAlive(e) && e->hasMonster() && e->monster().Check(MonsterComponent::FLAG_BOSS)) {
                e->RemoveColor();
                // The first boss ends the search, so one cleared cell sends BossFound at most
                // once.
                return world.Send(EventType::BossFound, e);
            }
        }
}

void Clear(Entity& e, Entity& smoke, Location cell) {
    World& world = e.world();
    // Counts the full health of the mist, since its current health is used up by now. A maximum of
    // 200 gives 20 points; a maximum of 5 gives 0 by integer division, which is raised to 1. The
    // points go to Param::Love, the same parameter that sets the damage of a blow.
    int exp = smoke.parameter()[Param::HP].maxValue() * Define::CLOUD_DISPEL_EXP_RATE / 100;
    AISystem::GiveExpToHuman(e, Param::Love, std::max(exp, 1));
    AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM)++;
    ShowBoss(world, cell);
    AreaSystem::ToTerritory(world, cell.x, cell.y, 0);
    if (const Entity* area = world.system<AreaSystem>().GetArea(cell.x, cell.y); IsAlive(area))
        AreaSystem::LaunchTownExpStar(world, cell, area->area().GetData().townExpCloud, e);
}

void OpenArea(World& world, Location cell) {
    world.system<AreaSystem>().OpenArea(cell.x, cell.y);
    // The cell is captured by value because the callback may run after this function has returned.
    world.system<CameraScrollSystem>().StartScrollCamera(cell.x, cell.y, [&world, cell] {
        InfoSystem::AddPopupAt(world, "新しいエリアを見つけました。", cell);
    });
}

// A monster may have lived there.
void CallMonster(Entity& e, Location cell) {
    World& world = e.world();
    const MonsterData* monster = EnemyBaseSystem::ChooseMonsterData(world, cell, 0, false);
    const auto& areas = world.system<AreaSystem>();
    const Entity* area = areas.GetArea(cell.x, cell.y);
    // The choice may yield no monster, and without an area there is no level to give it.
    if (!monster || !IsAlive(area)) return;
    world.system<LazyEntityCreationSystem>().EnqueueEnemyMonsterCreation(
        {.id = monster->id,
         .at = cell,
         .dir = Direction::Invert(e.direction().dir),
         .level = area->area().GetData().level,
         .maxLevel = Define::MAX_MONSTER_LEVEL},
        areas.AreaIndexOfContains(cell.x, cell.y));
}

void Strike(Entity& e) {
    // Runs on each update of the phase, but acts only on those that Hits picks out of the count.
    if (!Ai::Hits(e.ai().work1++)) return;
    World& world = e.world();
    // A job range of 1 with a skill value of 1 clears up to 2 cells away. The blow covers the
    // whole surroundings of the explorer, not just the cell he faces.
    int reach = e.human().job().cloudDispelRange;
    if (const SkillData* wide = FindSkill(e, SkillData::TYPE_CLOUD_DISPEL_RANGE_EXPAND))
        reach += wide->value;
    bool stirred = false;
    std::vector<Location> called;
    for (const auto& [cell, _] : CellUtil::GetRange(At(e).x, At(e).y, reach, true)) {
        Entity* smoke = SmokeAt(world, cell);
        if (!smoke) continue;
        if (smoke->hasParameter()) {
            stirred = true;
            // Mist usually needs several blows: with 50 health and a value of 20 it is cleared by
            // the third. Until then the phase stays kStrike.
            Param::SubValue(smoke, Param::HP, Param::GetValue(&e, Param::Love));
            if (Param::GetValue(smoke, Param::HP) > 0) continue;
            Clear(e, *smoke, cell);
            if (Random::Hits(Define::ENEMY_APPEAR_RATE_WHEN_DISPEL_CLOUD)) called.push_back(cell);
        } else if (world.system<AreaSystem>().GetAreaState(cell.x, cell.y) ==
                   AreaData::STATE_CLOSED) {
            stirred = true;
            OpenArea(world, cell);
        }
    }
    // Reached when the last blow has cleared everything in reach. Returning here means that a blow
    // without effect costs no energy.
    if (!stirred) {  // nothing here could be cleared
        Plan(e).Animate(BEHAVIOR_EQUIP_WAIT).Phase(kNextCell);
        e.ai().phase = kWorks;
        return;
    }
    // The skill is tried only when a monster would come, and it then cancels all of them at once.
    // That is why cells are collected first and monsters called after the loop.
    if (!called.empty())
        SkillSystem::UseActivitySkillIfSatisfyConditions(e, SkillData::TYPE_STEALTH,
                                                         [&](const SkillData&) { called.clear(); });
    for (Location cell : called) CallMonster(e, cell);
    // Charged once per blow, however many cells it touched.
    Param::SubValue(&e, Param::Energy, Define::kClearMistTires);
}

// For badly hurt explorers with a free bath at home. They go on exploring when they are well again.
void TurnBack(Entity& e) {
    Halt(e);
    // The explorer will come back from home, so Travel has to look for a way again. Unlike
    // StopExploring, this does not clear priorityState, which leads back here.
    e.human().FlagOn(Human::FLAG_NO_ROUTE);
    AISystem::ToNextStateImmediate(e, 0);
}

// The exploration has ended, or the explorer was called home.
void StopExploring(Entity& e) {
    AIComponent& ai = e.ai();
    Halt(e);
    ai.nextState = 0;
    // Another duty may already stand here, for instance a party, and must not be wiped out.
    if (ai.priorityState == Human::STATE_EXPLORE) ai.priorityState = 0;
    AISystem::ChangeState(
        e, e.human().Check(Human::FLAG_CONQUEST) ? Human::STATE_CONQUERING : Human::STATE_GO_TOWN,
        0);
}

}  // namespace

void Ai::UpdateExplore(Entity& e) {
    AIComponent& ai = e.ai();
    Human& human = e.human();
    // These checks come before the phases, so an ended or moved dispatch is noticed even while the
    // explorer walks or waits at the flag.
    const Dispatch* dispatch = e.world().system<DispatchSystem>().SearchDispatch(e);
    if (!dispatch || ai.priorityState != Human::STATE_EXPLORE || human.Check(Human::FLAG_CONQUEST))
        return StopExploring(e);  // the party comes first
    if (dispatch->xi != human.dispatchXi || dispatch->yi != human.dispatchYi) {
        // Old scripts still lead to the former flag, so they are dropped before the trip starts
        // anew.
        Halt(e);
        human.dispatchXi = dispatch->xi, human.dispatchYi = dispatch->yi;
        human.FlagOn(Human::FLAG_NO_ROUTE);
        ai.phase = kSetOut;
    }
    if (human.Check(Human::FLAG_RECALL)) return DispatchSystem::RecallExplorer(e, false);
    if (ai.nextState == Human::STATE_RECOVERY) return TurnBack(e);
    switch (ai.phase) {
        case kSetOut:
            return SetOut(e);
        case kTravel:
            return Travel(e);
        case kPlanRound:
            return PlanRound(e);
        case kNextCell:
            return GoToNextCell(e);
        case kAtCell:
            return WorkAtCell(e);
        case kStrike:
            return Strike(e);
        case kWorks:
            // The only place where exploration time grows; GoToNextCell compares it with
            // kMostTime.
            return ai.bl.Set(BKL::EXPLORATION_ELAPSED_FRAMES,
                             ai.bl.Get(BKL::EXPLORATION_ELAPSED_FRAMES) + 1);
        case kGoBack:
            return GoBack(e);
    }
}

void Ai::ExitExplore(Entity& e) {
    AIComponent& ai = e.ai();
    // These fields served the trip and would mislead the next state if they stayed.
    ai.work3 = 0;
    ai.subject = nullptr;
    if (IsAlive(ai.subject4)) AISystem::DropOff(e);
}

// ---- Back to town

void Ai::EnterGoTown(Entity& e) {
    if (e.human().Check(Human::FLAG_RECALL)) DispatchSystem::RecallExplorer(e, true);
}

void Ai::UpdateGoTown(Entity& e) {
    enum { kStart, kWalks, kArrived };
    AIComponent& ai = e.ai();
    auto& stables = e.world().system<VehicleRentalSystem>();
    if (ai.phase == kStart) {
        ai.subject = IsOnVehicle(e) ? stables.SearchRentalFacility(&e) : nullptr;
        // A vehicle without a stable to return it to is given up here, and the person walks to the
        // town hall.
        if (IsOnVehicle(e) && !ai.subject) GetOff(e);
        Location goal{};
        if (ai.subject) {
            goal = At(*ai.subject);
        } else {
            const Entity* town = Ai::TownOf(e);
            ai.subject = IsAlive(town) ? town->town().townhall : nullptr;
            if (!IsAlive(ai.subject)) return AISystem::ToNextStateImmediate(e, 0);
            // The goal is the cell beside the hall's own position: for a hall at (10, 4) it is
            // (11, 4).
            goal = {At(*ai.subject).x + 1, At(*ai.subject).y};
        }
        Plan::First(e).Walk(goal).Phase(kArrived);
        ChangeAnimation(e, BEHAVIOR_EQUIP_WALK, false);
        ai.phase = kWalks;
    } else if (ai.phase == kArrived) {
        if (IsOnVehicle(e)) {
            // The stable may have vanished during the ride; the person gets off in either case and
            // does not go on to the hall.
            if (IsAlive(ai.subject)) stables.Return(ai.subject);
            GetOff(e);
            ChangeAnimation(e, BEHAVIOR_EQUIP_WAIT, false);
        }
        AISystem::ToNextStateImmediate(e, 0);
    }
}

void Ai::ExitGoTown(Entity& e) { e.ai().subject = nullptr; }

// ---- To where a party gathers

static std::optional<Location> FindConquestPlace(World& world, int type, int id) {
    std::shared_ptr<Conquest> conquest;
    if (type == Conquest::Boss)
        conquest = world.system<BossConquestSystem>().SearchConquest(id);
    else if (type == Conquest::Dungeon)
        conquest = world.system<DungeonConquestSystem>().SearchConquest(id);
    // An unknown type, such as the -1 for nothing remembered, ends here as well as an id whose
    // conquest no longer exists.
    return conquest ? std::optional(conquest->place()) : std::nullopt;
}

void Ai::EnterConquering(Entity& e) {
    BlackboardLong& memory = e.ai().bl;
    int type = memory.GetInt(BKL::CONQUEST_TYPE, -1), id = memory.GetInt(BKL::CONQUEST_ID, -1);
    if (auto place = FindConquestPlace(e.world(), type, id)) {
        e.human().FlagOn(Human::FLAG_DASH);
        Plan(e)
            .Animate(BEHAVIOR_EQUIP_DASH)
            .Walk(*place)
            .Animate(BEHAVIOR_EQUIP_WAIT)
            .Phase(PartyPhase::kArrives);
        return;
    }
    if (type == -1) {
        Log::Info(fmt::format("EnterConquering: conquestType = {}, conquestId = {}", type, id));
    } else {
        // The remembered party is gone, so it is forgotten; otherwise a later entry would look for
        // it again.
        memory.Remove(BKL::CONQUEST_TYPE);
        memory.Remove(BKL::CONQUEST_ID);
        Log::Info("EnterConquering: conquest = null");
    }
    AISystem::ChangeState(e, Human::STATE_WANDER, 0);
}

void Ai::UpdateConquering(Entity& e) {
    int& phase = e.ai().phase;
    if (phase == PartyPhase::kArrives) {
        // The phase moves on before the event is sent, so the arrival is reported once and a phase
        // set by a receiver is not overwritten.
        phase = PartyPhase::kWaits;
        e.world().Send(EventType::ArrivedAtConquestPlace, &e);
    } else if (phase == PartyPhase::kDeparts) {
        // The earlier animation is removed first so that two do not run on one person. kGone then
        // keeps the fade from starting again.
        e.RemoveModifyAnimation().AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::FadeOutAndHide, .maxFrame = 10});
        phase = PartyPhase::kGone;
    }
}

// If another call interrupts the walk, the person must become visible again.
void Ai::ExitConquering(Entity& e) {
    e.human().FlagOff(Human::FLAG_DASH);
    if (e.hasInvisible())
        e.RemoveModifyAnimation().AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::ShowAndFadeIn, .maxFrame = 10});
}

void Ai::OnConquestStartAdvance(Entity* e) {
    // Members who were called away to another state are skipped, since their phase number means
    // something else there.
    if (e->ai().state == Human::STATE_CONQUERING) e->ai().phase = PartyPhase::kDeparts;
}

bool Ai::IsInCave(const Entity& e) {
    // Relies on the order of PartyPhase: kDeparts and whatever follows it count as inside, so a
    // new phase before departure must have a smaller value.
    return e.hasAI() && e.ai().state == Human::STATE_CONQUERING &&
           e.ai().phase >= PartyPhase::kDeparts;
}

}  // namespace game
