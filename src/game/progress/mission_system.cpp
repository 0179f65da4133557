/*
 * Runs a board of missions for the current day and follows the chosen mission up to its prize.
 * Update notices that the saved day differs and calls ResultAndStart, which pays finished
 * missions, notes a failed one and opens or closes each mission for the new day. Points reach the
 * chosen mission through AddPoint. The save holds its id, and the popup bar has to be dropped
 * before that id is cleared.
 */
#include "game/progress/mission_system.h"

#include <utility>

#include "base/calendar.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/economy/grant.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/progress/delayed_events.h"
#include "game/progress/event_scripts.h"
#include "game/progress/terms.h"
#include "game/screens/menus/open.h"
#include "game/screens/sub_form.h"
#include "game/view/info_system.h"

namespace game {
using namespace AppData;

int MissionSystem::challengingMissionDataId() { return AppData::Saved(SAVEI_CHALLENGE_MISSION_ID); }
MissionData* MissionSystem::challengingMissionData() {
    int id = challengingMissionDataId();
    return id == -1 ? nullptr : Data::missionData.Find(id);
}
bool MissionSystem::IsChallengingMission(int dataId) {
    return dataId == challengingMissionDataId();
}

void MissionSystem::Init(World& world) {
    loopCounter_ = 0;
    late_.clear();
    if (!challengingMissionData()) return;
    auto& bars = world.system<InfoSystem>();
    bars.AddPopupBar(bars.CreateMissionBar(""));
}

// After loading, the realm runs for some updates before the day is checked.
void MissionSystem::Update(int) {
    constexpr int kFirstLook = 3;
    if (loopCounter_ < kFirstLook) loopCounter_++;
    // The counter stops at 3, so from the third update on the day is compared each time, and a
    // change of day during play is noticed too. ResultAndStart stores the new day, which ends the
    // condition.
    if (loopCounter_ == kFirstLook && GetDayNumber() != AppData::Saved(SAVEI_MISSION_DATE))
        ResultAndStart();
    // The text is kept until no scene runs, and the exchange empties it so that the event starts
    // once.
    if (!late_.empty() && !IsInScene())
        ExecEvent(EVENT_MISSION_FAIURE, nullptr, std::exchange(late_, {}));
}

void MissionSystem::ResultAndStart() {
    MissionClearCheck();  // a prize that still waits at the board is given before the board changes
    // A reference: it still holds the old day for the message below and takes the new one
    // afterwards.
    int& day = AppData::Saved(SAVEI_MISSION_DATE);
    const MissionData* mission = challengingMissionData();
    if (mission && !mission->IsComplete()) {
        JCalendar begin(GetDateForDayNumber(day) * 1000);
        // Months count from 0 here: the fifth of January gives 01, a tab and 05.
        late_ = fmt::format("{:02}\t{:02}", begin.Get(JCalendar::MONTH) + 1,
                            begin.Get(JCalendar::DATE));
        DropPopupBar();
    }
    AppData::Saved(SAVEI_CHALLENGE_MISSION_ID) = -1;
    day = GetDayNumber();
    for (MissionData& offered : Data::missionData)
        CheckTerm(offered.challengeScr, true) ? offered.StartMission() : offered.CloseMission();
}

void MissionSystem::CheckAndAddPoint(int type, int64_t add, int target) {
    const auto* system = Worlds::Instance().Main.findSystem<MissionSystem>();
    if (system && system->enabled()) AddPoint(type, add, target);
}

void MissionSystem::AddPoint(int type, int64_t add, int target) {
    MissionData* mission = challengingMissionData();
    if (!mission || !mission->IsOpen() || mission->IsComplete() || mission->condType != type)
        return;
    // A mission with target −1 accepts all targets; one with target 7 ignores points for 5.
    if (mission->condTarget == -1 || mission->condTarget == target) mission->AddNowValue(add);
}

void MissionSystem::Challenge(const MissionData& mission) {
    AppData::Saved(SAVEI_CHALLENGE_MISSION_ID) = mission.id;
    auto& bars = world_.system<InfoSystem>();
    // The id has changed already, so the old bar is looked up by its type and not by its mission.
    InfoSystem::DropPopupBar(bars.SearchPopupBarTypeOf(PopupBarIds::TypeMission));
    bars.AddPopupBar(bars.CreateMissionBar(""));
}

// Goods without room in any town arrive later by post, so the prize is not lost at the end of the
// day.
void MissionSystem::MissionClearCheck() {
    constexpr int kGoods = 3;  // number of an event message
    for (MissionData& mission : Data::missionData) {
        if (!mission.IsOpen() || mission.IsComplete() || mission.nowValue() < mission.clearBorder())
            continue;
        mission.Complete();
        Push(CreateGetEvent({.kind = GetEventType::Item,
                             .id = mission.rewardId,
                             .num = mission.rewardAmount(),
                             .message = kGoods}));
        // Must come before the id is cleared, because the bar is found through the chosen mission.
        DropPopupBar();
        AppData::Saved(SAVEI_CHALLENGE_MISSION_ID) = -1;
        AppData::Saved(SAVEI_MISSION_TOTAL_CLEAR)++;
    }
}

MissionSystem::Count MissionSystem::ToDayMissionCount() {
    Count count;
    for (const MissionData& mission : Data::missionData) {
        if (!mission.IsOpen()) continue;
        count.open++;
        count.completed += mission.IsComplete();
    }
    return count;
}

void MissionSystem::DropPopupBar() {
    InfoSystem::DropPopupBar(
        world_.system<InfoSystem>().SearchMissionBar(challengingMissionData()));
}

}  // namespace game
