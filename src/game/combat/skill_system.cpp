/*
 * Chooses, checks and carries out skills. ChooseSkillCandidates lists what a user could do now,
 * each skill with its target, and ChooseSkillByInvocationLevel rolls for them in that order.
 * UseSkill then checks again through CanUseSkill, takes the MP on the first strike, and sends
 * shots, strikes cells, or raises Cure and Attack events. Activity skills take a separate path
 * with their own roll and payment. The code behaves differently when the world has a
 * FighterSystem: there, cell skills are bound to rows of a team battle.
 */
#include "game/combat/skill_system.h"

#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/route.h"
#include "game/combat/battle_helper.h"
#include "game/combat/define.h"
#include "game/combat/fighter_system.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/view/effect_factories.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

bool StrikesCells(const SkillData& skill) {
    return skill.type == SkillData::TYPE_LINE_ATTACK || skill.type == SkillData::TYPE_RANGE_ATTACK;
}
// Treats whatever is not a line attack as a range attack, so ask StrikesCells first.
std::vector<Location> StruckCells(const Entity& user, const SkillData& skill) {
    return skill.type == SkillData::TYPE_LINE_ATTACK
               ? SkillSystem::GetLineAttackLocations(user, skill)
               : SkillSystem::GetRangeAttackLocations(user, skill);
}

// Sends one shot to each cell within skill.range of the opponent. The shots aim at points and not
// at the opponent, so they do not follow it when it moves.
void FireVolley(Entity& user, Entity& opponent, const SkillData& skill) {
    const MapComponent& map = user.world().map();
    const PositionComponent& p = opponent.position();
    Vector3 middle{p.x, p.y, p.z};
    Location cell = At(opponent);
    for (auto [_, offset] : CellUtil::GetRange(cell.x, cell.y, skill.range, true)) {
        // Offsets are in cells and the goal in world units: 2 cells aside with a stepX of 20 is 40
        // from the opponent's own position, at its height.
        Vector3 target{middle.x + float(offset.x * map.stepX), middle.y,
                       middle.z + float(offset.y * map.stepZ)};
        SkillSystem::FireProjectile(user, target, skill);
    }
}

// The skills that fit and can be used now. Healing skills need a target within reach.
std::vector<SkillTarget> Usable(Entity& user, const SkillSystem::Skills& skills,
                                const std::function<bool(const SkillData&)>& fits,
                                const std::function<bool(Entity&)>& target) {
    std::vector<SkillTarget> usable;
    for (const SkillInfo& info : skills) {
        const SkillData& skill = *info.Data();
        if (!fits(skill)) continue;
        bool cures = skill.category == SkillData::CATEGORY_CURE;
        // Only cures and skills with an appointed opponent look for a target here; the others are
        // listed with a null one.
        Entity* whom = cures || skill.Check(SkillData::FLAG_OPPONENT_APPOINT)
                           ? SkillSystem::GetEntityInSkillRange(user, skill, target)
                           : nullptr;
        // A cure without a target is dropped here, while an appointed attack is left to the
        // opponent check in CanUseSkill. MP are compared but not yet taken.
        if ((whom || !cures) && SkillSystem::CanUseSkill(user, whom, &skill, true))
            usable.push_back({whom, info});
    }
    return usable;
}

}  // namespace

// Gives the nearest human or monster within shootingRange that fits. The user is left out, so a
// cure chosen this way goes to somebody else.
Entity* SkillSystem::GetEntityInSkillRange(Entity& user, const SkillData& skill,
                                           const std::function<bool(Entity&)>& fits) {
    using namespace ComponentType;
    Subset& fighters = user.world().GetSubSet(Filter::And(Cell).Or(Human, Monster));
    return Nearest(fighters, At(user), skill.shootingRange,
                   [&](Entity& e) { return &e != &user && fits(e); });
}

// Only checks and changes nothing, so it can be called while choosing and again on use. With
// consumesMp false the MP are not compared, which lets the later strikes of a skill that is
// already paid for go through.
bool SkillSystem::CanUseSkill(Entity& user, Entity* opponent, const SkillData* skill,
                              bool consumesMp) {
    if (!skill || skill->category == SkillData::CATEGORY_ACTIVITY) return false;
    if (consumesMp && Param::GetValue(&user, Param::MP) < skill->CalcUseMP(&user)) return false;
    if (skill->Check(SkillData::FLAG_OPPONENT_APPOINT) && !IsAlive(opponent)) return false;
    // A value of -1 means that any weapon, or none, will do.
    if (skill->requiredEquipType != -1) {
        const EquipData* weapon = user.hasEquip() ? user.equip().weapon() : nullptr;
        if (!weapon || weapon->type != skill->requiredEquipType) return false;
    }
    if (skill->category == SkillData::CATEGORY_CURE) {
        // Rate 0 stands both for a missing target and for one without HP, so recovery refuses
        // either. Recovery works only between those ends, and resurrection only at 0 HP or less.
        int rate = IsAlive(opponent) ? Param::GetRate(opponent, Param::HP) : 0;
        if (skill->type == SkillData::TYPE_RECOVERY && (rate == 0 || rate >= 100)) return false;
        if (skill->type == SkillData::TYPE_RESURRECTION && Param::GetValue(opponent, Param::HP) > 0)
            return false;
    }
    // A skill that the user is already invoking cannot be started a second time.
    if (user.hasSkill() && user.skill().IsInvoking(*skill)) return false;
    // In a team battle only the first row can strike the cells in front of it.
    const FighterSystem* fighters = user.world().findSystem<FighterSystem>();
    if (!fighters || !StrikesCells(*skill)) return true;
    // The first row alone is not enough: an opponent must also stand on one of the struck cells,
    // so that the skill is not wasted on empty ground.
    return FighterSystem::IsMostFront(user) &&
           fighters->ExistsOpponentIsInRange(user, StruckCells(user, *skill));
}

// Carries out one strike of a skill. Callers count the strikes in countNow from 0, and the first
// pays the MP and shows the balloon. The conditions are checked again for every strike, as the
// target or the user's state may have changed in between. The value of takenDamage matters only to
// reflection skills.
void SkillSystem::UseSkill(Entity& user, Entity* opponent, const SkillData& skill, int countNow,
                           int takenDamage) {
    if (skill.category != SkillData::CATEGORY_ATTACK && skill.category != SkillData::CATEGORY_CURE)
        return void(Log::Info("[UseSkill] 未対応の技を発動。技名 = " + skill.name));
    if (!CanUseSkill(user, opponent, &skill, countNow == 0)) return;
    if (countNow == 0) {
        Param::SubValue(&user, Param::MP, skill.CalcUseMP(&user));
        CreateSkillBalloon(user, skill);
    }
    World& world = user.world();
    // A target with a map chip and parameters is hit as a facility, whatever the skill's type.
    // This comes after the payment, so the MP are spent here too.
    if (IsAlive(opponent) && opponent->hasMapChip() && opponent->hasParameter())
        return BattleHelper::StrikeFacility(user, *opponent);
    if (skill.type == SkillData::TYPE_LONG_RANGE_ATTACK || skill.type == SkillData::TYPE_MAGIC) {
        // The damage is left to the shots, and FireProjectile plays the sound for each of them,
        // hence the return without a sound.
        if (IsAlive(opponent)) FireVolley(user, *opponent, skill);
        return;
    }
    if (skill.category == SkillData::CATEGORY_CURE) {
        if (!IsAlive(opponent)) return;
        world.Send(EventType::Cure, {BattleHelper::Cure(user, *opponent, skill)});
    } else if (StrikesCells(skill)) {
        // The cells are worked out once, before any damage, so what a hit changes does not shift
        // the remaining ones.
        for (Location cell : StruckCells(user, skill)) {
            BattleHelper::DamageEntitiesOnCell(cell.x, cell.y, user, &skill);
            // The user may be gone after the damage, and the sound and the next cell still need
            // it.
            if (!IsAlive(&user)) return;
            CreateSkillEffect(world, cell.x, cell.y, skill);
            PlaySkillSe(skill, user);
        }
        return;
    } else if (skill.type == SkillData::TYPE_REFLECTION) {
        // Integer percentage of the damage received, but at least 1: 30 taken at value 50 gives
        // 15, while 1 taken gives 0 and is raised to 1.
        int damage = std::max(takenDamage * skill.value / 100, 1);
        world.Send(EventType::Attack, {{&user, opponent, true, false, damage, &skill}});
    } else {
        world.Send(EventType::Attack, {BattleHelper::Attack(user, opponent, &skill)});
    }
    // Listeners to the events above may have removed the user, whom the sound needs.
    if (IsAlive(&user)) PlaySkillSe(skill, user);
}

// The shot starts 15 above the user's position and keeps the user as its parent.
void SkillSystem::FireProjectile(Entity& user, Vector3 target, const SkillData& skill) {
    const PositionComponent& p = user.position();
    Vector3 start{p.x, p.y + 15, p.z};
    Entity& shot = user.world().CreateProjectile(start, skill);
    // The qualifier is needed because this method hides the free function of the same name.
    game::FireProjectile(
        shot, {.start = start, .end = target, .parent = &user, .anim = true, .skill = &skill});
    PlaySkillSe(skill, user);
}

// Counts from 1, so the user's own cell is not struck. From (4, 5) with step (0, -1) and a
// shootingRange of 3 the cells are (4, 4), (4, 3) and (4, 2). They are not clipped to the map
// here.
std::vector<Location> SkillSystem::GetLineAttackLocations(const Entity& user,
                                                          const SkillData& skill) {
    Location step = Direction::OFFSETS[user.direction().dir];
    const CellComponent& cell = user.cell();
    std::vector<Location> cells;
    for (int i = 1; i <= skill.shootingRange; i++)
        cells.push_back({cell.xi + i * step.x, cell.yi + i * step.y});
    return cells;
}

std::vector<Location> SkillSystem::GetRangeAttackLocations(const Entity& user,
                                                           const SkillData& skill) {
    const CellComponent& cell = user.cell();
    std::vector<Location> cells;
    // Outside a team battle the area surrounds the user and does not depend on the direction.
    if (!user.world().findSystem<FighterSystem>()) {
        for (const CellUtil::Ring& at :
             CellUtil::GetRange(cell.xi, cell.yi, skill.range + 1, false))
            cells.push_back(at.cell);
        return cells;
    }
    int dir = user.direction().dir;
    // In a team battle the area is a band of skill.range rows straight ahead, starting from column
    // 0. With yi 5 and range 2, facing up starts at row 3 and covers 3 and 4; every other
    // direction starts at row 6.
    int top = dir == Direction::UP ? cell.yi - skill.range : cell.yi + 1;
    return CellUtil::GetRange(0, top, FighterSystem::COLUMN_NUM, skill.range, dir);
}

// Returns an empty list for a user without a skill component, and skips empty slots and skills
// that are not for battle.
std::vector<SkillTarget> SkillSystem::ChooseSkillCandidates(Entity& user) {
    std::vector<SkillTarget> chosen;
    const SkillComponent* slots = user.findSkill();
    if (!slots) return chosen;
    Skills skills;
    for (int i = 0; i < slots->maxSlotNum; i++) {
        const SkillData* skill = slots->GetSkillAt(i);
        if (skill && skill->IsForBattle())
            skills.push_back({skill->id, slots->GetInvocationLevelAt(i)});
    }
    // The order sets the priority, since the later roll takes the first skill that succeeds:
    // reviving comes before healing, and healing before attacking.
    for (auto enumerate : {EnumerateAvailableResurrectionSkill, EnumerateAvailableRecoverySkill,
                           EnumerateAvailableAttackSkill})
        for (const SkillTarget& skill : enumerate(user, skills)) chosen.push_back(skill);
    return chosen;
}

// An equal hasAlly marks the same side, so only fallen comrades are targets.
std::vector<SkillTarget> SkillSystem::EnumerateAvailableResurrectionSkill(Entity& user,
                                                                          const Skills& skills) {
    return Usable(
        user, skills, [](const SkillData& s) { return s.type == SkillData::TYPE_RESURRECTION; },
        [&](Entity& e) {
            return e.hasAlly() == user.hasAlly() && Param::GetValue(&e, Param::HP) < 1;
        });
}

std::vector<SkillTarget> SkillSystem::EnumerateAvailableRecoverySkill(Entity& user,
                                                                      const Skills& skills) {
    return Usable(
        user, skills, [](const SkillData& s) { return s.type == SkillData::TYPE_RECOVERY; },
        [&](Entity& e) {
            return e.hasAlly() == user.hasAlly() && Param::GetRate(&e, Param::HP) < 100;
        });
}

// Looks for targets on the other side that still have HP. The flags in kAnswers mark skills that
// go off in answer to an attack or a defence, so they are not offered as an action of their own.
std::vector<SkillTarget> SkillSystem::EnumerateAvailableAttackSkill(Entity& user,
                                                                    const Skills& skills) {
    constexpr int kAnswers =
        SkillData::FLAG_INVOKE_WHEN_ATTACK | SkillData::FLAG_INVOKE_WHEN_DEFENCE;
    return Usable(
        user, skills,
        [](const SkillData& s) {
            return s.category == SkillData::CATEGORY_ATTACK && !s.Check(kAnswers);
        },
        [&](Entity& e) {
            return e.hasAlly() != user.hasAlly() && Param::GetRate(&e, Param::HP) > 0;
        });
}

// Each candidate gets its own roll, and later ones are reached only if the earlier fail. With two
// even chances the first is taken in half of the cases, the second in a quarter, and in the last
// quarter the result is Null, which callers must expect.
SkillTarget SkillSystem::ChooseSkillByInvocationLevel(const std::vector<SkillTarget>& skills) {
    for (const SkillTarget& skill : skills)
        if (DecideToUseSkill(skill.Info)) return skill;
    return SkillTarget::Null;
}

// Wraps to 0 before the sum could overflow, since the counter stays below INT32_MAX.
void SkillSystem::Update(int) { loopCounter_ = (loopCounter_ + 1) % INT32_MAX; }

void SkillSystem::DrawDynamic(Graphics& g) {
    constexpr int kMark = 161;
    for (Entity& e : world().GetSubSet(ComponentType::Skill)) {
        // The mark is shown only over visible users that are invoking at least one skill.
        if (e.skill().invokingSkills.empty() || !e.hasPosition() || e.hasInvisible()) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        // Integer division makes the mark bob by one pixel: counts 0 to 9 add 0, and 10 to 19 add
        // 1.
        int y = at.y + loopCounter_ / 10 % 2;
        // The tested box is 32 high and ends at y - 25, the line on which the mark's bottom edge
        // is anchored.
        if (AppData::IsInOffscreen(at.x - 16, y - 57, 32, 32))
            Sprites(AppData::RSRES_GAME)
                .DrawSebAnchor(g, at.x, y - 25, kMark,
                               Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
}

// Uses a skill outside battle and returns true only if it went off. The roll is made only when the
// MP suffice, and they are taken only after it succeeds, so a failed try costs nothing. The
// callback may be empty; it runs after the payment and the balloon.
bool SkillSystem::UseActivitySkillIfSatisfyConditions(
    Entity& user, int type, const std::function<void(const SkillData&)>& use) {
    const SkillComponent* skills = user.findSkill();
    const SkillData* skill = skills ? skills->SearchSkillTypeOf(type) : nullptr;
    if (!skill || skill->category != SkillData::CATEGORY_ACTIVITY) return false;
    int cost = skill->CalcUseMP(&user);
    if (Param::GetValue(&user, Param::MP) < cost ||
        !DecideToUseSkill({skill->id, skills->GetInvocationLevelOf(*skill)}))
        return false;
    Param::SubValue(&user, Param::MP, cost);
    CreateSkillBalloon(user, *skill);
    if (use) use(*skill);
    return true;
}

// The invocation level is used as an index without a check, so it must lie within the table of the
// skill's type.
int SkillSystem::GetInvocationRate(const SkillInfo& skill) {
    switch (skill.Data()->type) {
        case SkillData::TYPE_RESURRECTION:
            return Define::SKILL_RESURRECTION_INVOCATION_RATES[skill.InvocationLevel];
        case SkillData::TYPE_RECOVERY:
            return Define::SKILL_RECOVERY_INVOCATION_RATES[skill.InvocationLevel];
        default:
            return Define::SKILL_INVOCATION_RATES[skill.InvocationLevel];
    }
}

// Forced skills succeed without drawing a random number.
bool SkillSystem::DecideToUseSkill(const SkillInfo& skill) {
    return skill.Data()->Check(SkillData::FLAG_FORCE_INVOCATION) ||
           Random::Hits(GetInvocationRate(skill));
}

// Shows the skill for 20 frames, 50 above the user; value2 is 1 for a user that is not an ally.
Entity& SkillSystem::CreateSkillBalloon(Entity& e, const SkillData& skill) {
    const PositionComponent& p = e.position();
    return e.world().CreateEffect({.at = {p.x, p.y + 50, p.z},
                                   .type = EffectComponent::TYPE_SKILL_BALLOON,
                                   .value1 = skill.id,
                                   .value2 = !e.hasAlly(),
                                   .res = AppData::RSRES_GAME,
                                   .seb = RESGAME_SEB_SKILL_BALLOON,
                                   .anim = true,
                                   .maxFrame = 20});
}

Entity& SkillSystem::CreateSkillEffect(World& world, int xi, int yi, const SkillData& skill) {
    const MapComponent& map = world.map();
    // Cell numbers become world units through the map's steps: xi 3 with a stepX of 20 gives 60.
    return world.CreateEffect({.at = {float(xi * map.stepX), 30, float(yi * map.stepZ)},
                               .seb = skill.impactSeb,
                               .img = skill.impactImg,
                               .depth = true,
                               .anim = true});
}

void SkillSystem::PlaySkillSe(const SkillData& skill, const Entity& user) {
    using namespace AppData;
    // The first match wins, so a magic skill that is also invoked in defence sounds like magic,
    // and a cure sounds like healing whatever its type.
    PlaySe(skill.category == SkillData::CATEGORY_CURE         ? RESSOUND_SND_SE_HEAL
           : skill.type == SkillData::TYPE_MAGIC              ? RESSOUND_SND_SE_BTL_MAGIC
           : skill.Check(SkillData::FLAG_INVOKE_WHEN_DEFENCE) ? RESSOUND_SND_SE_BTL_GUARD
                                                              : RESSOUND_SND_SE_BTL_CRITICAL,
           user);
}

}  // namespace game
