/*
 * Turns the chips of the map into data for searching paths: directed links between neighbouring
 * cells, and two costs per cell, one for walking and one for attacks. Build fills all of it from
 * the map; afterwards the event handlers bring the changed places up to date. For a living chip
 * they end in UpdateNodeCost, which writes the costs through SetNodeCost and then links the
 * surroundings anew with Look and CanEnter. Links say whether a step is possible and costs how
 * dear it is, so a changed chip has to renew both.
 */
#include "game/map/path_finding_system.h"

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/data/data_cache.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"

namespace game {

void PathFindingSystem::Init(World& world) {
    // The tables need the size of the map before the first event comes, because the handlers index
    // into them.
    Build();
    using Self = PathFindingSystem;
    world.AddEventHandler<&Self::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&Self::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&Self::OnDestructedMapChips>(EventType::DestructedMapChips, this);
    world.AddEventHandler<&Self::OnToTerritory>(EventType::ToTerritory, this);
    world.AddEventHandler<&Self::OnChangeMapChip>(EventType::ChangeMapChip, this);
    world.AddEventHandler<&Self::OnChangeMapChips>(EventType::ChangeMapChips, this);
}

void PathFindingSystem::Build() {
    const MapComponent& map = world_.map();
    links_ = NodeLinks(map.width, map.height);
    // A cell without a living chip keeps cost 0 unless a larger chip covers it. Look reports it as
    // not open, so no neighbour gets a link into it.
    graph_.costs.assign(size_t(map.width) * size_t(map.height), 0);
    attackGraph_.costs = graph_.costs;
    auto cells = CellUtil::GetRange(0, 0, map.width, map.height, Direction::DOWN);
    // Filled completely before the first link is made, because a cell is compared with neighbours
    // that may come later in the range.
    std::vector<Ground> ground(cells.size());
    for (Location cell : cells) {
        Ground& here = ground[links_.IndexOf(cell)] = Look(cell);
        SetNodeCost(cell, here.chip);
    }
    // Nobody can enter a closed cell, but people must be able to leave it: they may stand there
    // while a fence is built.
    for (Location cell : cells)
        links_.ConnectNeighbors(cell, [&](Location neighbor, int dir) {
            return dir == NodeLinks::kItself || CanEnter(neighbor, ground[links_.IndexOf(neighbor)],
                                                         ground[links_.IndexOf(cell)]);
        });
}

void PathFindingSystem::UpdateNodeCost(int xi, int yi, int width, int height) {
    for (Location cell : CellUtil::GetRange(xi, yi, width, height, Direction::DOWN))
        UpdateNodeCost(cell);
}

// Takes just the cell from the chip and looks up afresh what stands there, so a ground chip may be
// passed although the building on it decides the costs.
void PathFindingSystem::UpdateNodeCostAround(const Entity* chip) {
    if (IsAlive(chip)) UpdateNodeCost({chip->cell().xi, chip->cell().yi});
}

void PathFindingSystem::OnPlaceMapChips(const Entities& chips) {
    for (const Entity* chip : chips) UpdateNodeCostAround(chip);
}

void PathFindingSystem::OnDestructMapChips(const Entities& chips, bool) {
    // Drops the links in a pass of its own, so that links rebuilt around one chip are not dropped
    // again for the next. A chip that is no longer alive is skipped by the second pass.
    for (const Entity* chip : chips) links_.RemoveAll({chip->cell().xi, chip->cell().yi});
    OnPlaceMapChips(chips);
}

void PathFindingSystem::OnDestructedMapChips(const List<Location>& cells) {
    Entities chips;
    for (Location cell : cells) {
        Entity* chip = MapSystem::GetMapChip(world_, cell.x, cell.y, true);
        if (!IsAlive(chip) || !chip->hasCell()) continue;
        links_.RemoveAll({chip->cell().xi, chip->cell().yi});
        chips.push_back(chip);
    }
    OnPlaceMapChips(chips);
}

void PathFindingSystem::OnChangeMapChip(const ChangeMapChipEventArgs& change) {
    UpdateNodeCostAround(change.chip);
}

void PathFindingSystem::OnChangeMapChips(const List<ChangeMapChipEventArgs>& changes) {
    for (const ChangeMapChipEventArgs& change : changes) OnChangeMapChip(change);
}

PathFindingSystem::Ground PathFindingSystem::Look(Location cell) const {
    const MapComponent& map = world_.map();
    const Entity* chip = MapSystem::GetMapChipBuild(map, cell.x, cell.y);
    const Entity* ground = MapSystem::GetMapChip(map, cell.x, cell.y, false);
    // The building decides whether the cell is open, but the category comes from the ground, so
    // furniture on a floor does not hide that the cell is floor.
    return {.isOpen = IsAlive(chip) && chip->hasMapChip() &&
                      !chip->mapChip().GetData().Check(MapChipData::FLAG_NO_TRAFFIC),
            .category = IsAlive(ground) ? ground->mapChip().GetData().category : -1,
            .chip = chip};
}

// For a step from a neighbour with the ground `from`.
bool PathFindingSystem::CanEnter(Location cell, const Ground& to, const Ground& from) const {
    constexpr int kOutside = MapChipData::CATEGORY_LAND_BOUNDARY;
    constexpr int kInside = MapChipData::CATEGORY_HOME_FLOOR;
    if (!to.isOpen) return false;
    // Limits just the steps between boundary and floor, in both directions. From floor to floor,
    // for example, an open cell is entered without a search for the land.
    if (!(from.category == kOutside && to.category == kInside) &&
        !(from.category == kInside && to.category == kOutside))
        return true;
    // A house without an entrance is open on all sides. Otherwise its builders could be locked in
    // before the floor is finished, and others could not come to the last part of it.
    const Entity* land = LandSystem::GetLandHits(world_, cell.x, cell.y);
    // The land is that of the entered cell, whichever way the step goes. Without land the step
    // stays shut.
    return land && (land->land().Check(LandComponent::FLAG_PLACE_ENTRANCE) ||
                    !land->land().isHouseSetupFinished());
}

Rect PathFindingSystem::SetNodeCost(Location cell, const Entity* chip) {
    if (!IsAlive(chip) || !chip->hasMapChip()) return {};
    // A hiding child replaces both costs, but not the openness, which Look still reads from the
    // chip itself.
    bool hidden = chip->cell().SearchChildHasMapChipTypeOf({MapChipData::TYPE_HIDE});
    const MapChipData& data = hidden ? Deref(DataCache::hideData()) : chip->mapChip().GetData();
    const MapChipRectComponent* covered = chip->findMapChipRect();
    Rect rect = covered ? covered->ToRect() : Rect{cell.x, cell.y, 1, 1};
    for (int y = rect.y; y < rect.y + rect.height; y++)
        for (int x = rect.x; x < rect.x + rect.width; x++) {
            if (!links_.Contains({x, y})) continue;
            graph_.costs[links_.IndexOf({x, y})] = data.movementCost;
            attackGraph_.costs[links_.IndexOf({x, y})] = data.targetCost;
        }
    return rect;
}

void PathFindingSystem::UpdateNodeCost(Location cell) {
    Rect rect = SetNodeCost(cell, MapSystem::GetMapChip(world_, cell.x, cell.y, true));
    // An empty area means that no living chip was found; costs and links then stay as they were.
    if (!rect.width) return;
    // A link is stored with the cell it leaves, so the neighbours must be linked again too. If
    // (5,5) gets closed, the step into it from (4,5) is removed at (4,5).
    Rect around = RectUtil::GetRangeRect(rect.x, rect.y, rect.width, rect.height, 1);
    for (Location at : CellUtil::GetRange(around, Direction::DOWN)) {
        if (!links_.Contains(at)) continue;
        Ground here = Look(at);
        links_.ConnectNeighbors(at, [&](Location neighbor, int dir) {
            return dir == NodeLinks::kItself || CanEnter(neighbor, Look(neighbor), here);
        });
    }
}

}  // namespace game
