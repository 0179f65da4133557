/*
 * Computes positions along curves of movement from a start value, an end value and a frame. The
 * float curves go through Between, which handles frames outside the range and passes the others on
 * as a share of the length and a distance. The integer versions of the Back curves cut off the
 * fraction of the float result. EaseOutCubic and Parabola do without Between and so have no
 * limits.
 */
#include "graphics/easing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "graphics/graph.h"

namespace morvo {

namespace {

// Makes the Back curves overshoot by about 10% of the distance: from 0 to 100, BackOut peaks near
// 110.
constexpr float kOvershoot = 1.70158f;

float SinOfRadians(float angle) { return FastMath::Sin(angle * 57.29578f); }

template <class Curve>
float Between(float v0, float v1, float length, float frame, Curve curve) {
    if (frame < 0) return v0;
    // Also catches a length of 0, so the division below never sees it.
    if (frame >= length) return v1;
    return curve(frame / length, v1 - v0);
}

}  // namespace

float Easing::CubicInOut(float v0, float v1, float length, float frame) {
    return Between(v0, v1, length, frame, [&](float t, float c) {
        float u = 2 * t, w = u - 2;
        float value = v0 + c * 0.5f * (u < 1 ? u * u * u : w * w * w + 2);
        // Rounding must not push the value past either end. v0 may be the larger one.
        return std::clamp(value, std::min(v0, v1), std::max(v0, v1));
    });
}

float Easing::SineInOut(float v0, float v1, float length, float frame) {
    return Between(v0, v1, length, frame, [&](float t, float c) {
        return float(v0 - 0.5 * c * (std::cos(std::numbers::pi * t) - 1));
    });
}

float Easing::ElasticIn(float v0, float v1, float length, float frame) {
    float period = 0.3f * length;
    return Between(v0, v1, length, frame, [&](float t, float c) {
        float w = t - 1;
        // The swing grows from about a thousandth of the distance to all of it. The shift by a
        // quarter period makes the sine -1 at the end, which gives v0 + c.
        return v0 - c * float(std::exp2(10.0 * w)) *
                        SinOfRadians((w * length - period / 4) * 6.2831855f / period);
    });
}

float Easing::ElasticOut(float v0, float v1, float length, float frame) {
    float period = 0.3f * length;
    return Between(v0, v1, length, frame, [&](float t, float c) {
        return v0 + (c + c * float(std::exp2(-10.0 * t)) *
                             SinOfRadians((t * length - period / 4) * 6.2831855f / period));
    });
}

float Easing::BackIn(float v0, float v1, float length, float frame) {
    return Between(v0, v1, length, frame, [&](float t, float c) {
        return v0 + c * t * t * ((kOvershoot + 1) * t - kOvershoot);
    });
}

float Easing::BackOut(float v0, float v1, float length, float frame) {
    return Between(v0, v1, length, frame, [&](float t, float c) {
        float w = t - 1;
        return v0 + c * (w * w * ((kOvershoot + 1) * w + kOvershoot) + 1);
    });
}

int Easing::BackIn(int v0, int v1, int length, int frame) {
    return int(BackIn(float(v0), float(v1), float(length), float(frame)));
}
int Easing::BackOut(int v0, int v1, int length, int frame) {
    return int(BackOut(float(v0), float(v1), float(length), float(frame)));
}

int Easing::EaseOutCubic(int v0, int v1, int length, int frame) {
    // Needs a length other than 0. From 0 to 100 in 10 frames, frame 5 gives w = -0.5 and 87.5,
    // cut to 87.
    float w = float(frame) / float(length) - 1;
    return int(float(v0) + float(v1 - v0) * (w * w * w + 1));
}

int Easing::Parabola(int height, int length, int frame) {
    return int(Parabola(float(height), length, frame));
}
float Easing::Parabola(float height, int length, int frame) {
    if (length == 0) return 0;
    float t = float(frame) / float(length);
    // Reaches `height` at half the length and is negative outside the range.
    return height * (4 * t - 4 * t * t);
}

}  // namespace morvo
