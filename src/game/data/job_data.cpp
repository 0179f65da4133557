/*
 * Works out a job's shop price and remaining places, how well its holders handle equipment, and
 * the experience that its parameters need. Parameter rows and highest levels share the index from
 * GetParamIndex, so both lists must have the same length, which NewGame sets up. Reducing a
 * purchase or recruit count stops at zero.
 */
#include "game/data/job_data.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/equip_data.h"
#include "game/data/exp_data.h"
#include "game/data/job_group_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/entity.h"

namespace game {

// In order of rank, from F at 0 to S at 6, because CalcJobPurchaseCost uses the rank as index.
const int JobData::JOB_PRICE_LIST[] = {Define::JOB_SHOP_F_RANK_PRICE, Define::JOB_SHOP_E_RANK_PRICE,
                                       Define::JOB_SHOP_D_RANK_PRICE, Define::JOB_SHOP_C_RANK_PRICE,
                                       Define::JOB_SHOP_B_RANK_PRICE, Define::JOB_SHOP_A_RANK_PRICE,
                                       Define::JOB_SHOP_S_RANK_PRICE};

// Works by forgetting purchases: with 2 bought out of 3, Restock(5) sets the count to 0, so 3 can
// be bought and not 6.
void JobData::Restock(int num) { purchaseCount_ = std::max(purchaseCount_ - num, 0); }

int JobData::CalcJobPurchaseCost(int rank, bool discounts) {
    int cost = JOB_PRICE_LIST[rank];
    return discounts ? AppData::DiscountCoinCost(cost) : cost;
}

void JobData::SubRecruitChance(int num) {
    recruitChancesNum_ = std::max(recruitChancesNum_ - num, 0);
}

JobGroupData* JobData::GetJobGroup() const { return Data::jobGroupData.Find(group); }

int JobData::GetAffinity(const Entity* entity, const EquipData& equip) const {
    const JobGroupData* jobGroup = GetJobGroup();
    if (!jobGroup) return JobGroupData::EQUIPMENT_AFFINITY_NORMAL;
    int affinity = jobGroup->equipAffinity[equip.type];
    const SkillComponent* skills = entity->findSkill();
    if (affinity >= JobGroupData::EQUIPMENT_AFFINITY_NORMAL || !skills) return affinity;
    // One mastery skill for this equipment type is enough, and it lifts even IMPOSSIBLE to NORMAL.
    // Ids without a record are passed over.
    for (int id : skills->dataIds)
        if (const SkillData* skill = Data::skillData.Find(id))
            if (skill->type == SkillData::TYPE_EQUIP_MASTER && skill->value == equip.type)
                return JobGroupData::EQUIPMENT_AFFINITY_NORMAL;
    return affinity;
}

int JobData::GetParamNeedExp(int paramId, int level) const {
    // The second number of a row is a percentage. Multiply before dividing: 150 * 30 / 100 is 45,
    // but 150 / 100 * 30 would be 30.
    return GetParam(paramId)[1] * Data::expData.Get(level).exp / 100;
}

int JobData::GetParamNeedExpTotal(int paramId, int fromLevel, int toLevel) const {
    int total = 0;
    // Both ends count, so 3 to 5 adds three levels; a start above the end gives 0. Rounding down
    // happens per level, not on the sum.
    for (int level = fromLevel; level <= toLevel; level++) total += GetParamNeedExp(paramId, level);
    return total;
}

bool JobData::ParamHasMaxValue(int paramId) {
    return paramId == Param::HP || paramId == Param::MP || paramId == Param::Energy ||
           paramId == Param::Life;
}

int JobData::GetParamHighestLevel(int paramId) const {
    return paramHighestLevels_[GetParamIndex(paramId)];
}

void JobData::SetParamHighestLevel(int paramId, int level) {
    paramHighestLevels_[GetParamIndex(paramId)] = level;
}

bool JobData::UpdateParamHighestLevel(int paramId, int level) {
    // Only a higher level is stored and reported: with 5 stored, 5 returns false and 6 returns
    // true.
    if (GetParamHighestLevel(paramId) >= level) return false;
    SetParamHighestLevel(paramId, level);
    return true;
}

void JobData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
    paramHighestLevels_.assign(parameters.size(), 1);
    recruitChancesNum_ = initRecruitChancesNum;
}

}  // namespace game
