#include "game/map/wall_remove_system.h"

#include "game/data/map_chip_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"

namespace game {

using Chip = MapChipData;

Entity* WallRemoveSystem::GetAncestor(const Entity& chip) {
    Entity* ancestor = chip.cell().parent;
    while (ancestor && ancestor->hasCell() && ancestor->cell().parent)
        ancestor = ancestor->cell().parent;
    return ancestor;
}

void WallRemoveSystem::RemoveWall(Entity& chip, int dir) {
    Entity* ancestor = GetAncestor(chip);
    while (WallPlaceSystem::DestroyWall(ancestor ? *ancestor : chip, dir)) {
    }
}

void WallRemoveSystem::OnPlaceMapChips(const Entities& chips) {
    const MapComponent& map = world_.map();
    for (Entity* chip : chips) {
        if (!IsWallEnabled(chip)) continue;
        const Chip& data = chip->mapChip().GetData();
        if (data.category == Chip::CATEGORY_CARPET) continue;  // the rooms behind it stay closed
        for (int dir : Direction::DIRECTIONS) {
            Location at{chip->cell().xi + Direction::OFFSETS[dir].x,
                        chip->cell().yi + Direction::OFFSETS[dir].y};
            Entity* neighbor = MapSystem::GetMapChip(map, at.x, at.y, IsBridge(data));
            if (!IsAlive(neighbor) || !neighbor->hasMapChip()) continue;
            const Chip& other = neighbor->mapChip().GetData();
            bool walled = other.Check(Chip::FLAG_WALL_PLACE);
            bool joins = IsBridge(data)      ? IsBridge(other)
                         : IsEntrance(other) ? false
                         : other.id == data.id
                             ? true
                             : walled && (dir == Direction::UP || dir == Direction::LEFT ||
                                          (data.type == Chip::TYPE_ENTRANCE &&
                                           other.category == Chip::CATEGORY_HOME_FLOOR));
            if (joins) RemoveWall(*neighbor, Direction::Invert(dir));
        }
    }
}

void WallRemoveSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips)
        if (IsWallEnabled(chip) && IsBridge(chip->mapChip().GetData()))
            for (int dir : Direction::DIRECTIONS) RemoveWall(*chip, dir);
}

}  // namespace game
