/*
 * Implements vector lengths, the direction between two cells, and the way back from picture points
 * to cells.
 */
#include "base/coordinate.h"

#include <cmath>
#include <cstdlib>

#include "base/numbers.h"

namespace morvo {

float Vector3::Magnitude() const { return std::sqrt(x * x + y * y + z * z); }
Vector3 Vector3::Normalized() const {
    float length = Magnitude();
    // Avoids dividing by zero.
    return length == 0 ? Vector3{} : Vector3{x / length, y / length, z / length};
}
float Vector3::Distance(Vector3 a, Vector3 b) { return (a - b).Magnitude(); }

int Direction::Look(int x1, int y1, int x2, int y2) {
    int dx = x2 - x1, dy = y2 - y1;
    // Ties go to the vertical axis, and equal cells give UP.
    if (std::abs(dy) < std::abs(dx)) return dx < 1 ? LEFT : RIGHT;
    return dy < 1 ? UP : DOWN;
}

Location Coordinate::TopViewToCellLocation(float x, float y, int stepX, int stepY) {
    return {Div(ToInt(x), stepX), Div(ToInt(y), stepY)};
}

Location Coordinate::IsometricToCellLocation(float x, float y, int stepX, int stepY) {
    int isoX = ToInt(x), isoY = ToInt(y);
    // Half a step moves the diamond's middle inside its cell. With steps of 16, point (16, 24)
    // becomes (40, 24), cell (2, 1).
    return TopViewToCellLocation(isoY + isoX / 2 + stepX / 2, isoY - isoX / 2 + stepY / 2, stepX,
                                 stepY);
}

}  // namespace morvo
