/*
 * Carries people through their work from the way there to the moment they leave. Mostly a Plan
 * queues the walk and ends by setting ai.phase, the update step waits for that phase, does the
 * work and then asks AISystem for the next state. The workplace is recalled or searched again on
 * later updates instead of being held as a pointer, because it can vanish during the work. Exit
 * steps clear up flags, reservations, loads and hiding, since a state can also be broken off
 * halfway.
 */
#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/skill_system.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/survey.h"
#include "game/economy/facility_system.h"
#include "game/economy/farming_system.h"
#include "game/economy/material_system.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"

// Work at a fixed place: repairs, fields, mines, laboratories and surveys.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

void Fade(Entity& e, ModifyAnimationComponent::Type type, int frames) {
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.type = type, .maxFrame = frames});
}
// Both are removed, so nothing is left of a FadeOutAndHide, whether it has finished or is still
// running.
void Show(Entity& e) {
    e.RemoveInvisible();
    e.RemoveModifyAnimation();
}
void StrollNext(Entity& e) {
    e.ai().nextState = Human::STATE_WANDER;
    AISystem::ToNextStateImmediate(e, 0);
}

}  // namespace

// ---- Repairing

static bool IsBuilder(const Entity& e) {
    constexpr int kBuilders = 3;
    const JobGroupData* group = e.human().jobGroup();
    // The test for a resident matters to DecideRepairing, which reads the town of the resident
    // right after it.
    return group && group->id == kBuilders && e.hasResident();
}

bool Ai::HasFreeBuilder(const Entity& town) { return HasFree(town, IsBuilder); }

bool Ai::DecideRepairing(Entity& e) {
    if (!IsBuilder(e)) return false;
    Entities broken;
    const Entity* town = e.resident().town;
    auto look = [&](Entity& building, const FacilityComponent& facility) {
        // Only buildings of the person's own town count. A maximum of 0 HP means that there is
        // nothing to restore, and a building under construction is not yet a case for repair.
        if (facility.belongTown == town && !building.hasConstruction() &&
            Param::GetMaxValue(&building, Param::HP) > 0 &&
            Param::GetRate(&building, Param::HP) < 100)
            broken.push_back(&building);
    };
    e.world().GetSubSet(ComponentType::Facility).Each(look);
    if (broken.empty()) return false;
    // Has to be stored before the change of state, because EnterRepairing recalls the building and
    // turns to strolling if it finds none.
    Remember(e, BKL::REPAIRING_FACILITY_ENTITY_ID, *Random::Pick(broken));
    AISystem::ChangeState(e, Human::STATE_REPAIRING, 0);
    return true;
}

// Nobody can enter the cell of a fence. So people work on it from beside it, or from a little
// further away if it is between other fences.
static Spot PlaceToRepair(const Entity& e, const Entity& facility) {
    const PositionComponent& p = facility.position();
    if (facility.mapChip().GetData().type != Chip::TYPE_BARRIER) return {p.x, 0, p.z};
    auto& paths = e.world().system<PathFindingSystem>();
    constexpr int kReach = 3;
    // The fence's own cell stands for "nothing found yet". It is also the result if no cell around
    // can be reached.
    Location at = At(facility), nearest = at;
    size_t shortest = SIZE_MAX;
    for (auto [cell, _] : CellUtil::GetRange(at.x, at.y, kReach + 1, false)) {  // nearest first
        // Only cells at the same distance compete by the length of the way. If two cells at
        // distance 1 have ways of 7 and 5 steps, the second wins, and the first cell at distance 2
        // ends the search.
        if (nearest != at && Distance(cell, at) > Distance(nearest, at)) break;
        const Entity* there = MapSystem::GetMapChip(e.world(), cell.x, cell.y, true);
        if (!IsAlive(there) || there->mapChip().GetData().type == Chip::TYPE_BUILDING) continue;
        size_t length = paths.FindPath(At(e), cell).size();
        // An empty path does not count as a way, otherwise its length of 0 would beat every real
        // one.
        if (length > 0 && length < shortest) shortest = length, nearest = cell;
    }
    return nearest;
}

void Ai::EnterRepairing(Entity& e) {
    const Entity* facility = Recall(e, BKL::REPAIRING_FACILITY_ENTITY_ID);
    if (!facility) {
        e.ai().nextState = Human::STATE_WANDER;
        return AISystem::ToNextState(e, 0);
    }
    Spot place = PlaceToRepair(e, *facility);
    e.human().FlagOn(Human::FLAG_DASH);
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_DASH)
        .WalkTo(int(place.x), int(place.z))
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Phase(1);
}

void Ai::UpdateRepairing(Entity& e) {
    AIComponent& ai = e.ai();
    // Phase 0 is the walk. The plan sets phase 1 on arrival, which prepares the work once, and
    // phase 2 is the hammering.
    if (ai.phase == 0) return;
    Entity* facility = Recall(e, BKL::REPAIRING_FACILITY_ENTITY_ID);
    if (ai.phase == 1) {
        e.human().FlagOff(Human::FLAG_DASH);
        if (!facility) return StrollNext(e);
        // With this skill the building is whole at once and the hammering is left out.
        if (SkillSystem::UseActivitySkillIfSatisfyConditions(e, SkillData::TYPE_BUILD_SKIP)) {
            Param::Full(facility, Param::HP);
            return AISystem::ToNextStateImmediate(e, 0);
        }
        const EquipData* hammer = DataCache::hammer();
        AISystem::ChangeWeaponImage(e, hammer);
        e.direction().dir = Direction::DOWN;
        if (hammer) AnimationSet::ChangeAnimation(e, hammer->motion, false);
        e.world().CreateFukidashi(e, 0, BalloonFlags::Repairing, 20);
        ai.bi.Set(BKI::REPAIRING_ELAPSED_FRAMES, 0);
        ai.phase = 2;
        return;
    }
    int frame = ai.bi.Get(BKI::REPAIRING_ELAPSED_FRAMES, 0);
    ai.bi.Set(BKI::REPAIRING_ELAPSED_FRAMES, frame + 1);
    // Most of the work is counting: only on frames for which Hits is true does a blow fall. So a
    // building that has vanished is noticed at the next blow.
    if (!Hits(frame)) return;
    if (!facility) return StrollNext(e);
    // Each blow restores as many HP as the person has Dexterity. With 60 HP missing and a
    // Dexterity of 25, the third blow completes the repair.
    Param::AddValue(facility, Param::HP, Param::GetValue(&e, Param::Dexterity));
    ShowHammerBlow(e);
    if (Param::GetRate(facility, Param::HP) < 100) return;
    AISystem::ShowWornEquipment(e);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
    AISystem::ToNextStateImmediate(e, 0);
}

// The flag is cleared here as well, because a walk that is broken off never reaches phase 1, which
// normally ends the dash.
void Ai::ExitRepairing(Entity& e) {
    e.ai().bi.Remove(BKI::REPAIRING_ELAPSED_FRAMES);
    e.ai().bl.Remove(BKL::REPAIRING_FACILITY_ENTITY_ID);
    e.human().FlagOff(Human::FLAG_DASH);
}

// ---- The field

bool Ai::DecideFarming(Entity& e) {
    bool farmer = HasSkill(e, SkillData::TYPE_FARM);
    int hour = AppData::GetHour();
    // Farmers work from 13 o'clock on, as 12 > 12 is false. Others help only in the hours 12 and
    // 17, and only if the draw succeeds. The resident is tested first because the town is read
    // from it below.
    if (!e.hasResident() || !(farmer ? hour > 12 : (hour == 12 || hour == 17) && Random::Hits(20)))
        return false;
    Entities fields = e.world().system<FarmingSystem>().SearchAvailableFarms(e.resident().town);
    if (fields.empty()) return false;
    FarmingSystem::AttachWorker(*Random::Pick(fields), e);
    return true;
}

void Ai::EnterFarming(Entity& e) {
    const Entity* field = Recall(e, BKL::FARMING_FACILITY_ENTITY_ID);
    if (!field || !field->hasGatherable()) return AISystem::ToNextStateImmediate(e, 0);
    const PositionComponent& p = field->position();
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .WalkTo(int(p.x), int(p.z))
        .Gather(true)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Wait(10)
        .Lift()
        .Wait(10);
    AISystem::ToNextState(e, 0);
}

void Ai::UpdateFarming(Entity& e) {
    // The plan from EnterFarming does all the work. If its commands are used up and the person is
    // still in this state, nothing else would lead them out, so they are moved on here.
    if (!e.ai().scripts.empty()) return;
    Log::Println("[農業中] はまった");
    AISystem::ToNextStateImmediate(e, 0);
}

void Ai::ExitFarming(Entity& e) {
    e.human().FlagOff(Human::FLAG_FARMING);
    // The harvest may be gone by now, hence the second test. Cancel names the person, as the
    // reservation to give up is theirs.
    if (Entity* field = Recall(e, BKL::FARMING_FACILITY_ENTITY_ID); field && field->hasGatherable())
        field->gatherable().Cancel(&e);
    // The drop comes before subject4 is cleared, because that is where a person's load is kept, as
    // in BringOut.
    AISystem::DropGatherableIfCarrying(e);
    e.ai().subject4 = nullptr;
    e.ai().bl.Remove(BKL::FARMING_FACILITY_ENTITY_ID);
}

// ---- The mine

namespace {

constexpr int kFade = 5;

// Ends the post for good: without clearing priorityState the person would still be bound to a mine
// that is not there. They may be inside at this moment, so they are shown and put back on the
// ground.
void LoseMine(Entity& e) {
    Show(e);
    e.human().staffId = -1;
    e.ai().priorityState = 0;
    e.position().y = 0;
    Halt(e);
    AISystem::ToNextState(e, 0);
}

void ComeOut(Entity& e) {
    Show(e);
    Fade(e, ModifyAnimationComponent::Type::FadeIn, kFade);
}

void BringOut(Entity& e, Entity& mine) {
    const FacilityComponent& facility = mine.facility();
    const FacilityData& data = facility.GetData();
    // Nobody brings out more than is left. With a work effect of 5 and a deposit of 3, num is 3
    // and the deposit falls to 0.
    int num =
        std::min(data.GetWorkEffect(facility.limitLevel()), Param::GetValue(&mine, Param::Deposit));
    Param::SubValue(&mine, Param::Deposit, num);
    const MaterialData* ore = Data::materialData.First(
        [&](const MaterialData& m) { return m.GetParamId() == data.dataId; });
    // After this return subject4 is not set and no lift is planned, so the person comes out with
    // empty hands.
    if (!ore || num < 1) return;
    Location at = At(e);
    const PositionComponent& p = e.position();
    Entity* pile = MaterialSystem::SearchMaterial(e.world(), at.x, at.y, ore->GetParamId(), false);
    // A pile is used only if nobody has reserved it and the whole amount fits. With room for 2 and
    // num = 3 the load is not split but becomes a new pile.
    if (pile && pile->gatherable().isFree() && pile->stock().HasRoomFor(num)) {
        pile->stock().num += num;
    } else {
        pile = &e.world().CreateMaterial({p.x, 0, p.z}, ore->id, num);
        pile->AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    }
    // Reserved before the lift is planned, so that the pile counts as taken until it is picked up.
    pile->gatherable().Reserve(&e);
    e.ai().subject4 = pile;
    Plan(e).Lift();
}

}  // namespace

void Ai::UpdateMining(Entity& e) {
    enum { kSetOut, kWalks, kEnters, kDigs, kDone };
    constexpr int kAside = 8;
    AIComponent& ai = e.ai();
    Entity* mine = PostIn(e, Chip::CATEGORY_MINE);
    // In kDone the person is already outside and about to leave, so the loss of the mine no longer
    // matters.
    if (!mine && ai.phase != kDone) return LoseMine(e);
    switch (ai.phase) {
        case kSetOut: {
            Plan plan(e);
            bool barrow = HasSkill(e, SkillData::TYPE_LIFT);
            if (barrow) AISystem::ChangeLayer(e, Human::IMG_VEHICLE, RESVEHICLE_IMG_WHEELBARROW);
            Spot at = At(*mine);
            plan.Animate(barrow ? AnimationSet::BEHAVIOR_WHEELBARROW
                                : AnimationSet::BEHAVIOR_EQUIP_WALK)
                .WalkTo(int(at.x) + kAside, int(at.z) + kAside)
                .Phase(kEnters);
            // Set at once, or the next update would lay a second plan. kWalks has no case of its
            // own: it lasts until the plan sets kEnters.
            ai.phase = kWalks;
            return;
        }
        case kEnters:
            Fade(e, ModifyAnimationComponent::Type::FadeOutAndHide, kFade);
            ai.work1 = 0;
            ai.phase = kDigs;
            return;
        case kDigs: {
            const FacilityComponent& facility = mine->facility();
            bool rests = facility.isRecovering();
            if (!rests) {
                if (ai.loopCounter % 30 == 0 && Random::Hits(30))
                    e.world().CreateFukidashi(e, 0, BalloonFlags::Mining, 20);
                // work1 starts at 0 and is raised before the comparison. With a work time of 100
                // frames, 99 updates return here and the 100th brings out the ore.
                if (++ai.work1 < facility.GetData().GetWorkTimeFrames(facility.limitLevel()))
                    return;
            }
            ComeOut(e);
            // kDone has no case either, so further updates before the change of state cannot bring
            // out ore a second time.
            ai.phase = kDone;
            if (rests) {
                // While the mine recovers the person gives up this priority. After normal work it
                // stays, and only a stroll is put in between.
                ai.priorityState = 0;
            } else {
                BringOut(e, *mine);
                ai.nextState = Human::STATE_WANDER;
            }
            return AISystem::ToNextState(e, 0);
        }
    }
}

void Ai::ExitMining(Entity& e) {
    // A load can still be in hand if the state is broken off before it was delivered.
    if (IsAlive(e.ai().subject4)) AISystem::DropOff(e);
    AISystem::ChangeLayer(e, Human::IMG_VEHICLE, -2);
    Show(e);  // also people who were just entering: they would stay hidden
}

// ---- The laboratory

enum ResearchPhase { kToLab, kSitsDown, kStudies, kFinished };

void Ai::EnterResearching(Entity& e) {
    const Entity* lab = Recall(e, BKL::LAB_ENTITY_ID);
    // The comma drops whatever Remove returns, since a function without a result cannot return it.
    if (!lab) return e.ai().bl.Remove(BKL::LAB_ENTITY_ID), void();
    Plan plan(e);
    plan.Animate(AnimationSet::BEHAVIOR_EQUIP_WALK);
    const PositionComponent& p = lab->position();
    // If the place of use can be reached, the person goes there and turns the right way. Otherwise
    // the position of the building itself is the goal.
    if (HasWayToUse(e, *lab))
        plan.WalkToUse(*lab).Turn(FacilitySystem::GetUserDirection(lab));
    else
        plan.WalkTo(int(p.x), int(p.z));
    plan.Phase(kSitsDown);
}

void Ai::UpdateResearching(Entity& e) {
    // kFinished is left out because OnResearchCompleted may already have changed priorityState;
    // that case belongs to the last branch.
    if (e.ai().phase != kFinished && e.ai().priorityState != Human::STATE_RESEARCHING) {
        Halt(e);  // the person was sent to explore in the meantime
        AISystem::ToNextStateImmediate(e, 0);
    } else if (e.ai().phase == kSitsDown) {
        Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_SIT);
        e.ai().phase = kStudies;
    } else if (const Entity* lab = Recall(e, BKL::LAB_ENTITY_ID);
               e.ai().phase == kStudies && e.ai().loopCounter % 20 == 0 && lab &&
               IsOutOfPlace(e, *lab) && HasWayToUse(e, *lab)) {
        // Enters the same state again, so that EnterResearching plans a new way to the laboratory
        // and the person sits down afresh.
        AISystem::ChangeState(e, Human::STATE_RESEARCHING, 0);
    } else if (e.ai().phase == kFinished) {
        AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    }
}

void Ai::OnResearchCompleted(Entity* e) {
    constexpr int kResearching = Human::STATE_RESEARCHING;
    if (!IsAlive(e) || e->ai().priorityState != kResearching) return;  // does other things by now
    if (TaskOf(*e) == kResearching) return;                            // has begun another study
    AIComponent& ai = e->ai();
    FollowDuty(*e);
    // FollowDuty comes first. If the next state is still research afterwards, it is cleared, or
    // the person would go back to a study that is over.
    if (ai.nextState == kResearching) ai.nextState = 0;
    if (ai.state == kResearching) {
        // A person at the laboratory is not moved from here: the next UpdateResearching sees
        // kFinished and sends them for a stroll.
        ai.phase = kFinished;
        return;
    }
    // Somebody in another state may have the return to the laboratory among their commands. It is
    // taken out before a new next state is chosen.
    std::erase_if(ai.scripts, [](const Command& c) { return c.Is(SCR_STATE, kResearching); });
    AISystem::ToNextState(*e, 0);
}

// ---- Surveying: the person is hidden until the time is up

void Ai::UpdateSurveying(Entity& e) {
    enum { kSetOut, kWalks, kThere, kAway };
    AIComponent& ai = e.ai();
    if (ai.phase == kSetOut) {
        const Survey* survey = e.world().system<SurveySystem>().SearchSurvey(&e);
        if (!survey) {
            // Without a survey both marks of the task must go, or the person would be held to it
            // with nothing to do.
            ai.priorityState = 0;
            e.human().FlagOff(Human::FLAG_SURVEY);
            return AISystem::ToNextStateImmediate(e, 0);
        }
        Plan(e)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
            .Walk({survey->Location.x, survey->Location.y})
            .Animate(AnimationSet::BEHAVIOR_HAND)
            .Phase(kThere);
        // kWalks and kAway have no branch: the first waits for the plan to set kThere, the second
        // lasts until the state is changed from elsewhere.
        ai.phase = kWalks;
    } else if (ai.phase == kThere) {
        Fade(e, ModifyAnimationComponent::Type::FadeOutAndHide, 20);
        ai.phase = kAway;
    }
}

void Ai::ExitSurveying(Entity& e) { Show(e); }

}  // namespace game
