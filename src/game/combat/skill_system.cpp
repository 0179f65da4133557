#include "game/combat/skill_system.h"

#include "base/random.h"
#include "game/combat/define.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/world.h"
#include "game/main/sound.h"
#include "game/view/effect_factories.h"

namespace game {

bool SkillSystem::CanUseSkill(Entity& user, Entity* opponent, const SkillData* skill,
                              bool consumesMp) {
    if (!skill || skill->category == SkillData::CATEGORY_ACTIVITY) return false;
    if (consumesMp && Param::GetValue(&user, Param::MP) < skill->CalcUseMP(&user)) return false;
    if (skill->Check(SkillData::FLAG_OPPONENT_APPOINT) && !IsAlive(opponent)) return false;
    if (skill->requiredEquipType != -1) {
        const EquipData* weapon = user.hasEquip() ? user.equip().weapon() : nullptr;
        if (!weapon || weapon->type != skill->requiredEquipType) return false;
    }
    if (skill->category == SkillData::CATEGORY_CURE) {
        int rate = IsAlive(opponent) ? Param::GetRate(opponent, Param::HP) : 0;
        if (skill->type == SkillData::TYPE_RECOVERY && (rate == 0 || rate >= 100)) return false;
        if (skill->type == SkillData::TYPE_RESURRECTION && Param::GetValue(opponent, Param::HP) > 0)
            return false;
    }
    return !user.hasSkill() || !user.skill().IsInvoking(*skill);
}

// The blow itself comes with the fights.
void SkillSystem::UseSkill(Entity& user, Entity* opponent, const SkillData& skill, int countNow,
                           int /*takenDamage*/) {
    if (!CanUseSkill(user, opponent, &skill, countNow == 0)) return;
    if (countNow == 0) {
        Param::SubValue(&user, Param::MP, skill.CalcUseMP(&user));
        CreateSkillBalloon(user, skill);
    }
    PlaySkillSe(skill, user);
}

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

bool SkillSystem::DecideToUseSkill(const SkillInfo& skill) {
    return skill.Data()->Check(SkillData::FLAG_FORCE_INVOCATION) ||
           Random::Hits(GetInvocationRate(skill));
}

Entity& SkillSystem::CreateSkillBalloon(Entity& e, const SkillData& skill) {
    constexpr int kBalloon = 160;
    const PositionComponent& p = e.position();
    return e.world().CreateEffect({.at = {p.x, p.y + 50, p.z},
                                   .type = EffectComponent::TYPE_SKILL_BALLOON,
                                   .value1 = skill.id,
                                   .value2 = !e.hasAlly(),
                                   .res = AppData::RSRES_GAME,
                                   .seb = kBalloon,
                                   .anim = true,
                                   .maxFrame = 20});
}

void SkillSystem::PlaySkillSe(const SkillData& skill, const Entity& user) {
    using namespace AppData;
    PlaySe(skill.category == SkillData::CATEGORY_CURE         ? RESSOUND_SND_SE_HEAL
           : skill.type == SkillData::TYPE_MAGIC              ? RESSOUND_SND_SE_BTL_MAGIC
           : skill.Check(SkillData::FLAG_INVOKE_WHEN_DEFENCE) ? RESSOUND_SND_SE_BTL_GUARD
                                                              : RESSOUND_SND_SE_BTL_CRITICAL,
           user);
}

}  // namespace game
