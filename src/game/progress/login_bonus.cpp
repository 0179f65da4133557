/*
 * Counts the days on which the player logs in and hands out what they earn. CheckLoginBonus asks
 * CheckLoginDaily first and stops unless a new day has begun. UpdateLoginDaily then records the
 * time, so a second call on the same day does nothing.
 */
#include "game/progress/login_bonus.h"

#include <algorithm>
#include <string>

#include "base/calendar.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/event_data.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"

namespace game::AppData {
namespace {

bool IsSameDay(int64_t a, int64_t b) {
    JCalendar first(a * 1000), second(b * 1000);
    return first.Get(JCalendar::YEAR) == second.Get(JCalendar::YEAR) &&
           first.Get(JCalendar::DAY_OF_YEAR) == second.Get(JCalendar::DAY_OF_YEAR);
}

}  // namespace

// A day does not count again if the clock was set back, but the next day does.
bool CheckLoginDaily() {
    int64_t& last = Saved(SYSSAVEL_LAST_LOGIN_DATE);
    int64_t now = GetTimeSeconds();
    // The reference writes to the save: with last at 500 and now at 400, last drops to 400 and the
    // result is false.
    last = std::min(last, now);
    return last < now && !IsSameDay(last, now);
}

void UpdateLoginDaily() {
    Saved(SYSSAVEL_LAST_LOGIN_DATE) = GetTimeSeconds();
    Saved(SYSSAVEL_LOGIN_DAILY_COUNT)++;
}

void CheckLoginBonus() {
    if (!CheckLoginDaily()) return;
    UpdateLoginDaily();
    int64_t days = Saved(SYSSAVEL_LOGIN_DAILY_COUNT);
    if (days > 1) ExecEvent(EVENT_LOGIN_ANNOUNCE, nullptr, std::to_string(days));
    // Without this flag the day count for free turns stands still.
    if (!CheckStartFlag(SlotHouse)) return;
    int& since = Saved(SAVEI_SLOT_LOGIN_DAY_COUNT);
    if (++since < Define::SLOT_ADD_LOGIN_COUNT) return;
    since = 0;
    Saved(SAVEI_SLOT_STOCK_COUNT)++;
}

}  // namespace game::AppData
