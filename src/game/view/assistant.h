#pragma once
#include <functional>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}

// Wren, the assistant of the realm. She comments on what the player does.
namespace game {

using DrawComment = std::function<void(morvo::Graphics&, int x, int y)>;

// In a speech balloon that moves up and down.
void DrawAssistFukidashi(morvo::Graphics& g, std::string_view text, int x, int y, int w, int h,
                         int frame, int offsetY = 0);
// In a strip with one line.
void DrawAssistCaption(morvo::Graphics& g, std::string_view text, int x, int y, int frame);
constexpr int kAssistPopupHeight = 42;
// Rises from the bottom of the screen. `frame` counts from the start of the animation.
void DrawAssistPopup(morvo::Graphics& g, int frame, std::string_view text);
void DrawAssistPopup(morvo::Graphics& g, int frame, const DrawComment& draw);

}  // namespace game
