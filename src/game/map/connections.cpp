/*
 * Tells on which sides a chip has a neighbour of its own type, or 0 if no chip is there.
 */
#include "game/map/connections.h"

#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"

namespace game {

int getConnectDir(World& world, int xi, int yi) {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip()) return 0;
    const MapChipData& data = chip->mapChip().GetData();
    Location last{chip->cell().xi, chip->cell().yi};  // the cell of a building is its last one
    int sides = 0;
    for (int dir : Direction::DIRECTIONS) {
        Location side = Direction::OFFSETS[dir];
        // Left of a building two cells wide the step is min(1, -2) = -2, past its other cell; to
        // the right it is min(1, 2) = 1.
        const Entity* next =
            MapSystem::GetMapChip(world, last.x + std::min(1, side.x * data.sizeWidth),
                                  last.y + std::min(1, side.y * data.sizeHeight), true);
        if (IsAlive(next) && next->hasMapChip() && next->mapChip().GetData().type == data.type)
            sides |= 1 << dir;
    }
    return sides;
}

}  // namespace game
