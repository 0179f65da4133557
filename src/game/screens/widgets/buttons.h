#pragma once
#include <string_view>

#include "game/game.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"

namespace morvo {
class Graphics;
}
namespace game {

// A button with a text. A tap calls OnButton(number) of the screen; forms that are no screens
// get an event of the kind ID_BUTTON with VALUE_BUTTON | number.
//
//     DrawButton(g, "購入する", 14, 190, BUY, {.enabled = CanBuy()});
struct ButtonLook {
    bool enabled = true;
    int price = -1;  // in diamonds, shown before the text
    int seb = RESCOM_SEB_BUTTON_00;
    int width = 0;  // only for RESCOM_SEB_BUTTON_WIDE, which stretches
    int fontSize = 12;
    int fontColor = 0, edgeColor = 0;  // 0: black on white
    int frame = 0;                     // animation frame of the diamond
};
// The text can contain tags. Parts that are separated by '&' are drawn on top of each other.
void DrawButton(morvo::Graphics& g, std::string_view text, int x, int y, int number,
                const ButtonLook& look = {});

// A small moving arrow. It works like a key: while it is held, it calls OnButton repeatedly.
void DrawArrow(morvo::Graphics& g, int x, int y, bool right, int number, int frame,
               int valueType = VALUE_BUTTON);
// Two arrows for the keys left and right. Arrows and keys call OnTurn.
void DrawTurnArrows(morvo::Graphics& g, int left, int right, int y, int frame);

}  // namespace game
