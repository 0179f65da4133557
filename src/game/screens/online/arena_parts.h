#pragma once
#include <string_view>

#include "game/common/colors.h"
#include "game/view/figures.h"

// What the screens of the arena share.
namespace game {

inline constexpr int32_t kArenaEdge = AppData::Rgb(139, 94, 40),
                         kArenaPaper = AppData::Rgb(253, 247, 203);

// Somebody of a team, a person or a monster; it does not have all poses.
void DrawFighter(morvo::Graphics& g, const Entity& e, int x, int y, const Pose& pose);
void DrawArenaPicture(morvo::Graphics& g, int x, int y);
void DrawArenaLine(morvo::Graphics& g, int x, int y, std::string_view name, int rank);
// The stage of a result, 236 x 216, and the band of its title.
void DrawArenaStage(morvo::Graphics& g, bool dark);
void DrawArenaBand(morvo::Graphics& g);

}  // namespace game
