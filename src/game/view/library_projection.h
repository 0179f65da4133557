#pragma once
#include "base/coordinate.h"
#include "game/game.h"

// More conversions between the world and its picture. Those that this game uses are in
// projection.h.
namespace game {
class World;
struct PositionComponent;
}  // namespace game
namespace game::AppData {

// For a place, which may be null, and for a cell of a map with these steps. With `camera` the
// result is a point of the view.
Pos ToScreenPos(World& world, const PositionComponent* place, bool camera);
Pos ToScreenPos(World& world, int xi, int yi, int stepX, int stepZ, bool camera);
Pos PositionComponentToScreenPos(World& world, const PositionComponent* place,
                                 bool camera);  // never from the side

// The same for points on the ground, and the way back.
constexpr int TransormIsometricViewX(int topX, int topY) { return topX - topY; }
constexpr int TransormIsometricViewY(int topX, int topY) { return (topX + topY) / 2; }
constexpr float TransormIsometricViewX(float topX, float topY) { return topX - topY; }
constexpr float TransormIsometricViewY(float topX, float topY) { return (topX + topY) * 0.5f; }
constexpr int TransormTopViewX(int isoX, int isoY) { return isoY + isoX / 2; }
constexpr int TransormTopViewY(int isoX, int isoY) { return isoY - isoX / 2; }
constexpr Pos TransormTopView(int isoX, int isoY) {
    return {TransormTopViewX(isoX, isoY), TransormTopViewY(isoX, isoY)};
}

// The upper corner of a cell in the picture of the island, and its middle. The offset goes along
// the two edges of the cell.
Pos GetIsometric(int xi, int yi);
inline int GetIsometricX(int xi, int yi) { return GetIsometric(xi, yi).x; }
inline int GetIsometricY(int xi, int yi) { return GetIsometric(xi, yi).y; }
Pos GetCellCenter(int xi, int yi, int offsetX = 0, int offsetY = 0);

// The point where two edges meet. One goes through the first point, the other one, in the other
// direction, through the second point.
constexpr Pos GetCrossPoint(int x1, int y1, int x2, int y2, bool side) {
    int half = side ? 2 : -2;
    return {x2 / 2 + x1 / 2 + (side ? y2 - y1 : y1 - y2), (y1 + y2 + x2 / half - x1 / half) / 2};
}

}  // namespace game::AppData
