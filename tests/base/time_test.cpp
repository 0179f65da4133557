/*
 * Checks calendars, time zones, the game's clock and the texts made from durations. The expected
 * values are fixed, so tests that depend on the zone of the process first set it with
 * CompatPlugin::Init and go back to UTC at the end, because the setting is shared with the tests
 * that follow. The clock tests likewise end with ClockTime::Destroy, since the next one relies on
 * a time that was never set.
 */
#include <doctest/doctest.h>

#include "base/calendar.h"
#include "base/clock.h"
#include "base/clock_time.h"
#include "base/job.h"
#include "base/runtime.h"
#include "base/time_util.h"

using namespace morvo;

TEST_CASE("values outside of a calendar field's range change the other fields") {
    constexpr int64_t japan = 9 * 3600 * 1000;
    JCalendar epoch(0, japan);
    CHECK(epoch.Get(JCalendar::YEAR) == 1970);
    CHECK(epoch.Get(JCalendar::HOUR_OF_DAY) == 9);
    CHECK(epoch.Get(JCalendar::DAY_OF_WEEK) == JCalendar::THURSDAY);

    // Months count from 0. A new MONTH or YEAR shortens the date to what the month allows: 31
    // January with month 1 becomes 28 February, not 3 March. DATE and HOUR_OF_DAY carry over
    // instead, so date 0 of March is the last day of February.
    struct {
        int year, month, date;
        JCalendar::Field field;
        int value, toYear, toMonth, toDate;
    } cases[] = {
        {2021, 0, 31, JCalendar::MONTH, 1, 2021, 1, 28},
        {2020, 0, 31, JCalendar::MONTH, 1, 2020, 1, 29},
        {2020, 1, 29, JCalendar::YEAR, 2021, 2021, 1, 28},
        {2021, 5, 15, JCalendar::MONTH, 12, 2022, 0, 15},
        {2021, 5, 15, JCalendar::MONTH, -1, 2020, 11, 15},
        {2021, 2, 15, JCalendar::DATE, 0, 2021, 1, 28},
        {2021, 11, 31, JCalendar::HOUR_OF_DAY, 24, 2022, 0, 1},
        {1969, 11, 31, JCalendar::DATE, 32, 1970, 0, 1},
    };
    for (auto& c : cases) {
        CAPTURE(c.toDate);
        JCalendar calendar(0, japan);
        // The time is midnight, so that hour 24 on 31 December is exactly the start of the next
        // year.
        calendar.Set(c.year, c.month, c.date, 0, 0);
        calendar.Set(c.field, c.value);
        CHECK(calendar.Get(JCalendar::YEAR) == c.toYear);
        CHECK(calendar.Get(JCalendar::MONTH) == c.toMonth);
        CHECK(calendar.Get(JCalendar::DATE) == c.toDate);
    }
}

TEST_CASE("summer time is visible on clocks and ignored by the rules of the game") {
    // In UTC these are 7 January and 29 June 2021. Each zone below with summer time has one of
    // them inside it and the other outside.
    constexpr int64_t hour = 3600 * 1000, january = 1610000000000, july = 1625000000000;
    struct {
        // A rule in POSIX form, where the sign is the opposite of the usual one: CET-1 is one hour
        // ahead of UTC.
        const char* zone;
        int64_t standard, inJanuary, inJuly;
    } cases[] = {
        {"UTC", 0, 0, 0},
        {"CET-1CEST,M3.5.0,M10.5.0/3", hour, hour, 2 * hour},
        {"IST-1GMT0,M10.5.0,M3.5.0/1", 0, 0, hour},  // Ireland calls its summer time standard
        {"AEST-10AEDT,M10.1.0,M4.1.0/3", 10 * hour, 11 * hour, 10 * hour},
    };
    for (auto& c : cases) {
        CAPTURE(c.zone);
        CompatPlugin::Init("en-US", c.zone);
        CHECK(CompatPlugin::GetUtcOffset() == c.standard);
        CHECK(CompatPlugin::GetLocalOffset(january) == c.inJanuary);
        CHECK(CompatPlugin::GetLocalOffset(july) == c.inJuly);
    }
    CompatPlugin::Init("en-US", "UTC");
}

TEST_CASE("time zones by name") {
    // Offsets are in minutes and leave summer time out, so Dublin has 0. Etc/GMT+12 is behind UTC,
    // because these names also turn the sign around. A name that is not known exactly, including
    // its case, counts as UTC.
    const std::pair<const char*, int> zones[] = {
        {"Asia/Tokyo", 540},       {"Asia/Kolkata", 330},      {"Pacific/Chatham", 765},
        {"Etc/GMT+12", -720},      {"America/St_Johns", -210}, {"Europe/Dublin", 0},
        {"SystemV/AST4ADT", -240}, {"Mideast/Riyadh87", 187},  {"JST", 540},
        {"asia/tokyo", 0},         {"../../../etc/passwd", 0}, {"", 0},
    };
    for (auto [zone, minutes] : zones) {
        CAPTURE(zone);
        CHECK(CompatPlugin::GetUtcOffset(zone) == minutes * 60000);
    }
    CHECK(CompatPlugin::CreateUtcOffsetTable() == 623);

    JCalendar calendar = JCalendar::GetInstance(JTimeZone("Asia/Tokyo"));
    calendar.SetTime(JDate(0));
    CHECK(calendar.Get(JCalendar::HOUR_OF_DAY) == 9);
    CHECK(calendar.Get(JCalendar::AM_PM) == JCalendar::AM);
    // A new zone keeps the point in time and changes only its fields: the epoch is noon on 31
    // December there.
    calendar.SetTimeZone(JTimeZone::GetTimeZone("Etc/GMT+12"));
    CHECK(calendar.Get(JCalendar::DATE) == 31);
    CHECK(calendar.GetTimeZone() == JTimeZone("Etc/GMT+12"));
    // A cleared calendar goes back to the year 1, not to 1970.
    calendar.Clear();
    CHECK(calendar.Get(JCalendar::YEAR) == 1);
    CHECK(calendar.Before(JCalendar(0)));
    CHECK(JDate(JDate(1234).GetDateTime()) == JDate(1234));

    CompatPlugin::Init("fr-CA", "UTC");
    CHECK(JLocale::GetDefault() == JLocale::CANADA_FRENCH);
    CHECK(CompatPlugin::GetDefaultLocale() == std::array<std::string, 2>{"fr", "CA"});
    CHECK(JLocale::ROOT.ToString() == "");
    CompatPlugin::Init("en-US", "UTC");
    JRuntime& runtime = JRuntime::GetRuntime();
    CHECK(runtime.FreeMemory() > 0);
    CHECK(runtime.TotalMemory() > runtime.FreeMemory());
}

TEST_CASE("the game's clock does not change when the time of the machine is changed") {
    // They are static so that functions without captures can read them, and so that they still
    // exist if the source is used after this test.
    static int64_t wall, elapsed;
    wall = 5000, elapsed = 100;
    Clock::SetSource({[] { return wall; }, [] { return elapsed; }});
    CHECK(ClockTime::GetTime() == 5000);
    ClockTime::SetTime(9000);
    // The machine's clock goes back by an hour while 50 ms pass. Only the elapsed time counts
    // after SetTime, so the result is 9000 + 50.
    wall -= 3600 * 1000;
    elapsed += 50;
    CHECK(ClockTime::GetTime() == 9050);
    ClockTime::Destroy();
}

TEST_CASE("the service is asked for its time until it answers, unless it has no clock") {
    static int asked;
    asked = 0;
    auto ask = [] {
        ClockTime::UpdateServerTime([] {
            asked++;
            throw std::runtime_error("404");
        });
        Start(Job<void>{.fetch = [] {}}, Lane::Service).Wait();  // runs after the request
        Jobs::Update();
    };
    ask();
    CHECK(asked == 0);  // the time was never set
    ClockTime::SetTime(9000);
    ask();
    ask();  // has no effect if another attempt was planned
    // Both requests were sent, so the failure of the first one planned no further attempt. With a
    // planned one the second call would do nothing and this would be 1.
    CHECK(asked == 2);
    Jobs::Finish();
    ClockTime::Destroy();
}

TEST_CASE("durations as text") {
    using namespace TimeUtil;
    // The flags ask for hours and for minutes even if these are zero. A duration of a day or more
    // shows all the fields without them.
    CHECK(GetTimeDigital(9000, false, false) == "09");
    CHECK(GetTimeDigital(9000, false, true) == "0:09");
    CHECK(GetTimeDigital(9000, true, false) == "0:00:09");
    CHECK(GetTimeDigital(86400000, false, false) == "1d 00:00:00");
    CHECK(GetTimeText(90061000, true) == "1d 01:01:01");
    // This is 1 day, 5 hours and 59 minutes; the text has at most two units and cuts off the rest
    // instead of rounding.
    CHECK(GetTimeText(107940000) == "1日と5時間");
    CHECK(GetTimeText(3659000) == "1時間");
    CHECK(GetTimeText(-5) == "0秒");
    // Here the last unit is rounded up, and this can carry: 7170000 is 1 hour, 59 minutes and 30
    // seconds, which becomes 2 hours with no minutes left to show. Without days, hours go past 24.
    struct {
        int64_t time;
        int units;
        bool day, fig;
        const char* text;
    } cases[] = {
        {61000, 1, true, false, "2分"},        {3599000, 1, true, false, "1時間"},
        {7170000, 2, true, false, "2時間"},    {3870000, 2, true, true, "1時間05分"},
        {90000000, 1, false, false, "25時間"}, {0, 2, true, false, "0秒"},
    };
    for (auto& c : cases) CHECK(GetTimeTextUnit(c.time, c.day, c.units, c.fig, '0') == c.text);
}

TEST_CASE("a point in time as fields, and back") {
    CompatPlugin::Init("en-US", "JST-9");
    Calendar newYear(JCalendar(TimeUtil::GetCalendarTime(2020, 1, 1, 0, 0, 0, 7)));
    CHECK(newYear.GetTime() == 1577804400007);  // date -u -d 2019-12-31T15:00 +%s
    CHECK(newYear.deyOfWeek == 3);
    // Months of this type count from 1, so month 14 of 2020 is February 2021.
    newYear.month = 14;
    CHECK(Calendar(JCalendar(newYear.GetTime())).year == 2021);
    CompatPlugin::Init("en-US", "UTC");

    Calendar day(2021, 1, 31, 24, 0, 0, 0);
    CHECK(day.day == 1);
    day.Set(2021, 1, 31, 0, 0, 0, 0);
    // Unlike JCalendar::Set, this does not shorten the date: 31 February is three days past the
    // 28th and becomes 3 March.
    day.month = 2;
    day.Normalize();
    CHECK(day.month == 3);
    CHECK(day.day == 3);  // a Wednesday
    // Days of the week count from Sunday as 0. The date moves forward to the next Sunday, and
    // stays if it is one already.
    day.SetDeyOfWeek(0);
    CHECK(day.day == 7);
    day.SetDeyOfWeek(0);
    CHECK(day.day == 7);

    TimeUtil::SetTimeZone(JTimeZone("Asia/Tokyo"));
    CHECK(TimeUtil::GetCalendar(0).hour == 9);
    CHECK(TimeUtil::GetCalendar(-5).year == 1970);
    CHECK(TimeUtil::GetCalendarTime(2020, 1, 1, 0, 0, 0, 0) == 1577804400000);
    // An empty zone brings back the default one.
    TimeUtil::SetTimeZone({});
    CHECK(TimeUtil::TimeZone() == JTimeZone::GetDefault());

    TimeElements time = TimeUtil::GetTimeElements(90061001);
    CHECK(time.days == 1);
    CHECK(time.millisecond == 1);
    CHECK(time.GetTime() == 90061001);
    // Too many seconds carry over into minutes: 61 is 1:01.
    time.Set(0, 0, 0, 61, 0);
    CHECK(time.minute == 1);
    CHECK(time.second == 1);
    CHECK(TimeUtil::GetTimeElements(-5).GetTime() == 0);
}
