#pragma once
#include "app/keypad.h"
#include "app/touch.h"
#include "base/coordinate.h"
#include "game/screens/widgets/buttons.h"

namespace game {

// Like DrawButton, but for a key (a bit like KEY_SELECT), or for a touch area with another kind and
// value. Without any of them it is only a picture.
void DrawButton2(morvo::Graphics& g, std::string_view text, int x, int y, int key,
                 const ButtonLook& look = {}, int id = ID_KEYCLICK, int value = -1);
void DrawButton2WithCoin(morvo::Graphics& g, int coin, std::string_view text, int x, int y, int key,
                         ButtonLook look = {}, int id = ID_KEYCLICK, int value = -1);
// A sprite of any set with a text in its middle. The touch area is GameView::AddButton(button).
void DrawButtonEx(morvo::Graphics& g, int button, std::string_view text, int x, int y,
                  morvo::ResourceManager& res, int sebId,
                  const morvo::TouchOption::Sides& margin = {});

// A pair of arrows with the distance w, centred in a window, for any two keys. With ANCHOR_TOP the
// upper edge of the window reacts to touches, with ANCHOR_MIDDLE its sides, with the height h.
struct ArrowPair {
    int w, h = 0, touchAnchor = 0;
    int leftKey = morvo::KEYID_LEFT, rightKey = morvo::KEYID_RIGHT;
    int touchFlag = 0, offsetX = 0;
    int winW = 240;
    int frame = 0;
};
void DrawArrowLR(morvo::Graphics& g, int y, const ArrowPair& pair);

// The upper left corner of a box whose anchor point is at x, y.
morvo::Pos AnchorPos(int x, int y, int w, int h, int anchor);

}  // namespace game
