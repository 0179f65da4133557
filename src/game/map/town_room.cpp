/*
 * Searches the whole map for places where the current town could put a chip and, if there are
 * none, for what would help. PlacesFor applies the real placing rules to the whole footprint. The
 * other questions loosen them: tall grass counts as removed, or the land of a new watchtower
 * counts as the town's. No result is kept, so each call reflects the world at that moment and
 * costs a full search.
 */
#include "game/map/town_room.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"

namespace game {
namespace {

std::vector<Location> IslandOf(World& world) {
    return CellUtil::GetRange({0, 0, world.map().width, world.map().height}, Direction::DOWN);
}

// The chip is tried facing up only, so a place that would need another direction is not found.
std::vector<Location> CellsOf(const MapChipData& chip, Location first) {
    return CellUtil::GetRange(Footprint::Alone(chip, first, Direction::UP), Direction::DOWN);
}

const MapChipData& Watchtower() {
    return Deref(MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWER));
}

}  // namespace

TownRoom::TownRoom(World& world) : world_(world), towns_(world.system<TownSystem>()) {}

bool TownRoom::IsNobodys(Location at) const { return !towns_.SearchTown(at.x, at.y); }
bool TownRoom::IsInTown(Location at) const {
    return towns_.SearchTown(at.x, at.y) == towns_.currentTown();
}

// A single cell decides here, not the whole footprint: one cell of the town with this refusal is
// enough.
bool TownRoom::IsRefusedFor(Refusal why, const MapChipData& chip) const {
    return std::ranges::any_of(IslandOf(world_), [&](Location at) {
        return IsInTown(at) &&
               ChipPlaceSystem::WhyNot(world_, at.x, at.y, Direction::UP, &chip) == why;
    });
}

// CanBeFree also accepts cells outside the town, so IsInTown has to be asked for every cell of the
// footprint.
bool TownRoom::FitsWithoutGrass(const MapChipData& chip) const {
    return std::ranges::any_of(IslandOf(world_), [&](Location first) {
        return std::ranges::all_of(
            CellsOf(chip, first), [&](Location at) { return IsInTown(at) && CanBeFree(chip, at); });
    });
}

std::vector<Location> TownRoom::PlacesFor(const MapChipData& chip) const {
    std::vector<Location> places = IslandOf(world_);
    // Only the first cell is tested for the current town here. The others depend on what IsFree
    // checks.
    std::erase_if(places, [&](Location first) {
        return !IsInTown(first) || !std::ranges::all_of(CellsOf(chip, first), [&](Location at) {
            return IsFree(chip, at);
        });
    });
    return places;
}

bool TownRoom::IsFree(const MapChipData& chip, Location at) const {
    return chip.category == MapChipData::CATEGORY_LAND
               ? world_.system<LandPlaceSystem>().CheckPlace(at.x, at.y)
               : ChipPlaceSystem::CheckPlace(world_, at.x, at.y, Direction::UP, &chip);
}

// A tower is tried only where it could stand right now, without removing grass for it.
bool TownRoom::TowerMakesRoom(const MapChipData& chip) const {
    return std::ranges::any_of(PlacesFor(Watchtower()),
                               [&](Location tower) { return MakesRoom(tower, chip); });
}

bool TownRoom::MakesRoom(Location tower, const MapChipData& chip) const {
    Rect land = ChipPlaceSystem::NewLand(Watchtower(), {tower.x, tower.y, 1, 1});
    Rect size = Footprint::Alone(chip, tower, Direction::UP);
    // These are the first cells from which the chip still touches the new land. If the land starts
    // at x = 20 and is 10 wide, a chip 3 wide can start from 18, where it covers 18 to 20, up to
    // 29. That makes 10 + 3 - 1 = 12 columns.
    Rect firsts{land.x - size.width + 1, land.y - size.height + 1, land.width + size.width - 1,
                land.height + size.height - 1};
    return std::ranges::any_of(CellUtil::GetRange(firsts, Direction::DOWN), [&](Location first) {
        std::vector<Location> cells = CellsOf(chip, first);
        auto becomesFree = [&](Location at) {
            // Wild land counts if the tower would bring it, other land only if the town has it
            // already. The cell of the tower itself is taken.
            bool isTowns = IsNobodys(at) ? land.Contains(at.x, at.y) : IsInTown(at);
            return isTowns && at != tower && CanBeFree(chip, at);
        };
        // At least one cell must be wild now. Otherwise the chip would fit without the new land,
        // and the tower would not be what makes room.
        return std::ranges::all_of(cells, becomesFree) &&
               std::ranges::any_of(cells, [&](Location at) { return IsNobodys(at); });
    });
}

// At once, or after the player has removed the tall grass
bool TownRoom::CanBeFree(const MapChipData& chip, Location at) const {
    const Entity* there = MapSystem::GetMapChip(world_, at.x, at.y, true);
    bool isGrass = IsAlive(there) && there->hasMapChip() &&
                   there->mapChip().GetData().category == MapChipData::CATEGORY_GRASS;
    if (isGrass) return true;
    if (chip.category == MapChipData::CATEGORY_LAND)
        return world_.system<LandPlaceSystem>().IsBareGround(at.x, at.y);
    Refusal why = ChipPlaceSystem::WhyNot(world_, at.x, at.y, Direction::UP, &chip);
    // OutsideTown passes because the land may still come with a tower. Whose land it is, the
    // callers check themselves.
    return why == Refusal::None || why == Refusal::OutsideTown;
}

}  // namespace game
