/*
 * Converts between milliseconds and separate time fields and writes durations as texts. Both
 * structs normalize by a round trip: the fields become one number, and the number becomes fields
 * again. Calendar does this through TimeUtil, which takes the zone from the shared chosenZone at
 * each call, so a new zone changes which point in time existing Calendar fields stand for.
 * TimeUtil raises times below 0 to 0 before it splits them into fields.
 */
#include "base/time_util.h"

#include <algorithm>
#include <array>

#include <fmt/format.h>

#include "base/clock.h"
#include "base/clock_time.h"
#include "base/hooks.h"
#include "base/string_util.h"

namespace morvo {

void TimeElements::Set(int64_t millis) {
    // Only the days have no upper limit: 90061001 gives 1 day, 1 hour, 1 minute, 1 second and 1
    // millisecond.
    days = int(millis / 86400000);
    hour = int(millis / 3600000 % 24);
    minute = int(millis / 60000 % 60);
    second = int(millis / 1000 % 60);
    millisecond = int(millis % 1000);
}

int64_t TimeElements::GetTime() const {
    // The 64-bit factor widens the whole sum; in int, the milliseconds of 25 days would already
    // overflow.
    return (days * int64_t(86400) + hour * 3600 + minute * 60 + second) * 1000 + millisecond;
}

void TimeElements::Set(int d, int h, int m, int s, int ms) {
    days = d, hour = h, minute = m, second = s, millisecond = ms;
    Normalize();
}

Calendar::Calendar(const JCalendar& from)
    : year(from.Get(JCalendar::YEAR)),
      month(from.Get(JCalendar::MONTH) + 1),
      day(from.Get(JCalendar::DATE)),
      hour(from.Get(JCalendar::HOUR_OF_DAY)),
      minute(from.Get(JCalendar::MINUTE)),
      second(from.Get(JCalendar::SECOND)),
      millisecond(from.Get(JCalendar::MILLISECOND)),
      deyOfWeek(from.Get(JCalendar::DAY_OF_WEEK) - 1) {}

// The way back from the point in time also computes deyOfWeek anew.
void Calendar::Set(int y, int mon, int d, int h, int m, int s, int ms) {
    *this = TimeUtil::GetCalendar(TimeUtil::GetCalendarTime(y, mon, d, h, m, s, ms));
}

void Calendar::SetDeyOfWeek(int dayOfWeek) {
    // Adding 7 keeps the difference from going negative: from Wednesday (3) to Monday (1) it is 5
    // days. deyOfWeek must fit the date, so call Normalize first if a field was changed.
    day += (dayOfWeek + 7 - deyOfWeek) % 7;
    Normalize();
}

int64_t Calendar::GetTime() const {
    return TimeUtil::GetCalendarTime(year, month, day, hour, minute, second, millisecond);
}

namespace {

constexpr const char* kUnits[] = {"<0>日", "<0>時間", "<0>分", "<0>秒"};

std::string Translate(const char* text, const std::string& number) {
    // Translates before the number goes in, so the text with <0> is what gets looked up, and a
    // translation can place the number freely.
    return StringUtil::Replace(Hooks::translate(text), List<std::string>{number});
}

}  // namespace

int64_t TimeUtil::GetTimeMillis() { return ClockTime::GetTime() + TimeOffset; }
double TimeUtil::GetTimeMillisF() { return double(Clock::WallMs() + TimeOffset); }

static std::optional<JTimeZone> chosenZone;
JTimeZone TimeUtil::TimeZone() { return chosenZone.value_or(JTimeZone::GetDefault()); }
void TimeUtil::SetTimeZone(std::optional<JTimeZone> zone) { chosenZone = std::move(zone); }

TimeElements TimeUtil::GetTimeElements(int64_t time) {
    return TimeElements(std::max<int64_t>(time, 0));
}
Calendar TimeUtil::GetCalendar() { return GetCalendar(GetTimeMillis()); }
Calendar TimeUtil::GetCalendar(int64_t time) {
    return Calendar(JCalendar(JDate(std::max<int64_t>(time, 0)), TimeZone()));
}

std::string TimeUtil::GetTimeDigital(int64_t time, bool hour, bool minute) {
    TimeElements t(std::max<int64_t>(time, 0));
    if (t.days > 0) return fmt::format("{}d {:02}:{:02}:{:02}", t.days, t.hour, t.minute, t.second);
    // The flags only keep a unit that is 0; a larger value shows by itself: 3725000 gives
    // "1:02:05" with both flags off.
    if (t.hour > 0 || hour) return fmt::format("{}:{:02}:{:02}", t.hour, t.minute, t.second);
    if (t.minute > 0 || minute) return fmt::format("{}:{:02}", t.minute, t.second);
    return fmt::format("{:02}", t.second);
}

std::string TimeUtil::GetTimeText(int64_t time, bool digital) {
    TimeElements t(std::max<int64_t>(time, 0));
    if (digital)
        return (t.days > 0 ? fmt::format("{}d ", t.days) : "") +
               fmt::format("{:02}:{:02}:{:02}", t.hour, t.minute, t.second);
    constexpr const char* rest[] = {"", "と<0>時間", "と<0>分", "と<0>秒"};
    std::array<int, 4> values = {t.days, t.hour, t.minute, t.second};
    // Takes the first unit above 0 and only its direct neighbour: 1 day and 5 minutes give just
    // the day. Seconds are left to the last line, so 0 still gives a text.
    for (size_t i = 0; i < 3; i++) {
        if (values[i] == 0) continue;
        std::string text = Translate(kUnits[i], fmt::to_string(values[i]));
        return values[i + 1] == 0 ? text
                                  : text + Translate(rest[i + 1], fmt::to_string(values[i + 1]));
    }
    return Translate(kUnits[3], fmt::to_string(t.second));
}

std::string TimeUtil::GetTimeTextUnit(int64_t time, bool useDay, int unitMax, bool fig, char fill) {
    constexpr std::array<int64_t, 4> sizes = {86400, 3600, 60, 1};
    int64_t seconds = std::max<int64_t>(time, 0) / 1000;
    size_t top = useDay ? 0 : 1, first = top;
    while (first < 3 && seconds < sizes[first]) first++;
    // The last visible unit is rounded up. This can also raise the unit before it.
    size_t last = std::min<size_t>(first + size_t(std::max(unitMax, 1)) - 1, 3);
    seconds = (seconds + sizes[last] - 1) / sizes[last] * sizes[last];
    // The rounded value can at most reach the next larger unit exactly, so one step back is
    // enough: with unitMax 1, 3599 seconds become 3600 and show as 1 hour, not as 60 minutes.
    if (first > top && seconds >= sizes[first - 1]) first--;

    std::string text;
    int shown = 0;
    for (size_t i = first; i < 4 && shown < unitMax; i++) {
        int64_t value = seconds / sizes[i];
        seconds %= sizes[i];
        // A 0 appears with fig after the first unit, or as seconds if nothing was shown yet, so a
        // duration of 0 still gives a text if unitMax is at least 1.
        if (value == 0 && !(fig && shown > 0) && !(i == 3 && shown == 0)) continue;
        std::string number = fmt::to_string(value);
        if (fig && shown > 0) number = StringUtil::FormatString(number, 2, char32_t(fill));
        if (shown++ > 0 && !Hooks::japanese()) text += ' ';
        text += Translate(kUnits[i], number);
    }
    return text;
}

int64_t TimeUtil::GetCalendarTime(int year, int month, int day, int hour, int minute, int second,
                                  int ms) {
    JCalendar calendar(JDate(GetTimeMillis()), TimeZone());
    calendar.Set(year, month - 1, day, hour, minute, second);
    // The calendar starts from the present time and the Set above takes no milliseconds, so they
    // need their own call.
    calendar.Set(JCalendar::MILLISECOND, ms);
    return calendar.GetTimeInMillis();
}

}  // namespace morvo
