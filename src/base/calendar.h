#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/compat_plugin.h"

namespace morvo {

// A moment as year, month, day and time of day in a zone without summer time. Setting a field moves
// the moment, so that values outside of a field's range roll over: day 0 is the last day of the
// month before. A month that is too short for the day takes its last one.
class JCalendar {
  public:
    enum Field {
        YEAR = 1,
        MONTH = 2,  // from 0
        DATE = 5,
        DAY_OF_MONTH = 5,
        DAY_OF_YEAR = 6,
        DAY_OF_WEEK = 7,  // 1: Sunday
        AM_PM = 9,
        HOUR = 10,  // 0 to 11
        HOUR_OF_DAY = 11,
        MINUTE = 12,
        SECOND = 13,
        MILLISECOND = 14,
    };
    enum { SUNDAY = 1, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY };
    enum {
        JANUARY,
        FEBRUARY,
        MARCH,
        APRIL,
        MAY,
        JUNE,
        JULY,
        AUGUST,
        SEPTEMBER,
        OCTOBER,
        NOVEMBER,
        DECEMBER
    };

    explicit JCalendar(int64_t millis, int64_t utcOffset = CompatPlugin::GetUtcOffset())
        : millis_(millis), utcOffset_(utcOffset) {}
    static JCalendar GetInstance();  // now

    int Get(Field field) const;
    void Set(Field field, int value);
    void Set(int year, int month, int date);
    void Set(int year, int month, int date, int hourOfDay, int minute, int second = 0);
    void Add(Field field, int value) { Set(field, Get(field) + value); }

    // Fills in yyyy, MM, dd, HH, mm and ss, and copies all else.
    std::string ToString(std::string_view pattern) const;

    int64_t GetTimeInMillis() const { return millis_; }
    void SetTimeInMillis(int64_t millis) { millis_ = millis; }
    bool After(const JCalendar& other) const { return millis_ > other.millis_; }
    bool Before(const JCalendar& other) const { return millis_ < other.millis_; }
    bool operator==(const JCalendar& other) const { return millis_ == other.millis_; }

  private:
    int64_t millis_, utcOffset_;
};

}  // namespace morvo
