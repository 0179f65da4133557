/*
 * Computes what a survey costs, how long it takes and how likely it is to succeed, and rolls the
 * outcome. Costs, times and needed hearts depend on the successes so far; the success rate depends
 * on the hearts offered and the job group. DecideResult stores rate and outcome in the record,
 * where they stay until they are reset or decided again.
 */
#include "game/data/survey_data.h"

#include <algorithm>

#include "base/random.h"
#include "game/common/clock.h"
#include "game/data/define.h"
#include "game/data/job_group_data.h"
#include "graphics/graph.h"

namespace game {

int64_t SurveyData::remainingCooldownTimeMillis() const {
    return std::max<int64_t>(0, cooldownFinishTimeMillis - AppData::GetTimeMillis());
}

bool SurveyData::isRemainingEarnableRewardCount() const {
    return isInfiniteEarnableRewardCount() || successCount_ < maxEarnableRewardCount;
}

int SurveyData::GetEasingLength() const {
    return isInfiniteEarnableRewardCount() ? Define::INFINITE_SURVEY_MAX_COUNT
                                           : maxEarnableRewardCount;
}

int SurveyData::EasingBySuccessCount(int min, int max) const {
    return Graph::Easing(min, max, GetEasingLength(), successCount_, 0);
}

int SurveyData::GetAdditionTimeSeconds() const {
    return EasingBySuccessCount(minAdditionTimeSeconds, maxAdditionTimeSeconds);
}

int SurveyData::GetHeartRate(int heart) const {
    int needed = EasingBySuccessCount(minHearts, maxHearts);
    // A percentage that is not capped: 30 of 40 hearts give 75, and 80 give 200. If no hearts are
    // needed it is 100, which also avoids a division by zero.
    return needed > 0 ? heart * 100 / needed : 100;
}

bool SurveyData::IsJobGroupBonus(const JobGroupData* jobGroup) const {
    return jobGroup && jobGroup->id == jobGroupId;
}

int SurveyData::GetSuccessRate(int heart, const JobGroupData* jobGroup) const {
    int rate = Graph::Easing(minSuccessRate, maxSuccessRate, 100, GetHeartRate(heart), 0);
    // The bonus adds 20 points up to a limit of 100: 75 becomes 95, and 90 becomes 100.
    return IsJobGroupBonus(jobGroup) ? std::min(rate + 20, 100) : rate;
}

void SurveyData::DecideResult(int heart, const JobGroupData* jobGroup) {
    successRateLately_ = GetSuccessRate(heart, jobGroup);
    succeededLately_ = Random::Hits(successRateLately_);
}

void SurveyData::NewGame() {
    if (Check(FLAG_INIT_FIND)) Find(true);
}

}  // namespace game
