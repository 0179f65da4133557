#pragma once
#include <string>

#include "game/common/colors.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A name in the middle of its place. One that is too long shows its halves, on two lines or by
// turns; what is still too long walks to its end and back.
struct WalkingText {
    int x, y, width;  // the middle of its height
    int frame = 0;
    int32_t color = AppData::ColorWhite;
    int lineStep = 0;  // 0: there is room for one
};
void DrawWalkingText(morvo::Graphics& g, const std::string& text, const WalkingText& place);

}  // namespace game
