/*
 * Runs the work of two trades as state machines on one frame: Decide picks a hut, Enter walks
 * there, Walks leads from cell to cell, and Exit clears up. Control passes through the phase of
 * the AI component: a method queues commands with Plan, and the last of them sets the phase that a
 * later update acts on. The round is drawn up at the hut, kept in the AI's path and used up from
 * the front. On a cell the trades part: scouts gather, restorers strike waste land stage by stage.
 */
#include <algorithm>

#include "base/cell_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/define.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/terrain_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_factories.h"

// Scouts look for new land, and others make waste land green. Both start at a hut near the gate of
// the town and visit up to three cells in the wild.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// A round goes from kOnTheWay over kPlan to kNext, kWalks and kThere, then perhaps kLifts or
// kWorks, and back to kNext until the path is empty. kWalks and kLifts plan nothing; they wait for
// a queued Phase command.
enum Phase { kOnTheWay, kPlan, kNext, kWalks, kThere, kLifts, kWorks };

struct Trade {
    int category;  // of its hut
    BKL hut;
    int state;
};
constexpr Trade kScout{Chip::CATEGORY_EXPEDITION_HUT, BKL::EXPEDITION_HUT_ENTITY_ID,
                       Human::STATE_SCOUTING};
constexpr Trade kRestorer{Chip::CATEGORY_WASTELAND_GUIDE, BKL::WASTELAND_GUIDE_ENTITY_ID,
                          Human::STATE_WASTELAND_RESTORING};

bool IsWild(const MapChipData& chip) {
    return chip.type == Chip::TYPE_TERRAIN || chip.type == Chip::TYPE_TERRAIN_BOUNDARY;
}

// False leaves the person as they were, since the hut is remembered and the state changed after
// the last test. The hour and the draw come before the search, which goes over all facilities of
// the world.
bool Decide(Entity& e, const Trade& trade) {
    if (!AppData::IsHourBetween(12, 18) || !Random::Hits(30) || !e.hasResident()) return false;
    const MapChipData* kind =
        Data::mapChipData.First([&](const Chip& chip) { return chip.category == trade.category; });
    if (!kind) return false;
    Entities huts = Ai::SearchFacilitiesCanReachFromBarrierEntrance(e, *kind);
    if (huts.empty()) return false;
    // Pick is dereferenced, which needs the check for an empty list above. A hut within reach of
    // two gates is listed twice and so is picked more often.
    Remember(e, trade.hut, *Random::Pick(huts));
    AISystem::ChangeState(e, trade.state, 0);
    return true;
}

void GoStrollingNext(Entity& e) {
    e.ai().nextState = Human::STATE_WANDER;
    AISystem::ToNextState(e, 0);
}

void Enter(Entity& e, const Trade& trade) {
    const Entity* hut = Recall(e, trade.hut);
    if (!hut) return GoStrollingNext(e);
    const PositionComponent& p = hut->position();
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).WalkTo(int(p.x), int(p.z)).Phase(kPlan);
}

// Collects wild cells in the range of the hut and outside town territory, in random order. For
// restorers waste land then moves to the front. Example: green, waste, green, waste, green after
// the shuffle becomes waste, waste, green, green, green, and the first three are kept.
void PlanRound(Entity& e, const Entity& hut, bool likesWaste) {
    constexpr size_t kCells = 3;
    World& world = e.world();
    auto& map = world.system<MapSystem>();
    Location at = At(hut);
    std::vector<Location> cells;
    for (auto [cell, _] :
         CellUtil::GetRange(at.x, at.y, hut.facility().GetData().validRange, true)) {
        const MapChipData* chip = map.RecordAt(cell);
        if (chip && IsWild(*chip) &&  // nobody climbs a building
            !world.system<TownSystem>().IsTownTerritory(cell.x, cell.y))
            cells.push_back(cell);
    }
    Random::Shuffle(cells);
    if (likesWaste)
        std::ranges::stable_partition(cells, [&](Location cell) {
            return map.RecordAt(cell)->category == Chip::CATEGORY_WASTELAND;
        });
    // resize would also lengthen a shorter list with default cells, hence the minimum. With no
    // cell at all the path is empty and kNext ends the work.
    cells.resize(std::min(cells.size(), kCells));
    e.ai().path.emplace(cells.begin(), cells.end());
}

// An order is a state number in priorityState, with 0 for none. Halt comes first, so that commands
// still queued for the round, such as a Phase step, do not run on in the new state.
bool ObeysOrders(Entity& e) {
    int state = e.ai().priorityState;
    if (state == 0) return false;
    Halt(e);
    AISystem::ChangeState(e, state, 0);
    return true;
}

// A pile on this cell is carried home first.
bool TakesUp(Entity& e) {
    Location at = At(e);
    for (Entity* thing : e.world().system<CellCullingSystem>().GetCellEntities(at.x, at.y)) {
        if (!IsAlive(thing) || !Ai::CanPickUpGatherable(*thing, at, 1)) continue;
        thing->gatherable().Reserve(&e);
        e.ai().subject4 = thing;
        // In this phase Walks returns false while the queue runs, so the pile is not taken up
        // twice.
        e.ai().phase = kLifts;
        Plan(e).Wait(10).Lift().Wait(10).Phase(kNext);
        return true;
    }
    return false;
}

// Steps that both trades share. True: the resident stands on one of the cells to visit.
bool Walks(Entity& e, const Trade& trade) {
    AIComponent& ai = e.ai();
    const Entity* hut = Recall(e, trade.hut);
    switch (ai.phase) {
        case kOnTheWay:
            ObeysOrders(e);
            return false;
        case kPlan:
            if (!hut) return GoStrollingNext(e), false;
            PlanRound(e, *hut, trade.state == Human::STATE_WASTELAND_RESTORING);
            ai.phase = kNext;
            return false;
        case kNext: {
            if (ObeysOrders(e)) return false;
            AISystem::ShowWornEquipment(e);
            if (!hut || !ai.path || ai.path->empty()) return GoStrollingNext(e), false;
            Location cell = ai.path->front();
            ai.path->pop_front();
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .Walk(cell)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
                .Phase(kThere);
            // Without this the next update would still find kNext and take another cell from the
            // path. The queue sets kThere on arrival.
            ai.phase = kWalks;
            return false;
        }
        default:
            return ai.phase == kThere;
    }
}

void Exit(Entity& e, const Trade& trade) {
    AIComponent& ai = e.ai();
    if (IsAlive(ai.subject4)) AISystem::DropOff(e);
    if (ai.path) ai.path->clear();
    ai.bl.Remove(trade.hut);
}

// ---- Striking waste land until it becomes green

bool SomebodyIsAtIt(const Entity& e) {
    Location at = At(e);
    return std::ranges::any_of(
        e.world().system<CellCullingSystem>().GetCellEntities(at.x, at.y), [&](Entity* other) {
            if (other == &e || !IsAlive(other) || !other->hasHuman() || !other->hasAI())
                return false;
            const std::deque<Command>& queue = other->ai().scripts;
            return Ai::StrikesWasteland(*other) ||
                   (!queue.empty() && queue.front().code() == SCR_GATHER);
        });
}

// Hands over to Strike, which works from update to update without queued commands. work1 restarts
// at 0 because Strike counts its updates there.
void BeginStriking(Entity& e) {
    const EquipData* tool = Data::equipData.First(
        [](const EquipData& t) { return t.Check(EquipData::FLAG_WASTELAND_RESTORING); });
    if (tool) AISystem::ChangeWeaponImage(e, tool);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_LEVELING, false);
    e.world().CreateFukidashi(e, 0, BalloonFlags::WastelandRestoring, 20);
    e.ai().work1 = 0;
    e.ai().phase = kWorks;
}

// The stages of a terrain type are numbered by frame, counting down. The current one is found by
// the picture of the chip: with frame 2 shown, frame 1 comes next. At frame 0, or with a picture
// that fits no stage, the chip returns to its initial terrain.
void TurnGreener(Entity& chip) {
    const TerrainData& terrain = chip.mapChip().GetData().terrainData();
    auto stage = [&](auto fits) {
        return Data::terrainData.First(
            [&](const TerrainData& t) { return t.type == terrain.type && fits(t); });
    };
    int image = chip.hasImage() ? chip.image().texIds[0] : -1;
    const TerrainData* now = stage([&](const TerrainData& t) { return t.img == image; });
    if (!now || now->frame == 0) {
        chip.world().system<MapSystem>().RestoreWastelandToInitTerrain(chip);
        return;
    }
    const TerrainData* next =
        stage([&](const TerrainData& t) { return t.frame == now->frame - 1; });
    if (!next) return;
    chip.image().texIds = {next->img};
    Ai::UpdateWastelandParam(chip, *next);
}

// Runs once per update in kWorks; Ai::Hits decides from the count which updates land a blow. When
// the HP is used up, the chip advances and the restorer walks on, so one visit gives one stage at
// most.
void Strike(Entity& e) {
    AIComponent& ai = e.ai();
    if (!Ai::Hits(ai.work1++)) return;
    Location at = At(e);
    Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    if (!IsAlive(chip) || chip->mapChip().GetData().category != Chip::CATEGORY_WASTELAND) {
        ai.phase = kNext;
        return;
    }
    // Dexterity 50 gives about 40 to 60 before the skill counts. Whole numbers round down:
    // dexterity 1 with a roll of 80 is 80 / 100 = 0, which the lower limit below raises to 1.
    int damage = Param::GetValue(&e, Param::Dexterity) * Random::Rand(80, 120) / 100;
    if (HasSkill(e, SkillData::TYPE_FARM))
        damage = damage * Define::RESTORING_WASTELAND_DAMAGE_RATE_WHEN_EQUIPPED_FARM_SKILL / 100;
    damage = std::max(damage, 1);
    Param::SubValue(chip, Param::HP, damage);
    Ai::ShowJumpingNumber(e, damage);
    if (Param::GetValue(chip, Param::HP) > 0) return;
    TurnGreener(*chip);
    ai.phase = kNext;
}

}  // namespace

// Searches from the gates, not from the person: around each barrier entrance of the person's own
// town it collects huts of this category within the range given by the record. The person must be
// a resident.
Entities Ai::SearchFacilitiesCanReachFromBarrierEntrance(const Entity& e, const Chip& kind) {
    World& world = e.world();
    int wanted[] = {kind.category};
    Entities huts;
    const Entity* town = e.resident().town;
    auto look = [&](Entity& gate, const FacilityComponent& facility) {
        if (facility.belongTown != town || !gate.hasMapChip() ||
            gate.mapChip().GetData().category != Chip::CATEGORY_BARRIER_ENTRANCE)
            return;
        Location at = At(gate);
        for (Entity* hut : MapSystem::GetMapChipsOfCategoriesInRadius(
                 world, at.x, at.y, kind.facilityData().validRange, {.categories = wanted}))
            huts.push_back(hut);
    };
    world.GetSubSet(ComponentType::Facility).Each(look);
    return huts;
}

// True for a hut of either trade that has no barrier entrance in its range, which is measured from
// its whole footprint.
bool Ai::WaitsForGate(const Entity& facility) {
    constexpr int kGates[] = {Chip::CATEGORY_BARRIER_ENTRANCE};
    const Chip& chip = facility.mapChip().GetData();
    if (chip.category != Chip::CATEGORY_EXPEDITION_HUT &&
        chip.category != Chip::CATEGORY_WASTELAND_GUIDE)
        return false;
    Rect reach = Footprint::Of(facility);
    int range = chip.facilityData().validRange;
    reach = RectUtil::GetRangeRect(reach.x, reach.y, reach.width, reach.height, range);
    return MapSystem::GetMapChipsOfCategoriesInRect(facility.world(), reach.x, reach.y, reach.width,
                                                    reach.height, {.categories = kGates})
        .empty();
}

bool Ai::DecideScouting(Entity& e) { return Decide(e, kScout); }
void Ai::EnterScouting(Entity& e) { Enter(e, kScout); }
void Ai::ExitScouting(Entity& e) { Exit(e, kScout); }
void Ai::UpdateScouting(Entity& e) {
    // Apart from this line, scouts leave both phases through a queued Phase command. If the queue
    // is lost, the round goes on here.
    if (IsStuckIn(e.ai(), {kLifts, kWorks})) e.ai().phase = kNext;
    if (!Walks(e, kScout) || TakesUp(e)) return;
    Location at = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    if (!IsAlive(chip) || !IsWild(chip->mapChip().GetData())) {
        e.ai().phase = kNext;
        return;
    }
    e.ai().phase = kWorks;
    Plan(e)
        .Gather()
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Wait(20)
        .Lift()
        .Wait(10)
        .Phase(kNext);
}

bool Ai::DecideWastelandRestoring(Entity& e) { return Decide(e, kRestorer); }
void Ai::EnterWastelandRestoring(Entity& e) { Enter(e, kRestorer); }
void Ai::ExitWastelandRestoring(Entity& e) { Exit(e, kRestorer); }
void Ai::UpdateWastelandRestoring(Entity& e) {
    // kWorks is not listed, because striking goes on without queued commands and an empty queue is
    // normal there.
    if (IsStuckIn(e.ai(), {kLifts})) e.ai().phase = kNext;
    if (e.ai().phase == kWorks) return Strike(e);
    if (!Walks(e, kRestorer) || TakesUp(e)) return;
    Location at = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    bool waste = IsAlive(chip) && chip->mapChip().GetData().category == Chip::CATEGORY_WASTELAND;
    if (waste && !SomebodyIsAtIt(e)) return BeginStriking(e);
    e.ai().phase = kNext;
}

// The phase numbers are shared with the scouts, so the state has to be checked as well.
bool Ai::StrikesWasteland(const Entity& e) {
    return e.hasHuman() && e.hasAI() && e.ai().state == Human::STATE_WASTELAND_RESTORING &&
           e.ai().phase == kWorks;
}

// Strike counts this HP down, and the stage is done at 0. The damage needed is looked up by frame,
// so a new stage also needs an entry in that table.
void Ai::UpdateWastelandParam(Entity& chip, const TerrainData& stage) {
    chip.AddParameter(
        {.paramSet = std::make_shared<ParamSet>(CreateParamSet(chip.mapChip().GetData(), 0))});
    chip.parameter()[Param::Vitality].Refill(stage.hp);
    chip.parameter()[Param::HP].Refill(Define::RESTORING_WASTELAND_NEEDED_DAMAGES[stage.frame]);
}

}  // namespace game
