#pragma once
#include <cstdint>
#include <vector>

#include "game/ecs/system.h"

namespace game {
struct CampaignData;

// Hunts that last some days and follow each other, the same for everybody: the player and his
// friends drive off the same monsters, and each gets the prize. The first look at their board
// starts them.
class FriendCampaignSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;

    CampaignData* GetCurrentCampaignData() const;  // null: none
    int64_t GetRestCampaignTime() const;           // in seconds
    bool CheckClear() const;
    bool clearAnnounce() const { return clearAnnounce_; }  // its prize waits

    static bool IsCampaignTargetMonster(int monsterId);
    static void AddDefeat(int monsterId, int count);
    static int GetDefeatForMonsterId(int monsterId);
    // Of all friends together, for each line of what the campaign asks for.
    static std::vector<int> GetFriendToatlDefeat(const CampaignData& campaign);

  private:
    void SetEventData();
    void Enter(CampaignData& campaign, int startDay);
    static CampaignData* Running();  // null before the first look at the board, too

    int eventId_ = -1, startDay_ = 0, endDay_ = 0;
    int loopCounter_ = 0;
    bool clearAnnounce_ = false;
};

}  // namespace game
