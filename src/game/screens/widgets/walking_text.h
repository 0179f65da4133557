#pragma once
#include <string>

#include "game/game.h"
#include "game/main/colors.h"

namespace morvo {
class Graphics;
}
namespace game {

// One line in the middle of its place; what is too long for it walks to its end and back.
struct WalkingText {
    int x, y, width;  // the middle of its height
    int frame = 0;
    int32_t color = AppData::ColorWhite;
};
void DrawWalkingText(morvo::Graphics& g, const std::string& text, const WalkingText& place);

}  // namespace game
