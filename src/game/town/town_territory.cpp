// The land of towns. Every building that brings land claims a rectangle for its town. If several
// towns claim a cell, it belongs to the oldest one.
#include <algorithm>
#include <climits>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/log.h"
#include "game/combat/define.h"
#include "game/data/area_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/town/define.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"

namespace game {
namespace {

bool IsTownHall(const Entity& chip) { return chip.mapChip().GetData().IsTownHall(); }

// Dead chips are skipped before f sees them, so f may read the components of a chip without a
// check of its own. A town without living chips gives false.
template <class F>
bool AnyLandOf(const Entity& town, F f) {
    return std::ranges::any_of(town.town().territoryChips,
                               [&](const Entity* chip) { return IsAlive(chip) && f(*chip); });
}

// Only the first cell of a building site stores its data.
const Entity& FirstCellOf(const Entity& chip) {
    // The other cells of a site lead to the first one through parentXi and parentYi. The rectangle
    // and the radius below both go through here, so that a question about any cell of a site gets
    // the same answer. A finished building has no site and is returned as it is.
    const ConstructionComponent* site = chip.findConstruction();
    if (!site || site->IsParent(chip)) return chip;
    return Deref(MapSystem::GetMapChip(chip.world(), site->parentXi, site->parentYi, true));
}

// The clipping lets callers pass rectangles that reach over the edge of the map. With x = −2 and a
// width of 5, only columns 0 to 2 are visited. A rectangle wholly outside the map visits nothing.
template <class F>
void ForCells(const MapComponent& map, const Rect& area, F f) {
    for (int y = std::max(area.y, 0); y < std::min(area.Bottom(), map.height); y++)
        for (int x = std::max(area.x, 0); x < std::min(area.Right(), map.width); x++) f(x, y);
}

}  // namespace

Rect TownSystem::GetTownAreaExpansionRect(const Entity& chip) {
    const MapChipRectComponent& area = FirstCellOf(chip).mapChipRect();
    return RectUtil::GetRangeRect(area.xi, area.yi, area.width, area.height,
                                  GetTownAreaExpansionRadius(chip));
}

// The reach of a town hall grows with every tenth rank of its town.
int TownSystem::GetTownAreaExpansionRadius(const Entity& part) {
    const Entity& chip = FirstCellOf(part);
    const ConstructionComponent* site = chip.findConstruction();
    // A site counts with the data of its construction, not with those of its map chip.
    const MapChipData& data = site ? site->GetData() : chip.mapChip().GetData();
    int radius = data.facilityData().validRange;
    const FacilityComponent* facility = chip.findFacility();
    // The integer division comes first, so the reach grows in steps: with one step for ten ranks,
    // ranks 10 to 19 add TOWN_AREA_EXPANSION_NUM once, and rank 20 adds it twice. A hall without a
    // facility component has only its basic range.
    if (data.IsTownHall() && facility)
        radius += facility->limitLevel() / Define::TOWN_AREA_EXPANSION_RANK_INTERVAL *
                  Define::TOWN_AREA_EXPANSION_NUM;
    return radius;
}

// Cells whose area state is above STATE_OPENED are left as they are.
void UncoverLand(World& world, const Rect& land) {
    const auto& areas = world.system<AreaSystem>();
    ForCells(world.map(), land, [&](int x, int y) {
        if (areas.GetAreaState(x, y) <= AreaData::STATE_OPENED)
            AreaSystem::ToTerritory(world, x, y, 0);
    });
}

// The order matters: the chip joins the list, the owner table is dropped, and only then do the
// areas and the event follow. Whatever reacts to them and asks for an owner makes OwnerOf build
// the table with the new land. A chip that is already in the list is not added again, but the
// event is still sent.
void GainLand(Entity& town, Entity& by) {
    World& world = town.world();
    Rect land = TownSystem::GetTownAreaExpansionRect(by);
    AddIfNotContains(town.town().territoryChips, &by);
    world.system<TownSystem>().OnTerritoryChanged();
    UncoverLand(world, land);
    world.Send(EventType::AddTownArea, {land, &by, &town});
}

// A chip that is not in the list of this town is ignored, so a second call sends no second event.
// The chip must still be readable, since the event needs its rectangle and the log its name. Areas
// that GainLand has uncovered are not covered again here.
void LoseLand(Entity& town, Entity& by) {
    if (!Contains(town.town().territoryChips, &by)) return;
    World& world = town.world();
    Rect land = TownSystem::GetTownAreaExpansionRect(by);
    std::erase(town.town().territoryChips, &by);
    world.system<TownSystem>().OnTerritoryChanged();
    world.Send(EventType::RemoveTownArea, {land, &by, &town});
    Log::Info(fmt::format("{}の領域が広がるチップのリストから{}を削除", town.town().name,
                          by.mapChip().GetData().name));
}

// Looks at the cells of the building moved by step. Its own cell comes first and decides if it has
// an owner. Otherwise the cells that GetRange yields are tried in turn, and the first with an
// owner wins, so a building across two towns gets just one of them. Null: no cell has an owner.
Entity* TownUnder(const Entity& building, Location step) {
    const auto& towns = building.world().system<TownSystem>();
    auto townAt = [&](Location at) { return towns.SearchTown(at.x + step.x, at.y + step.y); };
    Entity* town = townAt(At(building));
    if (town || !building.hasMapChipRect()) return town;
    for (Location at : CellUtil::GetRange(building.mapChipRect().ToRect(), Direction::DOWN))
        if ((town = townAt(at))) break;
    return town;
}

// The table is filled at the first question after OnTerritoryChanged; later questions are a single
// lookup. Its numbers are positions in towns_, so a change to that list or to the land of a town
// must clear land_ as well.
TownSystem::Owner TownSystem::OwnerOf(int xi, int yi) const {
    const MapComponent* map = world_.findMap();
    // Off the map the number stays 0, which SearchTown turns into null.
    if (!map || !map->Contains(xi, yi)) return {};
    if (land_.empty()) {
        const Entities& all = towns();
        land_.resize(size_t(map->width * map->height));
        // The youngest town writes first and the oldest last, so the oldest claim remains. If
        // towns 1 and 3 claim a cell, it holds 3 and then 1.
        for (int i = int(all.size()); i > 0; i--)
            for (const Entity* chip : all[i - 1]->town().territoryChips) {
                if (!IsAlive(chip)) continue;
                bool isExpansion = !IsTownHall(*chip);
                ForCells(*map, GetTownAreaExpansionRect(*chip), [&](int x, int y) {
                    Owner& owner = land_[x + y * map->width];
                    owner.town = uint16_t(i) & 0x7FFF;
                    // The flag is collected over all claims, not just the winning one. A cell on
                    // the land of one town's hall is also marked if an extending building of
                    // another town covers it.
                    owner.isExpansion |= isExpansion;
                });
            }
        // What is brought to a town hall is for its own town, also after an older one has grown
        // over it.
        for (size_t i = 0; i < all.size(); i++) {
            const Entity* hall = all[i]->town().townhall;
            if (!IsAlive(hall)) continue;
            // A hall of 3 by 3 cells at (10, 10) gets the 5 by 5 cells from (9, 9). This loop runs
            // from the oldest town to the youngest, so where two such grounds overlap, the younger
            // hall keeps the cell.
            Rect ground = hall->mapChipRect().ToRect();
            ForCells(*map, {ground.x - 1, ground.y - 1, ground.width + 2, ground.height + 2},
                     [&](int x, int y) {
                         Owner& owner = land_[x + y * map->width];
                         // A cell that nobody claims stays without an owner. The expansion flag is
                         // not touched.
                         if (owner.town) owner.town = uint16_t(i + 1) & 0x7FFF;
                     });
        }
    }
    return land_[xi + yi * map->width];
}

Entity* TownSystem::SearchTown(int xi, int yi) const {
    Owner owner = OwnerOf(xi, yi);
    return owner.town ? towns_[owner.town - 1] : nullptr;
}

// Goes by the claims and not by the owner table, so it can return several towns, the oldest first.
Entities TownSystem::SearchTowns(int xi, int yi) const {
    Entities found;
    for (Entity* town : towns())
        if (IsTownTerritory(town, xi, yi)) found.push_back(town);
    return found;
}

// True for a mere claim, even if the cell belongs to an older town. For the owner, use SearchTown.
bool TownSystem::IsTownTerritory(const Entity* town, int xi, int yi) {
    return IsAlive(town) && AnyLandOf(*town, [&](const Entity& chip) {
               return GetTownAreaExpansionRect(chip).Contains(xi, yi);
           });
}

Entity* TownSystem::SearchNearestTown(int xi, int yi, bool limitsOfDistance) const {
    // The added 1 lets a town at exactly the greatest distance still count, because the loop
    // accepts only smaller values than best.
    int best = limitsOfDistance ? Define::MAX_ATTACK_DISTANCE_TO_TOWN + 1 : INT_MAX;
    Entity* nearest = nullptr;
    for (Entity* town : towns()) {
        const CellComponent& hall = town->town().townhall->cell();
        int distance = CellUtil::MeasureManhattanDistance(hall.xi, hall.yi, xi, yi);
        // At equal distance the older town stays, as it comes first in the list.
        if (distance >= best) continue;
        best = distance;
        nearest = town;
    }
    return nearest;
}

// ---- Land of buildings that are not town halls

bool TownSystem::ContainsExpansionChip(int xi, int yi, bool containsConstruction) const {
    return OwnerOf(xi, yi).isExpansion ||
           (containsConstruction && IsConstructingExpansionChipArea(xi, yi));
}

// Searches the chips of this town instead of the owner table, so land that an older town owns can
// still count here.
bool TownSystem::ContainsExpansionChip(const Entity* town, int xi, int yi,
                                       bool containsConstruction) const {
    if (!IsAlive(town)) return false;
    return AnyLandOf(*town,
                     [&](const Entity& chip) {
                         return !IsTownHall(chip) &&
                                GetTownAreaExpansionRect(chip).Contains(xi, yi);
                     }) ||
           (containsConstruction && IsConstructingExpansionChipArea(xi, yi));
}

// A cell without an owner gives no sites and therefore false.
bool TownSystem::IsConstructingExpansionChipArea(int xi, int yi) const {
    return std::ranges::any_of(
        GetConstructingExpansionChips(SearchTown(xi, yi)),
        [&](const Entity* site) { return GetTownAreaExpansionRect(*site).Contains(xi, yi); });
}

Entities TownSystem::GetConstructingExpansionChips(const Entity* town) const {
    Entities sites;
    if (!IsAlive(town)) return sites;
    for (Entity& site : world_.GetSubSet(ComponentType::Construction)) {
        const ConstructionComponent& work = site.construction();
        // The cells of a site are entities of their own. Only the first one counts, so a site
        // appears once.
        if (work.IsParent(site) &&
            work.GetData().facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND) &&
            IsTownTerritory(town, site.cell().xi, site.cell().yi))
            sites.push_back(&site);
    }
    return sites;
}

// ---- All land of a town

// A rectangle that begins beyond the upper or left edge of the map starts at the edge, but keeps
// its full width and height.
std::vector<Rect> TownSystem::EnumerateTownArea(const Entity* town) const {
    std::vector<Rect> areas;
    const MapComponent& map = world_.map();
    if (!IsAlive(town)) return areas;
    for (const Entity* chip : town->town().territoryChips) {
        if (!IsAlive(chip)) continue;
        Rect area = GetTownAreaExpansionRect(*chip);
        // On a map 50 cells wide, a rectangle with x = 47 and a width of 7 is cut to a width of 3.
        // One with x = 52 becomes the single column 49, since the width never falls below 1.
        areas.push_back({std::clamp(area.x, 0, map.width - 1),
                         std::clamp(area.y, 0, map.height - 1),
                         std::max(std::min(area.width, map.width - area.x), 1),
                         std::max(std::min(area.height, map.height - area.y), 1)});
    }
    return areas;
}

std::vector<Rect> TownSystem::EnumerateAllTownsArea() const {
    std::vector<Rect> areas;
    for (const Entity* town : towns())
        std::ranges::copy(EnumerateTownArea(town), std::back_inserter(areas));
    return areas;
}

// ForCells clips at all four edges, so the locations are on the map, unlike parts of the
// rectangles from EnumerateTownArea.
std::vector<Location> TownSystem::EnumerateLocationsOfTownTerritory() const {
    std::vector<Location> cells;
    for (const Entity* town : towns())
        for (const Entity* chip : town->town().territoryChips)
            if (IsAlive(chip))
                ForCells(world_.map(), GetTownAreaExpansionRect(*chip), [&](int x, int y) {
                    cells.push_back({x, y});
                });
    return cells;
}

std::vector<Location> TownSystem::EnumerateLocationsOutOfTownTerritory() const {
    std::vector<Location> cells;
    const auto& realm = world_.system<TerritorySystem>();
    ForCells(world_.map(), {0, 0, world_.map().width, world_.map().height}, [&](int x, int y) {
        // This overload asks the owner table, so the whole map costs one rebuild at most.
        if (realm.IsTerritory(x, y) && !IsTownTerritory(x, y)) cells.push_back({x, y});
    });
    return cells;
}

}  // namespace game
