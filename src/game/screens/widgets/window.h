#pragma once
#include <string_view>

#include "game/view/touch_kind.h"

namespace morvo {
class Graphics;
}

// What every screen is made of: its frame, the panels behind it, its buttons and arrows. Whoever
// draws a button registers its touch as well, for this one repaint.
namespace game {

// The window frame; leaves the origin at its top left corner. `frame` counts since it opened.
inline constexpr int CLOSE_BUTTON = 1;         // flag: with a cross at the top right
enum class Backdrop { Curtain, Panel, None };  // behind full screens
void DrawWindowFrame(morvo::Graphics& g, int winType, std::string_view title, int flags,
                     Backdrop backdrop, int frame);
void DrawCurtain(morvo::Graphics& g);
void DrawBgPanel(morvo::Graphics& g, int frame);  // drifting tiles

// A button of the set com with a text: one line with an edge, or marked-up pieces joined by '&'.
struct ButtonLook {
    int kind = ID_KEYCLICK;
    int value = -1;  // −1: only a picture
    bool enabled = true;
    bool bold = true;
    int seb = 150;
    int fontSize = 12;
    int fontColor = 0, edgeColor = 0;  // 0: black on white
    int anchorX = 2;
    int textOffsetY = 0;
    int padding = 10;
};
void DrawButton2(morvo::Graphics& g, std::string_view text, int x, int y,
                 const ButtonLook& look = {});
// With a price in diamonds.
void DrawButton2WithCoin(morvo::Graphics& g, int coin, std::string_view text, int x, int y,
                         const ButtonLook& look = {}, int frame = 0);

void DrawArrow(morvo::Graphics& g, int x, int y, bool right, int frame);
// Two arrows `distance` apart around the middle of the window. They press the key ids: from the
// upper corners of the window, or from strips of this height at its sides.
void DrawArrowLR(morvo::Graphics& g, int winType, int y, int distance, int leftKeyId,
                 int rightKeyId, int frame, int stripHeight = 0);

// A headline through which a wave runs.
void DrawFlowString(morvo::Graphics& g, std::string_view text, int x, int y, int frame, int color,
                    int edgeColor);

}  // namespace game
