#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "base/rect.h"
#include "game/game.h"
#include "graphics/graphics.h"

namespace morvo {
class ResourceManager;
class Seb;
}  // namespace morvo

// Small drawing functions for many screens. Windows, gauges and labels are in windows.h.
namespace game::Lib {

inline constexpr int32_t BLACK = Graphics::BLACK, WHITE = Graphics::WHITE;
inline constexpr int ANCHOR_WIDTH_CENTER = 256, ANCHOR_HEIGHT_CENTER = 512;

int32_t AddColor(int32_t color, int red, int green, int blue);  // brighter, opaque
void SetAlpha(Graphics& g, int alpha);                          // for all later drawing
inline void SetHalfDarkAlpha(Graphics& g) { g.SetRenderMode(Graphics::OP_REPL, 128, 0); }
inline void ClearAlpha(Graphics& g) { g.SetRenderMode(); }
void FillAlpha(Graphics& g, int32_t color, int x, int y, int w, int h, int alpha = 128);
// For older callers. `force` has no effect, but without this function it would be the colour.
inline void FillAlpha(Graphics& g, std::same_as<bool> auto /*force*/, int32_t color, int x, int y,
                      int w, int h, int alpha = 128) {
    FillAlpha(g, color, x, y, w, h, alpha);
}
inline void FillRectAlpha(Graphics& g, int x, int y, int w, int h, int32_t color = BLACK,
                          int alpha = 128) {
    FillAlpha(g, color, x, y, w, h, alpha);
}

// ---- Positions
inline void SetOffsetPos(Graphics& g, int x, int y) { g.SetOrigin(x, y); }
void AddOriginY(Graphics& g, int offset);
void SetCenterOrigin(Graphics& g);  // centres an area of 240 x 240 pixels in the view
std::array<int, 2> GetAnchorPos(int width, int height, int offsetX, int offsetY, int areaWidth,
                                int areaHeight, int anchor);
std::optional<Rect> ClipArea(const Rect& clip, const Rect& area);  // the common part
std::optional<Rect> ClipArea(const Graphics& g, const Rect& area);
// Divides a width into equal columns. Returns the left and right of one of them.
std::array<int, 2> GetEvenlyDivisionArea(int left, int right, int padding, int index, int max);

// ---- Texts
void SetFontSize(Graphics& g, Font& font, int size);  // also makes it the current font
void DrawString2(Graphics& g, std::string_view text, int x, int y, int w, int h, int anchor,
                 int lineSpace = 0, bool bold = false);
// With a thin outline; with an outline below and on the right; with a shadow below
void DrawStringBoldLite(Graphics& g, std::string_view text, float x, float y, int32_t edge,
                        int anchor = kTopLeft);
void DrawStringBoldFast(Graphics& g, std::string_view text, float x, float y, int32_t edge,
                        int anchor = kTopLeft);
void DrawStringShadow(Graphics& g, std::string_view text, float x, float y, int32_t color = 0,
                      int anchor = kTopLeft,
                      int32_t shadow = 0);  // 0: the current one, light grey (−1 is white)
// The letters move in a wave, starting with frame 1.
void DrawFlowString(Graphics& g, std::string_view text, int x, int y, int frame, int32_t color,
                    int32_t edge);

// ---- Repeated pictures
void DrawSebLine(Graphics& g, ResourceManager& res, int x, int y, int seb, int line);
void DrawSebLine(Graphics& g, ResourceManager& res, int x, int y, int seb, int frame, int line);
void DrawRepeatImageW(Graphics& g, const Ref<Image>& image, int x, int y, int width, int sourceY,
                      int space, int height = -1);
void DrawRepeatImage(Graphics& g, const Ref<Image>& image, int x, int y, int width, int height);
void DrawRepeatSebW(Graphics& g, const Seb& seb, int x, int y, int width, int sourceY = 0,
                    int anchor = 0, int space = 0);
inline void DrawRepeatSebAnchorW(Graphics& g, const Seb& seb, int x, int y, int width, int anchor,
                                 int space) {
    DrawRepeatSebW(g, seb, x, y, width, 0, anchor, space);
}
void DrawRepeatSeb(Graphics& g, const Seb& seb, int x, int y, int width, int height);
void DrawSebRepeatHorizontal(Graphics& g, ResourceManager& res, int x, int y, int seb, int frame,
                             int right, int anchor = kTopLeft, int space = 0);

}  // namespace game::Lib
