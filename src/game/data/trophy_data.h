/*
 * Holds a trophy with its conditions, its reward and the last progress shown. The state of the
 * base record moves it from completed to reward received, and the queries here only interpret that
 * number.
 */
#pragma once
#include <cstdint>
#include <optional>

#include "game/data/base_data.h"

namespace game {

struct TrophyData : BaseData {
    enum RewardType : int { REWARD_TYPE_NONE, REWARD_TYPE_COIN, REWARD_TYPE_END };
    enum Flag : int { FLAG_INIT_FIND = 1 };
    enum { STATE_COMPLETED = 2, STATE_REWARD_RECEIVED = 3 };

    // Columns
    std::string name;
    int iconU = 0, iconV = 0;
    Ints2 findScript, termScript;
    int rewardType = 0, rewardId = 0, num = 0;

    bool canReceiveReward() const {
        // The state must be exactly completed, so a reward that was already received cannot be
        // claimed again.
        return rewardType != REWARD_TYPE_NONE && state() == STATE_COMPLETED;
    }
    // A received reward still counts as completed.
    bool isCompleted() const { return state() == STATE_COMPLETED || isRewardReceived(); }
    bool isRewardReceived() const { return state() == STATE_REWARD_RECEIVED; }
    std::string dispProgress() const;  // as of the last check
    void SetDispProgress(int64_t progress) { progress_ = progress; }
    static const char* RewardName(int rewardType);

    void NewGame() override;

  private:
    // Not part of the save; empty until the first SetDispProgress.
    std::optional<int64_t> progress_;
};

}  // namespace game
