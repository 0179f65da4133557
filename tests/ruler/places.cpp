#include <algorithm>
#include <climits>

#include "app/keypad.h"
#include "base/cell_util.h"
#include "base/coordinate.h"
#include "game/common/app_data.h"
#include "game/data/area_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/town/town_system.h"
#include "ruler.h"

// Finds places for buildings and makes room for them.
namespace game {
namespace {

constexpr int kFar = 40;  // a town is never larger than this

// Whether people can walk on the cell.
bool IsOpen(World& world, int xi, int yi) {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return false;
    const MapChipData& data = chip->mapChip().GetData();
    return data.category != MapChipData::CATEGORY_WATER &&
           (data.layer == MapChipData::LAYER_BOTTOM || data.type == MapChipData::TYPE_ROAD ||
            data.type == MapChipData::TYPE_PLANT);
}

// Whether a building would be directly next to a door.
bool BlocksDoor(World& world, const Rect& place) {
    return std::ranges::any_of(
        CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, true),
        [&](Location cell) {
            const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, true);
            return IsAlive(chip) && chip->hasMapChip() &&
                   chip->mapChip().GetData().type == MapChipData::TYPE_ENTRANCE;
        });
}

// Buildings are placed next to other buildings, if possible of the same kind. This keeps large
// areas free for houses.
int CountNeighbors(const Ruler& ruler, const Rect& place, const MapChipData& chip) {
    int count = 0;
    for (Location cell :
         CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, true)) {
        const Entity* there = MapSystem::GetMapChip(ruler.world, cell.x, cell.y, true);
        if (!IsAlive(there) || !there->hasMapChip()) continue;
        count += 2 * (there->mapChip().GetData().category == chip.category) +
                 !ruler.IsFree(cell.x, cell.y);
    }
    return count;
}

// Whether one side of a plot is free for its door.
bool HasFront(const Ruler& ruler, const Rect& place) {
    return std::ranges::any_of(
        CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, true),
        [&](Location cell) {
            bool atCorner = (cell.x <= place.x || cell.x >= place.Right() - 1) &&
                            (cell.y <= place.y || cell.y >= place.Bottom() - 1);
            return !atCorner && ruler.IsFree(cell.x, cell.y);
        });
}

// Whether people can walk around the place. One side may be on the shore.
bool HasWayAround(World& world, const Rect& place) {
    bool left = true, right = true, above = true, below = true;  // whether all water is here
    for (Location cell :
         CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, false)) {
        if (IsOpen(world, cell.x, cell.y)) continue;
        const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, true);
        if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction() ||
            chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER)
            return false;
        left &= cell.x < place.x, right &= cell.x >= place.Right();
        above &= cell.y < place.y, below &= cell.y >= place.Bottom();
    }
    return left || right || above || below;
}

int SoilAround(World& world, Location middle) {
    constexpr int kTown = 6;
    auto cells = CellUtil::GetRange(middle.x, middle.y, kTown, true);
    return int(std::ranges::count_if(cells, [&](const CellUtil::Ring& ring) {
        auto [cell, _] = ring;
        const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, false);
        if (!IsAlive(chip) || !chip->hasMapChip()) return false;
        const MapChipData& data = chip->mapChip().GetData();
        return data.category == MapChipData::CATEGORY_GROUND ||
               data.category == MapChipData::CATEGORY_WASTELAND;
    }));
}

}  // namespace

// The first town is built where the view begins. Later towns are built in explored areas with good
// soil and much room. Their level must be low, because monsters from the caves attack the new
// people.
Location Ruler::NextTown() const {
    constexpr int kShore = 23, kDanger = 4;
    const MapComponent& map = world.map();
    const auto& areas = world.system<AreaSystem>();
    const Entities& towns = world.system<TownSystem>().towns();
    Location best{map.width - kShore, map.height - kShore};
    int most = INT_MIN;
    for (int i = 0; i < areas.areasNum() && !towns.empty(); i++) {
        Index index{i % areas.areaColsNum(), i / areas.areaColsNum()};
        const Entity* area = areas.GetArea(index);
        Location center = areas.GetCenter(index);
        if (AreaSystem::GetAreaState(area) != AreaData::STATE_EXPLORED ||
            noHall_.contains({index.x, index.y}) || IsNearHall(center))
            continue;
        int way = kFar;
        for (const Entity* other : towns)
            way = std::min(way, Distance(center, At(*other->town().townhall)));
        // Houses need soil. Replacing grass and sand takes several days.
        int worth = way + SoilAround(world, center) - kDanger * area->area().GetData().level;
        if (worth > most) most = worth, best = center;
    }
    return best;
}

// Two towns need enough room between them.
bool Ruler::IsNearHall(Location at) const {
    constexpr int kApart = 20;
    return std::ranges::any_of(world.system<TownSystem>().towns(), [&](const Entity* town) {
        Location hall = At(*town->town().townhall);
        return std::max(std::abs(hall.x - at.x), std::abs(hall.y - at.y)) < kApart;
    });
}

int64_t Ruler::PlaceKey(const MapChipData& chip) const {
    constexpr int kChips = 1000, kTowns = 100;
    int64_t place = town() ? town()->town().id % kTowns : 0;
    return chip.id + kChips * (place + kTowns * int64_t(Report::Day()));
}

// The work that is needed before the cell can be part of a plot. A path that is built and removed
// leaves soil. Fields and trees may be removed for a house, and if there is no other place, also
// streets and decorations.
Ruler::Effort Ruler::EffortFor(int xi, int yi) const {
    if (world.system<LandPlaceSystem>().CheckPlace(xi, yi)) return Effort::None;
    const MapChipData* path = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_ROAD);
    if (path && !IsStreet(xi, yi) &&
        ChipPlaceSystem::WhyNot(world, xi, yi, 0, path) == Refusal::None)
        return Effort::Dig;
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return Effort::TooMuch;
    const MapChipData& data = chip->mapChip().GetData();
    if (DestructSystem::WhyNot(world, xi, yi, &data) != DestructSystem::Objection::None)
        return Effort::TooMuch;
    if (data.type == MapChipData::TYPE_FARMING || data.type == MapChipData::TYPE_PLANT)
        return Effort::Clear;
    if (IsStreet(xi, yi) || IsOrnament(data)) return Effort::TearDown;
    return Effort::TooMuch;
}

// The place that needs the least work, near the hall.
bool Ruler::FindPlot(const MapChipData& chip, Location& place) const {
    const Entity* home = town();
    Location hall = At(*home->town().townhall);
    Effort least = Effort::TooMuch;
    for (const auto& [at, _] : CellUtil::GetRange(hall.x, hall.y, kFar, false)) {
        Rect area{at.x, at.y, chip.sizeWidth, chip.sizeHeight};
        Effort most = Effort::None;
        for (Location cell : CellUtil::GetRange(area, Direction::DOWN)) {
            if (!TownSystem::IsTownTerritory(home, cell.x, cell.y))
                most = Effort::TooMuch;
            else
                most = std::max(most, EffortFor(cell.x, cell.y));
            if (most >= least) break;
        }
        if (most < least && HasFront(*this, area) && !BlocksDoor(world, area))
            least = most, place = at;
        if (least == Effort::None) break;
    }
    return least != Effort::TooMuch;
}

bool Ruler::FindPlace(const MapChipData& chip, int width, int height, Location& place) const {
    int64_t key = PlaceKey(chip);
    if (noRoom_.contains(key)) return false;
    bool found = chip.category == MapChipData::CATEGORY_LAND ? FindPlot(chip, place)
                                                             : FindSite(chip, width, height, place);
    if (!found) noRoom_.insert(key);
    return found;
}

bool Ruler::FindSite(const MapChipData& chip, int width, int height, Location& place) const {
    bool founds = chip.category == MapChipData::CATEGORY_TOWN_HALL;
    bool expands = !founds && chip.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND);
    const Entity* home = founds ? nullptr : town();
    Location middle = home ? At(*home->town().townhall) : NextTown();
    if (!Footprint::IsLaid(chip)) {
        Rect alone = Footprint::Alone(chip, {}, 0);
        width = alone.width, height = alone.height;
    }
    const auto& towns = world.system<TownSystem>();
    const MapChipData* paving =
        MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWNHALL_BOUNDARY);
    auto fits = [&](const Rect& area) {
        if (home ? !towns.IsTownTerritory(home, area.x, area.y) : IsNearHall({area.x, area.y}))
            return false;
        for (Location cell : CellUtil::GetRange(area, Direction::DOWN))
            if (ChipPlaceSystem::WhyNot(world, cell.x, cell.y, 0, &chip) != Refusal::None ||
                towns.SearchTown(cell.x, cell.y) != home)
                return false;
        for (Location cell :
             CellUtil::GetRect(area.x - 1, area.y - 1, area.width + 2, area.height + 2, false))
            if (founds &&
                ChipPlaceSystem::WhyNot(world, cell.x, cell.y, 0, paving) != Refusal::None)
                return false;
        return HasWayAround(world, area) && !BlocksDoor(world, area);
    };
    auto cells = CellUtil::GetRange(middle.x, middle.y, kFar, false);
    if (expands) std::ranges::reverse(cells);  // because it extends the town at its edge
    constexpr int kNear = 5;
    int most = -1, nearest = 0;
    for (const auto& [at, _] : cells) {
        Rect area{at.x, at.y, width, height};
        if (most >= 0 && Distance(at, middle) > nearest + kNear) break;
        if (!fits(area)) continue;
        if (founds || expands) return place = at, true;
        if (most < 0) nearest = Distance(at, middle);
        if (int neighbors = CountNeighbors(*this, area, chip); neighbors > most)
            most = neighbors, place = at;
    }
    return most >= 0;
}

bool Ruler::IsStreet(int xi, int yi) const {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    return IsAlive(chip) && chip->hasMapChip() &&
           chip->mapChip().GetData().category == MapChipData::CATEGORY_ROAD;
}

// Whether the cell is empty land or a street.
bool Ruler::IsFree(int xi, int yi) const {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return false;
    const MapChipData& data = chip->mapChip().GetData();
    return data.category != MapChipData::CATEGORY_WATER &&
           (data.type == MapChipData::TYPE_TERRAIN ||
            data.type == MapChipData::TYPE_TERRAIN_BOUNDARY || IsStreet(xi, yi));
}

// Uses the edit mode for removing. In range mode it needs a second cell.
void Ruler::Remove(Location from, Location to) {
    AppData::Get().frmGame_->ChangeState(GameForm::STATE_DESTRUCT);
    PointAt(from);
    Key(KEY_SELECT);
    if (world.system<DestructSystem>().isRangeMode()) {
        PointAt(to);
        Key(KEY_SELECT);
    }
    CloseAll();
}

// Turns grass, sand and old paths into soil for a plot. Each row gets a path, which is removed
// again. If the ruler cannot pay for all rows, the others follow later.
bool Ruler::Dig(Rect plot) {
    const MapChipData& path = *MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_ROAD);
    const auto& plots = world.system<LandPlaceSystem>();
    for (Location cell : CellUtil::GetRange(plot, Direction::DOWN))
        if (EffortFor(cell.x, cell.y) > Effort::Dig) Remove(cell, cell);
    for (int y = plot.y; y < plot.Bottom(); y++) {
        int first = plot.x, end = plot.Right();
        while (first < end && plots.CheckPlace(first, y)) first++;
        while (first < end && plots.CheckPlace(end - 1, y)) end--;
        if (first == end) continue;
        if (auto costs = ChipPlaceSystem::GetCosts(end - first, path); !Affords(costs))
            return SaveFor(costs), false;
        if (!Build(path, {first, y}, end - first)) return false;
        Remove({first, y}, {end - 1, y});
        if (!plots.CheckPlace(first, y)) return report.refused["digging"]++, false;
    }
    return true;
}

}  // namespace game
