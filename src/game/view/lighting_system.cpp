/*
 * Works out the light from the time of day, which is in seconds. DrawGlow lays a colour from
 * kGlows over the whole view and adds fireflies at night. The GetTimeZone functions instead return
 * tints from kColors, and GetTimeZoneColor blends them after each hour in CHANGES. The setting
 * SYSSAVEI_DRAW_NIGHT, if it isn't 0, turns off the glow and the darkness and gives the land its
 * daytime colour.
 */
#include "game/view/lighting_system.h"

#include <iterator>

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/program/game_form.h"
#include "game/view/projection.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {

using AppData::Rgb;

namespace {

// These are positions in the rows of kColors, so their order must match the colours there.
enum { MORNING, DAY, EVENING, NIGHT };
constexpr int32_t kColors[2][4] = {
    {Rgb(255, 240, 230), Rgb(255, 255, 255), Rgb(245, 220, 180), Rgb(45, 75, 120)},
    {Rgb(140, 235, 255), Rgb(140, 220, 255), Rgb(240, 170, 110), Rgb(45, 45, 85)}};

// The hours in which the light changes, and the colours before and after.
constexpr struct {
    // The hours must ascend, because GetTimeZoneColor keeps the last change that has passed.
    int hour, from, to;
} CHANGES[] = {{6, NIGHT, MORNING}, {7, MORNING, DAY}, {16, DAY, EVENING}, {19, EVENING, NIGHT}};

// The light over the whole view: minute of the day, colour, and strength (255 is the maximum).
struct Glow {
    int minute, r, g, b, strength;
};
// The minutes must ascend from 0 to 24 * 60. The first and the last entry are equal, so nothing
// jumps at midnight. From 8:00 to 16:00 the strength is 0 and there is no glow.
constexpr Glow kGlows[] = {
    {0, 40, 60, 150, 50},       {5 * 60, 40, 60, 150, 50},   {6 * 60 + 30, 255, 170, 130, 50},
    {8 * 60, 255, 220, 170, 0}, {16 * 60, 250, 150, 60, 0},  {18 * 60, 245, 135, 55, 90},
    {19 * 60, 225, 90, 70, 85}, {20 * 60, 110, 60, 140, 70}, {21 * 60, 40, 60, 150, 50},
    {24 * 60, 40, 60, 150, 50},
};

Glow GlowAt(int minute) {
    // Goes back from the end to the first entry after this minute. At 18:30 that is 19:00, so the
    // strength lies between 90 and 85. The limit in the loop makes sure that there is an entry
    // before it.
    const Glow* to = std::end(kGlows) - 1;
    while (to > kGlows + 1 && to[-1].minute > minute) to--;
    const Glow& from = to[-1];
    auto mix = [&](int Glow::*part) {
        return Graph::Easing(from.*part, to->*part, to->minute - from.minute, minute - from.minute,
                             0);
    };
    return {minute, mix(&Glow::r), mix(&Glow::g), mix(&Glow::b), mix(&Glow::strength)};
}

// Fireflies have fixed places on the land: one in about every second square. They fly in small
// circles.
void DrawFireflies(Graphics& g, int left, int top, int width, int height, int strength) {
    constexpr int kSquare = 56, kWay = 20;
    int now = AppData::GetTimeOfDay() / AppData::FRAME_TIME;
    // Starts one square early, for fireflies that fly into the view from outside and because
    // division rounds towards zero: −30 / 56 is 0, but −30 lies in row −1.
    for (int row = top / kSquare - 1; row * kSquare < top + height; row++)
        for (int column = left / kSquare - 1; column * kSquare < left + width; column++) {
            // The number depends only on the square, so each firefly keeps its place without being
            // stored. Unsigned arithmetic may wrap around, also for negative rows.
            uint32_t chance = (uint32_t(row) * 73856093u ^ uint32_t(column) * 19349663u) >> 8;
            if (chance % 2) continue;
            float angle = float(now * (1 + int(chance) % 2) + int(chance % 360));
            // A firefly flashes three times in each turn and is dark for half of the time.
            int light = int(float(strength) * FastMath::Sin(angle * 3));
            if (light <= 0) continue;
            // The height uses twice the angle, which makes the way a flat eight, up to 20 pixels
            // to each side and 10 up and down.
            float x = float(column * kSquare - left) + kWay * FastMath::Cos(angle);
            float y = float(row * kSquare - top) + kWay / 2 * FastMath::Sin(angle * 2);
            // Three squares are added on top of each other, so the middle is brightest. A light of
            // 230 gives 38, 76 and 230.
            for (auto [size, part] : {std::pair(5, 6), {3, 3}, {1, 1}}) {
                g.PushRenderMode(Graphics::OP_ADD, light / part, 255);
                g.FillRect(int(x) - size / 2, int(y) - size / 2, size, size, Rgb(255, 240, 130));
                g.PopRenderMode();
            }
        }
}

}  // namespace

void LightingSystem::DrawGlow(Graphics& g) {
    if (AppData::Saved(AppData::SYSSAVEI_DRAW_NIGHT) != 0) return;  // the nights are switched off
    Glow glow = GlowAt(AppData::GetTimeOfDay() / 60);
    const auto& town = AppData::Get().frmGame_;
    const MyFormBase* view = AppData::Viewer();
    // The next line uses the town, so it must be tested here.
    if (glow.strength == 0 || !view || !town) return;
    if (AppData::IsNight() && town->IsCursorState()) return;  // it is hard to build in the dark
    int width = view->GetGameWidth(), height = view->GetGameHeight();
    // The two values add up to 255: a strength of 90 goes with 165.
    g.PushRenderMode(Graphics::OP_ADD, glow.strength, 255 - glow.strength);
    g.FillRect(0, 0, width, height, Rgb(glow.r, glow.g, glow.b));
    g.PopRenderMode();
    // The fireflies come after the glow, so it doesn't tint them. The camera position keeps them
    // in place on the land while the view moves.
    if (AppData::IsNight()) DrawFireflies(g, town->camX_, town->camY_, width, height, 230);
}

bool LightingSystem::IsDark(int minutesLate) {
    // Saved must wait until sysSave_ exists. Before that it counts as light.
    if (!AppData::Get().sysSave_ || AppData::Saved(AppData::SYSSAVEI_DRAW_NIGHT) != 0) return false;
    // Sets the clock back, so that darkness begins and ends later. Shortly after midnight this can
    // be negative, which still counts as dark.
    int now = AppData::GetTimeOfDay() - minutesLate * 60;
    return now < AppData::HOUR_EARLY_MORNING * 3600 || now >= AppData::HOUR_NIGHT * 3600;
}

bool LightingSystem::IsEveningIndoors(int minutesLate) {
    constexpr int kBedtime = 21 * 3600;
    int now = AppData::GetTimeOfDay() - minutesLate * 60;
    // IsDark also covers the hours before morning. The lower limit leaves them out.
    return IsDark(minutesLate) && now >= AppData::HOUR_NIGHT * 3600 && now < kBedtime;
}

int32_t LightingSystem::GetTimeZoneColor(Type type) {
    return GetTimeZoneColor(type, AppData::GetTimeOfDay());
}

int32_t LightingSystem::GetTimeZoneColor(Type type, int timeOfDay) {
    // Before the first change at 6:00 both colours are those of the night, so mixing them changes
    // nothing.
    int32_t from = kColors[type][NIGHT], to = from;
    int begin = 0;
    for (const auto& change : CHANGES)
        if (timeOfDay >= change.hour * 3600) {
            from = kColors[type][change.from], to = kColors[type][change.to];
            begin = change.hour * 3600;
        }
    auto mix = [&](int shift) {
        // The change takes one hour: 16:30 is 1800 of 3600 seconds on the way from day to evening.
        // Later the elapsed time is larger than 3600, so this needs Easing to stay at the final
        // value.
        return Graph::Easing(from >> shift & 0xFF, to >> shift & 0xFF, 3600, timeOfDay - begin, 0);
    };
    return Rgb(mix(16), mix(8), mix(0));
}

int32_t LightingSystem::GetLandColor() {
    if (AppData::Saved(AppData::SYSSAVEI_DRAW_NIGHT) != 0)  // always day
        return GetTimeZoneMapColor(AppData::TIME_ZONE_DAYTIME);
    // Else it would be too dark to find the way.
    return AppData::AddColor(GetTimeZoneColor(TIME_ZONE_COLOR_MAP), 50, 50, 30);
}

int32_t LightingSystem::GetTimeZoneMapColor(int timeZone) {
    // Six time zones share four colours. timeZone is used as an index and must be from 0 to 5.
    constexpr int kOfZone[] = {MORNING, DAY, DAY, EVENING, NIGHT, NIGHT};
    return kColors[TIME_ZONE_COLOR_MAP][kOfZone[timeZone]];
}

std::array<int, 3> LightingSystem::GetTimeZoneMapColors(int timeZone) {
    int32_t color = GetTimeZoneMapColor(timeZone);
    return {color >> 16 & 0xFF, color >> 8 & 0xFF, color & 0xFF};
}

const std::array<int32_t, 2>& LightingSystem::GetTimeZoneColors(Type type) {
    // All callers share this array. A call only updates the entry of its type; the other one keeps
    // its last value, or 0 if it was never requested.
    static std::array<int32_t, 2> colors{};
    colors[type] = GetTimeZoneColor(type);
    return colors;
}

}  // namespace game
