/*
 * Puts smoke on cells outside the realm when the world starts, and answers where smoke lies. Init
 * asks the territory, area and town systems about the cells, and smoke becomes a child of the
 * ground chip, so that GetSmoke can find it there and Covers can use it for loose things. These
 * systems and the map's chips have to be ready before Init runs.
 */
#include "game/map/map_hide_system.h"

#include "base/deref.h"
#include "base/random.h"
#include "game/data/area_data.h"
#include "game/data/data_cache.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_factories.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_system.h"

namespace game {

void MapHideSystem::Init(World& world) {
    const auto& territory = world.system<TerritorySystem>();
    const auto& areas = world.system<AreaSystem>();
    const auto& towns = world.system<TownSystem>();
    auto isHidden = [&](int xi, int yi, int areaState) {
        if (territory.IsTerritory(xi, yi)) return false;
        switch (areaState) {
            case AreaData::STATE_UNPLAYABLE:
                return false;
            case AreaData::STATE_OPENED:
                return !towns.IsTownTerritory(xi, yi);
            // An explored area is covered in a new world only; in a loaded one it stays clear.
            // States without a case, such as closed, are hidden.
            case AreaData::STATE_EXPLORED:
                return !world.isLoaded();
        }
        return true;
    };

    const MapComponent& map = world.map();
    for (int yi = 0; yi < map.height; yi++)
        for (int xi = 0; xi < map.width; xi++) {
            int areaState = areas.GetAreaState(xi, yi);
            Entity* ground = MapSystem::GetMapChip(map, xi, yi, false);
            if (!isHidden(xi, yi, areaState) || !IsAlive(ground)) continue;
            Entity& smoke = CreateHideSmoke(world, xi, yi, areaState);
            // Land that is closed disappears along with its parent and what stands on it. The
            // smoke is added only after this loop; as a child of the ground it would otherwise
            // become invisible too.
            if (areaState == AreaData::STATE_CLOSED) {
                ground->AddInvisible();
                if (Entity* parent = ground->cell().parent) parent->AddInvisible();
                for (Entity* child : ground->cell().children)
                    if (IsAlive(child)) child->AddInvisible();
            }
            ground->RemoveParameter();
            CellSystem::AddChild(ground, &smoke);
        }
}

Entity* MapHideSystem::GetSmoke(const Entity* chip) {
    return IsAlive(chip) ? chip->cell().SearchChildHasMapChipTypeOf(MapChipData::TYPE_HIDE)
                         : nullptr;
}

bool MapHideSystem::Covers(const Entity& thing) {
    const CellComponent* cell = thing.findCell();
    bool isLoose = thing.hasGatherable() && !thing.hasMapChip();  // trees rise above the smoke
    // Something attached to a living parent does not count as lying on the cell.
    return cell && isLoose && !IsAlive(thing.position().parent) &&
           GetSmoke(MapSystem::GetMapChip(thing.world().map(), cell->xi, cell->yi, false));
}

Entity& MapHideSystem::CreateHideSmoke(World& world, int xi, int yi, int areaState) {
    const MapChipData& data = Deref(DataCache::hideData());
    const MapComponent& map = world.map();
    bool isOpened = areaState == AreaData::STATE_OPENED;
    // The smoke starts from the top of what stands on the cell, so this has to be measured before
    // the smoke is added as a child. The random part gives neighbouring cells uneven heights.
    int y = MapSystem::GetHeight(MapSystem::GetMapChip(map, xi, yi, false)) + Random::Rand(30) - 22;
    Entity& smoke = world.CreateMapChip({.at = {xi, yi},
                                         .y = float(y),
                                         .res = data.res,
                                         .seb = data.seb,
                                         .img = data.img,
                                         .frame = isOpened ? 0 : 1,
                                         .dataId = data.id,
                                         .extraDepth = 10});
    if (isOpened) world.system<AreaSystem>().AddParameterToHideSmoke(smoke);
    return smoke;
}

}  // namespace game
