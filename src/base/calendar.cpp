/*
 * Turns a count of milliseconds since 1970 into calendar fields and back. Get and Set add the
 * zone's offset to work in local time, and Set subtracts it again before it stores millis_. Set
 * moves the time by the difference between the wanted value and the one that Get returns. That is
 * why values outside of a field's range carry over into the other fields, and why Add can be built
 * from Get and Set.
 */
#include "base/calendar.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include <fmt/format.h>

#include "base/clock.h"

namespace morvo {
namespace {

using namespace std::chrono;
using LocalTime = sys_time<milliseconds>;  // in the zone of the calendar

// Keeps the time of day, and the day where the new month has it: 31 January plus 1 month is 28 or
// 29 February.
LocalTime AddMonths(LocalTime time, int count) {
    auto day = floor<days>(time);
    year_month_day date = day;
    year_month_day moved = date + months(count);
    if (!moved.ok()) moved = moved.year() / moved.month() / last;
    return sys_days(moved) + (time - day);
}

}  // namespace

JDate::JDate() : date_(Clock::WallMs()) {}

void JCalendar::Clear() {
    auto begin = sys_days(year(1) / January / 1);
    millis_ = duration_cast<milliseconds>(begin.time_since_epoch()).count() - zone_.UtcOffset();
}

int JCalendar::Get(Field field) const {
    LocalTime time{milliseconds(millis_ + zone_.UtcOffset())};
    // floor rounds down before 1970 too: −1 ms is 23:59:59.999 on 31 December 1969, not a moment
    // of 1 January.
    auto day = floor<days>(time);
    year_month_day date = day;
    hh_mm_ss clock(time - day);
    int hour = int(clock.hours().count());
    switch (field) {
        case YEAR:
            return int(date.year());
        case MONTH:
            return int(unsigned(date.month())) - 1;
        case DATE:
            return int(unsigned(date.day()));
        case DAY_OF_YEAR:
            return int((day - sys_days(date.year() / January / 1)).count()) + 1;
        case DAY_OF_WEEK:
            return int(weekday(day).c_encoding()) + 1;
        case AM_PM:
            return hour / 12;
        case HOUR:
            return hour % 12;
        case HOUR_OF_DAY:
            return hour;
        case MINUTE:
            return int(clock.minutes().count());
        case SECOND:
            return int(clock.seconds().count());
        case MILLISECOND:
            return int(clock.subseconds().count());
    }
    throw std::logic_error("a calendar has no such field");
}

std::string JCalendar::ToString(std::string_view pattern) const {
    constexpr struct {
        std::string_view letters;
        Field field;
        // Is added before printing, because Get counts months from 0.
        int first = 0;
    } kFields[] = {{"yyyy", YEAR},      {"MM", MONTH, 1}, {"dd", DATE},
                   {"HH", HOUR_OF_DAY}, {"mm", MINUTE},   {"ss", SECOND}};
    std::string text;
    while (!pattern.empty()) {
        auto found = std::ranges::find_if(
            kFields, [&](const auto& field) { return pattern.starts_with(field.letters); });
        bool isField = found != std::end(kFields);
        text += isField ? fmt::format("{:02}", Get(found->field) + found->first)
                        : std::string(1, pattern[0]);
        pattern.remove_prefix(isField ? found->letters.size() : 1);
    }
    return text;
}

void JCalendar::Set(Field field, int value) {
    // Get throws for an unknown field, so the switch needs no default. On 15 March, DATE 0 gives
    // the step −15, which leads to the last day of February.
    int step = value - Get(field);
    LocalTime time{milliseconds(millis_ + zone_.UtcOffset())};
    switch (field) {
        case YEAR:
            time = AddMonths(time, step * 12);
            break;
        case MONTH:
            time = AddMonths(time, step);
            break;
        case DATE:
        case DAY_OF_YEAR:
        case DAY_OF_WEEK:
            time += days(step);
            break;
        case AM_PM:
            time += hours(12) * step;
            break;
        // Both hour fields move by the same difference: at 15:00 HOUR is 3, so setting it to 5
        // gives 17:00.
        case HOUR:
        case HOUR_OF_DAY:
            time += hours(step);
            break;
        case MINUTE:
            time += minutes(step);
            break;
        case SECOND:
            time += seconds(step);
            break;
        case MILLISECOND:
            time += milliseconds(step);
            break;
    }
    millis_ = time.time_since_epoch().count() - zone_.UtcOffset();
}

// The date goes last, because a change of the month can change the day: from 31 January 2023,
// month 1 leads to 28 February, and date 10 then steps back 18 days.
void JCalendar::Set(int year, int month, int date) {
    Set(YEAR, year);
    Set(MONTH, month);
    Set(DATE, date);
}

void JCalendar::Set(int year, int month, int date, int hourOfDay, int minute, int second) {
    Set(year, month, date);
    Set(HOUR_OF_DAY, hourOfDay);
    Set(MINUTE, minute);
    Set(SECOND, second);
}

}  // namespace morvo
