#pragma once
#include <optional>

#include "base/coordinate.h"
#include "base/list.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {
class Entity;
class World;
struct MapChipData;

// The cells that a map chip covers. Large chips are built of blocks of `unitWidth` × `unitHeight`
// cells.
namespace Footprint {

Rect Of(const Entity& chip);  // its current cells
// Some buildings consist of several pieces. Lists all pieces, the oldest one first; for other
// buildings just the chip.
List<Entity*> Pieces(Entity& chip);
Rect Alone(const MapChipData& chip, Location first, int dir);
// The area from one block to another, for chips that are placed as a line or over an area.
Rect Laid(const MapChipData& chip, Location from, Location to, int dir);

bool IsLaid(const MapChipData& chip);  // over a line or an area
int BlockSize(const MapChipData& chip);

// The first cell of the chip if the cursor is over its middle. On a plot it is aligned to the
// plot's blocks; in a drag it is aligned to the first block, at `from`.
Location UnderCursor(World& world, const MapChipData& chip, Location cursor, int dir,
                     std::optional<Location> from = {});

}  // namespace Footprint
}  // namespace game
