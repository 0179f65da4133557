#pragma once

#include <cstdint>

namespace morvo {

template <class T>
struct Vector2D {
    T x = {}, y = {};
    bool operator==(const Vector2D&) const = default;
};
using Location = Vector2D<int>;  // a cell: column and row
using Index = Vector2D<int>;     // an area of the world map
using Pos = Vector2D<int>;       // a place on the screen

struct Vector3 {
    float x = 0, y = 0, z = 0;
    bool operator==(const Vector3&) const = default;

    static const Vector3 zero, right, up, forward;

    float Magnitude() const;
    Vector3 Normalized() const;  // a vector of length 0 stays as it is
    static float Distance(Vector3 a, Vector3 b);
};
inline constexpr Vector3 Vector3::zero{}, Vector3::right{1, 0, 0}, Vector3::up{0, 1, 0},
    Vector3::forward{0, 0, 1};
constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator*(Vector3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }

namespace Direction {

enum { UP, RIGHT, DOWN, LEFT, END };
inline constexpr int DIRECTIONS[] = {UP, RIGHT, DOWN, LEFT};
inline constexpr const char* NAMES[] = {"UP", "RIGHT", "DOWN", "LEFT"};
inline constexpr Location OFFSETS[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
inline constexpr Location DIAGONAL_OFFSETS[] = {{-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
inline constexpr Location OCTAGONAL_OFFSETS[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                                 {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

constexpr int Invert(int direction) { return (direction + 2) % 4; }
constexpr bool IsUpOrDown(int direction) { return (direction & ~2) == 0; }
constexpr bool IsRightOrLeft(int direction) { return (direction & ~2) == 1; }
int Look(int x1, int y1, int x2, int y2);  // the direction from cell 1 to cell 2

}  // namespace Direction

// Conversions between cells and points of the picture. Seen from above, the map is a grid with
// cells of stepX by stepY. The isometric picture shows it turned by 45 degrees and half as high;
// the point of a cell is the middle of its diamond. All divisions round towards zero. So points up
// to one cell outside of the map still belong to row or column 0.
namespace Coordinate {

constexpr Pos CellLocationToIsometric(int xi, int yi, int stepX, int stepY) {
    return {xi * stepX - yi * stepY, (xi * stepX + yi * stepY) / 2};
}
Location TopViewToCellLocation(float x, float y, int stepX, int stepY);
Location IsometricToCellLocation(float x, float y, int stepX, int stepY);
constexpr int IsometricToTopViewX(int isoX, int isoY) { return isoY + isoX / 2; }
constexpr int IsometricToTopViewY(int isoX, int isoY) { return isoY - isoX / 2; }
constexpr int TopViewToIsometricX(int topX, int topY) { return topX - topY; }
constexpr int TopViewToIsometricY(int topX, int topY) { return (topX + topY) / 2; }

}  // namespace Coordinate

}  // namespace morvo
