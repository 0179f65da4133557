#pragma once

#include <cmath>
#include <numbers>

#include "graphics/transform.h"

namespace morvo::MorvoMath {

// Where a point stands on a screen of 240 x 240, and how far away it is: as seen through `view`,
// which is moved by the point, with an angle of view in degrees.
inline Vector3D TransPoint(const Vector3D& point, Transform& view, int viewAngle) {
    view.Translate(point);
    Vector3D seen = view.TransVector({});
    float scale = 120 / float(std::tan(viewAngle / 2 * std::numbers::pi / 180));
    return {scale * seen.x / seen.z + 120, scale * seen.y / seen.z + 120, seen.z};
}

}  // namespace morvo::MorvoMath
