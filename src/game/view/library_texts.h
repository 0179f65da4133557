#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/text.h"
#include "game/game.h"

// Units of time in the game, and formats for durations, dates and numbers.
namespace game::Lib {

// The world has 20 updates per second. A day in the realm has 86400 seconds of game time.
constexpr int SecToFrame(int seconds) { return seconds * 20; }
constexpr int ConvertFrameToTime(int frames) { return frames * 14; }
constexpr int ConvertYearToHour(int years) { return years * 288; }
constexpr int ConvertMonthToHour(int months) { return months * 24; }
constexpr int ConvertMonthToTime(int months) { return months * 86400; }
constexpr int ConvertHourToTime(int hours) { return hours * 3600; }
constexpr int ConvertHourToMillis(int hours) { return hours * 3600000; }
constexpr int ConvertMinuteToTime(int minutes) { return minutes * 60; }
constexpr int ConvertTimeToHour(int time) { return time / 3600; }
constexpr int ConvertTimeToMinute(int time) { return time / 60; }

std::string TimeToString(int64_t seconds);     // "01:02:05"
std::string SecondsToString(int64_t seconds);  // "1d 2h 5s", "1日2時間5秒"
inline std::string MilliSecondsToString(int64_t ms) { return SecondsToString(ms / 1000); }
// In the time zone of the player. The pattern is that of JCalendar::ToString.
std::string FormatDateString(int64_t ms, std::string_view pattern);

// An amount of money in the player's language. "円" can become dollars; "万" is the unit of the
// game itself.
std::string YEN(std::string_view unit, int64_t value, bool comma = true);
inline std::string YEN(int64_t value, bool comma = true) { return YEN("万", value, comma); }

std::string NumToPic(int value, std::string_view picHeader);  // digits as pictographs
std::string ConvertToPointNumberStr(int64_t hundredths);      // 42: "0.42"
std::string GetRightAlingNumString(int number, int columns);
int Digit(int value);
inline bool IsSimpleChara(char32_t character) { return IsHalfWidth(character); }
inline int GetStringLength(std::string_view text) { return CountColumns(text); }

}  // namespace game::Lib
