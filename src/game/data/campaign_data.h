/*
 * Combines the columns of a campaign with the player's progress in it, which is one count per line
 * of clearTerm and the reward mark.
 */
#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "game/data/base_data.h"

namespace game {
struct MonsterData;

struct CampaignData : BaseData {
    // Columns
    std::string name;
    int sortId = 0, periodOfTime = 0;
    Ints2 bonusScript, clearTerm;

    // One number for each line of the clear term.
    const Ints& defeateCount() const { return defeateCount_; }
    bool IsRewardGet() const { return rewardGet_; }
    void AddDefeatCount(int number, int add) { defeateCount_[number] += add; }
    void ReceiveReward() { rewardGet_ = true; }
    MonsterData* GetDefeatTarget(int num) const;
    std::vector<uint8_t> GetSendByteData() const;  // the data that friends get

    void ResetData();
    void NewGame() override { ResetData(); }
    void Saved(auto& io) {
        BaseData::Saved(io);
        int16_t count = int16_t(defeateCount_.size());
        io(rewardGet_, count);
        // When loading, count now comes from the save; a negative one gives an empty list.
        defeateCount_.resize(size_t(std::max<int>(count, 0)));
        for (int& number : defeateCount_) io(number);
    }
    // Fits the counts to the table: 2 saved counts and 3 lines in clearTerm give 3 counts.
    void Deserialized() override { defeateCount_.resize(clearTerm.size()); }

  private:
    Ints defeateCount_;
    bool rewardGet_ = false;
};

}  // namespace game
