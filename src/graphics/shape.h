#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>

namespace morvo {

class Graphics;
class ResourceManager;

namespace Shape {

// An outline for each colour, from the outside to the inside. DrawBox fills the rest with the last
// colour.
void DrawBox(Graphics& g, float x, float y, float w, float h, std::span<const int32_t> colors);
void DrawRect(Graphics& g, float x, float y, float w, float h, std::span<const int32_t> colors);
inline void DrawBox(Graphics& g, float x, float y, float w, float h,
                    std::initializer_list<int32_t> colors) {
    DrawBox(g, x, y, w, h, std::span(colors.begin(), colors.size()));
}
inline void DrawRect(Graphics& g, float x, float y, float w, float h,
                     std::initializer_list<int32_t> colors) {
    DrawRect(g, x, y, w, h, std::span(colors.begin(), colors.size()));
}
void FillGradationRectV(Graphics& g, int x, int y, int w, int h, int32_t startColor,
                        int32_t endColor, int step);

}  // namespace Shape

namespace Color {

inline constexpr int32_t FontBlack = int32_t(0xFF1E1E1E);
inline int32_t Get(int r, int g, int b, int a) {
    return int32_t(uint32_t(a) << 24 | uint32_t(r << 16 | g << 8 | b));
}

}  // namespace Color

// Bars that are filled from the left up to `rate` percent. The one with two colours is at most 100
// pixels wide.
namespace Gauge {

void Draw(Graphics& g, int x, int y, int w, int h, int32_t color, int32_t bgColor, int rate);
void Draw(Graphics& g, int x, int y, ResourceManager& set, int seb, int rate, int scale);

}  // namespace Gauge

}  // namespace morvo
