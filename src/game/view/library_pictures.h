#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "base/rect.h"
#include "game/common/window_types.h"
#include "game/game.h"
#include "graphics/graphics.h"
#include "graphics/text_format.h"

namespace morvo {
class ResourceManager;
class Seb;
}  // namespace morvo

// More functions for drawing: positions, windows, buttons and sprites.
namespace game {

// ---- Positions: these move the origin, so that something of this size is at the anchor of an area
// as wide as the view.
std::array<int, 2> SetOffsetPos(Graphics& g, int width, int height, int offsetY, int areaHeight,
                                int anchor);
std::array<int, 2> WindowOffsetPos(Graphics& g, AppData::WindowType type, int offsetY);

// ---- Windows, boxes and texts
// A plain window around the height `top` + 120, with its title at `center`.
void DrawWindow(Graphics& g, int width, int height, int top, std::string_view title,
                int center = 120);
void DrawBox(Graphics& g, int left, int top, int right, int bottom);  // light, with 3 border lines
// A label as wide as its column. It is highlighted if `active` is true, also below other forms.
// Returns its area.
std::array<int, 4> DrawCommand(Graphics& g, std::string_view text, int x, int y, int width,
                               int anchor, bool active);
void DrawTextBox(Graphics& g, std::string_view text, int textColor, int centerX, int y, int width,
                 std::span<const int32_t> borderColors, int bgColor);
void DrawBox3(Graphics& g, int x, int y, int width, int height,
              std::span<const int32_t> borderColors, int bgColor);
void DrawShadedBox(Graphics& g, int x, int y, int width, int height, int borderColor, int bgColor,
                   int shadeColor);
void FillRectWithFinger(Graphics& g, int x, int y, int width, int height, int color);
// Texts below each other. An empty text leaves an empty line.
void DrawStringArray(Graphics& g, std::span<const std::string> texts, int x, int y, int step,
                     int color, int anchor, int fontSize);
void DrawStringArray(Graphics& g, std::span<const std::string> texts, int x, int y, int step,
                     std::span<const int> colors, int anchor, int fontSize);
// A line of a list of results, 211 pixels wide
void DrawReslutText(Graphics& g, std::string_view text, int x, int y);

// The format that makes a text fit into this width: `format`, or a smaller one if necessary. Empty
// for Japanese, because screens are designed for Japanese texts.
std::optional<TextFormat> LF(std::string_view format, const Graphics& g, std::string_view text,
                             int width);
inline TextFormat LF(std::string_view format) { return TextFormat::Create(format); }

// ---- Buttons
// The visible part of this area reacts to touches. With `focus` it is filled with the colour of the
// cursor.
void FillCommandArea(Graphics& g, bool focus, int x, int y, int width, int height, int touchId,
                     int touchValue);
void DrawCoinButton(Graphics& g, std::string_view text, int coins, int x, int y, int touchId,
                    int touchValue);
void DrawCancelButton(Graphics& g, int x, int y, int key);  // a cross that works like this key

// ---- Sprites
void DrawSebFlip(Graphics& g, int x, int y, ResourceManager& res, int sebId, int frame,
                 int flipMode);
// A part of a picture, turned around its middle by `angle` degrees, with `quality` more copies as a
// trail.
void DrawRotateImage(Graphics& g, const Ref<Image>& image, int x, int y, int sourceX, int sourceY,
                     int width, int height, int angle, int quality);
// The body of a person with another picture, and a thing in the hand (−1: the first possible one).
void DrawHumanImg(Graphics& g, int x, int y, int sebId, int frame, int picture, int scale,
                  int gadget);
Rect GetBRectSeb(const Seb& seb, int x, int y, int frame);
void DrawFireWorks(Graphics& g, int frame, int x, int y);

}  // namespace game
