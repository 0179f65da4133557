#pragma once
#include <vector>

#include "game/ecs/system.h"

namespace game {
struct TrophyData;

// Trophies: which ones the player knows and has won. A banner shows each new one. Prizes wait in
// the trophy screen; no trophies are given before the player has opened it for the first time.
class TrophySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Execute();  // in each update of the town
    void CheckTrophyState(bool announce);
    void Draw(morvo::Graphics& g) override;

    bool Shows() const;                                       // the banner of a new trophy
    int ReceivableCount() const { return receivableCount_; }  // prizes that wait
    static int CountCompletedTrophies();

    // Gives diamonds, and for some trophies a thing; it arrives by post if there is no room for it.
    // With `message` a screen shows it.
    bool ReceiveReward(TrophyData& trophy, bool message);
    bool ReceiveAllRewards();  // false: there was none

  private:
    enum Step { SLIDE_IN, GET, SLIDE_OUT };
    static constexpr int kLength[] = {30, 80, 30};

    void UpdateTrophyGet();

    std::vector<const TrophyData*> won_;  // the banner shows the first one
    int step_ = SLIDE_IN, frame_ = 0;
    int receivableCount_ = 0;
};

}  // namespace game
