#pragma once
#include <cstdint>
#include <vector>

#include "game/ecs/system.h"

namespace game {
struct CampaignData;

// Monster hunts that last some days. One follows the other, and all players have the same one. The
// player and his friends drive off the same monsters, and each of them gets the prize. The first
// hunt starts when the player opens the board for the first time.
class FriendCampaignSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;

    CampaignData* GetCurrentCampaignData() const;  // null: none
    int64_t GetRestCampaignTime() const;           // in seconds
    bool CheckClear() const;
    bool clearAnnounce() const { return clearAnnounce_; }  // the prize is ready

    static bool IsCampaignTargetMonster(int monsterId);
    static void AddDefeat(int monsterId, int count);
    static int GetDefeatForMonsterId(int monsterId);
    // For each line of the campaign: the number that all friends together have reached.
    static std::vector<int> GetFriendToatlDefeat(const CampaignData& campaign);

  private:
    void SetEventData();
    void Enter(CampaignData& campaign, int startDay);
    static CampaignData* Running();  // null before the board was opened, too

    int eventId_ = -1, startDay_ = 0, endDay_ = 0;
    int loopCounter_ = 0;
    bool clearAnnounce_ = false;
};

}  // namespace game
