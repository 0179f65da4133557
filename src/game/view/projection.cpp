#include "game/view/projection.h"

namespace game {

Location AppData::GetCellLocation(int x, int y, int stepX, int stepY) {
    // Moved by a hundred cells, so that the divisions also go down west and north of the map.
    const int across = x + stepX * 99 + y * stepX / stepY;
    const int down = y + stepY * 101 - x * stepY / stepX;
    return {(across / stepX - 100) / 2, (down / stepY - 100) / 2};
}

}  // namespace game
