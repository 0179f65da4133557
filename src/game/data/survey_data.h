/*
 * Holds one kind of survey: its fixed columns and the state that changes during play. The changing
 * part is the sub-state, the number of successes, the latest outcome and the end of the cooldown,
 * and these are what Saved adds to the base values. Whoever runs a survey has to call the state
 * changes one by one, since none of them triggers another.
 */
#pragma once
#include <cstdint>

#include "game/data/base_data.h"

namespace game {
struct JobGroupData;

struct SurveyData : BaseData {
    enum Flag : int { FLAG_INIT_FIND = 1 };
    enum SubState : int8_t { Idling, Running };

    // Columns
    std::string name;
    int res = 0, img = 0, imgU = 0, imgV = 0, maxEarnableRewardCount = 0, rewardType = 0,
        rewardTreasureId = 0, minCost = 0, maxCost = 0, minHearts = 0, maxHearts = 0,
        minSuccessRate = 0, maxSuccessRate = 0, jobGroupId = 0, minAdditionTimeSeconds = 0,
        maxAdditionTimeSeconds = 0, cooldownTimeSeconds = 0, terrain = 0, minAreaLevel = 0,
        costToEarnRewardUsingDia = 0;

    SubState subState() const { return subState_; }
    int successCount() const { return successCount_; }
    int successRateLately() const { return successRateLately_; }
    bool succeededLately() const { return succeededLately_; }
    // A point in time and not a duration, compared with AppData::GetTimeMillis, so it needs no
    // countdown.
    int64_t cooldownFinishTimeMillis = 0;

    int64_t remainingCooldownTimeMillis() const;
    bool isCoolingdown() const { return remainingCooldownTimeMillis() > 0; }
    bool canSurvey() const { return subState_ == Idling && !isCoolingdown(); }
    // −1 in the column means no limit; the easing then uses Define::INFINITE_SURVEY_MAX_COUNT as
    // its length.
    bool isInfiniteEarnableRewardCount() const { return maxEarnableRewardCount == -1; }
    bool isRemainingEarnableRewardCount() const;

    // Costs, hearts and times. With each success they move from their first to their second value.
    int GetEasingLength() const;
    int EasingBySuccessCount(int min, int max) const;
    int GetMinCost() const { return minCost == -1 ? 0 : minCost; }
    int GetMaxCost() const { return maxCost == -1 ? 0 : maxCost; }
    // The −1 of an unused cost column is turned into 0 first, so that the easing never starts or
    // ends at −1.
    int GetSilverCoinCost() const { return EasingBySuccessCount(GetMinCost(), GetMaxCost()); }
    int GetAdditionTimeSeconds() const;
    int GetHeartRate(int heart) const;
    bool IsJobGroupBonus(const JobGroupData* jobGroup) const;
    int GetSuccessRate(int heart, const JobGroupData* jobGroup) const;

    void DecideResult(int heart, const JobGroupData* jobGroup);
    // Clears only the latest outcome. The number of successes stays, and with it the eased costs
    // and times.
    void ResetResult() { successRateLately_ = 0, succeededLately_ = false; }
    // Also moves the costs, needed hearts and additional time on, because they are computed from
    // this count.
    void AddSuccessCount() { ++successCount_; }
    void ChangeSubState(SubState state) { subState_ = state; }

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(subState_, successCount_, successRateLately_, succeededLately_,
           cooldownFinishTimeMillis);
    }

  private:
    SubState subState_ = Idling;
    int successCount_ = 0, successRateLately_ = 0;
    bool succeededLately_ = false;
};

}  // namespace game
