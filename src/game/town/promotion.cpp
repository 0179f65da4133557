/*
 * Raises a ruler to the next rank and builds the abilities up again from level 1. PromoteKing
 * changes the job first, then BeginAnew resets each ability, and Strengthen adds the bonuses of
 * the treasures. That order matters, because BeginAnew overwrites the values and would wipe out
 * bonuses added before it.
 */
#include "game/town/promotion.h"

#include <algorithm>

#include "game/combat/define.h"
#include "game/combat/exp_system.h"
#include "game/data/data.h"
#include "game/data/exp_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/entity.h"
#include "game/town/define.h"
#include "game/view/animation_set.h"

namespace game {
namespace {

// At the highest rank the job itself comes back, so the caller has a valid job in either case.
const JobData& NextRankOf(const JobData& job) {
    constexpr int kRulers = 0;
    for (const JobData& next : Data::jobData)
        if (next.group == kRulers && next.rank == job.rank + 1) return next;
    return job;
}

void BeginAnew(Entity& king, int paramId, const JobData& job) {
    Parameter& ability = king.parameter()[paramId];
    int exp = ability.exp();
    // Adds what the finished levels cost. At level 3 with 5 points, and costs of 10 and 20 for
    // levels 1 and 2, the sum is 35.
    for (int level = 1; level < ability.level(); level++) exp += Data::expData.Get(level).exp;
    ability.SetExp(exp);
    ability.SetMaxExp(job.GetParamNeedExp(paramId, 1));
    ability.SetLevel(1);
    int potential = king.parameter()[Param::Potential].level();
    // Potential 1 adds nothing to the job's own limit, and each further level adds one step, up to
    // the general maximum.
    int limit =
        std::min(Define::POTENTIAL_UP_LEVEL_LIMIT * (potential - 1) + job.GetParamMaxLevel(paramId),
                 JobData::PARAMETER_MAX_LEVEL);
    // A limit that was already higher is kept, so a promotion cannot lower it.
    ability.SetMaxLevel(std::max(ability.maxLevel(), limit));
    int value = job.GetParamInitValue(paramId);
    if (JobData::ParamHasMaxValue(paramId)) ability.SetMaxValue(value);
    // The starting value has to be set before the loop below, which turns the collected experience
    // into levels again.
    ability.Set(value, ability.storedMaxValue(), false);
    while (ability.expRate() > 99) ExpSystem::LevelUp(king, paramId);
}

// Adds the bonuses that the treasures of the realm give to all residents.
void Strengthen(Entity& king) {
    constexpr std::pair<int, int> kMaxima[] = {
        {Param::HP, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP},
        {Param::MP, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_MP_UP},
        {Param::Energy, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_ENERGY_UP}};
    constexpr std::pair<int, int> kValues[] = {
        {Param::Attack, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_ATTACK_UP},
        {Param::Defense, ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_DEFENSE_UP}};
    for (auto [id, effect] : kMaxima) {
        king.parameter()[id].AddMaxValue(ValuableSystem::GetSpEffect(effect));
        Param::Full(&king, id);
    }
    for (auto [id, effect] : kValues) king.parameter()[id].Add(ValuableSystem::GetSpEffect(effect));
}

}  // namespace

void ChangeJob(Entity& person, const JobData& job) {
    HumanComponent& human = person.human();
    size_t gender = size_t(human.gender);
    human.jobId = job.id;
    human.imgIds[HumanComponent::IMG_BODY] = job.imgBodys[gender];
    human.imgIds[HumanComponent::IMG_FOOT] = job.imgFoots[gender];
    human.imgIds[HumanComponent::IMG_FACE] = job.imgHeads[gender];
    human.imgIds[HumanComponent::IMG_HAND] = job.imgHands[gender];
    AnimationSet::SetHumanImgs(person);
}

void PromoteKing(Entity& king) {
    // Both jobs are looked up before ChangeJob overwrites the job id. The slots below need the old
    // one for the difference: from 2 to 3 slots, one is added.
    const JobData &before = king.human().job(), &job = NextRankOf(before);
    ChangeJob(king, job);
    for (int id : JobData::PARAM_IDS) BeginAnew(king, id, job);
    Strengthen(king);
    if (job.slotsNum > before.slotsNum)
        king.skill().ExtendSlot(job.slotsNum - before.slotsNum, Define::MAX_SKILL_SLOT);
}

}  // namespace game
