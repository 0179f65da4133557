/*
 * Holds a mission's fixed columns and the state of its current round. StartMission and
 * CloseMission both draw a new goal and reward and reset the progress; they differ only in whether
 * the mission is then open. Callers report progress through AddNowValue or SetNowValue and call
 * Complete themselves, as reaching the goal does not do so.
 */
#pragma once
#include <cstdint>

#include "game/data/base_data.h"

namespace game {

struct MissionData : BaseData {
    enum CondType : int {
        TYPE_MONSTAER_DEFEAT,
        TYPE_FRIEND_CONQUEST,
        TYPE_CONQUEST_DUNGEON,
        TYPE_TOURIST,
        TYPE_MATERIAL_GET,
        TYPE_ITEM_GET,
    };

    // Columns
    std::string name;
    Ints2 challengeScr;
    int condType = 0, condTarget = 0, condValueMin = 0, condValueMax = 0, rewardId = 0,
        rewardValueMin = 0, rewardValueMax = 0;

    bool IsOpen() const { return open_; }
    bool IsComplete() const { return complete_; }
    int clearBorder() const { return clearBorder_; }
    int rewardAmount() const { return rewardAmount_; }
    int nowValue() const { return nowValue_; }
    int clearCount() const { return clearCount_; }
    std::string GetMissionTitle() const;

    void StartMission() { Draw(true); }
    void CloseMission() { Draw(false); }
    int LotClearValue() const;
    int LotRewardAmount() const;
    // The sum is made in 64 bits, so a huge gain is cut to the goal in SetNowValue instead of
    // overflowing first.
    void AddNowValue(int64_t add) { SetNowValue(nowValue_ + add); }
    void SetNowValue(int64_t value);
    void Complete();

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        // The order of these fields is the save format; reordering them would misread existing
        // saves.
        io(complete_, clearBorder_, rewardAmount_, nowValue_, open_, clearCount_);
    }

  private:
    void Draw(bool open);
    bool open_ = false, complete_ = false;
    int clearBorder_ = 0, rewardAmount_ = 0, nowValue_ = 0, clearCount_ = 0;
};

}  // namespace game
