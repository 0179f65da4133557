#pragma once
#include "app/keypad.h"
#include "app/touch.h"
#include "base/coordinate.h"
#include "game/screens/widgets/buttons.h"

namespace game {

// The button of DrawButton for a key (a bit like KEY_SELECT), or for a region of another kind and
// value. Without either it is only drawn.
void DrawButton2(morvo::Graphics& g, std::string_view text, int x, int y, int key,
                 const ButtonLook& look = {}, int id = ID_KEYCLICK, int value = -1);
void DrawButton2WithCoin(morvo::Graphics& g, int coin, std::string_view text, int x, int y, int key,
                         ButtonLook look = {}, int id = ID_KEYCLICK, int value = -1);
// A sprite of any set with a text in its middle: GameView::AddButton(button).
void DrawButtonEx(morvo::Graphics& g, int button, std::string_view text, int x, int y,
                  morvo::ResourceManager& res, int sebId,
                  const morvo::TouchOption::Sides& margin = {});

// A pair of arrows w apart about the middle of a window, for any two keys. With ANCHOR_TOP the
// upper rim of the window can be touched, with ANCHOR_MIDDLE its sides, h high.
struct ArrowPair {
    int w, h = 0, touchAnchor = 0;
    int leftKey = morvo::KEYID_LEFT, rightKey = morvo::KEYID_RIGHT;
    int touchFlag = 0, offsetX = 0;
    int winW = 240;
    int frame = 0;
};
void DrawArrowLR(morvo::Graphics& g, int y, const ArrowPair& pair);

// The upper left corner of a box that is anchored at x, y.
morvo::Pos AnchorPos(int x, int y, int w, int h, int anchor);

}  // namespace game
