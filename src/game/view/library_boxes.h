#pragma once

#include "game/game.h"
#include "game/view/game_view.h"
#include "graphics/boxes.h"

// Boxes with several colours (graphics/boxes.h), and one that can be pressed.
namespace game::Lib {

using morvo::Lib::DrawGauge;  // the one in windows.h has two colours and a background
using morvo::Lib::DrawGradationBox;
using morvo::Lib::DrawShadowRect2;
using morvo::Lib::DrawTextBox;
using morvo::Lib::DrawTextBox2;
using morvo::Lib::FillBox;
using morvo::Lib::FillBox2;
using morvo::Lib::FillBox3;
using morvo::Lib::FillGradationRect2;
using morvo::Lib::FillGradationRect3;
using morvo::Lib::FillGradationRectV;
using morvo::Lib::RectBox;

inline void DrawButtonBox(Graphics& g, std::string_view text, int x, int y, int w, int h,
                          int32_t fontColor, int buttonId, std::initializer_list<int32_t> colors) {
    DrawTextBox(g, text, fontColor, x, y, w, h, colors);
    GameView::AddTouch(g, ID_BUTTON, x, y, w, h, VALUE_BUTTON | buttonId);
}

}  // namespace game::Lib
