#include "graphics/transform.h"

#include <cmath>
#include <stdexcept>

#include "graphics/graph.h"

namespace morvo {

Vector3D Vector3D::Normalize() const {
    float length = std::sqrt(Dot(*this));
    if (length == 0) throw std::invalid_argument("a vector without length has no direction");
    return *this * (1 / length);
}

Transform& Transform::Multiply(const Transform& other) {
    std::array<float, 16> product{};
    for (size_t i = 0; i < 16; i++)
        for (size_t k = 0; k < 4; k++)
            product[i] += mtx_[i / 4 * 4 + k] * other.mtx_[4 * k + i % 4];
    mtx_ = product;
    return *this;
}

Transform& Transform::Translate(const Vector3D& by) {
    Transform t;
    t.mtx_[3] = by.x, t.mtx_[7] = by.y, t.mtx_[11] = by.z;
    return Multiply(t);
}

Transform& Transform::Scale(const Vector3D& by) {
    Transform t;
    t.mtx_[0] = by.x, t.mtx_[5] = by.y, t.mtx_[10] = by.z;
    return Multiply(t);
}

Transform& Transform::Rotate(const Vector3D& axis, float angle) {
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

Vector3D Transform::TransVector(const Vector3D& p) const {
    auto row = [&](size_t i) {
        return mtx_[i] * p.x + mtx_[i + 1] * p.y + mtx_[i + 2] * p.z + mtx_[i + 3];
    };
    return {row(0), row(4), row(8)};
}

}  // namespace morvo
