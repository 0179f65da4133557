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

// The cells that a map chip takes. Large ones are built of blocks, `unitWidth` × `unitHeight`
// cells each.
namespace Footprint {

Rect Of(const Entity& chip);  // as it stands
// Some buildings are put together from several. All of them, the one that was built first; else the
// chip alone.
List<Entity*> Pieces(Entity& chip);
Rect Alone(const MapChipData& chip, Location first, int dir);
// Laid from one block to another, as a line or over an area.
Rect Laid(const MapChipData& chip, Location from, Location to, int dir);

bool IsLaid(const MapChipData& chip);  // over a line or an area
int BlockSize(const MapChipData& chip);

// Where its first cell goes while the cursor holds its middle: on a plot in step with the plot's
// own blocks, laid from `from` on in step with the first one.
Location UnderCursor(World& world, const MapChipData& chip, Location cursor, int dir,
                     std::optional<Location> from = {});

}  // namespace Footprint
}  // namespace game
