/*
 * Tells whether something drawn in front hides a group of cells. AnyBefore walks from their lower
 * right corner towards the viewer, and the two callers supply the test for a roof or a tree.
 */
#include "game/map/sight.h"

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

constexpr int kCell = 22;  // height of a cell in pixels

// Looks at cells that are drawn in front of these, up to `reach` cells away
template <class Test>
bool AnyBefore(World& world, const Rect& cells, int reach, Test hides) {
    for (int step = 0; step < reach; step++) {
        // If Right() is 7 and Bottom() is 5, step 1 looks at (8, 6), (7, 6) and (8, 5).
        int x = cells.Right() + step, y = cells.Bottom() + step;
        for (Location at : {Location{x, y}, {x - 1, y}, {x, y - 1}})
            if (const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
                IsAlive(chip) && hides(*chip, step))
                return true;
    }
    return false;
}

}  // namespace

int RiseOf(const MapChipData& chip) {
    const ResourceManager* set = AppData::GetResourceManager(AppData::ResourceSet(chip.res));
    if (!set || chip.seb < 0) return 0;
    auto sprite = Deref(set->seb[chip.seb].get()).GetSprite(0, 0);
    // The height above the footprint: a 2 by 2 chip with transY = -100 rises 100 - 44 = 56 pixels.
    return sprite ? std::max(-sprite->transY - (chip.sizeWidth + chip.sizeHeight) * kCell / 2, 0)
                  : 0;
}

bool IsBehindRoof(World& world, const Rect& cells) {
    return AnyBefore(world, cells, 3, [](const Entity& chip, int step) {
        const MapChipData& data = chip.mapChip().GetData();
        return (data.type == MapChipData::TYPE_BUILDING || data.facilityData().forMonster()) &&
               RiseOf(data) > step * kCell + kCell / 2;
    });
}

bool IsBehindTree(World& world, const Rect& cells) {
    return AnyBefore(world, cells, 1, [](const Entity& ground, int) {
        return MaterialSystem::HasNatureChild(ground);
    });
}

}  // namespace game
