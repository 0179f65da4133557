/*
 * Builds and applies 4 × 4 matrices for moving, scaling, turning and viewing points. Translate,
 * Scale and Rotate each fill a fresh matrix and pass it to Multiply, which puts it on the right of
 * the current one, while LookAt replaces what was there before.
 */
#include "graphics/transform.h"

#include <cmath>
#include <stdexcept>

#include "graphics/graph.h"
#include "io/stream_util.h"

namespace morvo {

// Runs before the matrix is touched, so a call that throws here leaves the transform as it was.
static void CheckFinite(const Vector3D& v) {
    if (std::isinf(v.x) || std::isinf(v.y) || std::isinf(v.z))
        throw std::invalid_argument("a transform without end");
}

Vector3D Vector3D::Normalize() const {
    float length = std::sqrt(Dot(*this));
    if (length == 0) throw std::invalid_argument("a vector without length has no direction");
    return *this * (1 / length);
}

void Vector3D::Serialize(OutputStream& out) const {
    for (float value : {x, y, z}) StreamUtil::WriteFloat(out, value);
}
void Vector3D::Deserialize(InputStream& in) {
    for (float* value : {&x, &y, &z}) *value = StreamUtil::ReadFloat(in);
}

// Element 6, row 1 and column 2, sums elements 4 to 7 here with 2, 6, 10 and 14 of the other. The
// separate product is needed because the old values are read until the end.
Transform& Transform::Multiply(const Transform& other) {
    std::array<float, 16> product{};
    for (size_t i = 0; i < 16; i++)
        for (size_t k = 0; k < 4; k++)
            product[i] += mtx_[i / 4 * 4 + k] * other.mtx_[4 * k + i % 4];
    mtx_ = product;
    return *this;
}

Transform& Transform::Translate(const Vector3D& by) {
    CheckFinite(by);
    Transform t;
    t.mtx_[3] = by.x, t.mtx_[7] = by.y, t.mtx_[11] = by.z;
    return Multiply(t);
}

Transform& Transform::Scale(const Vector3D& by) {
    CheckFinite(by);
    Transform t;
    t.mtx_[0] = by.x, t.mtx_[5] = by.y, t.mtx_[10] = by.z;
    return Multiply(t);
}

Transform& Transform::Rotate(const Vector3D& axis, float angle) {
    CheckFinite(axis);
    CheckFinite({angle});
    // The formula below holds only for an axis of length 1. About z, with cosine 0 and sine 1, it
    // turns (1, 0, 0) into (0, 1, 0).
    auto [x, y, z] = axis.Normalize();
    float c = FastMath::Cos(angle), s = FastMath::Sin(angle), k = 1 - c;
    Transform t;
    t.mtx_ = {c + x * x * k,
              x * y * k - z * s,
              x * z * k + y * s,
              0,
              x * y * k + z * s,
              c + y * y * k,
              y * z * k - x * s,
              0,
              x * z * k - y * s,
              y * z * k + x * s,
              c + z * z * k,
              0,
              0,
              0,
              0,
              1};
    return Multiply(t);
}

// Throws if both points are equal, as there is no direction then. The row of `above` is negated
// because y points down.
Transform& Transform::LookAt(const Vector3D& position, const Vector3D& look, const Vector3D& up) {
    Vector3D ahead = (look - position).Normalize();
    Vector3D side = ahead.Cross(up.Normalize()), above = side.Cross(ahead);
    mtx_ = {side.x,  side.y,  side.z,  0, -above.x, -above.y, -above.z, 0,
            ahead.x, ahead.y, ahead.z, 0, 0,        0,        0,        1};
    // Points are first moved by the negative position and then turned.
    return Translate(position * -1);
}

Transform& Transform::Transpose() {
    // Stays below the diagonal, because a second swap would undo the first.
    for (size_t row = 0; row < 4; row++)
        for (size_t column = 0; column < row; column++)
            std::swap(mtx_[4 * row + column], mtx_[4 * column + row]);
    return *this;
}

void Transform::TransVectorXY(float& x, float& y) const {
    Vector3D point = TransVector({x, y, 0});
    x = point.x, y = point.y;
}
void Transform::TransVectorXZ(float& x, float& z) const {
    Vector3D point = TransVector({x, 0, z});
    x = point.x, z = point.z;
}

// The point counts as having a fourth component of 1; the last row is not used.
Vector3D Transform::TransVector(const Vector3D& p) const {
    auto row = [&](size_t i) {
        return mtx_[i] * p.x + mtx_[i + 1] * p.y + mtx_[i + 2] * p.z + mtx_[i + 3];
    };
    return {row(0), row(4), row(8)};
}

}  // namespace morvo
