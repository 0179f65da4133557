#include "game/view/lighting_system.h"

#include <doctest/doctest.h>

#include "game/common/colors.h"

using namespace game;
using AppData::Rgb;

TEST_CASE("the light follows the time of day") {
    auto at = [](int hour, int minute) {
        return LightingSystem::GetTimeZoneColor(LightingSystem::TIME_ZONE_COLOR_MAP,
                                                hour * 3600 + minute * 60);
    };
    CHECK(at(6, 30) == Rgb(150, 157, 175));  // half-way from night to morning
    CHECK(at(12, 0) == Rgb(255, 255, 255));
    CHECK(at(18, 59) == Rgb(245, 220, 180));
    CHECK(at(20, 0) == Rgb(45, 75, 120));
    CHECK(at(0, 0) == Rgb(45, 75, 120));
}
