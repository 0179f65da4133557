#pragma once
#include <vector>

#include "game/ecs/system.h"

namespace game {
struct TrophyData;

// Trophies: which of them the player knows of and which he has won. Each new one passes by on a
// banner; its prize waits in the hall of trophies, whose first visit starts all this.
class TrophySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Execute();  // with every update of the town
    void CheckTrophyState(bool announce);
    void Draw(morvo::Graphics& g) override;

    int ReceivableCount() const { return receivableCount_; }  // prizes that wait
    static int CountCompletedTrophies();

    // Diamonds, and perhaps a thing, which comes by post where it has no room. `message` shows it.
    bool ReceiveReward(TrophyData& trophy, bool message);
    bool ReceiveAllRewards();  // false: there is none

  private:
    enum Step { SLIDE_IN, GET, SLIDE_OUT };
    static constexpr int kLength[] = {30, 80, 30};

    bool Shows() const;
    void UpdateTrophyGet();

    std::vector<const TrophyData*> won_;  // the first one is on the banner
    int step_ = SLIDE_IN, frame_ = 0;
    int receivableCount_ = 0;
};

}  // namespace game
