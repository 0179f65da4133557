#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/compat_plugin.h"

namespace morvo {

// A point in time in milliseconds since 1970.
class JDate {
  public:
    using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;
    static const JDate UNIX_TIME;  // the start of the count

    JDate();  // now
    explicit constexpr JDate(int64_t date) : date_(date) {}
    explicit JDate(DateTime date) : date_(date.time_since_epoch().count()) {}

    int64_t GetTime() const { return date_; }
    void SetTime(int64_t time) { date_ = time; }
    void SetTime(DateTime time) { *this = JDate(time); }
    DateTime GetDateTime() const { return DateTime(std::chrono::milliseconds(date_)); }
    JDate Clone() const { return *this; }
    bool operator==(const JDate&) const = default;

  private:
    int64_t date_;
};
inline constexpr JDate JDate::UNIX_TIME{0};

// A time zone without daylight saving time.
class JTimeZone {
  public:
    explicit JTimeZone(const std::string& id) : JTimeZone(id, CompatPlugin::GetUtcOffset(id)) {}
    static JTimeZone GetDefault() {  // of this machine
        return {CompatPlugin::GetDefaultTimeZone(), CompatPlugin::GetUtcOffset()};
    }
    static JTimeZone GetTimeZone(const std::string& id) { return JTimeZone(id); }

    const std::string& GetID() const { return id_; }
    const std::string& ToString() const { return id_; }
    int64_t UtcOffset() const { return utcOffset_; }    // in milliseconds; positive in the east
    JTimeZone Clone() const { return JTimeZone(id_); }  // reads the offset again
    bool operator==(const JTimeZone&) const = default;

  private:
    friend class JCalendar;
    JTimeZone(std::string id, int64_t offset) : id_(std::move(id)), utcOffset_(offset) {}

    std::string id_;
    int64_t utcOffset_;
};

// A point in time as year, month, day and time, in a zone without daylight saving time. Values
// outside of a field's range change the other fields: day 0 is the last day of the month before. If
// the new month is too short for the day, the result is its last day.
class JCalendar {
  public:
    enum Field {
        YEAR = 1,
        MONTH = 2,  // starts with 0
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
    enum { AM, PM };

    explicit JCalendar(int64_t millis, int64_t utcOffset = CompatPlugin::GetUtcOffset())
        : millis_(millis), zone_(CompatPlugin::GetDefaultTimeZone(), utcOffset) {}
    JCalendar(JDate date, JTimeZone zone) : millis_(date.GetTime()), zone_(std::move(zone)) {}
    static JCalendar GetInstance() { return JCalendar(JDate().GetTime()); }  // now
    static JCalendar GetInstance(const JTimeZone& zone) { return JCalendar(JDate(), zone); }

    int Get(Field field) const;
    void Set(Field field, int value);
    void Set(int year, int month, int date);
    void Set(int year, int month, int date, int hourOfDay, int minute, int second = 0);
    void Add(Field field, int value) { Set(field, Get(field) + value); }

    // Replaces yyyy, MM, dd, HH, mm and ss. All other characters are copied.
    std::string ToString(std::string_view pattern) const;

    int64_t GetTimeInMillis() const { return millis_; }
    void SetTimeInMillis(int64_t millis) { millis_ = millis; }
    JDate GetTime() const { return JDate(millis_); }
    void SetTime(JDate date) { millis_ = date.GetTime(); }
    const JTimeZone& GetTimeZone() const { return zone_; }
    void SetTimeZone(const JTimeZone& zone) { zone_ = zone; }
    void Clear();  // the first moment of year 1
    bool After(const JCalendar& other) const { return millis_ > other.millis_; }
    bool Before(const JCalendar& other) const { return millis_ < other.millis_; }
    bool operator==(const JCalendar& other) const { return millis_ == other.millis_; }

  private:
    int64_t millis_;
    JTimeZone zone_;
};

}  // namespace morvo
