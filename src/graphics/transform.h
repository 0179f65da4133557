#pragma once

#include <array>

#include "io/stream.h"

namespace morvo {

struct Vector3D {
    float x = 0, y = 0, z = 0;

    Vector3D operator+(const Vector3D& o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vector3D operator-(const Vector3D& o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vector3D operator*(float k) const { return {x * k, y * k, z * k}; }
    float Dot(const Vector3D& o) const { return x * o.x + y * o.y + z * o.z; }
    Vector3D Cross(const Vector3D& o) const {
        return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
    }
    Vector3D operator/(float k) const { return {x / k, y / k, z / k}; }
    Vector3D Normalize() const;  // throws if the length is 0
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
    bool operator==(const Vector3D&) const = default;
};

// A 4 × 4 transformation for column vectors, stored by rows. Each call is applied before the
// earlier ones.
class Transform {
  public:
    const std::array<float, 16>& Get() const { return mtx_; }
    void Set(const std::array<float, 16>& matrix) { mtx_ = matrix; }
    float Get(size_t index) const { return mtx_.at(index); }
    void Set(size_t index, float value) { mtx_.at(index) = value; }
    void SetIdentity() { *this = {}; }

    Transform& Multiply(const Transform& other);
    Transform& Translate(const Vector3D& by);
    Transform& Scale(const Vector3D& by);
    Transform& Rotate(const Vector3D& axis, float angle);  // in degrees
    // The view from `position` towards `look`. x points to the right, y down and z away from the
    // viewer.
    Transform& LookAt(const Vector3D& position, const Vector3D& look, const Vector3D& up);
    Transform& Transpose();
    Vector3D TransVector(const Vector3D& point) const;
    void TransVectorXY(float& x, float& y) const;
    void TransVectorXZ(float& x, float& z) const;

  private:
    std::array<float, 16> mtx_{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

}  // namespace morvo
