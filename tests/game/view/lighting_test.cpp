/*
 * Checks the colour that the light has at a time of day, given directly in seconds or read from
 * the saved time. The second test needs a Realm before it writes the saved time.
 */
#include "game/view/lighting_system.h"

#include <doctest/doctest.h>

#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/fixture/realm.h"

using namespace game;
using AppData::Rgb;

TEST_CASE("the light changes with the time of day") {
    auto at = [](int hour, int minute) {
        return LightingSystem::GetTimeZoneColor(LightingSystem::TIME_ZONE_COLOR_MAP,
                                                hour * 3600 + minute * 60);
    };
    // Red goes from 45 to 255 here, and halfway is (45 + 255) / 2 = 150.
    CHECK(at(6, 30) == Rgb(150, 157, 175));  // halfway between night and morning
    CHECK(at(12, 0) == Rgb(255, 255, 255));
    // One minute before the hour the evening colour still holds in full.
    CHECK(at(18, 59) == Rgb(245, 220, 180));
    CHECK(at(20, 0) == Rgb(45, 75, 120));
    CHECK(at(0, 0) == Rgb(45, 75, 120));
}

TEST_CASE("colours for a time as arrays") {
    using Light = LightingSystem;
    CHECK(Light::GetTimeZoneMapColors(4) == std::array{45, 75, 120});
    Realm realm;
    AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
    CHECK(Light::GetTimeZoneColors(Light::TIME_ZONE_COLOR_MAP)[0] == Rgb(255, 255, 255));
    AppData::Saved(AppData::SAVEI_TIME) = 23 * 3600;
    const auto& colors = Light::GetTimeZoneColors(Light::TIME_ZONE_COLOR_BG);
    // At night the second colour turns dark while the first one stays white.
    CHECK(colors == std::array{Rgb(255, 255, 255), Rgb(45, 45, 85)});  // the map is unchanged
}
