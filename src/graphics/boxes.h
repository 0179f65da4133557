#pragma once

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/shape.h"

// Boxes with one or more colours, from the outside to the inside.
namespace morvo::Lib {

using Colors = std::initializer_list<int32_t>;

inline void FillBox(Graphics& g, float x, float y, float w, float h, int32_t color) {
    g.FillRect(x, y, w, h, color);
}
inline void FillBox(Graphics& g, float x, float y, float w, float h, Colors colors) {
    Shape::DrawBox(g, x, y, w, h, colors);
}
inline void RectBox(Graphics& g, float x, float y, float w, float h, Colors colors) {
    Shape::DrawRect(g, x, y, w, h, colors);
}
inline void FillBox2(Graphics& g, float x, float y, float w, float h, int32_t border,
                     int32_t inside) {
    RectBox(g, x, y, w, h, {border});
    g.FillRect(x + 1, y + 1, w - 2, h - 2, inside);
}
inline void FillBox3(Graphics& g, float x, float y, float w, float h, int32_t border1,
                     int32_t border2, int32_t inside) {
    RectBox(g, x, y, w, h, {border1, border2});
    g.FillRect(x + 2, y + 2, w - 4, h - 4, inside);
}
// An outline with a shadow on the right and at the bottom.
inline void DrawShadowRect2(Graphics& g, float x, float y, float w, float h, int32_t border,
                            int32_t shadow) {
    g.DrawRect2(x, y, w, h, shadow);
    g.DrawRect2(x, y, w - 1, h - 1, border);
}

// A bar with `ratio` percent, without a background. Only an empty bar looks empty.
inline void DrawGauge(Graphics& g, int x, int y, int width, int height, int ratio, int32_t color) {
    int length = ratio > 0 ? std::min(std::max(width * ratio / 100, 1), width) : 0;
    if (length > 0) g.FillRect(float(x), float(y), float(length), float(height), color);
}

// ---- Vertical gradients from `start` at the top to `end`, in bands of `step` pixels. The rest at
// the bottom has the colour of the last complete band. In the functions of Shape it has the end
// colour.
inline void FillGradationRectV(Graphics& g, int x, int y, int w, int h, int32_t start, int32_t end,
                               int step) {
    if (w < 1 || h < 1) return;
    int row = 0, band = std::max(step, 1);
    auto mix = [&](int shift) {
        int from = start >> shift & 255, to = end >> shift & 255;
        return from + (to - from) * (row * 100 / h) / 100;
    };
    int32_t color = Graphics::GetColorOfRGB(mix(16), mix(8), mix(0));
    for (; row < h - band; row += band) {
        color = Graphics::GetColorOfRGB(mix(16), mix(8), mix(0));
        g.FillRect(x, y + row, w, band, color);
    }
    g.FillRect(x, y + row, w, h - row, color);
}
inline void DrawGradationBox(Graphics& g, int x, int y, int w, int h, int32_t border1,
                             int32_t border2, int32_t start, int32_t end, int step) {
    RectBox(g, float(x), float(y), float(w), float(h), {border1, border2});
    FillGradationRectV(g, x + 2, y + 2, w - 4, h - 4, start, end, step);
}
inline void FillGradationRect2(Graphics& g, int x, int y, int w, int h, int32_t border,
                               int32_t start, int32_t end) {
    RectBox(g, float(x), float(y), float(w), float(h), {border});
    FillGradationRectV(g, x + 1, y + 1, w - 2, h - 2, start, end, 2);
}
inline void FillGradationRect3(Graphics& g, int x, int y, int w, int h, int32_t border1,
                               int32_t border2, int32_t start, int32_t end) {
    DrawGradationBox(g, x, y, w, h, border1, border2, start, end, 2);
}

// ---- With a centred text; the second function reads tags in it
inline void DrawTextBox(Graphics& g, std::string_view text, int32_t color, int x, int y, int w,
                        int h, Colors colors) {
    FillBox(g, float(x), float(y), float(w), float(h), colors);
    g.DrawString(text, float(x + w / 2), float(y + h / 2),
                 Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE, color);
}
inline void DrawTextBox2(Graphics& g, std::string_view text, int32_t color, int x, int y, int w,
                         int h, Colors colors) {
    FillBox(g, float(x), float(y), float(w), float(h), colors);
    g.DrawString2(text, float(x + w / 2), float(y + h / 2),
                  Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE, color);
}

}  // namespace morvo::Lib
