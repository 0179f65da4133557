#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "game/common/window_types.h"
#include "game/game.h"
#include "graphics/shape.h"

namespace morvo {
class Font;
class FormBase;
class ResourceManager;
}  // namespace morvo

// What screens are drawn with, and where it stands:
//
//     the frame of a screen      SubForm::DrawWindow; other forms take DrawWindow below
//     a box                      DrawBox(g, x, y, w, h, {outline, outline, filling})
//     a button with a text       DrawButton (screens/widgets/buttons.h)
//     a picture to press         DrawTouchButton (sprite_drawing.h)
//     a picture                  DrawSprite (sprite_drawing.h), by its name in sprites.h
//     a bar that fills           DrawGauge; of sprites: meters.h
//     a number                   DrawNumImage (number_image.h)
namespace game {

using morvo::Shape::DrawBox;

// Cuts off the end of a text that is too wide: "Port Herr…"
std::string Shorten(const morvo::Font& font, const std::string& text, int width);
// A long title of a window: if both are too wide, only the name is cut off.
std::string NameInTitle(const std::string& name, const std::string& rest, int width);

// A window of a standard size in the middle of the view. All later drawing uses its coordinates.
// `alpha` and `offsetY` are for the opening animation.
void DrawWindow(Graphics& g, AppData::WindowType type, std::string_view title, int offsetY = 0,
                int alpha = 255, int flags = 0);
// Moves the origin, so that something of this size is in the middle of the view.
std::array<int, 2> SetOffsetPosCenter(Graphics& g, int width, int height, int offsetY = 0);

void DrawScreenFilter(Graphics& g, int32_t color, int alpha);
void DrawGauge(Graphics& g, int x, int y, int width, int height, int ratio, int32_t light,
               int32_t dark, bool border = true);

// The label of a command. It is highlighted if it is selected and its form is on top. Returns its
// area.
std::array<int, 4> DrawCommand(Graphics& g, std::string_view text, int x, int y, int anchor,
                               bool active, const FormBase* form, int margin = 2);
void DrawCursorRect(Graphics& g, int x, int y, int width, int height, int frame);  // it pulses

// A bar of any width, made of three frames: left end, middle, right end.
void DrawWide(Graphics& g, ResourceManager& res, int seb, int x, int y, int width, int anchor = 0);
// Repeats a sprite across the whole view.
void DrawBand(Graphics& g, ResourceManager& res, int seb, int x, int y);

int GetRatio(int64_t now, int64_t max, int range = 100);

}  // namespace game
