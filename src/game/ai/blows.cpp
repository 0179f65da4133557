#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/fight.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/monster_system.h"
#include "game/combat/skill_system.h"
#include "game/common/sound.h"
#include "game/data/area_data.h"
#include "game/data/balloon_flags.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/sprites.h"

// What a blow does to the fighter that it hits.
namespace game {
namespace {

using Monster = MonsterComponent;
using Blow = AttackResult<Entity>;

void PlayBlow(const Blow& blow) {
    using namespace AppData;
    PlaySe(blow.Miss()                   ? RESSOUND_SND_SE_MISS
           : blow.Critical               ? RESSOUND_SND_SE_BTL_CRITICAL
           : blow.Receiver->hasMonster() ? RESSOUND_SND_SE_BTL_SLASH
                                         : RESSOUND_SND_SE_BTL_ATTACK_ENEMY,
           *blow.Receiver);
}

void Steal(const Blow& blow) {
    Entity& e = *blow.Receiver;
    if (blow.Skill || !e.hasMonster() || !e.hasEnemy() ||
        e.monster().data().dropDataType != MonsterData::DROP_DATA_TYPE_TREASURE)
        return;
    SkillSystem::UseActivitySkillIfSatisfyConditions(*blow.Attacker, SkillData::TYPE_STEAL,
                                                     [&](const SkillData& skill) {
                                                         if (Random::Hits(skill.value))
                                                             EnemyBaseSystem::DropTreasure(e);
                                                     });
}

// With the skill "guts" a beaten fighter stands up once more.
bool StandsUp(Entity& e) {
    return SkillSystem::UseActivitySkillIfSatisfyConditions(
        e, SkillData::TYPE_GUTS, [&](const SkillData& skill) {
            int most = Param::GetMaxValue(&e, Param::HP);
            Param::SetValue(&e, Param::HP, std::max(most * skill.value / 100, 1));
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_BANZAI, true);
            const PositionComponent& p = e.position();
            e.world().CreateEffect({p.x, p.y + 15, p.z}, EffectIds::KIRAKIRA);
        });
}

// The area of a beaten boss goes to the realm, and the boss flies away.
void LoseArea(Entity& boss, Entity& victor) {
    constexpr int kFar = 10, kHigh = 300, kFrames = 20;
    World& world = boss.world();
    if (boss.hasEnemy())
        world.system<AreaSystem>().CompleteArea(boss.enemy().areaIndex, &victor, true);
    const PositionComponent& p = boss.position();
    Location at = At(boss);
    Location away = Direction::OFFSETS[victor.hasDirection() ? victor.direction().dir : 0];
    Spot end = Location{at.x + kFar * away.x, at.y + kFar * away.y};
    boss.AddProjectile(
        {.start = {p.x, 0, p.z}, .end = end, .speed = 10, .maxHeight = kHigh, .maxFrame = kFrames});
    if (victor.hasAI())
        Plan(victor).Animate(AnimationSet::BEHAVIOR_BANZAI).Say(BalloonFlags::BattleEnd);
}

void Die(Entity& e, Entity& attacker) {
    constexpr int kBlinks = 15;
    Ai::ExitMonsterSleep(e);  // one blow can be enough, and then it does not wake up before
    if (e.hasAnimation()) e.animation().rate = 0;
    Halt(e);
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Blink, .maxFrame = kBlinks});
    e.AddGarbage({kBlinks});
    if (&attacker != &e) MonsterSystem::OnMonsterDefeated(e.monster().data());
    e.world().Send(EventType::MonsterDown, &e, &attacker);
}

void FallMonster(Entity& e, Entity& attacker) {
    const Monster& monster = e.monster();
    int param = monster.data().RandomChoiceExpParamId(monster.level);
    if (param != -1)
        AISystem::GiveExpToHuman(attacker, param, monster.data().GetExp(param, monster.level));
    if (monster.Check(Monster::FLAG_BOSS)) LoseArea(e, attacker);
    if (e.hasAlly())
        AISystem::ChangeState(e, Monster::STATE_RECOVERY, 0);
    else
        Die(e, attacker);
}

// The town of the winner gains experience.
void RewardTown(const Entity& e, Entity& attacker) {
    if (!attacker.hasResident() || !e.hasEnemy() || !IsAlive(attacker.resident().town)) return;
    const Entity* area = e.world().system<AreaSystem>().GetArea(e.enemy().areaIndex);
    if (IsAlive(area))
        AreaSystem::LaunchTownExpStar(e.world(), At(e), area->area().GetData().townExpEnemy,
                                      attacker);
}

void Apply(const Blow& blow) {
    Entity *e = blow.Receiver, *attacker = blow.Attacker;
    if (!IsAlive(e) || !IsAlive(attacker)) return;
    Parameter* health = Param::Get(e, Param::HP);
    if (!health || health->value() <= 0) return;
    World& world = e->world();
    BattleHelper::ProcessAttackEffect(blow);
    PlayBlow(blow);
    if (blow.Miss()) return;

    if (attacker->hasAI() && e->hasAI())
        world.system<BattleScoreSystem>().UpdateBattleScore(blow, attacker->hasAlly());
    if (e->hasHuman()) AnimationSet::ChangeAnimation(*e, AnimationSet::BEHAVIOR_DAMAGE, true);
    health->Sub(blow.Damage);
    Steal(blow);
    if (health->value() > 0 || StandsUp(*e)) return;
    if (e->hasMonster()) FallMonster(*e, *attacker);
    if (e->hasHuman()) world.Send(EventType::HumanDown, e, attacker);
    if (e->hasMapChip()) world.Send(EventType::ChipDown, e, attacker);
    if (!IsAlive(attacker)) return;
    if (IsAlive(e)) RewardTown(*e, *attacker);
    if (attacker->hasAI())
        AnimationSet::ChangeAnimation(*attacker, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
}

}  // namespace

void Ai::OnAttack(const List<Blow>& blows) {
    for (const Blow& blow : blows) Apply(blow);
}

void Ai::OnCure(const List<CureResult<Entity>>& cures) {
    constexpr int kFrames = 30;
    for (const CureResult<Entity>& cure : cures) {
        Entity* e = cure.Receiver;
        if (!IsAlive(e)) continue;
        Param::AddValue(e, Param::HP, cure.Value);
        const PositionComponent& p = e->position();
        e->world().CreateEffect({.at = {p.x, p.y + 20, p.z},
                                 .type = EffectComponent::TYPE_DAMAGE_NUM,
                                 .value1 = cure.Value,
                                 .res = AppData::RSRES_COM,
                                 .seb = RESCOM_SEB_NUM_M_02_GREEN,
                                 .maxFrame = kFrames});
    }
}

}  // namespace game
