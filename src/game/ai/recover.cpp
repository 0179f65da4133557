/*
 * Takes a person from zero HP back to health through three states. A fallen person lies in the
 * down state until a helper arrives, HP return or a countdown runs out. The helper's rescue state
 * sets the victim's phase directly, while the victim's update watches the helper's state, so a
 * change to one must be checked against the other. The subject fields of the AI component link the
 * two and hold the marks at the body. The recovery state then reserves a facility, walks there and
 * restores HP, MP and energy until HP are full.
 */
#include "game/ai/recover.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/battle_helper.h"
#include "game/combat/conquest.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/time_units.h"
#include "game/data/balloon_flags.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/return_notice.h"
#include "game/view/sprites.h"
#include "language/language.h"

// Wounded people, the helpers who carry them home, and the beds in which they recover.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

void Show(Entity& e) { e.RemoveInvisible(); }
void Hide(Entity& e) { e.AddInvisible(); }

// ---- Lying on the ground

enum DownPhase { kFalls, kLies, kLeaves, kLanded, kRests };

// Takes the pointer by reference so that the field itself is cleared. The subject fields are
// shared between states and may hold a person or an animal, such as the victim in a helper's
// subject2. Anything with an AI is therefore only forgotten, not destroyed.
void RemoveMark(Entity*& mark) {
    if (IsAlive(mark) && !mark->hasAI()) mark->Destroy();
    mark = nullptr;
}

// Those who fall in a building, for instance beside a mount in the stable, would lie on its roof.
void LeaveBuilding(Entity& e) {
    const Entity* building = MapSystem::GetMapChipBuild(e.world().map(), At(e).x, At(e).y);
    if (IsAlive(building) && building->mapChip().GetData().type == Chip::TYPE_BUILDING)
        StepBeside(e, *building);
}

void Fall(Entity& e) {
    constexpr int kCountdown = Lib::SecToFrame(Define::WOUNDED_TIME_OUT_SECONDS);
    AIComponent& ai = e.ai();
    // Must come first, because the marks below are placed at the position that the person has
    // afterwards.
    LeaveBuilding(e);
    const PositionComponent& p = e.position();
    ai.subject4 = &e.world().CreateEffect({.at = {p.x, p.y, p.z},
                                           .seb = EffectIds::SebId(EffectIds::PIYOPIYO),
                                           .img = EffectIds::PIYOPIYO,
                                           .depth = true,
                                           .loop = true,
                                           .anim = true});
    // This effect is also the clock: ComeRound counts its value1 down, and RemoveMark ends it.
    // Destroying it early while the person still lies there would send them home at once.
    ai.subject2 = &e.world().CreateEffect({.at = {p.x, p.y - 2, p.z},
                                           .type = EffectComponent::TYPE_TIME,
                                           .value1 = kCountdown,
                                           .res = AppData::RSRES_COM,
                                           .seb = RESCOM_SEB_NUM_S_02,
                                           .loop = true,
                                           .anim = true});
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_DOWN, false);
    Halt(e);  // the person may have been on a ladder
    Plan(e).Say(BalloonFlags::Down);
    e.world().Send(EventType::Wound, &e);
    ai.phase = kLies;
}

// A life count below 0 never ends. At 0 the person stays until the farewell is over.
bool LosesHisLastLife(Entity& e) {
    int life = Param::GetValue(&e, Param::Life);
    if (life == -1 || e.human().job().isKing()) return false;
    // With 3 lives, 2 are stored and the result is false. With 1 or 0, the stored value is 0 and
    // the result is true. A king never loses one.
    Param::SetValue(&e, Param::Life, std::max(life - 1, 0));
    return life <= 1;
}

// No helper came: the person loses a life and flies home.
void ComeRound(Entity& e) {
    AIComponent& ai = e.ai();
    // One is taken off per update: a value of 2 holds the person for two updates and lets the
    // third go on. A missing mark counts as time that has run out.
    if (IsAlive(ai.subject2) && ai.subject2->hasEffect() && ai.subject2->effect().value1-- > 0)
        return;
    // Off the list first, so that no helper sets out for somebody who is about to leave.
    e.world().system<TownSystem>().RemoveWounded(&e);
    RemoveMark(ai.subject2);
    RemoveMark(ai.subject4);
    if (LosesHisLastLife(e)) return void(AppData::Push(CreateEndOfLife(&e)));
    FlyToTown(e);
    ai.phase = kLeaves;
}

// The search for a place to recover puts this question to beds as well as baths: full recovery,
// meant for people, and a rate for HP above 0.
bool IsSpring(const FacilityComponent& place) {
    const FacilityData& data = place.GetData();
    return data.Check(FacilityData::FLAG_FULL_RECOVERY_FACILITY) &&
           !data.Check(FacilityData::FLAG_FOR_MONSTER) && place.GetRecoveryRate(Param::HP) > 0;
}

// Explorers and members of a party would set out again with a single HP, and be beaten at once.
void StayAtHome(Entity& e) {
    const Human& human = e.human();
    if (!human.Check(Human::FLAG_CONQUEST) && !human.Check(Human::FLAG_DISPATCH)) return;
    if (human.Check(Human::FLAG_CONQUEST)) Conquest::Leave(e);
    if (human.Check(Human::FLAG_DISPATCH)) e.world().system<DispatchSystem>().CancelExplore(e);
    InfoSystem::AddPopup(e.world(), Language::LT("<0>さんは街で休みます。", e.human().name));
}

// Once picked up, the victim has the helper as parent. Before that, while the helper still runs or
// kneels, only the subject field set by SearchAndRescue names them.
const Entity* CarrierOf(const Entity& e) {
    const Entity* parent = e.position().parent;
    if (IsAlive(parent)) return parent;
    const Entity* rescuer = e.ai().subject;
    return IsAlive(rescuer) && rescuer->hasHuman() ? rescuer : nullptr;
}

// ---- Carrying a wounded person home

enum RescuePhase { kSetOut, kRuns, kReached, kKneels, kTakesUp, kCarries, kAtHome };

// Time passes between the steps of a rescue, and the victim may have got up in the meantime, for
// instance after soup. Each step therefore asks again before it touches them.
bool IsLost(const Entity* victim) {
    return !IsAlive(victim) || victim->ai().state != Human::STATE_DOWN;
}

}  // namespace

// ---- Beds and baths

bool Ai::CanChangeToRecoveryState(Entity& e) {
    constexpr int kBadly = 21;
    const AIComponent& ai = e.ai();
    for (int state : {ai.state, ai.nextState, ai.priorityState})
        if (state == Human::STATE_RECOVERY) return false;
    int rate = Param::GetRate(&e, Param::HP);
    if (rate > 99 || IsInCave(e)) return false;
    // Three ranges: up to 20 percent a person only has to be free for the hospital, wherever they
    // are outside a cave. From 21 to 99 they must also have no next state and stand on town land.
    // At 100 there is nothing to do.
    if (rate < kBadly) return IsFree(e, kToHospital);
    return ai.nextState == 0 && IsFree(e, kToBath) &&
           e.world().system<TownSystem>().IsTownTerritory(At(e).x, At(e).y);
}

Entities Ai::SearchAvailableRecoveryHpFacilities(const Entity& e) {
    Entities found;
    if (!e.hasResident()) return found;
    const Entity* town = e.resident().town;
    auto look = [&](Entity& facility, const FacilityComponent& room) {
        if (room.belongTown != town) return;
        // One person on the staff is enough to rule a place out, even if it has more slots.
        if (IsSpring(room) && !room.isUseCountLocked() && !room.AnyStaff())
            found.push_back(&facility);
    };
    e.world().GetSubSet(ComponentType::Facility).Each(look);
    return found;
}

Entity* Ai::GetHighestPriorityFacility(const Entities& facilities) {
    // Among equal priorities the first in the list wins.
    auto best = std::ranges::max_element(facilities, {}, [](const Entity* facility) {
        return facility->facility().GetData().usePriority;
    });
    return best == facilities.end() ? nullptr : *best;
}

void Ai::LieOnBed(Entity& e, const Entity& bed) {
    AISystem::ChangeLayer(e, Human::IMG_FURNITURE, bed.mapChip().GetData().img);
    // Only the parity of the bed's direction counts, so opposite ways of placing it give the same
    // posture.
    e.direction().dir =
        bed.direction().dir % 2 == Direction::UP ? Direction::RIGHT : Direction::DOWN;
}

void Ai::ShowRecovery(Entity& e, int paramId) {
    // A gauge whose recovery was interrupted would stay.
    e.world().DestroyEntity(e.ai().bl.Pop(BKL::RECOVERY_GAUGE_ENTITY_ID, -1));
    Entity& gauge = e.world().CreateGauge(
        e, {.type = GaugeComponent::TYPE_RECOVERY,
            .from = Param::GetValue(&e, paramId),
            .to = Param::GetMaxValue(&e, paramId),
            .most = Param::GetMaxValue(&e, paramId),
            .img = RESGAUGE_IMG_RECOVERY,
            .maxFrame = -1,
            .flag = GaugeComponent::FLAG_PARAMETER | GaugeComponent::FLAG_LINKAGE,
            .option = paramId});
    // HideRecovery finds the gauge by this id alone. Without it the gauge would stay on the
    // screen.
    Remember(e, BKL::RECOVERY_GAUGE_ENTITY_ID, gauge);
}

void Ai::HideRecovery(Entity& e) {
    AIComponent& ai = e.ai();
    e.world().DestroyEntity(ai.bl.Pop(BKL::RECOVERY_GAUGE_ENTITY_ID, -1));
    // UpdateRecovery reads a missing elapsed time as 0, so the next recovery starts afresh.
    for (BKI key : {BKI::RECOVERY_PARAM_ID, BKI::RECOVERY_ELAPSED_TIME_FRAMES,
                    BKI::RECOVERY_PARAM_VALUE_AT_START})
        ai.bi.Remove(key);
}

int Ai::DecideRecoveryParamId(Entity& user, const Entity& facility) {
    // lowest starts at 100, so a full value is not chosen, and -1 means that this place can do
    // nothing for the user. The comparison is strict, so ties go to the earlier one: with HP 60,
    // MP 40 and energy 40, MP is chosen if the place restores it.
    int best = -1, lowest = 100;
    for (int param : {Param::HP, Param::MP, Param::Energy}) {
        int rate = Param::GetRate(&user, param);
        if (rate < lowest && facility.facility().GetRecoveryRate(param) > 0)
            best = param, lowest = rate;
    }
    return best;
}

// Works in whole percent of the maximum. A rate of 10 with a skill of 50 becomes 15; of a maximum
// of 80 that is 12, and if only 5 are missing, 5. The lower bound of 1 keeps a small maximum from
// stalling: 5 percent of 10 would round down to 0.
int Ai::CalcRecoveryValue(Entity& user, const Entity& facility, int param) {
    int type = param == Param::HP   ? SkillData::TYPE_FACILITY_HP_RECOVERY_UP
               : param == Param::MP ? SkillData::TYPE_FACILITY_MP_RECOVERY_UP
                                    : SkillData::TYPE_FACILITY_ENERGY_RECOVERY_UP;
    int rate = facility.facility().GetRecoveryRate(param);
    if (const SkillData* skill = FindSkill(user, type)) rate = rate * (skill->value + 100) / 100;
    int most = Param::GetMaxValue(&user, param);
    return std::max(std::min(rate * most / 100, most - Param::GetValue(&user, param)), 1);
}

// The number shown is the value as passed in, so it should be capped first, as CalcRecoveryValue
// does.
void Ai::GiveBack(Entity& e, int param, int value) {
    Param::AddValue(&e, param, value);
    const PositionComponent& p = e.position();
    e.world().CreateEffect({.at = {p.x, p.y + 20, p.z},
                            .type = EffectComponent::TYPE_RECOVERY_NUM,
                            .value1 = value,
                            .res = AppData::RSRES_COM,
                            .seb = RESCOM_SEB_NUM_M_02_GREEN,
                            .maxFrame = 30});
}

// Someone whom a helper has reached, or who is flying home or resting, no longer counts.
bool Ai::LiesWounded(const Entity& e) {
    return e.hasAI() && e.ai().state == Human::STATE_DOWN && e.ai().phase == kLies;
}

void Ai::OnHumanDown(Entity* e, Entity*) {
    // A second blow to somebody already down must not start the state again, which would bring a
    // new countdown.
    if (IsAlive(e) && e->ai().state != Human::STATE_DOWN)
        AISystem::ChangeState(*e, Human::STATE_DOWN, 0);
}

// People who were wounded have landed at home. Anything else that flies hits its target.
void Ai::OnProjectileImpact(Entity* e) {
    if (!IsAlive(e)) return;
    // Only the flight home counts here. Someone thrown out of a cave is still in kFalls, and their
    // landing goes to BattleHelper.
    if (e->hasHuman() && e->ai().state == Human::STATE_DOWN && e->ai().phase == kLeaves)
        e->ai().phase = kLanded;
    else
        BattleHelper::ProcessProjectileImpact(*e);
}

void Ai::EnterDown(Entity& e) {
    e.speed() = {};
    GiveBackMount(e);
}

// Without help the phases run from kFalls to kLies, kLeaves, kLanded and kRests. ComeRound starts
// the flight, and OnProjectileImpact sets kLanded. With help, UpdateRescue sets kLeaves when it
// reaches the person and kRests at home, so kLanded is skipped.
void Ai::UpdateDown(Entity& e) {
    constexpr int kRest = Lib::SecToFrame(Define::WOUNDED_COMEBACK_TIME_SECONDS);
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kFalls:
            if (!e.hasProjectile()) Fall(e);  // whoever flies out of a cave lands first
            return;
        case kLies:
            if (Param::GetValue(&e, Param::HP) < 1) return ComeRound(e);
            return AISystem::ToNextStateImmediate(e, 0);  // somebody has sent soup
        case kLeaves: {
            // Either a flight or a helper in the rescue state is under way. If neither is, the
            // helper was called off: the person is detached, shown again and falls where they are,
            // with new marks and a new countdown.
            if (e.hasProjectile()) return;
            const Entity* carrier = CarrierOf(e);
            if (carrier && carrier->hasAI() && carrier->ai().state == Human::STATE_RESCUE) return;
            e.position().parent = nullptr;
            Show(e);
            ai.phase = kFalls;
            return;
        }
        case kLanded:
            AppData::AddReturnTownPopup(e);
            ai.bi.Set(BKI::COMEBACK_COUNTER, 0);
            Hide(e);
            ai.phase = kRests;
            return;
        case kRests: {
            // The default of 0 serves those who were carried home, since only kLanded sets the
            // counter. They were hidden when they were picked up, so both ways stay out of sight
            // here for kRest updates.
            int waited = ai.bi.Get(BKI::COMEBACK_COUNTER, 0);
            ai.bi.Set(BKI::COMEBACK_COUNTER, waited + 1);
            if (waited < kRest) return;
            Show(e);
            // Asked before the state ends, so that only those without a place to recover give up
            // their party or exploration.
            if (!SearchAvailableRecoveryHpFacility(e)) StayAtHome(e);
            return AISystem::ToNextState(e, 0);
        }
        default: {
            // For a phase value outside the enum, the marks tell what was going on. If the
            // countdown or the other effect is still there, the person lies on the ground and the
            // wound is announced again; otherwise they rest.
            auto shows = [](const Entity* mark, int type) {
                return IsAlive(mark) && mark->hasEffect() && mark->effect().type == type;
            };
            if (shows(ai.subject2, EffectComponent::TYPE_TIME) ||
                shows(ai.subject4, EffectComponent::TYPE_NORMAL)) {
                e.world().Send(EventType::Wound, &e);
                ai.phase = kLies;
            } else {
                ai.phase = kRests;
            }
        }
    }
}

void Ai::ExitDown(Entity& e) {
    AIComponent& ai = e.ai();
    // Nobody leaves this state with less than 1 HP, whichever way it ended. The rest undoes
    // whatever a phase may have left: the place on the list of wounded, the link to the helper,
    // the marks and the invisibility.
    if (Param::GetValue(&e, Param::HP) < 1) Param::SetValue(&e, Param::HP, 1);
    e.world().system<TownSystem>().RemoveWounded(&e);
    ai.subject = nullptr;
    RemoveMark(ai.subject2);
    RemoveMark(ai.subject4);
    Show(e);
    ai.bi.Remove(BKI::COMEBACK_COUNTER);
    ai.phaseBackup = 0;
}

bool AISystem::SearchAndRescue(Entity& e) {
    AIComponent& ai = e.ai();
    if (!e.hasResident() || !IsAlive(e.resident().town)) return false;
    TownSystem& towns = e.world().system<TownSystem>();
    Entity* victim = Search(towns.GetWoundeds(e.resident().town->town().id), &IsAlive);
    if (!victim || !Ai::IsFree(e, Ai::kToRescue)) return false;
    // Taken off the list at once, so that a second helper does not run to the same person.
    towns.RemoveWounded(victim);
    ExitHumanState(e, ai.state, Human::STATE_RESCUE);
    Halt(e);
    Ai::FollowDuty(e);  // … afterwards
    ai.nextState = 0;
    ChangeState(e, Human::STATE_RESCUE, 0);
    // Set only after the change of state, because leaving a state can clear these fields, as
    // ExitRescue and ExitDown do. The victim needs the link back for CarrierOf.
    ai.subject2 = victim;
    victim->ai().subject = &e;
    return true;
}

void Ai::UpdateRescue(Entity& e) {
    AIComponent& ai = e.ai();
    Entity* victim = ai.subject2;
    switch (ai.phase) {
        case kSetOut:
            ai.phase = kRuns;
            // A phase beyond kLies means that the victim is already on the way home or resting
            // there, so the run would be for nothing.
            if (IsLost(victim) || victim->ai().phase > kLies) return AISystem::ToNextState(e, 0);
            e.human().FlagOn(Human::FLAG_DASH);
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_DASH, false);
            Plan(e).Walk(At(*victim)).Phase(kReached);
            return;
        case kReached:
            ai.phase = kKneels;
            if (IsLost(victim) || victim->ai().phase > kLies) return AISystem::ToNextState(e, 0);
            // The marks and the phase must change in the same update. With the countdown gone but
            // the phase still kLies, ComeRound would take a life and send the victim flying while
            // the helper kneels.
            RemoveMark(victim->ai().subject2);
            RemoveMark(victim->ai().subject4);
            victim->ai().phase = kLeaves;
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_HAND)
                .Say(BalloonFlags::Rescue)
                .Wait(20)
                .Phase(kTakesUp);
            return;
        case kTakesUp: {
            ai.phase = kCarries;
            // The phase is not compared here as it was before: it is kLeaves by now, set in the
            // step above.
            if (IsLost(victim)) return AISystem::ToNextState(e, 0);
            victim->position().parent = &e;
            Hide(*victim);
            const Human& who = victim->human();
            AISystem::ChangeLayer(e, Human::IMG_LIFT, who.job().imgHeads[who.gender]);
            e.human().FlagOff(Human::FLAG_DASH);
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_RESCUE_WALK, false);
            Plan plan(e);
            const Entity* town = e.resident().town;
            const Entity* hall = IsAlive(town) ? town->town().townhall : nullptr;
            // Without a town hall the plan holds no walk, and the victim is set down on the spot.
            if (IsAlive(hall)) plan.Walk(At(*hall));
            plan.Phase(kAtHome);
            return;
        }
        case kAtHome:
            if (IsLost(victim)) return AISystem::ToNextState(e, 0);
            victim->position().parent = nullptr;
            if (Param::GetValue(victim, Param::HP) < 1) Param::SetValue(victim, Param::HP, 1);
            Plan(*victim).Say(BalloonFlags::Saved);
            // Must be set before the helper leaves the rescue state. A victim still in kLeaves
            // without a rescuing carrier would fall down again. They stay hidden until kRests is
            // over.
            victim->ai().phase = kRests;
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
            return AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    }
}

// The victim is not touched here. If the rescue was broken off, UpdateDown notices that the
// carrier has left the state and lets the person fall again.
void Ai::ExitRescue(Entity& e) {
    e.ai().subject2 = nullptr;
    e.human().FlagOff(Human::FLAG_DASH);
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
}

bool AISystem::SearchAndRecovery(Entity& e) {
    if (!Ai::CanChangeToRecoveryState(e)) return false;
    const Entity* facility = Ai::SearchAvailableRecoveryHpFacility(e);
    if (!facility) return false;
    // Nothing is reserved yet, only remembered. The state begins later, and EnterRecovery takes
    // the slot. Until then nextState keeps CanChangeToRecoveryState from agreeing a second time.
    Remember(e, BKL::RECOVERY_FACILITY_ENTITY_ID, *facility);
    e.ai().nextState = Human::STATE_RECOVERY;
    return true;
}

void Ai::EnterRecovery(Entity& e) {
    Entity* facility = Recall(e, BKL::RECOVERY_FACILITY_ENTITY_ID);
    // The place may have been removed since it was chosen, so one more search is made. If that
    // fails too, or AssignStaff finds no slot, the state ends before any walk. The id is stored
    // again because it may be another place now.
    if (!facility) facility = SearchAvailableRecoveryHpFacility(e);
    if (!facility || facility->facility().AssignStaff(&e) == -1)
        return AISystem::ToNextStateImmediate(e, 0);
    Remember(e, BKL::RECOVERY_FACILITY_ENTITY_ID, *facility);
}

void Ai::UpdateRecovery(Entity& e) {
    enum { kToFacility, kWalks, kArrived, kRecovers };
    AIComponent& ai = e.ai();
    const Entity* facility = Recall(e, BKL::RECOVERY_FACILITY_ENTITY_ID);
    if (!facility) return AISystem::ToNextStateImmediate(e, 0);
    const FacilityData& data = facility->facility().GetData();
    switch (ai.phase) {
        case kToFacility: {
            Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).WalkToUse(*facility).Phase(kArrived);
            ai.phase = kWalks;
            return;
        }
        case kWalks:
            // Normally the plan itself moves on to kArrived. If it ended somewhere else, nothing
            // would ever change the phase, so the person gives up.
            if (ai.scripts.empty() &&
                MapSystem::GetMapChip(e.world(), At(e).x, At(e).y, true) != facility)
                AISystem::ToNextStateImmediate(e, 0);
            return;
        case kArrived:
            // The slot may have passed to another person during the walk.
            if (!facility->facility().IsAssigned(&e)) {
                e.world().CreateFukidashi(e, 0, BalloonFlags::SomeoneUsing, 20);
                return AISystem::ToNextStateImmediate(e, 0);
            }
            e.human().FlagOn(Human::FLAG_RECOVERY);
            ai.bi.Set(BKI::RECOVERY_PARAM_ID, Param::HP);
            ai.bi.Set(BKI::RECOVERY_ELAPSED_TIME_FRAMES, 0);
            ai.bi.Set(BKI::RECOVERY_PARAM_VALUE_AT_START, Param::GetValue(&e, Param::HP));
            if (facility->mapChip().GetData().category == Chip::CATEGORY_BED)
                LieOnBed(e, *facility);
            else
                e.direction().dir = FacilitySystem::GetUserDirection(facility);
            AnimationSet::ChangeAnimation(e, data.motion, false);
            ShowRecovery(e, Param::HP);
            // Raises or lowers the person to fit the furniture as it is turned; ExitRecovery sets
            // it back to 0.
            e.position().offsetY = float(
                data.GetOffsetY(facility->direction().dir, facility->mapChip().GetData().rotation));
            ai.phase = kRecovers;
            return;
        case kRecovers: {
            int elapsed = ai.bi.Get(BKI::RECOVERY_ELAPSED_TIME_FRAMES, 0) + 1;
            ai.bi.Set(BKI::RECOVERY_ELAPSED_TIME_FRAMES, elapsed);
            // The bound of 1 prevents a division by zero. With an interval of 30 the first gain
            // comes at frame 30, the next at 60. All three values rise together, but HP alone
            // decide the end, so MP and energy may still be short then.
            if (elapsed % std::max(data.recoveryIntervalFrame, 1) == 0)
                for (int param : {Param::HP, Param::MP, Param::Energy})
                    Param::AddValue(&e, param, CalcRecoveryValue(e, *facility, param));
            if (Param::GetRate(&e, Param::HP) > 99) AISystem::ToNextStateImmediate(e, 0);
            return;
        }
        default:
            // Any other phase value starts again with the walk. The gauge goes first, as kArrived
            // will create a new one.
            e.world().DestroyEntity(ai.bl.Pop(BKL::RECOVERY_GAUGE_ENTITY_ID, -1));
            ai.phase = kToFacility;
    }
}

void Ai::ExitRecovery(Entity& e) {
    AISystem::ChangeLayer(e, Human::IMG_FURNITURE, -2);  // the bed may have been removed already
    // Has to happen while the id is still stored; it is removed below.
    if (Entity* facility = Recall(e, BKL::RECOVERY_FACILITY_ENTITY_ID)) {
        const Chip& chip = facility->mapChip().GetData();
        bool bed = chip.category == Chip::CATEGORY_BED;
        // A bed at home stays reserved for its owner.
        if (!bed || chip.type != Chip::TYPE_FURNITURE) facility->facility().UnassignStaff(&e);
    }
    e.human().FlagOff(Human::FLAG_RECOVERY);
    HideRecovery(e);
    e.ai().bl.Remove(BKL::RECOVERY_FACILITY_ENTITY_ID);
    e.position().offsetY = 0;
}

}  // namespace game
