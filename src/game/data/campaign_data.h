#pragma once
#include <cstdint>

#include "game/data/base_data.h"

namespace game {
struct MonsterData;

struct CampaignData : BaseData {
    // Columns
    std::string name;
    int sortId = 0, periodOfTime = 0;
    Ints2 bonusScript, clearTerm;

    const Ints& defeateCount() const {
        return defeateCount_;
    }  // one for each line of the clear term
    bool IsRewardGet() const { return rewardGet_; }
    void AddDefeatCount(int number, int add) { defeateCount_[size_t(number)] += add; }
    void ReceiveReward() { rewardGet_ = true; }
    MonsterData* GetDefeatTarget(int num) const;
    List<uint8_t> GetSendByteData() const;  // what friends read

    void ResetData();
    void NewGame() override { ResetData(); }
    void SerializeExtra(OutputStream& out) const override;
    void DeserializeExtra(InputStream& in) override;

  private:
    Ints defeateCount_;
    bool rewardGet_ = false;
};

}  // namespace game
