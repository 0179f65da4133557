#pragma once

// Units of time in the game. The world has 20 updates per second. A day in the realm has 86400
// seconds of game time.
namespace game::Lib {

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

}  // namespace game::Lib
