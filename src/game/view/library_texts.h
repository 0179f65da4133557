#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/text.h"
#include "game/game.h"

// Formats for durations, dates and numbers.
namespace game::Lib {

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
