#pragma once

#include <cstdint>
#include <utility>

namespace morvo {

// Curves of movement. All values that grow with a level use Easing, too.
namespace Graph {

// v0 before frame 0, v1 from frame `length` on. Edging 0 is a straight line, 100 starts fast and
// ends slowly, −100 does the opposite.
int Easing(int v0, int v1, int length, int frame, int edging);
int64_t Easing(int64_t v0, int64_t v1, int64_t length, int64_t frame, int edging);
float Easing(float v0, float v1, float length, float frame, float edging);
int Lerp(int v1, int v2, int length, int frame);
std::pair<int, int> Bezier(int x1, int y1, int x2, int y2, int x3, int y3, int t);
std::pair<float, float> BezierF(float x1, float y1, float x2, float y2, float x3, float y3, int t);

}  // namespace Graph

// Angles in degrees.
namespace FastMath {

float Sin(float a);
float Cos(float a);
float Tan(float a);
float Asin(float a);
float Acos(float a);
float Atan(float a);
float Atan2(float a, float b);  // of the point (a, b); always 0 to 180
float Sqrt(float x);
float Abs(float a);
constexpr float Add(float x, float y) { return x + y; }
constexpr float Sub(float x, float y) { return x - y; }
constexpr float Mul(float x, float y) { return x * y; }
constexpr float Div(float x, float y) { return x / y; }
// Fixed-point numbers; 4096 means 1. Throws if a value is too large.
int FloatToInnerInt(float value);
constexpr float InnerIntToFloat(int value) { return float(value) / 4096; }

}  // namespace FastMath

}  // namespace morvo
