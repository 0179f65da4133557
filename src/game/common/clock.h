#pragma once
#include <cstdint>
#include <string>

#include "game/game.h"

// Real time, the time and year of the realm, and texts for them.
namespace game {
class World;
}
namespace game::AppData {

inline constexpr int64_t kBaseTime = 1522508400;  // day 0 of the day count: 1 April 2018 at UTC+9
inline constexpr int kDaySeconds = 86400;
inline constexpr int DAY_SECOND = 300, FRAME_TIME = 14, ONE_MONTH_DAY = 2;

enum TimeZone {
    TIME_ZONE_EARLY_MORNING = 0,
    TIME_ZONE_MORNING,
    TIME_ZONE_DAYTIME,
    TIME_ZONE_EVENING,
    TIME_ZONE_NIGHT,
    TIME_ZONE_MIDNIGHT,
};
enum {
    HOUR_EARLY_MORNING = 6,
    HOUR_MORNING = 7,
    HOUR_DAYTIME = 8,
    HOUR_EVENING = 16,
    HOUR_NIGHT = 19,
    HOUR_MIDNIGHT = 21,
};
enum Season { SEASON_SPRING = 0, SEASON_SUMMER, SEASON_AUTUMN, SEASON_WINTER, SEASON_END };
enum { EVERYDAY = 0, SUNDAY, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY };
inline constexpr const char* SEASON_STRS[4] = {"春", "夏", "秋", "冬"};
inline constexpr const char* WEEK_NAME[8] = {"毎日",   "日曜日", "月曜日", "火曜日",
                                             "水曜日", "木曜日", "金曜日", "土曜日"};

// Real time. −1 if it is not known.
int64_t GetTimeMillis();
int64_t GetTimeSeconds();
int GetDayNumber();
int64_t GetDateForDayNumber(int day);
int GetRealYear();
int GetRealMonth();  // 1 to 12
int GetRealDay();
int GetRealDay(int64_t timeMillis);
int GetRealDayOfWeek();  // SUNDAY to SATURDAY
int GetRealHour();
int GetRealMinute();

// The realm's clock and calendar.
int GetTimeOfDay();  // in seconds
int GetHour();
int GetMinute();
bool IsHourBetween(int from, int to);  // if `from` is later than `to`, the time includes midnight
int GetTimeZone();
bool IsNight();
bool IsDaylight();
int GetAddTimeRate();
int GetAddTime();                              // game seconds in one update of the world
void ProgressTime(World& world, int seconds);  // sends events for a new hour or month
int GetMonth();
bool IsFullMoon();
int GetSeason();
int GetSeason(int month);
bool IsSeason(int season);
int GetYear();
void AddYear(int n);
void SubYear(int n);

std::string GetFormattedPlayTime();
// Formats seconds as hours, minutes and seconds. With `trimZero` 0 it also shows hours that are 0;
// up to 1 also minutes.
std::string FormatDateTime(int64_t seconds, int trimZero, bool drawKanji, bool appendZero,
                           bool removeSec);

}  // namespace game::AppData
