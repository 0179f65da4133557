/*
 * Decides where a plot may stand, creates and moves plots, and links residents to them. A plot is
 * an entity with a LandComponent, while its cells are separate map chips, so the placing functions
 * keep both in step. Place marks the cells as reserved, StartLandConstruction replaces the marks
 * with fence and floor, and MoveLand swaps the cells with ground elsewhere. An owner is recorded
 * both in the plot and in resident().land, and FLAG_GIVE marks a vacant plot, so owners should
 * change only through the attach and detach functions. SwapResidents combines these and hands on
 * the beds.
 */
#include "game/map/land_place_system.h"

#include <algorithm>
#include <stdexcept>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "game/ai/route.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/map/territory_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"

// Plots and the people who live on them. The edit mode for plots: land_place_mode.cpp
namespace game {
namespace {

using Chip = MapChipData;

// The index in this table is the size number, from 0 for FLAG_LAND_S to 3 for FLAG_LAND_XL. SizeOf
// and GetPlotChip both rely on the order, and new plots store the number.
constexpr int kSizes[] = {FacilityData::FLAG_LAND_S, FacilityData::FLAG_LAND_M,
                          FacilityData::FLAG_LAND_L, FacilityData::FLAG_LAND_XL};

int SizeOf(const FacilityData& facility) {
    auto size = std::ranges::find_if(kSizes, [&](int flag) { return facility.Check(flag); });
    if (size == std::end(kSizes)) throw std::invalid_argument("未対応の土地サイズです。");
    return int(size - kSizes);
}

// Moves the entity and its area by this many cells.
void Shift(Entity& e, Location by) {
    const MapComponent& map = e.world().map();
    CellComponent& cell = e.cell();
    // The old key is taken before ChangeCell, because the CellChange event at the end has to tell
    // which cell was left.
    int oldKey = map.GetCellKey(cell.xi, cell.yi);
    e.ChangeCell(cell.xi + by.x, cell.yi + by.y);
    e.position().x += float(by.x * map.stepX);
    e.position().z += float(by.y * map.stepZ);
    if (e.hasMapChipRect()) e.mapChipRect().xi += by.x, e.mapChipRect().yi += by.y;
    // A building site keeps absolute cells of its own, which would still point to the old place if
    // only the entity moved.
    if (ConstructionComponent* site = e.findConstruction()) {
        site->parentXi += by.x, site->parentYi += by.y;
        for (Location& at : site->range) at = {at.x + by.x, at.y + by.y};
    }
    e.world().Send(EventType::CellChange, &e, oldKey);
}

}  // namespace

// ---- Placing and moving

bool LandPlaceSystem::CheckPlace(int xi, int yi) const {
    return !world().system<TerritorySystem>().IsOutOfTerritory(xi, yi) &&
           world().system<TownSystem>().IsTownTerritory(xi, yi) && IsBareGround(xi, yi);
}

// Plants on the cells are removed, but buildings are an obstacle. Nobody can build in an area whose
// boss still rules, also where a town reaches into it.
bool LandPlaceSystem::IsBareGround(int xi, int yi) const {
    const Entity* chip = MapSystem::GetMapChip(world(), xi, yi, true);
    if (!IsAlive(chip) || !chip->hasMapChip() ||
        world().system<AreaSystem>().GetAreaState(xi, yi) != AreaData::STATE_EXPLORED)
        return false;
    const Chip& data = chip->mapChip().GetData();
    // The chip found has to be in the bottom layer itself, so one in another layer blocks the
    // cell. Water is refused even where its type is TYPE_TERRAIN_BOUNDARY.
    return data.layer == Chip::LAYER_BOTTOM && data.category != Chip::CATEGORY_WATER &&
           (data.type == Chip::TYPE_TERRAIN_BOUNDARY || data.category == Chip::CATEGORY_GROUND ||
            data.category == Chip::CATEGORY_WASTELAND);
}

bool LandPlaceSystem::CheckPlace(const std::vector<Location>& cells) const {
    return std::ranges::all_of(cells, [&](Location at) { return CheckPlace(at.x, at.y); });
}

// The size is an index into kSizes and must be 0 to 3. The first matching chip in the data wins.
Chip* LandPlaceSystem::GetPlotChip(int size) {
    for (Chip& chip : Data::mapChipData)
        if (chip.category == Chip::CATEGORY_LAND && chip.facilityData().Check(kSizes[size]))
            return &chip;
    return nullptr;
}

// Does not check the ground, so callers use CheckPlace first. SizeOf comes before CreateEntity, so
// a chip without a size flag throws before a half-made plot exists. The id comes from a counter
// that Saved stores, so the numbering can go on after loading.
Entity& LandPlaceSystem::Place(const Chip& chip, int xi, int yi, bool subsStock) {
    int size = SizeOf(chip.facilityData());
    Entity& land = world_.CreateEntity().AddLand({.id = createdLandsNum_++,
                                                  .size = size,
                                                  .xi = xi,
                                                  .yi = yi,
                                                  .width = chip.sizeWidth,
                                                  .height = chip.sizeHeight,
                                                  .flag = LandComponent::FLAG_GIVE});
    const Chip& marked = Deref(Chip::FirstDataCategoryOf(Chip::CATEGORY_CONSTRUCTION_RESERVED));
    for (Location at : CellUtil::GetRange(land.land().ToRect(), Direction::DOWN))
        ChipPlaceSystem::PlaceChip(world_, {.xi = at.x,
                                            .yi = at.y,
                                            .chip = &marked,
                                            .range = {at},
                                            .animation = true,
                                            .force = true});
    if (subsStock) ChipPlaceSystem::SubFacilityStock(1, chip);
    return land;
}

// The cells of the plot swap places with new ground. The furniture gets the same events as a
// building that is moved, because it may have other neighbours and another town there.
void LandPlaceSystem::MoveLand(Entity& land, int xi, int yi) {
    World& world = land.world();
    Entities furniture = land.land().furnitures;
    std::erase_if(furniture, [](const Entity* e) { return !IsAlive(e) || !e->hasFacility(); });
    for (Entity* e : furniture) e->facility().moves = true;  // so its users stay
    world.Send(EventType::DestructMapChips, furniture, false);
    for (Entity* e : furniture) e->facility().moves = false, e->facility().belongTown = nullptr;

    MapComponent& map = world.map();
    Rect from = land.land().ToRect(), to{xi, yi, from.width, from.height};
    // Both offsets are in cells: from (10, 10) to (14, 8), by is (4, -2) for the plot and back is
    // (-4, 2) for the ground.
    Location by{to.x - from.x, to.y - from.y}, back{-by.x, -by.y};
    std::vector<Location> target = CellUtil::GetRange(to, Direction::DOWN);
    // The target is cleared and covered with fresh ground before the swap, so it must not overlap
    // the old plot. Callers have to rule that out with CheckPlace, as Select does.
    for (Location at : target) MapSystem::DestroyChildren(world, at.x, at.y);
    ChipPlaceSystem::PlaceChip(world, {.xi = xi,
                                       .yi = yi,
                                       .dir = Direction::DOWN,
                                       .chip = Chip::FirstDataCategoryOf(Chip::CATEGORY_GROUND),
                                       .range = target,
                                       .force = true});
    Entities moved;  // a thing on several cells moves only once
    for (Location at : target) {
        Entity& plot = Deref(MapSystem::GetMapChip(map, at.x - by.x, at.y - by.y, false));
        Entity& ground = Deref(MapSystem::GetMapChip(map, at.x, at.y, false));
        for (Entity* e : CellSystem::SearchAllChildren(&plot))
            if (IsAlive(e)) AddIfNotContains(moved, e);
        Shift(plot, by);
        Shift(ground, back);
        ground.position().y = 0;
        // Shift changes the entities, but the map has its own reference for each cell, which must
        // follow.
        MapSystem::SetMapChip(map, at.x, at.y, &plot);
        MapSystem::SetMapChip(map, at.x - by.x, at.y - by.y, &ground);
    }
    // Shifted only now, after the last search: a thing two cells wide turns up under both cells,
    // and with by (4, -2) it would otherwise end up (8, -4) from its start.
    for (Entity* e : moved) Shift(*e, by);
    land.land().xi = xi, land.land().yi = yi;
    // Both places need this, since the old one is now ground and the new one a plot. It comes
    // after the swap because it reads the chips from the map.
    for (const Rect& cells : {from, to}) {
        for (Location at : CellUtil::GetRange(cells, Direction::DOWN))
            world.system<MapSystem>().UpdateMapChipModifyState(
                MapSystem::GetMapChip(map, at.x, at.y, false));
        world.system<PathFindingSystem>().UpdateNodeCost(cells.x, cells.y, cells.width,
                                                         cells.height);
    }
    FollowThings(world, from, by);
    for (Entity* e : furniture) world.Send(EventType::PlaceMapChip, e);
    world.Send(EventType::PlaceMapChips, furniture);
    for (Entity* e : furniture) TownSystem::CallStaff(*e);
    for (Location at : target)
        if (Entity* site = MapSystem::GetMapChip(map, at.x, at.y, true); site->hasConstruction())
            TownSystem::CallStaff(*site);
}

void LandPlaceSystem::StartLandConstruction(World& world, Entity& land) {
    Rect plot = land.land().ToRect();
    DestructSystem::DestructChip(world, {.xi = plot.x,
                                         .yi = plot.y,
                                         .range = CellUtil::GetRange(plot, Direction::DOWN),
                                         .smoke = true,
                                         .playSe = true,
                                         .addStock = true});
    auto place = [&](const Chip& chip, Location at, bool constructStart) {
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .chip = &chip,
                                           .range = {at},
                                           .constructStart = constructStart,
                                           .animation = constructStart});
    };
    const Chip& border = Deref(Chip::FirstDataTypeOf(Chip::TYPE_LAND_BOUNDARY));
    // Ring and floor fill the plot without sharing a cell: 5 by 4 has 14 cells of ring and 3 by 2
    // = 6 inside, 20 in all. Only the ring is placed with constructStart and animation.
    for (Location at : CellUtil::GetRect(plot.x, plot.y, plot.width, plot.height, false))
        place(border, at, true);
    const Chip& inside = Deref(Chip::FirstDataTypeOf(Chip::TYPE_LAND));
    for (Location at : CellUtil::GetRange(plot.x + 1, plot.y + 1, plot.width - 2, plot.height - 2,
                                          Direction::DOWN))
        place(inside, at, false);
}

// ---- Owners and lodgers

// An owner of a house for research leaves the laboratory of the town.
void LandPlaceSystem::AttachOwner(World& world, Entity* land, Entity* owner) {
    // Does not release a former owner or a former plot, so both have to be detached first, as
    // SwapResidents does.
    if (!land || !owner) return;
    LandComponent& plot = land->land();
    plot.SetOwner(owner);
    owner->resident().land = land;
    plot.FlagOff(LandComponent::FLAG_GIVE);
    if (plot.houseData().category != HouseData::CATEGORY_RESEARCH || !owner->hasAI()) return;
    Entity* lab = world.GetEntity(owner->ai().bl.Get(BKL::LAB_ENTITY_ID, -1));
    if (IsAlive(lab)) TownSystem::DetachStaff(*lab, owner);
}

void LandPlaceSystem::DetachOwner(Entity* land) {
    if (!IsAlive(land) || !land->land().hasOwner()) return;
    LandComponent& plot = land->land();
    Entity& owner = *plot.owner();
    if (plot.houseData().category == HouseData::CATEGORY_RESEARCH && owner.hasAI())
        owner.ai().bl.Remove(BKL::LAB_ENTITY_ID);
    if (owner.hasResident()) owner.resident().land = nullptr;
    plot.SetOwner(nullptr);
    plot.FlagOn(LandComponent::FLAG_GIVE);
}

// Does nothing if the plot is full or the lodger lives there already. A lodger of another plot
// must leave it through RemoveLodger first, because resident().land is simply overwritten here and
// the other plot's list would keep the lodger.
void LandPlaceSystem::AddLodger(Entity* land, Entity* lodger) {
    if (!land || !lodger || land->land().isFull() || land->land().IsLiving(lodger)) return;
    land->land().residents.push_back(lodger);
    lodger->resident().land = land;
}

// An owner is refused, since leaving as owner also means clearing the owner field and setting
// FLAG_GIVE, which DetachOwner does.
void LandPlaceSystem::RemoveLodger(Entity* land, Entity* lodger) {
    if (!IsAlive(land) || !lodger || !land->land().IsLiving(lodger) ||
        land->land().owner() == lodger)
        return;
    std::erase(land->land().residents, lodger);
    lodger->resident().land = nullptr;
}

// The new owner gets the bed of the former one.
static void PassBeds(const LandComponent& plot, const Entity* from, Entity* to) {
    for (Entity* e : plot.furnitures) {
        // UnassignStaff stands last because it changes the bed: it runs only on living beds, and a
        // result of -1 skips the bed. A null receiver means beds are just freed. Beds that lodgers
        // can be assigned to are freed but not passed on.
        if (!IsAlive(e) || !e->hasFacility() ||
            e->mapChip().GetData().category != Chip::CATEGORY_BED ||
            e->facility().UnassignStaff(from) == -1)
            continue;
        if (to && !e->facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
            e->facility().AssignStaff(to);
    }
}

void LandPlaceSystem::SwapResidents(World& world, Entity* land, Entity* newOwner) {
    if (!land || !newOwner) return;
    // These are read before anything changes, because DetachOwner and RemoveLodger clear them.
    Entity* oldOwner = land->land().owner();
    Entity* otherLand = newOwner->resident().land;
    bool owns = LandSystem::IsHouseowner(newOwner);
    if (IsAlive(otherLand)) PassBeds(otherLand->land(), newOwner, owns ? oldOwner : nullptr);
    PassBeds(land->land(), oldOwner, newOwner);
    // Both sides are detached before either is attached, since detaching the other plot afterwards
    // would wipe the new owner's link. If A owns plot 1 and B plot 2, a call with plot 1 and B
    // leaves B on 1 and A on 2. If B only lodged in plot 2, A ends up without a plot.
    DetachOwner(land);
    owns ? DetachOwner(otherLand) : RemoveLodger(otherLand, newOwner);
    AttachOwner(world, land, newOwner);
    if (owns) AttachOwner(world, otherLand, oldOwner);
}

}  // namespace game
