#pragma once
#include <string>

#include "game/data/mission_data.h"
#include "game/ecs/system.h"

namespace game {

// The missions of the day. Each real day brings new ones. The player chooses one of them, and only
// that one makes progress. Its prize waits at the board, and is given at the end of the day.
class MissionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using enum MissionData::CondType;

    void Init(World& world) override;
    void Update(int frameCount) override;

    static int challengingMissionDataId();         // −1: none was chosen
    static MissionData* challengingMissionData();  // null: none was chosen
    static bool isChallenging() { return challengingMissionData(); }
    static bool IsChallengingMission(int dataId);
    // Tells that something was done that a mission may ask for. A target of −1 means nothing in
    // particular.
    static void CheckAndAddPoint(int type, int64_t add, int target);  // not while a screen is open
    static void AddPoint(int type, int64_t add, int target);          // always

    void Challenge(const MissionData& mission);
    void MissionClearCheck();  // gives prizes that wait at the board

    struct Count {
        int completed = 0, open = 0;
    };
    static Count ToDayMissionCount();

  private:
    void ResultAndStart();
    void DropPopupBar();

    int loopCounter_ = 0;
    std::string late_;  // the day of a failed mission of which the player is not told yet
};

}  // namespace game
