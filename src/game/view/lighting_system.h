#pragma once
#include <array>
#include <cstdint>

#include "game/ecs/system.h"

namespace game {

// The colour of the light: warm in the morning, white during the day, orange in the evening, dark
// blue at night.
class LightingSystem final : public BaseSystem {
  public:
    enum Type { TIME_ZONE_COLOR_MAP, TIME_ZONE_COLOR_BG };
    using BaseSystem::BaseSystem;

    // The light of the low sun and of the night. It is drawn over the land but below marks and
    // buttons.
    static void DrawGlow(morvo::Graphics& g);

    // Whether lamps are on that are switched on and off this many minutes late. Always false if the
    // player has switched the nights off.
    static bool IsDark(int minutesLate);
    static bool IsEveningIndoors(int minutesLate);  // until people go to bed

    static int32_t GetLandColor();                              // of the island, ships and the sky
    static int32_t GetTimeZoneColor(Type type);                 // now
    static int32_t GetTimeZoneColor(Type type, int timeOfDay);  // at that second of the day
    static int32_t GetTimeZoneMapColor(int timeZone);           // index: AppData::GetTimeZone
    static std::array<int, 3> GetTimeZoneMapColors(int timeZone);  // … as red, green and blue
    // The colours of both types, by number. Only the colour of `type` is updated to the current
    // time.
    static const std::array<int32_t, 2>& GetTimeZoneColors(Type type);
};

}  // namespace game
