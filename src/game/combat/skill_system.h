#pragma once
#include <functional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
struct SkillData;
struct SkillInfo;
struct SkillTarget;

// Skills in fights: when they are used, what they cost, and how they heal.
class SkillSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // a mark above fighters with a boost

    // The skills that a fighter could use now, each with its nearest target. They are tried in this
    // order: reviving, healing, attacking.
    static std::vector<SkillTarget> ChooseSkillCandidates(Entity& user);
    using Skills = std::vector<SkillInfo>;
    static std::vector<SkillTarget> EnumerateAvailableResurrectionSkill(Entity& user,
                                                                        const Skills& skills);
    static std::vector<SkillTarget> EnumerateAvailableRecoverySkill(Entity& user,
                                                                    const Skills& skills);
    static std::vector<SkillTarget> EnumerateAvailableAttackSkill(Entity& user,
                                                                  const Skills& skills);
    static SkillTarget ChooseSkillByInvocationLevel(const std::vector<SkillTarget>& skills);
    // The nearest target within reach, or null.
    static Entity* GetEntityInSkillRange(Entity& user, const SkillData& skill,
                                         const std::function<bool(Entity&)>& fits);
    static constexpr auto GetAllyInSkillRange = &GetEntityInSkillRange,
                          GetEnemyInSkillRange = &GetEntityInSkillRange;
    // The cells that a skill strikes.
    static std::vector<morvo::Location> GetLineAttackLocations(const Entity& user,
                                                               const SkillData& skill);
    static std::vector<morvo::Location> GetRangeAttackLocations(const Entity& user,
                                                                const SkillData& skill);

    // For skills in fights. Skills of daily life use UseActivitySkillIfSatisfyConditions.
    static bool CanUseSkill(Entity& user, Entity* opponent, const SkillData* skill,
                            bool consumesMp);
    // `countNow`: how many blows of this skill came before.
    static void UseSkill(Entity& user, Entity* opponent, const SkillData& skill, int countNow,
                         int takenDamage);
    // Uses the first skill of that type if its chance and the magic allow it. True: it was used.
    static bool UseActivitySkillIfSatisfyConditions(
        Entity& user, int type, const std::function<void(const SkillData&)>& use = {});

    static int GetInvocationRate(const SkillInfo& skill);  // percent
    static bool DecideToUseSkill(const SkillInfo& skill);
    static Entity& CreateSkillBalloon(Entity& e, const SkillData& skill);
    static Entity& CreateSkillEffect(World& world, int xi, int yi, const SkillData& skill);
    static void PlaySkillSe(const SkillData& skill, const Entity& user);
    static void FireProjectile(Entity& user, morvo::Vector3 target, const SkillData& skill);

  private:
    int loopCounter_ = 0;
};

}  // namespace game
