/*
 * Works out blows and cures and shows their effects. Attack rolls for a critical blow, then for a
 * hit, computes the damage and lets the skills of both sides change the result. For entities it
 * does not touch the HP of the receiver itself: callers put the result into an Attack event. The
 * overload for conquest objects knows no skills and subtracts the HP at once. Projectiles and
 * facilities feed the same event, and ProcessAttackEffect turns a finished result into words,
 * numbers and shaking.
 */
#include "game/combat/battle_helper.h"

#include <climits>
#include <cmath>

#include "base/random.h"
#include "game/ai/plan.h"
#include "game/combat/battle_formulas.h"
#include "game/combat/battle_system.h"
#include "game/combat/define.h"
#include "game/combat/game_object.h"
#include "game/combat/skill_system.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/terrain_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/attack_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"

namespace game {
namespace {

// Returns the first active skill of that type, so several boosts of one type do not add up.
const SkillData* BoostOf(const Entity& e, int type) {
    if (e.hasSkill())
        for (const SkillData* skill : e.skill().EnumerateInvokingSkills())
            if (skill->type == type) return skill;
    return nullptr;
}

// The boost is a percentage on top of the rate from luck: a rate of 10 with a value of 50 becomes
// 15.
bool LotCritical(Entity& attacker) {
    int rate = BattleHelper::CalcCriticalRate(Param::GetValue(&attacker, Param::Luck));
    if (const SkillData* boost = BoostOf(attacker, SkillData::TYPE_CRITICAL_UP))
        rate = rate * (boost->value + 100) / 100;
    return Random::Hits(rate);
}

// The attacker brings dexterity, the receiver agility and luck. The boost takes its share off the
// rate: a rate of 90 with a value of 20 becomes 72.
bool LotHit(Entity& attacker, Entity& receiver) {
    int rate = BattleHelper::CalcHitRate(Param::GetValue(&attacker, Param::Dexterity),
                                         Param::GetValue(&receiver, Param::Agility),
                                         Param::GetValue(&receiver, Param::Luck));
    // The same skill that brings critical hits also helps to dodge.
    if (const SkillData* boost = BoostOf(receiver, SkillData::TYPE_CRITICAL_UP))
        rate = (100 - boost->value) * rate / 100;
    return Random::Hits(rate);
}

// A critical blow meets an eighth of the defense: 80 counts as 10. Magic differs from other blows
// just in the ability that drives it.
int DamageOf(bool critical, Entity& attacker, Entity& receiver, AttackType type) {
    int defense = Param::GetValue(&receiver, Param::Defense);
    int force = Param::GetValue(&attacker, BattleHelper::AttackTypeToParamId(type));
    return BattleHelper::CalcDamage(force, critical ? defense / 8 : defense);
}

void PayFor(const SkillData& skill, Entity& user) {
    Param::SubValue(&user, Param::MP, skill.CalcUseMP(&user));
    SkillSystem::CreateSkillBalloon(user, skill);
}

// The first skill with that flag that can be used now and is chosen by chance.
const SkillData* Answer(Entity& user, Entity& opponent, int flag) {
    // CanUseSkill comes before the roll, so chance decides only among skills that are possible
    // now. A skill that loses its roll makes way for the next in the list.
    if (!user.hasSkill()) return nullptr;
    for (SkillData* skill :
         user.skill().SearchSkills([&](const SkillData& s) { return s.Check(flag); }))
        if (SkillSystem::CanUseSkill(user, &opponent, skill, true) &&
            SkillSystem::DecideToUseSkill({skill->id, user.skill().GetInvocationLevelOf(*skill)}))
            return skill;
    return nullptr;
}

// Changes the blow before anybody else sees it. Reflection and counter leave its numbers alone and
// act against the attacker, while the two guards pay their MP here and lower the damage. At most
// one skill answers each blow.
void Defend(AttackResult<Entity>& blow) {
    Entity &attacker = *blow.Attacker, &receiver = *blow.Receiver;
    const SkillData* skill = Answer(receiver, attacker, SkillData::FLAG_INVOKE_WHEN_DEFENCE);
    if (!skill) return;
    switch (skill->type) {
        case SkillData::TYPE_REFLECTION:
            SkillSystem::UseSkill(receiver, &attacker, *skill, 0, blow.Damage);
            break;
        case SkillData::TYPE_COUNTER:
            // The counter is put into the plan of the receiver and does not happen within this
            // blow, so it needs an AI.
            if (receiver.hasAI()) Plan(receiver).Skill(&attacker, *skill);
            break;
        case SkillData::TYPE_PERFECT_DEFENCE:
            PayFor(*skill, receiver);
            blow.Hit = blow.Critical = false;
            blow.Damage = 0;
            break;
        case SkillData::TYPE_HALF_DAMAGE:
            PayFor(*skill, receiver);
            // The value is the percentage that still gets through: 50 turns 33 into 16. The lower
            // bound keeps 1 from being rounded down to 0.
            blow.Damage = std::max(skill->value * blow.Damage / 100, 1);
            break;
    }
    AppData::PlaySe(AppData::RESSOUND_SND_SE_BTL_GUARD, receiver);
}

// A boost lasts for a fixed number of blows. A new one works from the next blow on.
void Boost(Entity& attacker, Entity& receiver) {
    if (!attacker.hasSkill()) return;
    SkillComponent& skills = attacker.skill();
    // Counting down comes before adding, so the blow that brings a boost does not use it up. A
    // boost that starts with 3 is there for the next three counted blows and is erased at the end
    // of the third.
    for (InvokingSkill& boost : skills.invokingSkills) boost.RemainingUseCount--;
    std::erase_if(skills.invokingSkills,
                  [](const InvokingSkill& boost) { return boost.RemainingUseCount <= 0; });
    const SkillData* skill = Answer(attacker, receiver, SkillData::FLAG_INVOKE_WHEN_ATTACK);
    if (!skill) return;
    PayFor(*skill, attacker);
    if (!skills.IsInvoking(*skill))
        skills.invokingSkills.push_back({skill->id, Define::MAX_INVOKING_SKILL_USE_COUNT});
}

void Shake(Entity& e) {
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Shake, .maxFrame = 6});
}

}  // namespace

// More agility means a shorter interval, up to MAX_AGILITY. At 25 the power is 1 and the pace
// 1/1.5, so the interval is 1.5 times the constant. Zero must return early, as the pace would be 0
// and is divided by.
int BattleHelper::CalcAttackIntervalFrame(int agility) {
    if (agility <= 0) return INT_MAX;  // never
    double pace = std::pow(std::min(agility, Define::MAX_AGILITY) / 25.0, 0.362) / 1.5;
    return int(1 / pace * Define::MAX_ATTACK_COUNT_PER_SECOND);
}

// Both sides vary by chance. Attack 100 rolled at 100 percent against defense 50 at 80 percent
// gives 100 - 40 = 60. Against defense 120 it gives 100 - 96 = 4; results up to 5 are replaced by
// a draw from 1 to 10, so even a weak attacker does some harm.
int BattleHelper::CalcDamage(int attackerAttack, int receiverDefense) {
    int attack = std::max(attackerAttack * Random::Rand(80, 120) / 100, 1);
    int damage = attack - receiverDefense * Random::Rand(70, 90) / 100;
    return damage > 5 ? damage : Random::Rand(1, 10);
}

int BattleHelper::CalcMagicDamage(int attackerIntelligence, int receiverDefense) {
    return std::max(attackerIntelligence - receiverDefense, 1);
}
int BattleHelper::CalcHeal(int intelligence) { return std::max(intelligence, 1); }

int BattleHelper::CalcHit(int dexterity) { return dexterity + 150; }
int BattleHelper::CalcEvasion(int agility, int luck) { return agility / 5 + luck / 5; }
// Dexterity 0 against agility 200 and luck 100 gives 150 - (40 + 20) = 90. The limits keep the
// rate within fixed bounds however far the abilities lie apart. Agility and luck are divided
// separately, so 4 and 4 add nothing.
int BattleHelper::CalcHitRate(int attackerDexterity, int receiverAgility, int receiverLuck) {
    return std::clamp(CalcHit(attackerDexterity) - CalcEvasion(receiverAgility, receiverLuck),
                      Define::MIN_LIMIT_HIT_RATE, Define::MAX_LIMIT_HIT_RATE);
}

int BattleHelper::AttackTypeToParamId(AttackType type) {
    return type == AttackType::Magic ? Param::Intelligence : Param::Attack;
}

// Each range of luck has its own pair of rates, and the position within the range blends them.
// Luck 550 lies 450 of 899 steps into the second range.
int BattleHelper::CalcCriticalRate(int luck) {
    auto between = [&](const int(&rates)[2], int from, int to) {
        return Graph::Easing(rates[0], rates[1], to - from, luck - from, 0);
    };
    if (luck < 100) return between(Define::CRITICAL_RATES_0_TO_99, 0, 99);
    if (luck < 1000) return between(Define::CRITICAL_RATES_100_TO_999, 100, 999);
    return between(Define::CRITICAL_RATES_1000_TO_99999, 1000, 99999);
}

// The order matters. A critical blow hits without a second roll, the attribute bonus is added
// before Defend so that the receiver's skill works on the full damage, and Boost comes last so
// that this blow is rolled with the older boosts. A receiver who is no longer alive yields a
// result without any rolls.
AttackResult<Entity> BattleHelper::Attack(Entity& attacker, Entity* receiver,
                                          const SkillData* skill) {
    AttackResult<Entity> blow{.Attacker = &attacker, .Receiver = receiver, .Skill = skill};
    if (!IsAlive(receiver)) return blow;
    blow.Critical = LotCritical(attacker);
    blow.Hit = blow.Critical || LotHit(attacker, *receiver);
    bool magic = skill && skill->type == SkillData::TYPE_MAGIC;
    if (blow.Hit)
        blow.Damage = DamageOf(blow.Critical, attacker, *receiver,
                               magic ? AttackType::Magic : AttackType::Physics);
    if (IsGoodMatchAttribute(attacker))
        blow.Damage = blow.Damage * Define::ATTRIBUTE_MATCH_ATTACK_RATE / 100;
    Defend(blow);
    // Defend can reflect the blow, so either side may be dead by now.
    if (IsAlive(&attacker) && IsAlive(receiver)) Boost(attacker, *receiver);
    return blow;
}

// Both objects must have a battler. The HP stop at 0, and a miss returns before damage is
// computed. Nothing needs to be sent afterwards, unlike with the overload above.
AttackResult<conquest::GameObject> BattleHelper::Attack(conquest::GameObject& attacker,
                                                        conquest::GameObject& receiver) {
    const conquest::BattlerComponent& from = attacker.battler.value();
    conquest::BattlerComponent& to = receiver.battler.value();
    AttackResult<conquest::GameObject> blow{.Attacker = &attacker, .Receiver = &receiver};
    blow.Critical = Random::Hits(CalcCriticalRate(from.luck));
    blow.Hit = blow.Critical || Random::Hits(CalcHitRate(from.dexterity, to.agility, to.luck));
    if (blow.Miss()) return blow;
    blow.Damage = CalcDamage(from.attack, blow.Critical ? to.defense / 8 : to.defense);
    to.hp = std::max(to.hp - blow.Damage, 0);
    return blow;
}

// The amount is a percentage of the receiver's greatest HP, whatever the healer's abilities: 250
// HP and a value of 30 give 75. It is returned, not applied.
CureResult<Entity> BattleHelper::Cure(Entity& healer, Entity& receiver, const SkillData& skill) {
    int most = Param::GetMaxValue(&receiver, Param::HP);
    return {&healer, &receiver, &skill, most * skill.value / 100};
}

// The attacker's blow does not roll for a hit. The facility then strikes back in a second event,
// provided that both outlived the first.
void BattleHelper::StrikeFacility(Entity& user, Entity& facility) {
    World& world = user.world();
    int damage =
        user.hasMonster() ? Define::MONSTER_TO_FACILITY_DAMAGES[user.monster().data().size] : 1;
    world.Send(EventType::Attack, {{&user, &facility, true, false, damage, nullptr}});
    if (!IsAlive(&facility) || !IsAlive(&user)) return;
    // Based on the greatest HP, not the present ones, so a damaged facility strikes back as hard
    // as a whole one. With 200 HP and a rate of 3 that is 6.
    int back =
        Param::GetMaxValue(&facility, Param::HP) * Define::FACILITY_TO_MONSTER_DAMAGE_RATE / 100;
    bool hits = Random::Hits(Define::FACILITY_TO_MONSTER_HIT_RATE);
    world.Send(EventType::Attack, {{&facility, &user, hits, false, std::max(back, 1), nullptr}});
}

bool BattleHelper::IsGoodMatchAttribute(const Entity& attacker) {
    if (!attacker.hasEquip()) return false;
    World& world = attacker.world();
    // Stays -1 in a world with neither a battle nor a map. The test at the end then keeps it from
    // matching a weapon whose attribute is also -1.
    int terrain = -1;
    if (const BattleSystem* battle = world.findSystem<BattleSystem>()) {
        terrain = battle->GetTerrain();
    } else if (attacker.hasCell() && world.findSystem<MapSystem>()) {
        const CellComponent& cell = attacker.cell();
        const Entity* chip = MapSystem::GetMapChip(world, cell.xi, cell.yi, false);
        if (!IsAlive(chip)) return false;
        terrain = chip->mapChip().GetData().terrainData().type;
    }
    return terrain != -1 && terrain == attacker.equip().weapon()->attribute;
}

// The receiver needs HP left, must stand outside and belong to the other side. Skills do not harm
// map chips, though plain blows do. Among monsters, animals are spared, and so are bosses in the
// main world.
bool BattleHelper::CanDamage(const Entity& attacker, Entity& receiver, const SkillData* skill) {
    const ParameterComponent* parameters = receiver.findParameter();
    if (!parameters || !parameters->ContainsId(Param::HP)) return false;
    if ((skill && receiver.hasMapChip()) || IsInside(receiver)) return false;
    if (parameters->GetValue(Param::HP) < 1 || attacker.hasAlly() == receiver.hasAlly())
        return false;
    const MonsterComponent* monster = receiver.findMonster();
    if (!monster) return true;
    bool sleepsInItsLair = monster->Check(MonsterComponent::FLAG_BOSS) &&
                           &receiver.world() == &Worlds::Instance().Main;
    return !sleepsInItsLair && monster->data().type != MonsterData::TYPE_ANIMAL;
}

void BattleHelper::DamageEntitiesOnCell(int xi, int yi, Entity& attacker, const SkillData* skill) {
    World& world = attacker.world();
    Entities struck;  // a blow may move somebody to another cell
    for (Entity* e : world.system<CellCullingSystem>().GetCellEntities(xi, yi))
        if (IsAlive(e) && CanDamage(attacker, *e, skill)) struck.push_back(e);
    if (struck.empty()) return;
    List<AttackResult<Entity>> blows;
    // A reflected blow can kill somebody later in this list; Attack checks for life again and then
    // returns an empty result.
    for (Entity* e : struck) blows.push_back(Attack(attacker, e, skill));
    world.Send(EventType::Attack, blows);
}

void BattleHelper::ProcessProjectileImpact(Entity& e, bool hurts) {
    if (!IsAlive(&e) || !e.hasCell()) return;
    World& world = e.world();
    const SkillData* skill = e.hasAttack() ? Data::skillData.Find(e.attack().skillDataId) : nullptr;
    PositionComponent p = e.position();
    const MapComponent& map = world.map();
    // The cell is worked out from the position of the projectile, so the blow lands where it is
    // seen to strike.
    Location cell = world.system<CellSystem>().calcCell(int(p.x), int(p.z), map.stepX, map.stepZ);
    Entity* shooter = e.hasProjectile() ? e.projectile().parent : nullptr;
    if (hurts && e.hasAttack() && IsAlive(shooter) &&
        (shooter->hasHuman() || shooter->hasMonster()))
        DamageEntitiesOnCell(cell.x, cell.y, *shooter, skill);

    if (world.findSystem<MapSystem>()) {
        if (const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, false)) {
            int category = chip->mapChip().GetData().category;
            bool bare = category == 0 || category == MapChipData::CATEGORY_SAND ||
                        category == MapChipData::CATEGORY_WASTELAND;
            world.CreateEffect({p.x, p.y + 10, p.z},
                               bare ? EffectIds::GROUND_DIG : EffectIds::GRASS_MOW);
        }
    }
    if (!IsAlive(&e) || !e.hasAttack()) return;
    if (skill && skill->impactImg != -1) world.CreateEffect({p.x, p.y + 15, p.z}, skill->impactImg);
    constexpr int kArrowImage = 27, kArrowSprite = 27;
    // Arrows fade out over 20 frames and are then destroyed. Other projectiles are handed over as
    // garbage, once.
    if (e.hasImage() && e.hasSeb() && e.image().texIds[0] == kArrowImage &&
        e.seb().id == kArrowSprite) {
        e.RemoveModifyAnimation();
        e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::FadeOut,
                              .angle = 180,
                              .maxFrame = 20,
                              .destroy = true});
    } else if (!e.hasGarbage()) {
        e.AddGarbage({1});
    }
}

void BattleHelper::ProcessAttackEffect(const AttackResult<Entity>& blow) {
    enum { kMiss = 0, kCritical = 4 };
    Entity* receiver = blow.Receiver;
    if (!IsAlive(receiver)) return;
    World& world = receiver->world();
    PositionComponent p = receiver->position();
    auto say = [&](int word) {
        world.CreateEffect({.at = {p.x, p.y + 15, p.z},
                            .type = EffectComponent::TYPE_ATTACK_STR,
                            .value1 = word,
                            .res = AppData::RSRES_GAME,
                            .seb = RESGAME_SEB_HIT_WORDS,
                            .maxFrame = 30});
    };
    if (blow.Miss()) return say(kMiss);
    world.CreateEffect({p.x, p.y + 10, p.z},
                       blow.Critical ? EffectIds::ATTACK_HIT_01 : EffectIds::ATTACK_HIT_02, false,
                       blow.Critical ? 150 : 100);
    if (blow.Critical) say(kCritical);
    // A map chip counts as ours because facilities strike back at attackers. A blow without an
    // attacker shows the red number.
    bool ours = blow.Attacker && (blow.Attacker->hasAlly() || blow.Attacker->hasMapChip());
    world.CreateEffect({.at = {p.x, p.y + 20, p.z},
                        .type = EffectComponent::TYPE_DAMAGE_NUM,
                        .value1 = blow.Damage,
                        .res = AppData::RSRES_COM,
                        .seb = !ours           ? RESCOM_SEB_NUM_RED
                               : blow.Critical ? RESCOM_SEB_NUM_RED_L
                                               : RESCOM_SEB_NUM_M_02,
                        .maxFrame = 30,
                        .scale = blow.Critical ? 150 : 100});
    if (!receiver->hasMonster() && !receiver->hasMapChip()) return;
    Shake(*receiver);
    // Whatever stands on a struck facility shakes with it; otherwise it would seem to float.
    if (receiver->hasMapChip())
        for (Entity* child : receiver->cell().children)
            if (IsAlive(child)) Shake(*child);
}

}  // namespace game
