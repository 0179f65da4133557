#include "game/view/lighting_system.h"

#include "game/main/clock.h"
#include "game/main/colors.h"
#include "graphics/graph.h"

namespace game {

using AppData::Rgb;

namespace {

enum { MORNING, DAY, EVENING, NIGHT };
constexpr int32_t COLORS[2][4] = {
    {Rgb(255, 240, 230), Rgb(255, 255, 255), Rgb(245, 220, 180), Rgb(45, 75, 120)},
    {Rgb(140, 235, 255), Rgb(140, 220, 255), Rgb(240, 170, 110), Rgb(45, 45, 85)}};

// The hour in which the light turns, and from what to what.
constexpr struct {
    int hour, from, to;
} CHANGES[] = {{6, NIGHT, MORNING}, {7, MORNING, DAY}, {16, DAY, EVENING}, {19, EVENING, NIGHT}};

}  // namespace

int32_t LightingSystem::GetTimeZoneColor(Type type) {
    return GetTimeZoneColor(type, AppData::GetTimeOfDay());
}

int32_t LightingSystem::GetTimeZoneColor(Type type, int timeOfDay) {
    int32_t from = COLORS[type][NIGHT], to = from;
    int begin = 0;
    for (const auto& change : CHANGES)
        if (timeOfDay >= change.hour * 3600) {
            from = COLORS[type][change.from], to = COLORS[type][change.to];
            begin = change.hour * 3600;
        }
    auto mix = [&](int shift) {
        return Graph::Easing(from >> shift & 0xFF, to >> shift & 0xFF, 3600, timeOfDay - begin, 0);
    };
    return Rgb(mix(16), mix(8), mix(0));
}

int32_t LightingSystem::GetTimeZoneMapColor(int timeZone) {
    constexpr int OF_ZONE[] = {MORNING, DAY, DAY, EVENING, NIGHT, NIGHT};
    return COLORS[TIME_ZONE_COLOR_MAP][OF_ZONE[timeZone]];
}

}  // namespace game
