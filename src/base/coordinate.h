#pragma once

namespace morvo {

template <class T>
struct Vector2D {
    T x = {}, y = {};
    bool operator==(const Vector2D&) const = default;
};

struct Index {
    int x = 0, y = 0;
    bool operator==(const Index&) const = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;
    bool operator==(const Vector3&) const = default;
};

}  // namespace morvo
