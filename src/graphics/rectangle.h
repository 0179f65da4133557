#pragma once

namespace morvo {

// An area given by its edges. The right and bottom edge are not part of it.
template <class T>
struct BasicRectangle {
    T left{}, top{}, right{}, bottom{};

    void Set(T l, T t, T r, T b) { left = l, top = t, right = r, bottom = b; }
    T Width() const { return right - left; }
    T Height() const { return bottom - top; }
    bool operator==(const BasicRectangle&) const = default;
};

using Rectangle = BasicRectangle<int>;
using RectangleF = BasicRectangle<float>;

}  // namespace morvo
