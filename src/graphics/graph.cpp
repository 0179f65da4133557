/*
 * Computes movement curves and trigonometry in degrees from the arguments alone, without stored
 * state. The easing overloads share one template that bends a straight line with the sine defined
 * further down, while the other curves weight their points themselves.
 */
#include "graphics/graph.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include <fmt/format.h>

namespace morvo {

namespace {

constexpr double kRadian = std::numbers::pi / 180;

// v0 and v1 are floats, because long level curves depend on single precision.
template <class Value, class Length>
Value EaseBetween(Value v0, Value v1, Length length, Length frame, float edging) {
    if (frame < 0) return v0;
    // A length of 0 ends here for frames from 0 on, so the division below cannot meet it.
    if (frame >= length) return v1;
    float t = float(frame) / float(length);
    // Converts to radians first, because the last digit of long curves depends on it.
    constexpr float kPi = std::numbers::pi_v<float>;
    // With edging 100 the speed falls from 2 to 0. Halfway from 0 to 100, the bend is 0.318 and
    // the integer result 81 instead of 50.
    float bend = edging == 0 ? 0 : edging / 314.15927f * FastMath::Sin(t * kPi * 180 / kPi);
    float x = float(v0) + float(v1 - v0) * (t + bend);
    // Edging beyond 100 would overshoot. The bounds are ordered because v1 may be smaller than v0.
    return std::clamp(Value(x), std::min(v0, v1), std::max(v0, v1));
}

}  // namespace

int Graph::Easing(int v0, int v1, int length, int frame, int edging) {
    return EaseBetween(v0, v1, length, frame, edging);
}
int64_t Graph::Easing(int64_t v0, int64_t v1, int64_t length, int64_t frame, int edging) {
    return EaseBetween(v0, v1, length, frame, edging);
}
float Graph::Easing(float v0, float v1, float length, float frame, float edging) {
    return EaseBetween(v0, v1, length, frame, edging);
}

// Slows down evenly, because each frame adds one weight less. From 0 to 100 with length 4, the
// weights 4, 3 and 2 of 10 give 40, 70 and 90; later frames stay at 90.
int Graph::Lerp(int v1, int v2, int length, int frame) {
    frame = std::min(frame, length - 1);
    if (frame <= 0) return v1;
    constexpr int64_t kUnit = 100'000'000;
    int64_t n = length, f = frame;
    int64_t step = (v2 * kUnit - v1 * kUnit) / (n * (n + 1) / 2);
    return int((v1 * kUnit + step * (f * n - f * (f - 1) / 2)) / kUnit);
}

// t runs from 0 to 4096, so the weights add up to 1 << 24. Points 0, 100, 0 give 50 at t = 2048.
std::pair<int, int> Graph::Bezier(int x1, int y1, int x2, int y2, int x3, int y3, int t) {
    auto at = [t = int64_t(t), u = int64_t(4096 - t)](int a, int b, int c) {
        return int((u * (u * a + 2 * t * b) + t * t * c) / (1 << 24));
    };
    return {at(x1, x2, x3), at(y1, y2, y3)};
}

std::pair<float, float> Graph::BezierF(float x1, float y1, float x2, float y2, float x3, float y3,
                                       int t) {
    auto at = [t = float(t), u = float(4096 - t)](float a, float b, float c) {
        return (t * (t * c) + 2 * b * t * u + u * (u * a)) / (1 << 24);
    };
    return {at(x1, x2, x3), at(y1, y2, y3)};
}

float FastMath::Sin(float a) { return float(std::sin(a * kRadian)); }
float FastMath::Cos(float a) { return float(std::cos(a * kRadian)); }
float FastMath::Tan(float a) { return std::isfinite(a) ? float(std::tan(a * kRadian)) : 0; }

float FastMath::Asin(float a) {
    if (std::isnan(a)) throw std::invalid_argument("asin: not a number");
    if (a < -1 || a > 1) throw std::domain_error(fmt::format("asin OutOfRange:{} / [-1, 1]", a));
    return float(std::asin(double(a)) / kRadian);
}
float FastMath::Acos(float a) { return float(std::acos(double(a)) / kRadian); }
float FastMath::Atan(float a) { return float(std::atan(double(a)) / kRadian); }
// A negative b adds half a turn, so (0, 1) and (0, -1) both give 90.
float FastMath::Atan2(float a, float b) {
    return float(std::atan2(double(b), double(a)) / kRadian + (b < 0 ? 180 : 0));
}
float FastMath::Sqrt(float x) { return std::sqrt(x); }
float FastMath::Abs(float a) { return std::fabs(a); }

int FastMath::FloatToInnerInt(float value) {
    double inner = double(value) * 4096;
    // Negated so that NaN fails, too. The bounds lie just outside the int range because the cast
    // cuts off fractions.
    if (!(inner > -2147483649.0 && inner < 2147483648.0))
        throw std::invalid_argument(fmt::format("{} is too large for a fixed point", value));
    return int(inner);
}

}  // namespace morvo
