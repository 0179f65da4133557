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

// Skills at work: when they strike, what they cost, what they heal.
class SkillSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // a mark over whoever has a boost

    // What a fighter could use now, with the nearest target of each, in the order in which they
    // are tried: to revive, to heal, to strike.
    static std::vector<SkillTarget> ChooseSkillCandidates(Entity& user);
    using Skills = std::vector<SkillInfo>;
    static std::vector<SkillTarget> EnumerateAvailableResurrectionSkill(Entity& user,
                                                                        const Skills& skills);
    static std::vector<SkillTarget> EnumerateAvailableRecoverySkill(Entity& user,
                                                                    const Skills& skills);
    static std::vector<SkillTarget> EnumerateAvailableAttackSkill(Entity& user,
                                                                  const Skills& skills);
    static SkillTarget ChooseSkillByInvocationLevel(const std::vector<SkillTarget>& skills);
    // The nearest one whom it reaches, or null.
    static Entity* GetEntityInSkillRange(Entity& user, const SkillData& skill,
                                         const std::function<bool(Entity&)>& fits);
    static constexpr auto GetAllyInSkillRange = &GetEntityInSkillRange,
                          GetEnemyInSkillRange = &GetEntityInSkillRange;
    // The cells that a skill strikes.
    static std::vector<morvo::Location> GetLineAttackLocations(const Entity& user,
                                                               const SkillData& skill);
    static std::vector<morvo::Location> GetRangeAttackLocations(const Entity& user,
                                                                const SkillData& skill);

    // A skill of a fight. Those of daily life go by UseActivitySkillIfSatisfyConditions.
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
    static Entity& CreateSkillEffect(World& world, int xi, int yi, const SkillData& skill);
    static void PlaySkillSe(const SkillData& skill, const Entity& user);
    static void FireProjectile(Entity& user, morvo::Vector3 target, const SkillData& skill);

  private:
    int loopCounter_ = 0;
};

}  // namespace game
