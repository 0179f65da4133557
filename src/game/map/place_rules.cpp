/*
 * Decides whether a map chip may be placed on a cell, and works out the land a placement brings,
 * the walls it displaces and what it costs. WhyNot walks through the rules and answers with a
 * Refusal, where None means that nothing speaks against it; the helpers above it settle one
 * question each and only read the world. The price functions share GetRequiredStock, which turns a
 * number of cells into units, so stock and cost stay in step. PayCost joins both halves: it checks
 * the stock, pushes the payment and takes units off only once the placement has worked.
 */
#include <algorithm>
#include <iterator>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/costs.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/map/wall_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/define.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"

// The rules for where things may stand.
namespace game {
namespace {

using Chip = MapChipData;

// A missing or dead entity, or one without a map chip, counts as a match for any type. In
// StandsInRow such a neighbour therefore does not break the row.
bool IsType(const Entity* chip, int type) {
    return !IsAlive(chip) || !chip->hasMapChip() || chip->mapChip().GetData().type == type;
}

// An entrance must have chips of this type on both sides.
bool StandsInRow(World& world, int xi, int yi, int dir, int type) {
    // Directions run from 0 to 3 in a cycle, so adding 1 and 3 gives the two that lie next to dir.
    // For dir 3 these are 0 and 2.
    for (int side : {(dir + 1) % 4, (dir + 3) % 4})
        if (!IsType(MapSystem::GetNeighborMapChip(world.map(), xi, yi, side), type)) return false;
    return true;
}

// WhyNot asks this only after StandsInRow has failed, to pick the more helpful of two refusals.
bool IsBesideEntrance(World& world, int xi, int yi) {
    return std::ranges::any_of(Direction::DIRECTIONS, [&](int side) {
        return IsType(MapSystem::GetNeighborMapChip(world.map(), xi, yi, side),
                      Chip::TYPE_ENTRANCE);
    });
}

// A door is a wall with another picture. It needs a wall between this cell and the next floor.
Refusal WhyNoDoor(World& world, const Entity& cell, int dir, const Chip& door) {
    // The order decides the answer. Without a wall nothing else matters, and a wall that already
    // has the door's picture is the same door. A missing neighbour counts like a floor. Furniture
    // behind the wall gives Occupied, since only the furniture is in the way, and whatever else is
    // there gives NoWall.
    const Entity* next =
        MapSystem::GetNeighborMapChip(world.map(), cell.cell().xi, cell.cell().yi, dir);
    const Entity* wall = WallPlaceSystem::WallBetween(cell, dir);
    if (!wall) return Refusal::NoWall;
    if (wall->seb().id == door.seb) return Refusal::SameAlready;
    if (!IsAlive(next) || IsType(next, Chip::TYPE_FLOOR)) return Refusal::None;
    return IsType(next, Chip::TYPE_FURNITURE) ? Refusal::Occupied : Refusal::NoWall;
}

// Why something that needs bare ground cannot stand on this.
Refusal WhyNotBare(World& world, int xi, int yi, const Chip& there, const Chip& chip) {
    // This never returns None, so call it only once it is clear that the ground does not suit the
    // chip. Being on a plot outranks the other answers, even if the same chip is already there.
    if (LandSystem::GetLandHits(world, xi, yi)) return Refusal::OnPlot;
    if (there.id == chip.id) return Refusal::SameAlready;
    // Under a bridge there is only water.
    if (!there.Check(Chip::FLAG_NO_DESTRUCT) && there.type != Chip::TYPE_BRIDGE)
        return Refusal::NotCleared;
    // What is left here cannot be removed, or is a bridge. On the bottom layer it is the ground
    // itself that is wrong, on a higher layer something stands on it.
    return there.layer == Chip::LAYER_BOTTOM ? Refusal::NoSoil : Refusal::Occupied;
}

// The last column is x + width - 1: with x = 4 and width = 3 the corners lie in columns 4 and 6.
// Rows work the same way.
bool IsCorner(const Rect& r, int xi, int yi) {
    return (xi == r.x || xi == r.x + r.width - 1) && (yi == r.y || yi == r.y + r.height - 1);
}

bool SellsThings(const Entity* land) {
    return IsAlive(land) && land->land().houseData().type == HouseData::TYPE_STORE;
}

// The plot of a house limits its guest beds, shop shelves and monster rooms.
bool HouseHasRoom(const Entity* land, const Chip& chip, const Entity* carried) {
    // The three kinds are told apart by category, and a bed also needs the guest flag, so a bed
    // without it is not limited here.
    auto isGuestBed = [](const Chip& furniture) {
        return furniture.category == Chip::CATEGORY_BED &&
               furniture.facilityData().Check(FacilityData::FLAG_GUEST_USABLE);
    };
    auto isShelf = [](const Chip& furniture) { return Chip::IsShelfForStore(furniture.category); };
    auto isMonsterRoom = [](const Chip& furniture) {
        return furniture.category == Chip::CATEGORY_MONSTER_ROOM;
    };
    // The member pointer selects which list of limits in the house data applies. A chip that is
    // not of the kind passes at once, without a count.
    auto hasRoom = [&](List<int> HouseData::*most, auto isOfKind) {
        return !isOfKind(chip) ||
               LandSystem::CheckFurniturePlacementNum(land, most, [&](const Entity& furniture) {
                   // The carried piece is left out of the count. Otherwise a full house would
                   // refuse to have its own bed moved from one corner to another.
                   return &furniture != carried && isOfKind(furniture.mapChip().GetData());
               });
    };
    return hasRoom(&HouseData::maxExtraBedPlacementNums, isGuestBed) &&
           hasRoom(&HouseData::maxStoreShelfPlacementNums, isShelf) &&
           hasRoom(&HouseData::maxMonsterRoomPlacementNums, isMonsterRoom);
}

// Whether a cell belongs to a town, and whether a building other than a hall brought it. Land of
// the building that is being moved does not count, because it moves, too.
struct Claim {
    bool town = false, expansion = false;
};
Claim ClaimOf(const TownSystem& towns, int xi, int yi, const Entity* carried) {
    // With nothing carried the town system can answer directly. The loop below is needed only to
    // leave one building out.
    if (!carried) return {towns.IsTownTerritory(xi, yi), towns.ContainsExpansionChip(xi, yi)};
    Claim claim;
    // The search goes on after the first hit, because a hall may cover the cell first and set only
    // town, while a later building that covers it, too, must still set expansion.
    for (const Entity* town : towns.towns())
        for (const Entity* chip : town->town().territoryChips) {
            if (chip == carried || !IsAlive(chip) ||
                !TownSystem::GetTownAreaExpansionRect(*chip).Contains(xi, yi))
                continue;
            claim.town = true;
            claim.expansion |= !chip->mapChip().GetData().IsTownHall();
        }
    return claim;
}

// A building that extends a town needs land of the realm around the whole area that it will claim.
Refusal ReachesTooFar(World& world, int xi, int yi, const Chip& chip) {
    int reach = chip.facilityData().validRange;
    // A hall gets a square two cells wider than other buildings. With a reach of 3 the side is 8
    // and the square starts at xi - 3; for a hall the side is 10 and it starts at xi - 4.
    int side = 2 * reach + (chip.IsTownHall() ? 4 : 2);
    const auto& territory = world.system<TerritorySystem>();
    auto& areas = world.system<AreaSystem>();
    for (auto [x, y] : CellUtil::GetRect(xi - side / 2 + 1, yi - side / 2 + 1, side, side, false)) {
        // The map's bounds are tested before the territory is asked about the cell. The first
        // unsuitable cell decides the answer, even if later ones would give the other.
        if (!world.map().Contains(x, y)) return Refusal::TooNearTheEdge;
        if (territory.IsOutOfTerritory(x, y))
            return areas.GetAreaState(x, y) == AreaData::STATE_UNPLAYABLE ? Refusal::TooNearTheEdge
                                                                          : Refusal::TooNearTheMist;
    }
    return Refusal::None;
}

}  // namespace

// Checks the rules in order; the first one that applies gives the answer.
Refusal ChipPlaceSystem::WhyNot(World& world, int xi, int yi, int dir, const Chip* placed,
                                Rect plot, const Entity* carried) {
    if (!placed) return Refusal::NoChip;
    const Chip& chip = *placed;
    // A plot of width 0 stands for no plot, and then this limit does not apply.
    if (plot.width > 0 && !plot.Contains(xi, yi)) return Refusal::OutsidePlot;
    const Entity* cell = MapSystem::GetMapChip(world, xi, yi, true);
    // A carried building may find itself under the target cell. It must not be in its own way, so
    // the lower chip is judged instead.
    if (carried && cell == carried) cell = MapSystem::GetMapChip(world, xi, yi, false);
    if (!IsAlive(cell) || !cell->hasMapChip()) return Refusal::NoGround;
    const auto& territory = world.system<TerritorySystem>();
    if (territory.IsOutOfTerritory(xi, yi) || world.system<AreaSystem>().GetAreaState(xi, yi) != 0)
        return Refusal::OutsideRealm;
    // This stands before the evolution rule, so a building site cannot be built over by that way
    // either.
    if (cell->hasConstruction()) return Refusal::BuildingSite;

    const Chip& there = cell->mapChip().GetData();
    const FacilityData& facility = chip.facilityData();
    const auto& towns = world.system<TownSystem>();
    bool isHall = chip.IsTownHall();
    bool expands = facility.Check(FacilityData::FLAG_TOWN_AREA_EXPAND);
    // Only a chip that extends a town takes land along when it moves, so for other chips the
    // carried building is not passed on.
    Claim claim = ClaimOf(towns, xi, yi, expands ? carried : nullptr);
    bool onWater = there.category == Chip::CATEGORY_WATER;
    // It is built over another building, but can be carried anywhere.
    if (facility.Check(FacilityData::FLAG_EVOLUTION_ONLY) && !carried) {
        const FacilityData& below = there.facilityData();
        // The building below must name exactly this chip as its successor. The test for -1 is
        // needed because a chip with that id would equal an evolutionChipId of -1.
        if (!cell->hasFacility() || below.evolutionChipId != chip.id || chip.id == -1)
            return Refusal::CannotEvolve;
        // Both answers leave the function, so the rules about ground, town and plot below do not
        // apply when a building evolves.
        return below.isUpgrading ? Refusal::IsImproved : Refusal::None;
    }
    if (there.layer == Chip::LAYER_TOP) return Refusal::Occupied;
    // A town hall removes all that is in its way, except buildings that the player cannot remove:
    // they would be lost.
    if ((isHall || chip.category == Chip::CATEGORY_TOWNHALL_BOUNDARY) &&
        there.type == Chip::TYPE_BUILDING && there.Check(Chip::FLAG_NO_DESTRUCT))
        return Refusal::Occupied;
    if (chip.Check(Chip::FLAG_WATER_ONLY) && !onWater) return Refusal::NoWater;
    // Chips of the reclaim category are exempt because they are meant for water; a later rule
    // refuses them elsewhere.
    if (!chip.Check(Chip::FLAG_WATER_ONLY) && chip.category != Chip::CATEGORY_RECLAIM && onWater)
        return Refusal::Water;
    if (chip.Check(Chip::FLAG_FLOOR_ONLY)) {
        // For a door on a cell with furniture, the wall matters first: if it is missing, clearing
        // the furniture would not help. The lower chip is passed, because the top one is the
        // furniture.
        if (there.type == Chip::TYPE_FURNITURE && chip.type == Chip::TYPE_DOOR &&
            WhyNoDoor(world, Deref(MapSystem::GetMapChip(world, xi, yi, false)), dir, chip) ==
                Refusal::NoWall)
            return Refusal::NoWall;  // also without the furniture
        if (there.type == Chip::TYPE_FURNITURE)
            return there.id == chip.id ? Refusal::SameAlready : Refusal::Occupied;
        // Floor outside of a plot is refused like missing floor. The check also guards the next
        // two lines, which read the land.
        const Entity* land = LandSystem::GetLandHits(world, xi, yi);
        if (there.type != Chip::TYPE_FLOOR || !land) return Refusal::NoFloor;
        if (land->land().WaitsForFirstDoor()) return Refusal::NoDoorYet;
        if (!land->land().isHouseSetupFinished()) return Refusal::HouseUnfinished;
    }
    // Boundary terrain, ground and wasteland pass. Since WhyNotBare always has a reason,
    // everything else ends here.
    if (chip.Check(Chip::FLAG_SOIL_ONLY) && there.type != Chip::TYPE_TERRAIN_BOUNDARY &&
        there.category != Chip::CATEGORY_GROUND && there.category != Chip::CATEGORY_WASTELAND)
        return WhyNotBare(world, xi, yi, there, chip);
    if (chip.Check(Chip::FLAG_TERRAIN_ONLY)) {
        bool terrain =
            there.type == Chip::TYPE_TERRAIN || there.type == Chip::TYPE_TERRAIN_BOUNDARY;
        // Besides terrain, a signboard may stand on a road. Another chip may go on its own type if
        // it is overridable, so that one variant can replace another.
        bool other = chip.category == Chip::CATEGORY_SIGNBOARD
                         ? there.type == Chip::TYPE_ROAD
                         : there.type == chip.type && chip.Check(Chip::FLAG_OVERRIDABLE);
        if (!terrain && !other) return WhyNotBare(world, xi, yi, there, chip);
    }
    // The claim leaves out land of a carried building that extends a town, so such a building
    // cannot justify its new place with land that it takes away with it.
    if (!chip.Check(Chip::FLAG_OUT_TERRITORY_OK) && !claim.town) return Refusal::OutsideTown;
    if (chip.category == Chip::CATEGORY_RECLAIM && !onWater &&
        there.category != Chip::CATEGORY_LOG_BRIDGE)
        return Refusal::NoWater;
    // Areas of buildings still under construction count, too, so two extensions cannot be started
    // for the same cell.
    if (expands && (claim.expansion || towns.IsConstructingExpansionChipArea(xi, yi)))
        return Refusal::AlreadyExpanded;
    if ((isHall || chip.category == Chip::CATEGORY_TOWNHALL_BOUNDARY) &&
        towns.IsTownTerritory(xi, yi))
        return Refusal::InsideTown;
    // This looks at many cells, and only chips that extend a town need it.
    if (expands)
        if (Refusal why = ReachesTooFar(world, xi, yi, chip); why != Refusal::None) return why;

    // If both chips are overridable, even the same id may be placed again; otherwise this would be
    // SameAlready.
    bool overrides = chip.Check(Chip::FLAG_OVERRIDABLE) && there.Check(Chip::FLAG_OVERRIDABLE);
    if (!overrides && there.id == chip.id) return Refusal::SameAlready;
    if (chip.type == Chip::TYPE_ENTRANCE) {
        // An entrance replaces a piece of the plot's boundary. Corners are excluded, but only if a
        // plot was given.
        if (there.type != Chip::TYPE_LAND_BOUNDARY || (plot.width > 0 && IsCorner(plot, xi, yi)))
            return Refusal::NoEntranceHere;
        if (!StandsInRow(world, xi, yi, dir, Chip::TYPE_LAND_BOUNDARY))
            return IsBesideEntrance(world, xi, yi) ? Refusal::BesideEntrance
                                                   : Refusal::NoEntranceHere;
    }
    // Apart from a plot's land, an overridable chip of the same type will do, so it can be
    // exchanged for another.
    if (chip.Check(Chip::FLAG_LAND_ONLY) && there.type != Chip::TYPE_LAND &&
        !(overrides && there.type == chip.type))
        return there.type == Chip::TYPE_FURNITURE ? Refusal::Occupied : Refusal::NoPlot;
    if (chip.type == Chip::TYPE_BARRIER_ENTRANCE) {
        // The neighbours are tested first. With barriers on both sides but none on this cell, the
        // answer is the gap; without them it is the missing barrier.
        if (!StandsInRow(world, xi, yi, dir, Chip::TYPE_BARRIER)) return Refusal::NoBarrier;
        if (there.type != Chip::TYPE_BARRIER) return Refusal::GapInBarrier;
    }
    if (chip.type == Chip::TYPE_DOOR)
        if (Refusal why = WhyNoDoor(world, *cell, dir, chip); why != Refusal::None) return why;
    const Entity* land = LandSystem::GetLandHits(world, xi, yi);
    // The same failed count has two meanings: a shelf in a house that is not a store gets NoShop,
    // all else is a matter of size.
    if (!HouseHasRoom(land, chip, carried))
        return Chip::IsShelfForStore(chip.category) && !SellsThings(land) ? Refusal::NoShop
                                                                          : Refusal::HouseTooSmall;
    return Refusal::None;
}

// ---- What it changes there

Rect ChipPlaceSystem::NewLand(const Chip& chip, const Rect& area) {
    const FacilityData& facility = chip.facilityData();
    // An empty rectangle stands for no new land, so callers need no separate test for chips that
    // do not extend a town.
    if (!facility.Check(FacilityData::FLAG_TOWN_AREA_EXPAND) || facility.validRange <= 0) return {};
    return RectUtil::GetRangeRect(area.x, area.y, area.width, area.height, facility.validRange);
}

// One cell is enough: it must lie outside of the towns' territory and have ground that is not
// water.
bool ChipPlaceSystem::GivesNewLand(World& world, const Chip& chip, const Rect& area) {
    const auto& towns = world.system<TownSystem>();
    auto isNew = [&](Location at) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        return !towns.IsTownTerritory(at.x, at.y) && IsAlive(ground) &&
               ground->mapChip().GetData().category != Chip::CATEGORY_WATER;
    };
    return std::ranges::any_of(CellUtil::GetRange(NewLand(chip, area), Direction::DOWN), isNew);
}

Entities ChipPlaceSystem::WallsInTheWay(World& world, const Chip& carpet,
                                        const std::vector<Rect>& blocks, const Entity* carried) {
    // Only a floor can have walls in its way, other chips get an empty list. Results are joined
    // cell by cell, so a wall reported for two cells appears twice.
    Entities walls;
    if (carpet.type != Chip::TYPE_FLOOR) return walls;
    for (const Rect& block : blocks)
        for (Location at : CellUtil::GetRange(block, Direction::DOWN))
            if (const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
                IsAlive(floor))
                std::ranges::copy(WallPlaceSystem::WallsOfSameRoom(*floor, carpet, carried),
                                  std::back_inserter(walls));
    return walls;
}

// ---- Prices

int ChipPlaceSystem::GetCurrentConstructMax() {
    constexpr int kMoreBuilders = 6;
    return Define::CURRENT_CONSTRUCTION_MAX_BASE + ValuableSystem::GetSpEffect(kMoreBuilders);
}

int ChipPlaceSystem::GetRequiredStock(int cells, const Chip& chip) {
    // Both divisions round down: 12 cells of a 2 by 2 chip need 3 units, 7 cells need 7 / 2 / 2 =
    // 1. The inner limits prevent a division by zero, the outer one makes even the smallest
    // placement use one unit.
    return std::max(cells / std::max(chip.unitWidth, 1) / std::max(chip.unitHeight, 1), 1);
}

bool ChipPlaceSystem::CheckStock(int cells, const Chip& chip) {
    return chip.facilityData().CheckStock(GetRequiredStock(cells, chip));
}

bool ChipPlaceSystem::SubFacilityStock(int cells, const Chip& chip) {
    // Nothing is taken unless the whole amount is there. With infinite stock the call succeeds
    // without a change.
    if (!CheckStock(cells, chip)) return false;
    if (!chip.facilityData().infiniteStock())
        chip.facilityData().SubStock(GetRequiredStock(cells, chip));
    return true;
}

std::vector<Cost> ChipPlaceSystem::GetCosts(int cells, const Chip& chip) {
    const FacilityData& facility = chip.facilityData();
    int units = GetRequiredStock(cells, chip);
    std::vector<Cost> costs;
    auto add = [&](int cost, int type) {
        // Costs of zero or less are left out, so a free chip has an empty list and CheckCost
        // accepts it. A cost of 50 for 3 units becomes 150.
        if (cost > 0) costs.push_back({cost * units, AppData::CURRENCY_POINT, type});
    };
    add(facility.GetFirstCost(), facility.GetFirstCostType());
    add(facility.GetSecondCost(), facility.GetSecondCostType());
    return costs;
}

bool ChipPlaceSystem::CheckCost(int cells, const Chip& chip, const HouseData* house,
                                bool executesEvent) {
    // The entrance stands for the whole house, so the house's costs count instead of the chip's.
    // This way out reports no event, whatever executesEvent says.
    if (house && chip.type == Chip::TYPE_ENTRANCE)
        return std::ranges::all_of(house->Costs(),
                                   [](const Cost& c) { return AppData::CheckCost(c); });
    for (const Cost& cost : GetCosts(cells, chip)) {
        if (AppData::CheckCost(cost)) continue;
        // The event number is the first one plus the point type, so these events must keep the
        // order of the point types. The loop ends here, so at most one is reported.
        if (executesEvent) AppData::ExecEvent(EVENT_MONEY_NOT_ENOUGH + cost.PointType);
        return false;
    }
    return true;
}

void ChipPlaceSystem::PayCost(int cells, const Chip& chip, std::function<bool()> place) {
    if (!CheckStock(cells, chip)) {
        AppData::ExecEvent(EVENT_HAVE_NO_FACILITY, nullptr, chip.name);
        return;
    }
    // The callback keeps a reference to the chip, not a copy, so the chip must outlive it.
    AppData::Push(CreatePayCost(
        [cells, &chip, place = std::move(place)] {
            // The stock is checked again, as it may have changed since the first check. Placing
            // comes before subtracting, so a failed placement uses up nothing.
            return CheckStock(cells, chip) && place() && SubFacilityStock(cells, chip);
        },
        GetCosts(cells, chip)));
}

}  // namespace game
