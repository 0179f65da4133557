#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "game/game.h"
#include "game/main/window_types.h"

namespace morvo {
class FormBase;
class Graphics;
class ResourceManager;
}  // namespace morvo

// The frames of screens, their boxes, labels and gauges.
namespace game {

// A window of one of the standard sizes, in the middle of the view; what follows is drawn in its
// coordinates. `alpha` and `offsetY` while it opens.
void DrawWindow(Graphics& g, AppData::WindowType type, std::string_view title, int offsetY = 0,
                int alpha = 255, int flags = 0);
// Puts the origin so that something of this size stands in the middle of the view.
std::array<int, 2> SetOffsetPosCenter(Graphics& g, int width, int height, int offsetY = 0);

// Outlines from outside in, then the filling.
void FillBox(Graphics& g, int x, int y, int w, int h, std::span<const int32_t> colors);
void DrawBox(Graphics& g, int x, int y, int w, int h);  // the beige one of lists and forms
void DrawTextBox(Graphics& g, std::string_view text, int32_t color, int x, int y, int w, int h,
                 std::span<const int32_t> colors);
void DrawButtonBox(Graphics& g, std::string_view text, int x, int y, int w, int h,
                   int32_t fontColor, int button, std::span<const int32_t> colors);
void DrawScreenFilter(Graphics& g, int32_t color, int alpha);
void FillGradationRectV(Graphics& g, int x, int y, int w, int h, int32_t from, int32_t to,
                        int step = 2);
void DrawGauge(Graphics& g, int x, int y, int width, int height, int ratio, int32_t light,
               int32_t dark);

// The label of a command; lit while it is chosen and its form is on top. Answers its rectangle.
std::array<int, 4> DrawCommand(Graphics& g, std::string_view text, int x, int y, int anchor,
                               bool active, const FormBase* form, int margin = 2);
void DrawCursorRect(Graphics& g, int x, int y, int width, int height, int frame);  // pulses

// A bar of any width from three frames: left end, middle, right end.
void DrawWide(Graphics& g, ResourceManager& res, int seb, int x, int y, int width, int anchor = 0);

int GetRatio(int64_t now, int64_t max, int range = 100);

}  // namespace game
