#pragma once
#include "game/data/mission_data.h"
#include "game/ecs/system.h"

namespace game {

// The errands of the day. A new real day brings others; the player takes on one of them, and only
// that one makes progress. Its prize waits at the board until the day has passed.
class MissionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using enum MissionData::CondType;

    void Init(World& world) override;
    void Update(int frameCount) override;

    static int challengingMissionDataId();         // −1: none is taken on
    static MissionData* challengingMissionData();  // … null
    static bool isChallenging() { return challengingMissionData(); }
    static bool IsChallengingMission(int dataId);
    // Something was done that an errand may ask for; a target of −1 is nothing in particular.
    static void CheckAndAddPoint(int type, int64_t add, int target);

    void Challenge(const MissionData& mission);
    void MissionClearCheck();  // whoever opens the board gets what he has earned

    struct Count {
        int completed = 0, open = 0;
    };
    static Count ToDayMissionCount();

  private:
    void ResultAndStart();
    void DropPopupBar();

    int loopCounter_ = 0;
};

}  // namespace game
