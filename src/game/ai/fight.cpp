/*
 * Starts, runs and ends a fight between one attacker and one monster. SearchAndBattle picks a
 * monster in range and hands it to StartBattle, which stores the cell to fight from in the
 * blackboard, puts both sides into the battle state and makes the monster the attacker's subject.
 * UpdateBattle then steps through the phases: run there, stand, fill a gauge, swing or use a
 * skill, and stand again. A missing or beaten subject leads to EndBattle, which sends residents
 * back to the journey, watch or raid they left, using the phase that StartBattle saved in
 * phaseBackup.
 */
#include "game/ai/fight.h"

#include <climits>

#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/skill_system.h"
#include "game/data/balloon_flags.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/battle_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

// How residents begin a fight, and how they strike.
namespace game {
namespace {

using Human = HumanComponent;
using Monster = MonsterComponent;

// ---- Taking it up

// The nearest cell beside the enemy, the first of several. In a raid any ground is allowed.
std::optional<Location> ChooseStand(const Entity& ally, const Entity& enemy) {
    // A watchman fights from where he is, so his own cell counts as the stand even if the monster
    // is not beside it.
    if (Ai::IsOnWatch(ally)) return At(ally);
    // A monster whose priority state is the attack counts as a raider. Against it the
    // wander-target test is dropped, but mist, barriers and dead chips still rule a cell out.
    bool anywhere = enemy.hasMonster() && enemy.ai().priorityState == Monster::STATE_ATTACK;
    std::optional<Location> best;
    for (Location side : Direction::OFFSETS) {
        Location cell{At(enemy).x + side.x, At(enemy).y + side.y};
        const Entity* chip = MapSystem::GetMapChip(ally.world(), cell.x, cell.y, true);
        if (!IsAlive(chip) || EntersMist(ally.world(), At(ally), cell) ||
            chip->mapChip().GetData().type == MapChipData::TYPE_BARRIER ||
            (!anywhere && !chip->mapChip().GetData().Check(MapChipData::FLAG_WANDER_TARGET)))
            continue;
        // The strict comparison keeps the earlier cell on a tie. If no side passes the tests, the
        // result stays empty and StartBattle refuses the fight.
        if (!best || Distance(cell, At(ally)) < Distance(*best, At(ally))) best = cell;
    }
    return best;
}

void Exclaim(Entity& e) {
    const PositionComponent& p = e.position();
    e.world().CreateEffect({p.x, p.y + 25, p.z}, EffectIds::EXCLAMATION);
}

// The phase after the fight. Only these states go on where they stopped.
int PhaseToResume(const AIComponent& ai) {
    // A watchman who was already fighting on top (kFightsThere, 2) is cut back to kOnTop (1),
    // while one still climbing keeps 0. In other states, the battle itself among them, the saved
    // phase is returned unchanged, so a second StartBattle in the middle of a fight does not
    // overwrite it with a battle phase.
    switch (ai.state) {
        case Human::STATE_EXPLORE:
        case Human::STATE_RAIDING:
            return ai.phase;
        case Human::STATE_LOOKOUT:
            return std::min(ai.phase, int(Ai::WatchPhase::kOnTop));
    }
    return ai.phaseBackup;
}

// ---- Fighting

using namespace Ai::FightPhase;
// Continues the numbering of FightPhase, whose kArrives is 2, so kStands is 3 and kUsesSkill is 6.
// The two enums share ai.phase and must not overlap.
enum Phase : int32_t { kStands = kArrives + 1, kWaits, kSwings, kUsesSkill };

void SetDash(Entity& e, bool dashes) {
    if (Human* human = e.findHuman())
        dashes ? human->FlagOn(Human::FLAG_DASH) : human->FlagOff(Human::FLAG_DASH);
    else if (Monster* monster = e.findMonster())
        dashes ? monster->On(Monster::FLAG_DASH) : monster->Off(Monster::FLAG_DASH);
}

void ShowSwing(Entity& e) {
    // A human must have a weapon here, because its motion is read without a null test. Monsters
    // use the general attack motion.
    int motion = e.hasHuman() ? e.equip().weapon()->motion : int(AnimationSet::BEHAVIOR_ATTACK);
    AnimationSet::ChangeAnimation(e, motion, false);
    if (e.hasAnimation()) e.animation().rate = 1;
}

// Lands one blow. A projectile weapon fires a shot at the opponent's present position and sends no
// Attack event from here. A projectile weapon that is neither bow nor gun fires nothing.
void Strike(Entity& e, Entity& opponent) {
    const EquipData* weapon = e.hasEquip() ? e.equip().weapon() : nullptr;
    if (weapon && weapon->Check(EquipData::FLAG_PROJECTILE)) {
        const SkillData* shot = weapon->type == EquipData::TYPE_BOW   ? DataCache::bowNormalAttack()
                                : weapon->type == EquipData::TYPE_GUN ? DataCache::gunNormalAttack()
                                                                      : nullptr;
        const PositionComponent& p = opponent.position();
        if (shot) SkillSystem::FireProjectile(e, {p.x, p.y, p.z}, *shot);
        return;
    }
    e.world().Send(EventType::Attack, {BattleHelper::Attack(e, &opponent)});
    // The handlers of the event have already run down the opponent's HP if the blow was deadly.
    // Clearing the subject makes the next UpdateBattle go to EndBattle.
    if (Param::GetValue(&opponent, Param::HP) < 1) e.ai().subject = nullptr;
}

void MaySay(Entity& e, BalloonFlags line) {
    if (e.hasHuman() && Random::Hits(30)) e.world().CreateFukidashi(e, 0, line, 20);
}

// Leaves the battle once the opponent is gone. The order of the tests matters: a recall comes
// before any return to duty, and exploring comes before the lookout and raid flags. Whoever fits
// none of these, monsters included, moves on to the next state.
void EndBattle(Entity& e) {
    AIComponent& ai = e.ai();
    // The entity stays in the battle state for now. UpdateBattle finds the opponent gone again on
    // each later update and comes back here until the skill has left the command queue.
    if (Ai::IsUsingSkill(e)) return;  // the skill may be striking others
    if (ai.phase == kRuns) Halt(e);   // there is no opponent to run to
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
    Human* human = e.findHuman();
    if (human && human->Check(Human::FLAG_RECALL))
        return e.world().system<DispatchSystem>().RecallExplorer(e, false);
    using Ai::JourneyPhase::kNextCell;
    // A journey resumes at one of two points: a saved phase below kNextCell starts it from 0,
    // anything from kNextCell on continues with the next cell. Phases in between belonged to a
    // plan that Halt has dropped.
    int journey = ai.phaseBackup < kNextCell ? 0 : kNextCell;
    if (human && ai.priorityState == Human::STATE_EXPLORE) {
        human->FlagOn(Human::FLAG_NO_ROUTE);
        AISystem::ChangeState(e, Human::STATE_EXPLORE, journey);
    } else if (human && human->Check(Human::FLAG_LOOKOUT)) {
        AISystem::ChangeState(e, Human::STATE_LOOKOUT, ai.phaseBackup);
    } else if (human && human->Check(Human::FLAG_RAID)) {
        AISystem::ChangeState(e, Human::STATE_RAIDING, journey);
    } else {
        return AISystem::ToNextState(e, 0);
    }
    // The saved phase has been used up. It is cleared after the state change because the lookout
    // branch still passes it on.
    ai.phaseBackup = 0;
}

}  // namespace

// Tells whether the entity may enter a fight at all: it needs parameters and HP above 0. Humans
// must also be free to fight, and a gatherer with the matching skill is left to gather.
bool Ai::CanBattle(Entity& e) {
    if (!e.hasParameter() || e.parameter().GetValueOrDefault(Param::HP, 0) <= 0) return false;
    return !e.hasHuman() ||
           (IsFree(e, kToFight) && !(e.ai().state == Human::STATE_GATHER &&
                                     HasSkill(e, SkillData::TYPE_NON_BATTLE_WHEN_GATHER)));
}

int Ai::CalcSearchingRange(const Entity& e, const SkillData* skill) {
    // A job with a searching range of 4 gives 5 cells, and a skill with 2 more gives 7. Anything
    // that is not human starts from 1.
    int range = e.hasHuman() ? e.human().job().searchingRange + 1 : 1;
    return skill ? range + skill->searchingRange : range;
}

bool AISystem::SearchAndBattle(Entity& e) {
    if (!Ai::CanBattle(e)) return false;
    World& world = e.world();
    const auto& enemies = world.system<EnemyBaseSystem>();
    int range = Ai::CalcSearchingRange(e, nullptr);
    const Entity* town = Ai::TownOf(e);
    // During an attack on the home town the range grows to the town hall's expansion radius, so
    // residents answer from across the town. If the hall is not alive, the personal range stays in
    // force.
    if (enemies.IsTownBeingAttacked(town)) {
        if (HasSkill(e, SkillData::TYPE_NON_BATTLE_WHEN_DEFEND)) return false;
        if (const Entity* hall = town->town().townhall; IsAlive(hall))
            range = TownSystem::GetTownAreaExpansionRadius(*hall);
    }
    Entity* enemy = enemies.ChooseMonster(At(e), range);
    if (!enemy) return false;
    const auto& towns = world.system<TownSystem>();
    bool isInTown = towns.IsTownTerritory(At(e).x, At(e).y);
    // Both must be on town ground or both off it, so a resident in town does not run out after a
    // monster in the wild. Which town it is makes no difference here.
    return isInTown == towns.IsTownTerritory(At(*enemy).x, At(*enemy).y) && StartBattle(e, *enemy);
}

bool AISystem::StartBattle(Entity& ally, Entity& enemy) {
    // The stand is chosen before anything is changed, so a refusal leaves both sides as they were.
    std::optional<Location> stand = ChooseStand(ally, enemy);
    if (!stand) return false;
    AIComponent& ai = ally.ai();
    ai.bi.Set(BKI::BATTLE_XI, stand->x);
    ai.bi.Set(BKI::BATTLE_YI, stand->y);
    // Read before the state changes below. A monster that already fights somebody is neither
    // halted nor restarted; the ally merely joins its opponents.
    bool enemyFights = enemy.ai().state == Monster::STATE_BATTLE;
    Halt(ally);
    if (!enemyFights) Halt(enemy);
    enemy.AddBattle({});
    enemy.battle().opponents.Add(&ally);

    int battle = ally.hasHuman() ? int(Human::STATE_BATTLE) : int(Monster::STATE_BATTLE);
    // Must come before ChangeState, which replaces the phase that is to be resumed.
    if (ally.hasHuman()) ai.phaseBackup = PhaseToResume(ai);
    if (ai.state != battle) {
        if (ally.hasHuman()) ai.nextState = 0;
        ChangeState(ally, battle, 0);
    }
    if (!enemyFights) ChangeState(enemy, Monster::STATE_BATTLE, 0);
    // The subject is set after both state changes, so it holds whatever these did to it.
    ai.subject = &enemy;
    Exclaim(ally);
    Exclaim(enemy);
    return true;
}

// Makes one step of the fight for each call. While the entity runs or uses a skill, the command
// queue does the work and this waits for it to finish.
void Ai::UpdateBattle(Entity& e) {
    AIComponent& ai = e.ai();
    if (IsStuckIn(ai, {kRuns})) ai.phase = kSetsOut;
    Entity* opponent = ai.subject;
    if (!IsAlive(opponent) || Param::GetValue(opponent, Param::HP) <= 0) return EndBattle(e);
    switch (ai.phase) {
        case kSetsOut: {
            // Without a stored stand the entity walks to the opponent's own cell.
            Location stand{ai.bi.Get(BKI::BATTLE_XI, At(*opponent).x),
                           ai.bi.Get(BKI::BATTLE_YI, At(*opponent).y)};
            SetDash(e, true);
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_DASH, false);
            ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
            MaySay(e, BalloonFlags::EnemyInSight);
            Plan(e).Walk(stand).Phase(kArrives);
            // The queued Phase command sets kArrives once the walk is over. Until then kRuns keeps
            // this case from planning the walk again.
            ai.phase = kRuns;
            return;
        }
        case kArrives:
            // The phase moves on before the event is sent, since its handlers may take part in the
            // fight. Nothing is touched after it.
            ai.phase = kStands;
            SetDash(e, false);
            if (e.hasHuman()) {
                AISystem::ChangeWeaponImage(e, e.equip().weapon());
                ShowSwing(e);
            }
            FaceOpponent(e, *opponent);
            MaySay(e, BalloonFlags::EnemyWait);
            e.world().Send(EventType::ArrivedAtNextCell, &e, opponent);
            return;
        case kStands:
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
            ai.phase = kWaits;
            return;
        case kWaits:
            // This call also fills the gauge by one, so it must run once per update and only while
            // waiting. With an interval of 30 the 31st call passes.
            if (!IsReadyToStrike(e)) return;
            if (UseSkill(e, *opponent)) {
                ai.phase = kUsesSkill;
                return;
            }
            ShowSwing(e);
            ai.work1 = 0;
            ai.phase = kSwings;
            return;
        case kSwings:
            // The counter is raised first, so the blow falls on update 11 and the phase ends on
            // update 20, the first above kSwing. With an interval of 30 a round takes 1 update to
            // stand, 31 to wait and 20 to swing, 52 in all.
            if (Hits(++ai.work1)) {
                // Emptied before the blow, whose handlers may change the fight. The gauge then
                // rests at 0 until kWaits comes round again.
                ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
                Strike(e, *opponent);
            } else if (ai.work1 > kSwing) {
                ai.phase = kStands;
            }
            return;
        case kUsesSkill:
            if (IsUsingSkill(e)) return;
            ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
            ai.phase = kStands;
            return;
    }
}

void Ai::ExitBattle(Entity& e) {
    // The keys must go, or the next fight could begin with the stand and gauge of this one.
    for (BKI key : {BKI::BATTLE_XI, BKI::BATTLE_YI, BKI::BATTLE_ATTACK_GAUGE})
        e.ai().bi.Remove(key);
    SetDash(e, false);
    if (e.hasAnimation()) e.animation().rate = 1;
}

// ---- What monsters do alike

void Ai::FaceOpponent(Entity& e, const Entity& opponent) {
    Location from = At(e), to = At(opponent);
    e.direction().dir = Direction::Look(from.x, from.y, to.x, to.y);
}

bool Ai::IsReadyToStrike(Entity& e) {
    BlackboardInt& memory = e.ai().bi;
    int gauge = memory.Get(BKI::BATTLE_ATTACK_GAUGE, 0) + 1;
    memory.Set(BKI::BATTLE_ATTACK_GAUGE, gauge);
    return gauge > BattleHelper::CalcAttackIntervalFrame(Param::GetValue(&e, Param::Agility));
}

bool Ai::UseSkill(Entity& e, Entity& opponent) {
    // Map chips, such as buildings under attack, are struck with plain blows.
    if (!e.hasSkill() || opponent.hasMapChip()) return false;
    const SkillData* skill = e.skill().ChooseSkillByInvocationLevel(e, &opponent);
    if (!skill) return false;
    // A recovery skill is turned on the user, any other on the opponent. The skill is queued here
    // and carried out later, which is why callers ask IsUsingSkill when it is over.
    Plan(e).Skill(skill->type == SkillData::TYPE_RECOVERY ? &e : &opponent, *skill);
    return true;
}

bool Ai::IsUsingSkill(const Entity& e) {
    // A skill command counts as long as it is in the queue, even behind other commands.
    return std::ranges::any_of(e.ai().scripts,
                               [](const Command& c) { return c.code() == SCR_SKILL; });
}

}  // namespace game
