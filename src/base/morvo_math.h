#pragma once

// Which borders belong to a shape is part of the game's rules.
namespace morvo::MorvoMath {

// Strictly inside: a point on any edge is outside. To test a cell against cells, use
// Rect::Contains.
template <class T>
constexpr bool CheckHitPointRect(T x, T y, T rcx, T rcy, T rcw, T rch) {
    return rcx < x && x < rcx + rcw && rcy < y && y < rcy + rch;
}
// Rectangles that only touch overlap.
template <class T>
constexpr bool CheckHitRect(T x1, T y1, T w1, T h1, T x2, T y2, T w2, T h2) {
    return x1 <= x2 + w2 && x2 <= x1 + w1 && y1 <= y2 + h2 && y2 <= y1 + h1;
}

}  // namespace morvo::MorvoMath
