/*
 * Checks the questions about time of day and season, and the texts for durations and numbers. The
 * first test starts a new game and then overwrites the saved time, in seconds of the day, and the
 * saved month, so the answers follow from these values. The second switches the language, because
 * the spacing of durations depends on it.
 */
#include "game/common/clock.h"

#include <doctest/doctest.h>

#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/program/game_save.h"
#include "language/language.h"

using namespace game::AppData;

TEST_CASE("the day of the realm") {
    InitSystemSaveData();
    NewGame(0, "", 0);
    struct Case {
        int hour, zone;
        bool night;
        int addTime;
    };
    // Night does not follow from the zone alone: 19:00 and 20:00 are both in zone 4, but only the
    // later one is night. Zone 5 runs across midnight.
    for (Case c : {Case{5, 5, true, 70},
                   {6, 0, true, 14},
                   {7, 1, false, 14},
                   {8, 2, false, 14},
                   {15, 2, false, 14},
                   {16, 3, false, 14},
                   {19, 4, false, 14},
                   {20, 4, true, 14},
                   {21, 5, true, 70},
                   {0, 5, true, 70}}) {
        CAPTURE(c.hour);
        Saved(SAVEI_TIME) = c.hour * 3600 + 1800;
        CHECK(GetTimeZone() == c.zone);
        CHECK(IsNight() == c.night);
        CHECK(GetAddTime() == c.addTime);
        CHECK(GetMinute() == 30);
    }
    Saved(SAVEI_TIME) = 23 * 3600;
    // The span wraps around midnight, and its end is excluded: 23:00 lies within 21 to 6, but 6:00
    // does not.
    CHECK(IsHourBetween(21, 6));
    Saved(SAVEI_TIME) = 6 * 3600;
    CHECK_FALSE(IsHourBetween(21, 6));

    constexpr int seasons[] = {3, 3, 0, 0, 0, 1, 1, 1, 2, 2, 2, 3};
    for (int month = 0; month < 12; month++) {
        Saved(SAVEI_MONTH) = month;
        CHECK(GetSeason() == seasons[month]);
    }
}

TEST_CASE("durations and numbers") {
    // 3725 seconds are 3600 + 2 * 60 + 5.
    CHECK(FormatDateTime(3725, 0, false, true, false) == "01:02:05");
    CHECK(FormatDateTime(45, 0, false, true, false) == "00:00:45");
    CHECK(FormatDateTime(45, 2, false, true, false) == "45");
    CHECK(FormatDateTime(45, 2, false, false, true) == "45");  // shows at least something
    CHECK(FormatDateTime(3600, 0, false, false, true) == "1:0");
    morvo::Language::Set(morvo::Language::ENGLISH);
    CHECK(FormatDateTime(3725, 0, true, false, true) == "1時間 2分");  // "1h 2min"
    morvo::Language::Set(morvo::Language::JAPANESE);
    CHECK(FormatDateTime(3725, 0, true, false, true) == "1時間2分");
    CHECK(Unit(-1234567, true) == "-1,234,567");
    CHECK(Comma(999) == "999");
    CHECK(Comma(1000) == "1,000");
    CHECK(Log10(100) == doctest::Approx(2).epsilon(0.001));
}
