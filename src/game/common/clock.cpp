/*
 * Keeps two separate clocks and formats durations. Real time comes from ClockTime, and −1 for an
 * unknown time is passed on through seconds and day numbers. The realm's time is a saved count of
 * seconds within the day; ProgressTime moves it, carries full days over into months and years, and
 * tells the world about the changes. Hours, time zones and seasons are derived from the saved
 * values at each call.
 */
#include "game/common/clock.h"

#include <algorithm>

#include "base/calendar.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/view/library_texts.h"
#include "language/language.h"

namespace game::AppData {

int64_t GetTimeMillis() {
    int64_t time = ClockTime::GetTime();
    // An unknown time must be returned before the shift of the developer menu is added, or −1
    // could no longer be recognised. A year counts as 365 days here.
    if (!Config::DEBUG || time == -1) return time;
    const State& s = Get();
    return time + 1000 * (int64_t(s.debugRealTimeChangeYears) * 31536000 +
                          int64_t(s.debugRealTimeChangeDays) * kDaySeconds +
                          s.debugRealTimeChangeHours * 3600 + s.debugRealTimeChangeMinutes * 60);
}
int64_t GetTimeSeconds() {
    int64_t time = GetTimeMillis();
    // Without the test, −1 / 1000 would give 0, which looks like a real time.
    return time == -1 ? -1 : time / 1000;
}
int GetDayNumber() {
    int64_t time = GetTimeSeconds();
    // Day 0 begins at midnight at UTC+9, so the number changes at that hour in every country. A
    // time 90000 seconds after kBaseTime gives day 1.
    return time == -1 ? -1 : int((time - kBaseTime) / kDaySeconds);
}
int64_t GetDateForDayNumber(int day) {
    return day == -1 ? -1 : kBaseTime + int64_t(day) * kDaySeconds;
}

static int RealTime(JCalendar::Field field) { return JCalendar(GetTimeMillis()).Get(field); }
int GetRealYear() { return RealTime(JCalendar::YEAR); }
// The calendar counts months from 0.
int GetRealMonth() { return RealTime(JCalendar::MONTH) + 1; }
int GetRealDay() { return RealTime(JCalendar::DATE); }
int GetRealDay(int64_t timeMillis) { return JCalendar(timeMillis).Get(JCalendar::DATE); }
int GetRealDayOfWeek() { return RealTime(JCalendar::DAY_OF_WEEK); }
int GetRealHour() { return RealTime(JCalendar::HOUR_OF_DAY); }
int GetRealMinute() { return RealTime(JCalendar::MINUTE); }

int GetTimeOfDay() { return Saved(SAVEI_TIME); }
int GetHour() { return GetTimeOfDay() / 3600; }
// For 30000 seconds: 500 minutes, of which 20 are left after full hours, so it is 8:20.
int GetMinute() { return GetTimeOfDay() / 60 % 60; }

// `to` itself is excluded. From 20 to 7 includes 23 and 6 but not 7. If both are equal, every hour
// fits.
bool IsHourBetween(int from, int to) {
    int hour = GetHour();
    return from < to ? from <= hour && hour < to : hour >= from || hour < to;
}

// Midnight lies at both ends of the day, from 21 to 5, so it is tested first. Each later test
// relies on the earlier ones having failed.
int GetTimeZone() {
    int hour = GetHour();
    return hour < HOUR_EARLY_MORNING || hour >= HOUR_MIDNIGHT ? TIME_ZONE_MIDNIGHT
           : hour < HOUR_MORNING                              ? TIME_ZONE_EARLY_MORNING
           : hour < HOUR_DAYTIME                              ? TIME_ZONE_MORNING
           : hour < HOUR_EVENING                              ? TIME_ZONE_DAYTIME
           : hour < HOUR_NIGHT                                ? TIME_ZONE_EVENING
                                                              : TIME_ZONE_NIGHT;
}

// This is not the same as TIME_ZONE_NIGHT: it starts at 20, an hour later, and lasts through the
// hour from 6 to 7.
bool IsNight() { return IsHourBetween(HOUR_NIGHT + 1, HOUR_MORNING); }
bool IsDaylight() { return !IsNight(); }

// Time after midnight passes five times as fast.
int GetAddTimeRate() { return GetTimeZone() == TIME_ZONE_MIDNIGHT ? 500 : 100; }
// Usually 100 × 14 / 100 = 14 seconds, after midnight 70. At least 1, so that the clock can't
// stand still.
int GetAddTime() { return std::max(GetAddTimeRate() * FRAME_TIME / 100, 1); }

void ProgressTime(World& world, int seconds) {
    constexpr int kHour = 3600;
    int& time = Saved(SAVEI_TIME);
    int old = time;
    time += seconds;
    // Each full day is one month. From 86000, a step of 500 gives 86500, so the time becomes 100
    // and the month moves on.
    while (time >= kDaySeconds) {
        time -= kDaySeconds;
        int& month = Saved(SAVEI_MONTH);
        int oldMonth = month++;
        if (month > 11) {
            // The year changes before the event is sent, so its receivers already see the new year
            // along with month 0.
            AddYear(1);
            month = 0;
        }
        world.Send(EventType::ChangeMonth, oldMonth, month);
    }
    int oldMinute = old / 60 % 60, minute = time / 60 % 60, oldHour = old / kHour,
        hour = time / kHour;
    // Only the halves of the hour before and after are compared. A step must be shorter than 30
    // minutes, or a change can be missed: exactly one hour ends in the same half.
    if (oldMinute / 30 != minute / 30) world.Send(EventType::Every30Minutes, oldMinute, minute);
    if (oldHour != hour) world.Send(EventType::ChangeHour, oldHour, hour);
}

int GetMonth() { return Saved(SAVEI_MONTH); }
// Months count from 0, so these are 3, 7 and 11: April, August and December.
bool IsFullMoon() { return GetMonth() % 4 == 3; }
int GetSeason() { return GetSeason(GetMonth() + 1); }
// Takes 1 to 12. March gives 3 / 3 − 1 = 0, spring; November gives 2, autumn.
int GetSeason(int month) { return month < 3 || month > 11 ? SEASON_WINTER : month / 3 - 1; }
// Compares with a season saved separately, not with the one that GetSeason derives from the month.
bool IsSeason(int season) { return Saved(SAVEI_SEASON) == season; }
int GetYear() { return Saved(SYSSAVEI_YEAR); }
void AddYear(int n) { Saved(SYSSAVEI_YEAR) += n; }
void SubYear(int n) { Saved(SYSSAVEI_YEAR) = std::max(GetYear() - n, 0); }

std::string GetFormattedPlayTime() {
    return Lib::TimeToString(Saved(SYSSAVEL_PLAY_TIME_MILLIS) / 1000);
}

// 3725 seconds with signs, added zeros and `trimZero` 0 give "01:02:05". 65 seconds with
// `trimZero` 1 and no added zeros give "1:05".
std::string FormatDateTime(int64_t seconds, int trimZero, bool drawKanji, bool appendZero,
                           bool removeSec) {
    auto mark = [&](const char* word, const char* sign) {
        if (!drawKanji) return std::string(sign);
        return Language::LT(word) + (Language::Japanese() ? "" : " ");
    };
    std::string text;
    if (seconds >= 3600) {
        if (seconds < 36000 && appendZero) text += "0";
        text += std::to_string(seconds / 3600) + mark("時間", ":");
    } else if (trimZero < 1) {
        text += "00" + mark("時間", ":");
    }
    if (seconds >= 60) {
        int64_t minutes = seconds % 3600 / 60;
        if (minutes < 10 && appendZero) text += "0";
        text += std::to_string(minutes) + mark("分", ":");
    } else if (trimZero <= 1) {
        text += "00" + mark("分", ":");
    }
    // Seconds appear despite `removeSec` if nothing else would: 45 seconds with `trimZero` 2 give
    // "45".
    if (!removeSec || text.empty()) text += fmt::format("{:02}", seconds % 60) + mark("秒", "");
    // Removes the separator left at the end, as in "01:02:" without seconds. Japanese unit words
    // end in neither character and stay.
    if (text.ends_with(':') || text.ends_with(' ')) text.pop_back();
    return text;
}

}  // namespace game::AppData
