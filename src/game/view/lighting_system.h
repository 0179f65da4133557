#pragma once
#include <array>
#include <cstdint>

#include "game/ecs/system.h"

namespace game {

// The colour of the light: a warm morning, white day, orange evening and dark blue night.
class LightingSystem final : public BaseSystem {
  public:
    enum Type { TIME_ZONE_COLOR_MAP, TIME_ZONE_COLOR_BG };
    using BaseSystem::BaseSystem;

    // The glow of a low sun, then of the night: over the land, under all marks and buttons.
    static void DrawGlow(morvo::Graphics& g);

    // Whether lamps are lit, for those that are so many minutes late; never with the nights off.
    static bool IsDark(int minutesLate);
    static bool IsEveningIndoors(int minutesLate);  // until people go to bed

    static int32_t GetTimeZoneColor(Type type);                    // now
    static int32_t GetTimeZoneColor(Type type, int timeOfDay);     // at that second of the day
    static int32_t GetTimeZoneMapColor(int timeZone);              // of AppData::GetTimeZone
    static std::array<int, 3> GetTimeZoneMapColors(int timeZone);  // … as red, green and blue
    // The colours of both types, by number. Only that of `type` is brought up to now.
    static const std::array<int32_t, 2>& GetTimeZoneColors(Type type);
};

}  // namespace game
