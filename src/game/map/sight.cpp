#include "game/map/sight.h"

#include "base/cell_util.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"

namespace game {
namespace {

// Looks at cells that are drawn in front of these, up to `reach` cells away
template <class Test>
bool AnyBefore(World& world, const Rect& cells, int reach, Test hides) {
    for (int x = cells.Right(), y = cells.Bottom(); x < cells.Right() + reach; x++, y++)
        for (Location at : {Location{x, y}, {x - 1, y}, {x, y - 1}})
            if (const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
                IsAlive(chip) && hides(*chip))
                return true;
    return false;
}

}  // namespace

bool IsBehindRoof(World& world, const Rect& cells) {
    auto hides = [](const Entity& chip) {
        const MapChipData& data = chip.mapChip().GetData();
        return data.type == MapChipData::TYPE_BUILDING || data.facilityData().forMonster();
    };
    auto isHigh = [&](const Entity& chip) {  // like a mine
        return hides(chip) && chip.mapChip().GetData().sizeWidth > 1;
    };
    return AnyBefore(world, cells, 2, hides) || AnyBefore(world, cells, 3, isHigh);
}

bool IsBehindTree(World& world, const Rect& cells) {
    return AnyBefore(world, cells, 1, MaterialSystem::HasNatureChild);
}

bool IsBehindTownhall(World& world, const Rect& cells) {
    constexpr int kHigh = 6;
    for (int step = 1; step <= kHigh; step++)
        for (Location at : CellUtil::GetRange(
                 {cells.x + step, cells.y + step, cells.width, cells.height}, Direction::DOWN))
            if (const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
                IsAlive(chip) && chip->mapChip().GetData().IsTownHall())
                return true;
    return false;
}

}  // namespace game
