/*
 * Runs the night watch on towers, the tearing down of buildings by people, and the fall of
 * buildings in a raid. The first two are states driven by ai.phase: a plan of steps sets the next
 * phase at its end, and the update methods wait for it. Destroying keeps its target as a cell in
 * the human component and looks the chip up anew, so the building may vanish at any time.
 * OnChipDown handles a fallen chip: a finished town hall costs the town goods but stays, other
 * chips are wrecked and placed again for rebuilding.
 */
#include "base/cell_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/recover.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/equip_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/quiet.h"
#include "language/language.h"

// Watchmen on towers, and what happens to buildings that are broken down.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using namespace Ai::WatchPhase;

// ---- Keeping watch

void AbortLookout(Entity& e) {
    // Both stored states are cleared before the change of state at the end. The height goes back
    // to 0 because the climb may already have raised e above the ground.
    AIComponent& ai = e.ai();
    ai.nextState = ai.priorityState = 0;
    e.human().FlagOff(Human::FLAG_LOOKOUT);
    Halt(e);
    e.position().y = 0;
    AISystem::ToNextStateImmediate(e, 0);
}

void ClimbTower(Entity& e, const Entity& tower) {
    using namespace AnimationSet;
    const MapComponent& map = e.world().map();
    const Chip& data = tower.mapChip().GetData();
    // The ladder is on the side opposite to the tower's direction. The person stands there, turns
    // to dir to face the tower while climbing, and turns to back once on top.
    int dir = tower.hasDirection() ? tower.direction().dir : 0, back = Direction::Invert(dir);
    Location out = Direction::OFFSETS[back];
    Location base{At(tower).x * map.stepX, At(tower).y * map.stepZ};
    // Distance from the tower's base position to the foot of the ladder. With a step of 40, size 1
    // gives 14 and size 2 gives 40 / 4 + 14 = 24; the offset of -1, 0 or 1 sets the side or drops
    // the axis.
    auto foot = [](int offset, int step, int size) {
        return offset * (step * (size - 1) / 4 + 14);
    };
    // Shift from the base position to the platform of a larger tower. Size 1 gives 0; with a step
    // of 40, size 2 gives 40 / 1.5, cut to 26.
    auto middle = [](int step, int size) { return int(float((size - 1) * step) / 1.5f); };
    AnimationSet::ChangeAnimation(e, BEHAVIOR_EQUIP_WALK, false);
    Plan plan(e);
    // The cell before the ladder is a stop on the way only if OutOfPalisade gives it back
    // unchanged.
    Location front{At(tower).x + out.x, At(tower).y + out.y};
    if (Ai::OutOfPalisade(e.world(), front) == front)
        plan.Walk(front);  // from the side the way leads over the tower
    // The height flag covers just the climb and the straight move onto the platform. The phase
    // comes last, so UpdateLookout does not start the watch before the whole climb is over.
    plan.WalkTo(foot(out.x, map.stepX, data.sizeWidth) + base.x,
                foot(out.y, map.stepZ, data.sizeHeight) + base.y)
        .Turn(dir)
        .Flag(Human::FLAG_HEIGHT_NO_EFFECT)
        .Animate(BEHAVIOR_EQUIP_CLIMB)
        .Climb(data.height)
        .Animate(BEHAVIOR_EQUIP_WALK)
        .Straight(base.x - middle(map.stepX, data.sizeWidth),
                  base.y - middle(map.stepZ, data.sizeHeight))
        .Unflag(Human::FLAG_HEIGHT_NO_EFFECT)
        .Animate(BEHAVIOR_EQUIP_WAIT)
        .Turn(back)
        .Phase(kOnTop);
}

// ---- Breaking something down

enum DestroyPhase : int32_t { kSetsOut, kWalks, kInPlace, kStrikes, kDone };

// Callers have to test the result with IsAlive, since the building may have gone since the target
// cell was stored.
Entity* TargetOf(const Entity& e) {
    const Human& human = e.human();
    return MapSystem::GetMapChip(e.world(), human.targetXi_, human.targetYi_, true);
}

// UpdateDestroying has no case for kDone, so nothing more is struck while the plan runs out.
void StopDestroying(Entity& e) {
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
    AISystem::ToNextState(e, 0);
    e.ai().phase = kDone;
}

// True means that the work has been stopped and the caller must return. Outside the destroying
// state nothing is checked. A cell that now holds something other than a building also ends the
// work.
bool AbortDestroyingIfNeed(Entity& e) {
    if (e.ai().state != Human::STATE_DESTROYING) return false;
    const Entity* target = TargetOf(e);
    if (IsAlive(target) && target->mapChip().GetData().type == Chip::TYPE_BUILDING) return false;
    StopDestroying(e);
    return true;
}

// Chips without a rect component cover one cell. The rect is a copy, so it can still be used after
// the chip has been destroyed.
Rect AreaOf(const Entity& chip) {
    if (const auto* area = chip.findMapChipRect()) return area->ToRect();
    return {At(chip).x, At(chip).y, 1, 1};
}

void Smoke(World& world, Location cell) {
    Spot at = cell;
    world.CreateEffect({at.x, 10, at.z}, EffectIds::SMOKE);
}

// True: there is nothing left to strike.
bool StrikeDown(Entity& e, Entity& target) {
    constexpr int kShakes = 10;
    World& world = e.world();
    const Chip& data = target.mapChip().GetData();
    if (data.type != Chip::TYPE_HIDE) {
        const PositionComponent& p = target.position();
        world.CreateEffect({p.x, p.y + 20, p.z}, EffectIds::ATTACK_HIT_03);
        // The old shake is removed first, so that each blow starts a full new one.
        target.RemoveModifyAnimation();
        target.AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::Shake, .maxFrame = kShakes});
    }
    Param::SubValue(&e, Param::Energy, Define::kBreakDownTires);
    // With 25 HP and an attack of 10, two blows leave 15 and 5, and the third goes on to the
    // destruction. A target without HP gets there at the first blow.
    if (Param::Get(&target, Param::HP)) {
        Param::SubValue(&target, Param::HP, Param::GetValue(&e, Param::Attack));
        if (Param::GetValue(&target, Param::HP) > 0) return false;
    }
    if (data.type != Chip::TYPE_BUILDING) return false;
    Rect area = AreaOf(target);
    // If the map does not allow the destruction, the building stays, but the result is still true,
    // so the person stops and does not strike it forever.
    if (DestructSystem::CheckDestruct(world, area.x, area.y, &data, false, false)) {
        auto range = CellUtil::GetRange(area, Direction::DOWN);
        DestructSystem::DestructChip(world, {.xi = area.x,
                                             .yi = area.y,
                                             .range = range,
                                             .smoke = true,
                                             .playSe = true,
                                             .addStock = true});
        for (Location cell : range) Smoke(world, cell);
        Plan(e).Animate(AnimationSet::BEHAVIOR_BANZAI).Wait(20);
    }
    return true;
}

// ---- Buildings that have fallen

void Explode(World& world, Vector3 at, Entity* parent) {
    // The random start frame keeps explosions that are created together from running in step.
    constexpr int kFrames = 30;
    world.CreateEffect({.at = at,
                        .seb = EffectIds::SebId(EffectIds::EXPLOSION),
                        .img = EffectIds::EXPLOSION,
                        .depth = true,
                        .anim = true,
                        .frame = Random::Rand(20),
                        .maxFrame = kFrames,
                        .parent = parent});
}

// What would have helped the town that has lost its hall.
const char* WhatWasMissing(const Entity& town) {
    bool isWatched = false, isFenced = false;
    for (Entity& e : town.world().GetSubSet(ComponentType::MapChip)) {
        // A chip under construction is judged by what it is going to be, so an unfinished barrier
        // counts as a fence.
        const Chip& chip = e.hasConstruction() ? e.construction().GetData() : e.mapChip().GetData();
        // Barriers are assigned to a town by the cell they stand on, towers by the town their
        // facility belongs to. A tower counts only with staff.
        if (chip.type == Chip::TYPE_BARRIER &&
            town.world().system<TownSystem>().SearchTown(At(e).x, At(e).y) == &town)
            isFenced = true;
        if (chip.category == Chip::CATEGORY_TOWER && e.hasFacility() &&
            e.facility().belongTown == &town && e.facility().AnyStaff())
            isWatched = true;
    }
    // Only the first lack is named: no watchman, then no barrier, and the advice on training and
    // equipment if both were there. The caller fills <0> with the town's name.
    return !isWatched  ? "<0> 見張りがいませんでした"
           : !isFenced ? "<0> 防壁が足りませんでした"
                       : "<0> けいこ場と装備が必要です";
}

// The raid ends, and the town loses half of its goods.
void LoseTown(Entity& hall) {
    constexpr int kExplosions = 10, kCameraFrames = 20;
    World& world = hall.world();
    const PositionComponent& p = hall.position();
    for (int i = 0; i < kExplosions; i++) {
        int x = Random::Rand(-20, 20), y = Random::Rand(10, 150), z = Random::Rand(-20, 20);
        Explode(world, {float(int(p.x) + x), float(int(p.y) + y), float(int(p.z) + z)}, &hall);
    }
    // The attackers are removed and the hall's HP refilled before the town is looked up, so both
    // happen even if no living town belongs to the hall. Without the refill the hall would stay at
    // the HP with which it fell.
    world.system<EnemyBaseSystem>().AnnihilateAttackEnemies();
    Entity* town = world.system<TownSystem>().SearchTown(&hall);
    Param::Full(&hall, Param::HP);
    if (!IsAlive(town)) return;
    town->town().lossCount++;
    InfoSystem::AddPopupAt(world, Language::LT(WhatWasMissing(*town), town->town().name), At(hall));
    // A stored value of 80 becomes 40. Coin and Rank are spared.
    for (Parameter& parameter : *town->parameter().paramSet)
        if (parameter.id() != Param::Coin && parameter.id() != Param::Rank)
            parameter.Store(parameter.storedValue() / 2);
    Quiet::BeAlone();  // after it come the reasons
    // The callback keeps just the name, so it does not depend on the town entity still being there
    // when it runs.
    AppData::Push(CreateCameraMoveToBuilding(
        At(hall).x, At(hall).y, [name = town->town().name] { AppData::Push(CreateLose(name)); },
        kCameraFrames));
}

// A building becomes a ruin, which people can build up again.
void Wreck(Entity& chip) {
    World& world = chip.world();
    const Chip& data = chip.mapChip().GetData();
    Rect area = AreaOf(chip);
    // Chips with the town hall warehouse flag skip the check. For others a refusal leaves the chip
    // standing, without message or effects.
    if (!data.Check(Chip::FLAG_TOWN_HALL_WAREHOUSE) &&
        !DestructSystem::CheckDestruct(world, area.x, area.y, &data, false, false))
        return;
    // The range and the direction are taken before DestructChip, because the chip may be gone
    // afterwards and PlaceChip needs them to put the ruin on the same cells, facing the same way.
    auto range = CellUtil::GetRange(area, Direction::DOWN);
    int dir = chip.hasDirection() ? chip.direction().dir : int(Direction::RIGHT);
    DestructSystem::DestructChip(world, {.xi = area.x,
                                         .yi = area.y,
                                         .range = range,
                                         .smoke = true,
                                         .playSe = true,
                                         .byAttack = true});
    ChipPlaceSystem::PlaceChip(world, {.xi = area.x,
                                       .yi = area.y,
                                       .dir = dir,
                                       .chip = &data,
                                       .range = range,
                                       .constructEnd = true,
                                       .rebuild = true});
    if (data.type != Chip::TYPE_BARRIER)  // a raid can break many pieces of a wall
        InfoSystem::AddPopupAt(world,
                               Language::LT("<0>が焼け落ちました。", Language::LT(data.name)),
                               {area.x, area.y});
    // The effects are made per cell: a building of 2 by 2 cells gets 12 explosions and 4 clouds of
    // smoke.
    for (Location cell : range) {
        Spot at = cell;
        for (int i = 0; i < 3; i++) {
            int x = Random::Rand(-10, 10), y = Random::Rand(0, 10), z = Random::Rand(-10, 10);
            Explode(world, {at.x + float(x), float(10 + y), at.z + float(z)}, nullptr);
        }
        Smoke(world, cell);
    }
}

}  // namespace

// Someone still climbing is not on watch yet, though the state is already STATE_LOOKOUT.
bool Ai::IsOnWatch(const Entity& e) {
    return e.hasHuman() && e.ai().state == Human::STATE_LOOKOUT && e.ai().phase != kClimbs;
}

void Ai::EnterLookout(Entity& e) {
    // Anyone below full HP recovers first, even at a rate of 99. If no facility is available, the
    // watch begins all the same.
    if (Param::GetRate(&e, Param::HP) <= 99)
        if (const Entity* bed = SearchAvailableRecoveryHpFacility(e)) {
            Remember(e, BKL::RECOVERY_FACILITY_ENTITY_ID, *bed);
            return AISystem::ChangeState(e, Human::STATE_RECOVERY, 0);
        }
    // staffId names the workplace entity. It may be gone or no longer be a tower, and then the
    // watch is called off.
    const Entity* tower = e.world().GetEntity(e.human().staffId);
    const Entity* under = MapSystem::GetMapChipBuild(e.world().map(), At(e).x, At(e).y);
    if (!IsAlive(tower) || !tower->hasMapChip() ||
        tower->mapChip().GetData().category != Chip::CATEGORY_TOWER || !IsAlive(under))
        return AbortLookout(e);
    // Whoever enters the state while already on the tower's cells goes straight on watch; a second
    // climb would start from the ground again.
    if (under == tower)
        e.ai().phase = kOnTop;
    else
        ClimbTower(e, *tower);
}

void Ai::UpdateLookout(Entity& e) {
    constexpr int kLooksRound = 20;
    if (!IsFree(e, kBackToPost)) {  // another duty comes first
        Halt(e);
        FollowDuty(e);
        return AISystem::ToNextStateImmediate(e, 0);
    }
    // Without a workplace there is no tower to return to.
    if (e.human().staffId == -1) return AbortLookout(e);
    if (e.ai().phase != kOnTop) {  // the climb was interrupted
        // As long as scripts remain, the climb is still going on. If none are left and the phase
        // was not reached, the state is entered again to start over.
        if (e.ai().scripts.empty()) AISystem::ChangeState(e, Human::STATE_LOOKOUT, 0);
        return;
    }
    if (AppData::IsDaylight()) {
        if (!e.human().IsDontSleep()) AISystem::Sleep(e);
    } else if (e.ai().loopCounter % kLooksRound == 0 && Random::Hits(30)) {
        if (Random::Hits(50)) Plan(e).Turn(Random::Hits(50) ? Direction::RIGHT : Direction::DOWN);
        bool calm = !e.world().system<EnemyBaseSystem>().IsTownBeingAttacked(e.resident().town);
        if (Random::Hits(20) && calm) Plan(e).Say(BalloonFlags::Lookout);
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_LOOKOUT, false);
    }
}

// The ladder is used only from the top of a tower that still stands. After an interrupted climb or
// the loss of the tower there is nothing to climb down.
void Ai::ExitLookout(Entity& e) {
    const Entity* under = MapSystem::GetMapChipBuild(e.world().map(), At(e).x, At(e).y);
    if (e.ai().phase == kOnTop && IsAlive(under) &&
        under->mapChip().GetData().category == Chip::CATEGORY_TOWER)
        DownLadder(e);
}

std::optional<Rect> Ai::GetTownRectInRadius(const Entity& e) {
    constexpr int kSide = 10;
    const ResidentComponent* resident = e.findResident();
    if (!resident || !IsAlive(resident->town)) return std::nullopt;
    const TownComponent& town = resident->town->town();
    Location at = At(e);
    // The side is even, so the square is not quite centred: from x = 20 it covers cells 15 to 24,
    // before it is limited to the town's area.
    return RectUtil::ClampMax({at.x - kSide / 2, at.y - kSide / 2, kSide, kSide},
                              {town.xi, town.yi, town.width, town.height});
}

bool Ai::SearchAndDestroy(Entity& e, Location around) {
    constexpr int kReach = 5;
    if (e.ai().state != Human::STATE_WANDER && e.ai().state != Human::STATE_EXPLORE) return false;
    // Searches 10 by 10 cells: around x = 30 these are 25 to 34.
    const Entity* cave =
        MapSystem::SearchMapChip(e.world(), around.x - kReach, around.y - kReach, 2 * kReach,
                                 2 * kReach, Chip::TYPE_BUILDING, Chip::CATEGORY_DUNGEON);
    if (!cave) return false;
    // The target cell is stored before the state changes, because UpdateDestroying reads it in its
    // first phase.
    e.human().targetXi_ = At(*cave).x;
    e.human().targetYi_ = At(*cave).y;
    AISystem::ChangeState(e, Human::STATE_DESTROYING, 0);
    return true;
}

void Ai::UpdateDestroying(Entity& e) {
    AIComponent& ai = e.ai();
    Human& human = e.human();
    switch (ai.phase) {
        case kSetsOut:
            // The person stops on the cell next to the target in x, and the plan sets kInPlace on
            // arrival.
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .Walk({human.targetXi_ + 1, human.targetYi_})
                .Wait(5)
                .Phase(kInPlace);
            // kWalks has no case here, so the walk is planned once and later updates wait for it
            // to end.
            ai.phase = kWalks;
            return;
        case kInPlace: {
            if (AbortDestroyingIfNeed(e)) return;
            Location at = At(e);
            Plan(e).Turn(Direction::Look(at.x, at.y, human.targetXi_, human.targetYi_));
            AISystem::ChangeWeaponImage(e, e.equip().weapon());
            AnimationSet::ChangeAnimation(e, e.equip().weapon()->motion, false);
            // work1 counts updates since the weapon motion began, so it starts at 0 together with
            // the motion.
            ai.work1 = 0;
            ai.phase = kStrikes;
            return;
        }
        case kStrikes: {
            // The counter runs on each update, but the target is looked at only when Hits reports
            // a blow for that count.
            if (!Hits(++ai.work1) || AbortDestroyingIfNeed(e)) return;
            Entity* target = TargetOf(e);
            // HP of 0 or less means that others have already brought the target down, so no
            // further blow is dealt.
            const Parameter* health = Param::Get(target, Param::HP);
            if (!IsAlive(target) || (health && health->value() <= 0) || StrikeDown(e, *target))
                StopDestroying(e);
            return;
        }
    }
}

// A town hall that is still under construction falls under neither branch, so nothing happens to
// it here.
void Ai::OnChipDown(Entity* chip, Entity*) {
    if (!IsAlive(chip) || !chip->hasMapChip()) return;
    if (!chip->mapChip().GetData().IsTownHall())
        Wreck(*chip);
    else if (!chip->hasConstruction())
        LoseTown(*chip);
}

}  // namespace game
