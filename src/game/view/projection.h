#pragma once
#include "base/coordinate.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace game {
class Entity;
class MyFormBase;
class World;
struct PositionComponent;
}  // namespace game

// Between the world, its picture and the screen. A point of the picture does not know the camera;
// with `camera` its position is taken off, which gives a point of the view.
namespace game::AppData {

Pos ToScreenPos(World& world, float x, float y, float z, bool camera);
Pos ToScreenPos(const Entity* entity, bool camera);  // (0, 0) for one that is nowhere
Pos TopViewToScreenPos(World& world, float x, float y, float z,
                       bool camera);  // never from the side

// The cell under a point of the picture. `stepY` is the step of a row on the screen.
Location GetCellLocation(int x, int y, int stepX, int stepY);

// The form that shows the world which runs: the town, or a fight while there is one.
const MyFormBase* Viewer();
const MyFormBase* Fight();
void SetViewer(const MyFormBase* fight);  // null: the town again

// Whether a rectangle of the view can be seen; touching its edge counts.
bool IsInOffscreen(int x, int y, int width, int height);
bool IsInOffscreen(const Entity* entity, int anchor = kTopLeft);

// Two small numbers in one.
constexpr int PackXY(int x, int y) { return x * 10000 + y; }
constexpr Pos UnPackXY(int value) { return {value / 10000, value % 10000}; }

// Where something that falls from p1 and bounces on p2 is after so many frames.
int GravityMoving(int p1, int p2, float bounce, int frame, float speed, float gravity);

}  // namespace game::AppData
