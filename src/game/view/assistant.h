#pragma once
#include <functional>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}

// Wren, the realm's assistant, who comments on what the player does.
namespace game {

using DrawComment = std::function<void(morvo::Graphics&, int x, int y)>;

// In a balloon that bobs.
void DrawAssistFukidashi(morvo::Graphics& g, std::string_view text, int x, int y, int w, int h,
                         int frame, int offsetY = 0);
// In a strip of one line.
void DrawAssistCaption(morvo::Graphics& g, std::string_view text, int x, int y, int frame);
// Rising from the bottom of the screen; `frame` counts since it began.
void DrawAssistPopup(morvo::Graphics& g, int frame, std::string_view text);
void DrawAssistPopup(morvo::Graphics& g, int frame, const DrawComment& draw);

}  // namespace game
