#pragma once
#include <functional>

#include "game/ecs/system.h"

namespace game {
class Entity;
struct SkillData;
struct SkillInfo;

// Skills at work: when they strike, what they cost, what they heal.
class SkillSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // A skill of a fight. Those of daily life are used by the operation after next.
    static bool CanUseSkill(Entity& user, Entity* opponent, const SkillData* skill,
                            bool consumesMp);
    // `countNow` blows have fallen before this one.
    static void UseSkill(Entity& user, Entity* opponent, const SkillData& skill, int countNow,
                         int takenDamage);
    // Asks chance and magic whether somebody's first skill of a type helps now; true: it did.
    static bool UseActivitySkillIfSatisfyConditions(
        Entity& user, int type, const std::function<void(const SkillData&)>& use = {});

    static int GetInvocationRate(const SkillInfo& skill);  // percent
    static bool DecideToUseSkill(const SkillInfo& skill);
    static Entity& CreateSkillBalloon(Entity& e, const SkillData& skill);
    static void PlaySkillSe(const SkillData& skill, const Entity& user);
};

}  // namespace game
