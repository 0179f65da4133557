#pragma once
#include <string_view>

#include "game/common/colors.h"
#include "game/view/figures.h"

// Drawing functions that several arena screens use.
namespace game {

inline constexpr int32_t kArenaEdge = AppData::Rgb(139, 94, 40),
                         kArenaPaper = AppData::Rgb(253, 247, 203);

// Draws a person or a monster of a team. Monsters do not have all poses.
void DrawFighter(morvo::Graphics& g, const Entity& e, int x, int y, const Pose& pose);
void DrawArenaPicture(morvo::Graphics& g, int x, int y);
void DrawArenaLine(morvo::Graphics& g, int x, int y, std::string_view name, int rank);
// The background of a result, 236 × 216 pixels, and the band for its title.
void DrawArenaStage(morvo::Graphics& g, bool dark);
void DrawArenaBand(morvo::Graphics& g);

}  // namespace game
