#pragma once
#include "base/coordinate.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace game {
class Entity;
class MyFormBase;
class World;
}  // namespace game

// Conversions between the world, its picture and the screen. Points of the picture do not depend on
// the camera. With `camera` the position of the camera is subtracted; the result is a point of the
// view.
namespace game::AppData {

Pos ToScreenPos(World& world, float x, float y, float z, bool camera);
Pos ToScreenPos(const Entity* entity, bool camera);  // (0, 0) for an entity without a position
Pos TopViewToScreenPos(World& world, float x, float y, float z,
                       bool camera);  // never from the side

// The cell at a point of the picture. `stepY` is the height of a row on the screen.
Location GetCellLocation(int x, int y, int stepX, int stepY);

// The form that shows the running world: the town, or the current fight.
const MyFormBase* Viewer();
const MyFormBase* Fight();
void SetViewer(const MyFormBase* fight);  // null: back to the town

// Whether a rectangle is inside the view. Touching its edge is enough.
bool IsInOffscreen(int x, int y, int width, int height);
bool IsInOffscreen(const Entity* entity, int anchor = kTopLeft);

// Stores two small numbers in one.
constexpr int PackXY(int x, int y) { return x * 10000 + y; }
constexpr Pos UnPackXY(int value) { return {value / 10000, value % 10000}; }

// The position of something that falls from p1 and bounces at p2, after this many frames.
int GravityMoving(int p1, int p2, float bounce, int frame, float speed, float gravity);

}  // namespace game::AppData
