#pragma once

#include <cmath>
#include <numbers>

#include "graphics/transform.h"

namespace morvo::MorvoMath {

// The position of a point on a screen of 240 × 240, and its distance. `view` is the viewer's
// transformation; this function moves it by the point. The angle of view is in degrees.
inline Vector3D TransPoint(const Vector3D& point, Transform& view, int viewAngle) {
    view.Translate(point);
    Vector3D seen = view.TransVector({});
    float scale = 120 / float(std::tan(viewAngle / 2 * std::numbers::pi / 180));
    return {scale * seen.x / seen.z + 120, scale * seen.y / seen.z + 120, seen.z};
}

}  // namespace morvo::MorvoMath
