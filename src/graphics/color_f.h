/*
 * Converts colours between packed integers and four floats. ArgbToColor and ColorToArgb undo each
 * other, the Rgb variants force full alpha, and Pack uses another byte order and another rounding.
 */
#pragma once

#include <algorithm>
#include <cstdint>

namespace morvo {

// A colour with values from 0 to 1
struct ColorF {
    float r = 0, g = 0, b = 0, a = 0;
    bool operator==(const ColorF&) const = default;
};

inline ColorF ArgbToColor(int32_t argb) {
    auto part = [argb](int shift) { return float(uint32_t(argb) >> shift & 255) / 255; };
    return {part(16), part(8), part(0), part(24)};
}
inline ColorF RgbToColor(int32_t rgb) { return ArgbToColor(rgb | int32_t(0xFF000000)); }

inline int32_t ColorToArgb(const ColorF& color) {
    // Cuts off instead of rounding, so 0.5 becomes 127, while Pack gives 128. The small addend
    // keeps a product just below a whole number from losing a step.
    auto part = [](float share) { return uint32_t(std::clamp(share, 0.f, 1.f) * 255 + 0.001f); };
    return int32_t(part(color.a) << 24 | part(color.r) << 16 | part(color.g) << 8 | part(color.b));
}
inline int32_t ColorToRgb(const ColorF& color) { return ColorToArgb(color) | int32_t(0xFF000000); }

// Bytes r g b a for the renderer
inline uint32_t Pack(float r, float g, float b, float a) {
    auto part = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
    return part(r) | part(g) << 8 | part(b) << 16 | part(a) << 24;
}

}  // namespace morvo
