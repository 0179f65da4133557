#include <algorithm>
#include <climits>

#include "app/keypad.h"
#include "base/cell_util.h"
#include "base/coordinate.h"
#include "game/ai/senses.h"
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
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/direction.h"
#include "game/main/game_form.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"
#include "ruler.h"

// Where things come to stand, and what makes room for them.
namespace game {
namespace {

// One can walk there.
bool IsOpen(World& world, int xi, int yi) {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return false;
    const MapChipData& data = chip->mapChip().GetData();
    return data.category != MapChipData::CATEGORY_WATER &&
           (data.layer == MapChipData::LAYER_BOTTOM || data.type == MapChipData::TYPE_ROAD ||
            data.type == MapChipData::TYPE_PLANT);
}

// Nobody wants to fall over something on his doorstep.
bool BlocksDoor(World& world, const Rect& place) {
    return std::ranges::any_of(
        CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, true),
        [&](Location cell) {
            const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, true);
            return IsAlive(chip) && chip->hasMapChip() &&
                   chip->mapChip().GetData().type == MapChipData::TYPE_ENTRANCE;
        });
}

// How many cells beside it are of its own kind: stores and fields lie together.
int CountAlike(World& world, const Rect& place, const MapChipData& chip) {
    return int(std::ranges::count_if(
        CellUtil::GetRect(place.x - 1, place.y - 1, place.width + 2, place.height + 2, true),
        [&](Location cell) {
            const Entity* there = MapSystem::GetMapChip(world, cell.x, cell.y, true);
            return IsAlive(there) && there->hasMapChip() &&
                   there->mapChip().GetData().category == chip.category;
        }));
}

// People still get past it, though one side may lie on a shore.
bool HasWayAround(World& world, const Rect& place) {
    bool left = true, right = true, above = true, below = true;  // that is where all water lies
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

// At first where the view begins; then in land won since that is good to build on, has room around
// it and is quiet: what comes out of the caves there must not be too much for newcomers.
Location Ruler::NextTown() const {
    constexpr int kShore = 23, kFar = 40, kDanger = 4;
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
        // Houses want soil. Grass and sand have to be dug over first, which takes a town days.
        int worth = way + SoilAround(world, center) - kDanger * area->area().GetData().level;
        if (worth > most) most = worth, best = center;
    }
    return best;
}

// Two towns need room to grow.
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

bool Ruler::FindPlace(const MapChipData& chip, int width, int height, Location& place) const {
    constexpr int kFar = 40;
    bool founds = chip.category == MapChipData::CATEGORY_TOWN_HALL;
    const Entity* home = founds ? nullptr : town();
    Location middle = home ? At(*home->town().townhall) : NextTown();
    bool isPlot = chip.category == MapChipData::CATEGORY_LAND;
    if (isPlot)
        width = chip.sizeWidth, height = chip.sizeHeight;
    else if (!Footprint::IsLaid(chip)) {
        Rect alone = Footprint::Alone(chip, {}, 0);
        width = alone.width, height = alone.height;
    }
    const auto& plots = world.system<LandPlaceSystem>();
    const auto& towns = world.system<TownSystem>();
    int64_t key = PlaceKey(chip);
    if (noRoom_.contains(key)) return false;
    const MapChipData* paving =
        MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWNHALL_BOUNDARY);
    bool digs = false, clears = false;
    auto fits = [&](Location at) {
        if (home ? !towns.IsTownTerritory(home, at.x, at.y) : IsNearHall(at)) return false;
        for (int y = at.y; y < at.y + height; y++)
            for (int x = at.x; x < at.x + width; x++)
                if (isPlot ? !plots.CheckPlace(x, y) && !(digs && CanDig(x, y)) &&
                                 !(clears && CanClear(x, y))
                           : ChipPlaceSystem::WhyNot(world, x, y, 0, &chip) != Refusal::None ||
                                 towns.SearchTown(x, y) != home)
                    return false;
        for (Location cell : CellUtil::GetRect(at.x - 1, at.y - 1, width + 2, height + 2, false))
            if (founds &&
                ChipPlaceSystem::WhyNot(world, cell.x, cell.y, 0, paving) != Refusal::None)
                return false;
        Rect area{at.x, at.y, width, height};
        return HasWayAround(world, area) && !BlocksDoor(world, area);
    };
    auto cells = CellUtil::GetRange(middle.x, middle.y, kFar, false);
    // What widens the town does so at its edge.
    if (!founds && chip.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND))
        std::ranges::reverse(cells);
    constexpr int kNear = 5;
    bool gathers = Footprint::IsLaid(chip) && chip.category != MapChipData::CATEGORY_ROAD;
    for (int effort = 0; effort < (isPlot ? 3 : 1); effort++) {
        digs = effort > 0, clears = effort > 1;
        int most = -1, nearest = 0;
        for (const auto& [cell, _] : cells) {
            int way = Distance(cell, middle);
            if (most >= 0 && way > nearest + kNear) break;
            if (!fits(cell)) continue;
            if (!gathers) return place = cell, true;
            int alike = CountAlike(world, {cell.x, cell.y, width, height}, chip);
            if (most < 0) nearest = way;
            if (alike > most) most = alike, place = cell;
        }
        if (most >= 0) return true;
    }
    noRoom_.insert(key);
    return false;
}

bool Ruler::IsStreet(int xi, int yi) const {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    return IsAlive(chip) && chip->hasMapChip() &&
           chip->mapChip().GetData().category == MapChipData::CATEGORY_ROAD;
}

// A path can be laid there, and what it leaves when it goes is soil.
bool Ruler::CanDig(int xi, int yi) const {
    const MapChipData* path = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_ROAD);
    return path && !IsStreet(xi, yi) &&
           ChipPlaceSystem::WhyNot(world, xi, yi, 0, path) == Refusal::None;
}

// A home is worth more than a field, some trees or a street that leads past it.
bool Ruler::CanClear(int xi, int yi) const {
    const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() || chip->hasConstruction()) return false;
    const MapChipData& data = chip->mapChip().GetData();
    return (data.type == MapChipData::TYPE_FARMING || data.type == MapChipData::TYPE_PLANT ||
            data.category == MapChipData::CATEGORY_ROAD) &&
           DestructSystem::WhyNot(world, xi, yi, &data) == DestructSystem::Objection::None;
}

// By the edit mode for it; over an area, if it was laid over one.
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

// Plots want soil: grass, sand and old paths are paved over and cleared again, row by row, as many
// as he can pay for; the others follow when he looks again.
bool Ruler::Dig(Rect plot) {
    const MapChipData& path = *MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_ROAD);
    const auto& plots = world.system<LandPlaceSystem>();
    for (Location cell : CellUtil::GetRange(plot, Direction::DOWN))
        if (CanClear(cell.x, cell.y)) Remove(cell, cell);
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
