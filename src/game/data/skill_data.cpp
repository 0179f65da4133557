/*
 * Keeps the stock of skill books within its bounds and rates skills for a user by MP cost, range,
 * value and job. The stock lives in the table row, while cost and rating are computed from the
 * user at each call.
 */
#include "game/data/skill_data.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/skill_info.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "graphics/graph.h"

namespace game {

void SkillData::AddStock(int num) { stock_ = std::min(stock_ + num, maxStock()); }
void SkillData::SubStock(int num) { stock_ = std::max(stock_ - num, 0); }

int SkillData::CalcUseMP(const Entity* user) const {
    // A user with a monster component pays minMp at any level. For others an average level of 1 is
    // step 0 of 998.
    if (user->hasMonster()) return minMp;
    return Graph::Easing(minMp, maxMp, 998, Param::AverageHumanParamLevels(user) - 1, 0);
}

int SkillData::GetEvaluation(const Entity* user) const {
    if (!user->hasHuman()) return 0;
    int score = std::clamp((5 - CalcUseMP(user)) * 100, 0, 5) + range * (value / 2);
    if (IsForBattle()) {
        int job = Data::jobData.Get(user->human().jobId).category;
        if (job == JobData::CATEGORY_FIGHTER) score += 1000;
        if (job == JobData::CATEGORY_TRADER) score -= 1000;
    }
    return score;
}

void SkillData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
    stock_ = 0;
}

void SkillData::Deserialized() {
    // Books in a loaded save make the skill known, even if it was still marked as unfound.
    if (stock_ > 0 && isUnfound()) Find(true);
}

SkillData* SkillInfo::Data() const { return &game::Data::skillData.Get(DataId); }

}  // namespace game
