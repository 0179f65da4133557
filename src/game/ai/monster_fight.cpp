/*
 * Drives three monster states: fighting, raiding a town and healing in the hut. Each update
 * function is a state machine over ai.phase, and the commands it queues can move that phase on as
 * well. A raid may turn into a battle when FightWhatIsInTheWay finds a building on the monster's
 * cell; if a priority state is set, EndFight goes back to it at phase 0. In a battle, the set of
 * opponents says who takes part and the queue says in which order they are struck, so both have to
 * be kept in step.
 */
#include "base/list_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/fight.h"
#include "game/ai/plan.h"
#include "game/ai/recover.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/enemy_base_system.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/battle_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/view/animation_set.h"
#include "graphics/graph.h"

// How monsters fight, raid a town and recover in their huts.
namespace game {

// An entity can still be alive in the world with no HP left, so both are asked.
bool Ai::Stands(const Entity* e) { return IsAlive(e) && Param::GetValue(e, Param::HP) > 0; }

namespace {

using Chip = MapChipData;
using Monster = MonsterComponent;

// ---- Opponents

using Ai::Stands;

// A building can always be attacked.
bool StillFights(Entity* e) {
    if (!Stands(e)) return false;
    if (!e->hasAI()) return true;
    // An opponent with AI counts only while it is in a battle state itself. Humans and monsters
    // have separate state numbers, so the right one is chosen first.
    return e->ai().state ==
           (e->hasHuman() ? int(HumanComponent::STATE_BATTLE) : int(Monster::STATE_BATTLE));
}

// Cleans the set first, because the queue is then filtered against it. Someone who still stands
// but has left the battle state goes from both in one call.
void ForgetTheGone(BattleComponent& battle) {
    for (auto at = battle.opponents.begin(); at != battle.opponents.end();) {
        // The iterator moves on before Remove can take e out, so the loop does not step on from a
        // removed element.
        Entity* e = *at++;
        if (!StillFights(e)) battle.opponents.Remove(e);
    }
    // Opponents who have walked away leave the queue now, fallen ones when their turn comes.
    std::erase_if(battle.opponentQueue,
                  [&](Entity* e) { return Stands(e) && !battle.opponents.Contains(e); });
}

// New opponents go to the end of the queue.
Entity* NextOpponent(BattleComponent& battle) {
    std::deque<Entity*>& queue = battle.opponentQueue;
    // Whoever is already queued keeps the old place, so the order stays stable although this runs
    // in every update.
    for (Entity* e : battle.opponents) AddIfNotContains(queue, e);
    if (queue.empty()) return nullptr;
    Entity* first = queue.front();
    if (Stands(first)) return first;
    // The fallen one leaves the set too, or the loop above would queue it again. With the queue
    // [A, B] and A fallen, this call returns null and the next one returns B.
    battle.opponents.Remove(first);
    queue.pop_front();
    return nullptr;
}

// A priority state of 0 means that there is none, and the monster goes on patrol. Both ways start
// at phase 0, so a raider chooses its target anew.
void EndFight(Entity& e) {
    AIComponent& ai = e.ai();
    AISystem::ChangeState(e, ai.priorityState ? ai.priorityState : int(Monster::STATE_PATROL), 0);
    e.RemoveBattle();
}

// The first blow of a raid sends a message to the player.
void AnnounceRaid(Entity& e) {
    Entity* town = Recall(e, BKL::ATTACK_TARGET_TOWN_ENTITY_ID);
    if (e.ai().priorityState != Monster::STATE_ATTACK || !town || !town->hasTown() ||
        town->town().Check(TownComponent::FLAG_TODAY_ATTACK_NOTICED))
        return;
    // Set before the event goes out. While the flag stays on, later fights in the same town send
    // nothing, whichever monster begins them.
    town->town().BitOn(TownComponent::FLAG_TODAY_ATTACK_NOTICED);
    e.world().Send(EventType::TownAttack, town);
}

// The rate stays in force until it is set again, which is why ExitMonsterBattle puts it back to 1.
void Animate(Entity& e, int behavior, int rate) {
    AnimationSet::ChangeAnimation(e, behavior, false);
    if (e.hasAnimation()) e.animation().rate = rate;
}

// A fight goes from kBegins to kAwaits for an opponent with AI, or straight to kStands for a
// building. Then kStands, kWaits and kSwings or kUsesSkill repeat; kAwaits comes again when the
// next opponent's turn begins.
enum Phase : int32_t { kBegins, kAwaits, kStands, kWaits, kSwings, kUsesSkill };

// True: the monster turns to another opponent.
bool TurnFrom(Entity& e, Entity* opponent) {
    // The blow may have ended the battle, so the component is checked before its queue is read.
    if (Stands(opponent) || !e.hasbattle()) return false;
    std::deque<Entity*>& queue = e.battle().opponentQueue;
    // Only the opponent just struck may be removed. With A fallen, [A, B] becomes [B] and the
    // result is true; [A] becomes empty and the result is false.
    if (queue.empty() || queue.front() != opponent) return false;
    queue.pop_front();
    return !queue.empty();
}

// Buildings with parameters are hit directly. For others the attack is worked out here and handed
// over as an event.
void Strike(Entity& e, Entity& opponent) {
    if (opponent.hasMapChip() && opponent.hasParameter())
        BattleHelper::StrikeFacility(e, opponent);
    else
        e.world().Send(EventType::Attack, {BattleHelper::Attack(e, &opponent)});
}

// ---- Raids

Entity* ChooseTarget(World& world, const Entity* town) {
    Entities targets;
    // Starts below every possible priority, so the first valid target is taken whatever its value.
    int best = INT_MIN;
    auto compare = [&](Entity& e, const MapChipComponent&, const FacilityComponent& facility) {
        if (facility.belongTown != town || !Ai::IsAttackTarget(&e, town)) return;
        int priority = facility.GetAttackPriority();
        // A higher priority throws away what was collected, an equal one joins it. Priorities 1,
        // 3, 3 leave the two targets with 3, and one of them is drawn at random.
        if (priority > best) targets.clear();
        if (priority >= best) targets.push_back(&e);
        best = std::max(best, priority);
    };
    world.GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Facility)).Each(compare);
    return Random::PickOr<Entities, Entity*>(targets, nullptr);
}

// Null if the hut of this monster cannot heal it.
const Entity* HealingHomeOf(const Entity& e) {
    const Entity* home = Recall(e, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
    if (!home || !home->hasFacility()) return nullptr;
    const FacilityComponent& hut = home->facility();
    // One rate other than zero is enough, so a hut that restores only MP counts as well.
    return hut.GetRecoveryRate(Param::HP) || hut.GetRecoveryRate(Param::MP) ? home : nullptr;
}

}  // namespace

// Allies take the common battle code instead. For the others the lists are cleaned before the
// phase is looked at, so every phase can rely on an opponent that stands. If NextOpponent has just
// dropped a fallen one, only this update is lost.
void Ai::UpdateMonsterBattle(Entity& e) {
    if (e.hasAlly()) return UpdateBattle(e);
    if (!Stands(&e)) return;
    if (e.hasbattle()) ForgetTheGone(e.battle());
    if (!e.hasbattle() || e.battle().opponents.empty()) return EndFight(e);
    Entity* opponent = NextOpponent(e.battle());
    if (!opponent) return;
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kBegins:
            AnnounceRaid(e);
            ai.work1 = 0;
            ai.phase = opponent->hasAI() ? kAwaits : kStands;
            // The goal is the monster's own cell: it does not go to meet the opponent but lets the
            // opponent come.
            if (opponent->hasAI()) Plan(e).Walk(At(e));
            return;
        case kAwaits:
            if (opponent->hasAI()) {
                FaceOpponent(e, *opponent);
                // ForgetTheGone has left only opponents with AI who are in their battle state, so
                // this phase belongs to a fight and not to some other activity.
                if (opponent->ai().phase <= FightPhase::kRuns) return;  // still on the way
            }
            ai.phase = kStands;
            return;
        case kStands:
            // Each round starts with an empty gauge, and kWaits lasts until IsReadyToStrike
            // agrees.
            ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
            Animate(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, 2);
            FaceOpponent(e, *opponent);
            ai.phase = kWaits;
            return;
        case kWaits:
            if (!IsReadyToStrike(e)) return;
            // A skill takes the place of the ordinary blow, so the swing begins only if none is
            // used.
            if (UseSkill(e, *opponent)) {
                ai.phase = kUsesSkill;
                return;
            }
            Animate(e, AnimationSet::BEHAVIOR_ATTACK, 1);
            ai.work1 = 0;
            ai.phase = kSwings;
            return;
        case kSwings:
            // work1 counts the updates of this swing, beginning with 1. Hits picks the counts on
            // which a blow lands, and once the count is past kSwing the next round begins.
            if (Hits(++ai.work1)) {
                Strike(e, *opponent);
                ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
                // If another opponent is waiting, the rest of the swing is dropped. Otherwise it
                // runs to its end.
                if (TurnFrom(e, opponent)) ai.phase = kAwaits;
            } else if (ai.work1 > kSwing) {
                ai.phase = kStands;
            }
            return;
        case kUsesSkill:
            if (IsUsingSkill(e)) return;
            ai.phase = TurnFrom(e, opponent) ? kAwaits : kStands;
            return;
    }
}

// Takes back what kStands has set, as the faster animation and the gauge would otherwise outlast
// the fight.
void Ai::ExitMonsterBattle(Entity& e) {
    if (e.hasAlly()) return ExitBattle(e);
    if (e.hasAnimation()) e.animation().rate = 1;
    e.ai().bi.Remove(BKI::BATTLE_ATTACK_GAUGE);
}

// A resident who arrives comes before the building that the monster is breaking down.
void Ai::OnArrivedAtNextCell(Entity* fighter, Entity* monster) {
    if (!IsAlive(monster) || !monster->hasMonster() || !monster->hasbattle()) return;
    std::deque<Entity*>& queue = monster->battle().opponentQueue;
    Entity* building = nullptr;
    // Only the front is looked at. [building] becomes [fighter, building] and [building, C]
    // becomes [C, fighter, building], but [resident, C] becomes [resident, C, fighter]. A dead
    // entity at the front is dropped and not put back.
    if (!queue.empty() && (!IsAlive(queue.front()) || queue.front()->hasMapChip())) {
        building = queue.front();
        queue.pop_front();
    }
    queue.push_back(fighter);
    if (IsAlive(building)) queue.push_back(building);
}

// ---- Raids

bool Ai::IsAttackTarget(Entity* e, const Entity* town) {
    if (!IsAlive(e) || !e->hasFacility() || e->facility().belongTown != town ||
        !e->mapChip().GetData().Check(Chip::FLAG_ATTACK_TARGET) ||
        Param::GetValue(e, Param::HP) <= 0)
        return false;
    // A tower counts only while its first staff member is on watch, so an unmanned one is left
    // alone.
    if (e->mapChip().GetData().category != Chip::CATEGORY_TOWER) return true;
    const Entity* guard = e->facility().GetFirstStaff();
    return guard && IsOnWatch(*guard);
}

void Ai::AbortAttack(Entity& e) {
    e.ai().bl.Remove(BKL::ATTACK_TARGET_TOWN_ENTITY_ID);
    e.ai().bl.Remove(BKL::ATTACK_TARGET_FACILITY_ENTITY_ID);
    // Without this, EndFight would lead the monster back into the raid after its next battle.
    e.ai().priorityState = 0;
    e.RemoveColor();
    AISystem::ChangeState(e, Monster::STATE_PATROL, 0);
}

void Ai::UpdateMonsterAttack(Entity& e) {
    // kMarches has no case of its own: the Phase command queued behind the march sets kArrived.
    enum { kChooses, kMarches, kArrived, kBreaksDown };
    AIComponent& ai = e.ai();
    Entity* town = Recall(e, BKL::ATTACK_TARGET_TOWN_ENTITY_ID);
    Entity* target = Recall(e, BKL::ATTACK_TARGET_FACILITY_ENTITY_ID);
    switch (ai.phase) {
        case kChooses: {
            // When the system says no, the phase stays the same and the monster asks again in the
            // next update.
            if (!e.world().system<EnemyBaseSystem>().MayChooseTarget()) return;
            target = town ? ChooseTarget(e.world(), town) : nullptr;
            // A raid ends here when its town is gone or has nothing left to attack.
            if (!target) return AbortAttack(e);
            Remember(e, BKL::ATTACK_TARGET_FACILITY_ENTITY_ID, *target);
            Location at = At(*target);
            // A tower is attacked from the neighbouring cell. For a tower at (5, 7) the monster
            // marches to (5, 8) and then turns towards it.
            if (target->mapChip().GetData().category == Chip::CATEGORY_TOWER) at.y++;
            Plan(e).Storm(at).Phase(kArrived);
            ai.work1 = 0;
            ai.phase = kMarches;
            return;
        }
        case kArrived: {
            // Much can happen during the march: the target may have fallen, or a tower may have
            // lost its guard. Then another target is chosen.
            if (!town || !IsAttackTarget(target, town)) {
                ai.phase = kChooses;
                return;
            }
            Location from = At(e), to = At(*target);
            Plan(e).Turn(Direction::Look(from.x, from.y, to.x, to.y));
            ai.phase = kBreaksDown;
            Entity* guard = target->facility().GetFirstStaff();
            // Only a tower with staff opens a fight here. For anything else kBreaksDown finds no
            // battle in the next update and goes back to kChooses.
            if (target->mapChip().GetData().category != Chip::CATEGORY_TOWER || !guard) return;
            guard->ai().phase = WatchPhase::kFightsThere;
            AISystem::StartBattle(*guard, e);
            return;
        }
        case kBreaksDown:
            // The battle may also end while the target still stands, and then there is nothing
            // left to wait for.
            if (!Stands(target) || !e.hasbattle()) ai.phase = kChooses;
            return;
    }
}

// Starts a battle with the building on the monster's own cell, but only during a raid. The monster
// may meet its target this way or something that merely lies on its route.
void Ai::FightWhatIsInTheWay(Entity& e) {
    if (e.ai().state != Monster::STATE_ATTACK) return;
    Entity* chip = MapSystem::GetMapChip(e.world(), At(e).x, At(e).y, true);
    if (!IsAlive(chip)) return;
    const Chip& data = chip->mapChip().GetData();
    const Entity* target = Recall(e, BKL::ATTACK_TARGET_FACILITY_ENTITY_ID);
    // A town hall on the way is spared while the raid is aimed at some other building.
    bool wantsHall = !target || target->mapChip().GetData().IsTownHall();
    if (data.category == Chip::CATEGORY_TOWER || !data.Check(Chip::FLAG_ATTACK_TARGET) ||
        (data.IsTownHall() && !wantsHall))
        return;
    Halt(e);
    // The opponent is entered before the state changes, because UpdateMonsterBattle ends a fight
    // whose set of opponents is empty.
    e.AddBattle({});
    e.battle().opponentQueue.push_back(chip);
    e.battle().opponents.Add(chip);
    AISystem::ChangeState(e, Monster::STATE_BATTLE, 0);
}

// ---- In the hut

bool Ai::LongsForItsHut(Entity& e) {
    // The HP rate decides alone: a monster that lacks only MP does not set out. The limit of 99
    // fits the test at the end of UpdateMonsterRecovery, so a monster above it stays away.
    int state = e.ai().state;
    return e.hasAlly() && state != Monster::STATE_RECOVERY && state != Monster::STATE_BATTLE &&
           Param::GetRate(&e, Param::HP) <= 99 && HealingHomeOf(e);
}

void Ai::UpdateMonsterRecovery(Entity& e) {
    // kWalks has no case, since the Phase command behind the walk sets kLiesDown.
    enum { kSetsOut, kWalks, kLiesDown, kRecovers };
    AIComponent& ai = e.ai();
    const Entity* home = HealingHomeOf(e);
    // Asked in every update, so a monster that loses its hut halfway stops recovering and keeps
    // what it has gained.
    if (!home) return AISystem::ChangeState(e, Monster::STATE_IDLE, 0);
    switch (ai.phase) {
        case kSetsOut:
            if (MapSystem::GetMapChip(e.world(), At(e).x, At(e).y, true) == home) {
                ai.phase = kLiesDown;
                return;
            }
            Plan(e).Storm(At(*home)).Phase(kLiesDown);
            ai.phase = kWalks;
            return;
        case kLiesDown: {
            // HP comes first. If the hut has no HP rate of at least 1, MP is restored.
            int param = home->facility().GetRecoveryRate(Param::HP) >= 1 ? Param::HP : Param::MP;
            ai.bi.Set(BKI::RECOVERY_PARAM_ID, param);
            ai.bi.Set(BKI::RECOVERY_ELAPSED_TIME_FRAMES, 0);
            // The value at the start is kept because each update works out the new value from it,
            // so rounding does not add up.
            ai.bi.Set(BKI::RECOVERY_PARAM_VALUE_AT_START, Param::GetValue(&e, param));
            ShowRecovery(e, param);
            ai.phase = kRecovers;
            return;
        }
        case kRecovers: {
            const FacilityComponent& hut = home->facility();
            int param = ai.bi.Get(BKI::RECOVERY_PARAM_ID, Param::HP);
            int from = ai.bi.Get(BKI::RECOVERY_PARAM_VALUE_AT_START, 0);
            int elapsed = ai.bi.Get(BKI::RECOVERY_ELAPSED_TIME_FRAMES, 0);
            int most = Param::GetMaxValue(&e, param);
            // The gain is a percentage of the maximum, but never more than what is missing. With a
            // maximum of 200, a rate of 30 and a start at 150, 60 is cut to 50.
            int total = std::min(most * hut.GetRecoveryRate(param) / 100, most - from);
            int length = hut.GetData().GetWorkTimeFrames(hut.limitLevel());
            Param::SetValue(&e, param, from + Graph::Easing(0, total, length, elapsed, 0));
            ai.bi.Set(BKI::RECOVERY_ELAPSED_TIME_FRAMES, elapsed + 1);
            // The elapsed time runs from 0 to length inclusive, so that easing also gets its last
            // frame. A length of 60 takes 61 updates.
            if (elapsed + 1 <= length) return;
            // Monsters that are well again have their MP back, too.
            if (Param::GetRate(&e, Param::HP) > 99) Param::Full(&e, Param::MP);
            // A monster that is still at 99 or less goes idle as well, and LongsForItsHut can then
            // send it back for another round.
            return AISystem::ChangeState(e, Monster::STATE_IDLE, 0);
        }
    }
}

void Ai::ExitMonsterRecovery(Entity& e) { HideRecovery(e); }

}  // namespace game
