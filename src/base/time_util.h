#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/calendar.h"

namespace morvo {

// Durations and points in time in milliseconds. A negative duration counts as 0.
struct TimeElements {
    int days, hour, minute, second, millisecond;

    explicit TimeElements(int64_t millis) { Set(millis); }
    int64_t GetTime() const;
    void Set(int64_t millis);
    // Values can be too large: 61 seconds become a minute and a second.
    void Set(int days, int hour, int minute, int second, int millisecond);
    void Normalize() { Set(GetTime()); }  // call it after changing a field
};

// A point in time as separate fields, in the zone TimeUtil::TimeZone.
struct Calendar {
    int year, month, day, hour, minute, second, millisecond;  // the month counts from 1
    int deyOfWeek;                                            // 0: Sunday

    explicit Calendar(const JCalendar& from);
    Calendar(int year, int month, int day, int hour, int minute, int second, int millisecond) {
        Set(year, month, day, hour, minute, second, millisecond);
    }
    // If a month has no day 31, the result is a day of the next month.
    void Set(int year, int month, int day, int hour, int minute, int second, int millisecond);
    void Normalize() { Set(year, month, day, hour, minute, second, millisecond); }
    void SetDeyOfWeek(int dayOfWeek);  // today or the next day with this name
    int64_t GetTime() const;
};

namespace TimeUtil {

inline int64_t TimeOffset = 0;  // developers set it to change the game's clock
int64_t GetTimeMillis();        // the game's clock with TimeOffset
double GetTimeMillisF();        // the machine's clock with TimeOffset
// The zone of all local dates below. The default is the zone of the machine.
JTimeZone TimeZone();
void SetTimeZone(std::optional<JTimeZone> zone);

// "1d 01:02:03"; "0:05:09" with hour; "0:09" with minute; "09".
std::string GetTimeDigital(int64_t time, bool hour, bool minute);
// The two largest units in the player's language, or "01:02:03".
std::string GetTimeText(int64_t time, bool digital = false);
// At most `unitMax` units, rounded up. With `fig`, units of 0 are shown between others, and all but
// the first one have two digits, filled with `fill`.
std::string GetTimeTextUnit(int64_t time, bool useDay, int unitMax, bool fig, char fill);

TimeElements GetTimeElements(int64_t time);
Calendar GetCalendar();  // now
Calendar GetCalendar(int64_t time);
// The point in time of a local date. The month starts with 1.
int64_t GetCalendarTime(int year, int month, int day, int hour, int minute, int second, int ms);

}  // namespace TimeUtil

}  // namespace morvo
