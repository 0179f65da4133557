#pragma once
#include "base/coordinate.h"
#include "game/game.h"

namespace game::AppData {

// The cell under a point of the picture. `stepY` is the step of a row on the screen.
Location GetCellLocation(int x, int y, int stepX, int stepY);

}  // namespace game::AppData
