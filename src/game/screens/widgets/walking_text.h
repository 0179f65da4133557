#pragma once
#include <string>

#include "game/common/colors.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A name in its place, centred or from the left. If it is too long, a centred one is split into
// halves, on two lines or alternating. If two lines are too short, the next ones follow after a
// while. What is still too long moves to its end and back.
struct WalkingText {
    int x, y, width;  // `y`: the middle of its height
    int frame = 0;
    int32_t color = AppData::ColorWhite;
    int lineStep = 0;  // 0: only one line
    bool fromLeft = false;
};
void DrawWalkingText(morvo::Graphics& g, const std::string& text, const WalkingText& place);

}  // namespace game
