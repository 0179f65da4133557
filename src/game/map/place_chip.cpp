/*
 * Puts chips on the map and tells the rest of the game by events. PlaceChip filters the cells,
 * refuses before it has changed anything, and may swap the requested chip for a building site or a
 * burn mark. A Pass then visits the cells: chips of the bottom layer change the ground in place,
 * others become entities linked to the cells below them. Fresh ground, parts around a main chip
 * and doors saved from old carpets go through PlaceChip again. EvolveChip instead keeps the entity
 * and swaps its data, between the same events that a removal and a placement send.
 */
#include <algorithm>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/wall_data.h"
#include "game/data/warehouse_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

// Functions that add buildings, roads and all other chips to the map.
namespace game {
namespace {

using Chip = MapChipData;
using Placing = ChipPlaceSystem::Placing;

int RandomGround() { return Random::Pick(DataCache::groundData())->id; }

// The first cell stores the data of the site. All other cells refer to it.
void BeginSite(World& world, const Placing& p, const std::vector<Location>& cells, int frames,
               List<int> oldIds) {
    const Chip& chip = *p.chip;
    int width = chip.sizeWidth * chip.unitWidth, height = chip.sizeHeight * chip.unitHeight;
    if (p.dir % 2 == 1) std::swap(width, height);
    MapChipRectComponent area{p.xi, p.yi, width, height};
    Entity& origin = *MapSystem::GetMapChip(world, p.xi, p.yi, true);
    origin.AddConstruction({.mapChipDataId = chip.id,
                            .dir = p.dir,
                            .range = List<Location>(cells.begin(), cells.end()),
                            .oldMapChipDataIds = std::move(oldIds),
                            .endFrame = p.skipConstruction ? 0 : frames,
                            .overrideUnitWidth = p.overrideUnitWidth,
                            .overrideUnitHeight = p.overrideUnitHeight,
                            .parentXi = p.xi,
                            .parentYi = p.yi});
    origin.RemoveMapChipRect();
    origin.AddMapChipRect(area);
    for (Location at : cells) {
        Entity* cell = MapSystem::GetMapChip(world, at.x, at.y, true);
        // The first cell has its construction by now, so this test skips it when it comes up in
        // the list. That is why its data must be filled in before the loop.
        if (!cell || cell->hasConstruction()) continue;
        cell->AddConstruction({.parentXi = p.xi, .parentYi = p.yi});
        if (chip.unitWidth > 1 || chip.unitHeight > 1)
            cell->RemoveMapChipRect().AddMapChipRect(area);
    }
}

// Most buildings get fresh ground. What was found under the mist has always been there. The
// monsters of a cave depend on the ground of their land, and one day the cave has gone.
bool KeepsGround(const Placing& p) {
    constexpr int kCategories[] = {Chip::CATEGORY_FEED, Chip::CATEGORY_ENEMY_GENERATOR,
                                   Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_DUNGEON,
                                   Chip::CATEGORY_DUNGEON_TOLLIVER};
    // PlaceChip asks this only for a building that gets neither a site nor a burn mark. A true
    // answer leaves the chips of the cells as they are instead of drawing a random ground for
    // each. Water has to stay water under a chip that is allowed only there.
    return p.hide || p.chip->Check(Chip::FLAG_WATER_ONLY) ||
           Contains(kCategories, p.chip->category);
}

// Whether a building site is needed. A signpost on a road is finished at once.
bool NeedsSite(World& world, const Placing& p) {
    if (!p.constructStart || !p.chip->needsConstruction()) return false;
    if (p.chip->category != Chip::CATEGORY_SIGNBOARD) return true;
    const Entity* below = MapSystem::GetMapChip(world, p.xi, p.yi, true);
    return !IsAlive(below) || below->mapChip().GetData().type != Chip::TYPE_ROAD;
}

// A building belongs to its last cell and is a child of all the cells that it covers. Trees there
// are removed.
void Link(World& world, Entity& e, const Chip& chip, Location last) {
    // The last cell is the one with the highest x and y. For a chip of 2 by 2 whose last cell is
    // (5, 7), the first is (5 - 2 + 1, 7 - 2 + 1) = (4, 6).
    int x0 = last.x - chip.sizeWidth + 1, y0 = last.y - chip.sizeHeight + 1;
    for (Location at :
         CellUtil::GetRange(x0, y0, chip.sizeWidth, chip.sizeHeight, Direction::DOWN)) {
        Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (IsAlive(ground)) CellSystem::DestroyChild(ground, MaterialSystem::GetNature(*ground));
        CellSystem::AddChild(ground, &e);
    }
    e.cell().parent = MapSystem::GetMapChip(world, x0, y0, false);
    e.RemoveMapChipRect();
    e.AddMapChipRect({x0, y0, chip.sizeWidth * chip.unitWidth, chip.sizeHeight * chip.unitHeight});
}

Entity& Create(World& world, const Chip& chip, Location at, int y, int dir, int limitLevel) {
    NewChip e{.at = at,
              .y = float(y),
              .res = chip.res,
              .seb = chip.seb,
              .img = chip.img,
              .dataId = chip.id,
              .dir = dir,
              .extraDepth = 10,
              .limitLevel = limitLevel};
    // Three kinds of entity come out of this: furniture, plain map chips and buildings. Layer and
    // animation are filled in only for buildings and bridges, after the other two have returned,
    // so those keep the defaults of NewChip.
    if (chip.type == Chip::TYPE_FURNITURE) return world.CreateFurniture(e);
    if (chip.type != Chip::TYPE_BUILDING && chip.type != Chip::TYPE_BRIDGE)
        return world.CreateMapChip(e);
    e.layer = dir;
    e.animation = chip.Check(Chip::FLAG_SYNC_ANIMATION);
    return world.CreateBuilding(e);
}

// Goods on a store: as many layers as their sprite has, filled from the bottom up.
void AddPile(World& world, Entity& parent, Location at, int y, const MaterialData& material,
             int limitLevel) {
    const Chip* pile = Chip::FirstDataTypeOf(Chip::TYPE_MATERIAL);
    if (!pile) return;
    Entity& goods = world.CreateMapChip({.at = at,
                                         .y = float(y),
                                         .res = AppData::RSRES_MATERIAL,
                                         .seb = pile->seb,
                                         .img = material.GetWarehouseImgId(),
                                         .dataId = pile->id,
                                         .extraDepth = 10,
                                         .limitLevel = limitLevel});
    const ResourceManager* set = AppData::GetResourceManager(AppData::RSRES_MATERIAL);
    int layers = set && set->seb[pile->seb] ? set->seb[pile->seb]->GetLayersNum() : 1;
    goods.seb().layers = std::vector(size_t(layers), -1);
    CellSystem::AddChild(&parent, &goods);
}

// Some facilities consist of several chips. The others stand on the main one and pop up after it,
// one by one.
void Stack(World& world, Entity& main, const Chip& chip, Location at, const Placing& p, int frame,
           int limitLevel) {
    // Each part starts where the one below it ends. With the main chip at height 10 and 8 high,
    // and a first part 5 high, the first two parts stand at 18 and 23.
    float y = main.position().y + float(chip.height);
    for (int id : chip.facilityData().chips) {
        const Chip& part = Data::mapChipData.Get(id);
        int dir = part.rotation == chip.rotation ? p.dir : 0;
        Entity& e = world.CreateBuilding({.at = at,
                                          .y = y,
                                          .res = part.res,
                                          .seb = part.seb,
                                          .img = part.img,
                                          .layer = dir,
                                          .animation = part.Check(Chip::FLAG_SYNC_ANIMATION),
                                          .dataId = id,
                                          .dir = p.dir,
                                          .limitLevel = limitLevel});
        // Each part is 20 frames behind the one before: a main chip with frame 0 is followed by
        // -20, -40 and so on.
        frame -= 20;
        if (p.animation) PopUp(e, frame, 15);
        // Marks the part as belonging to the main chip. The parts are announced one by one here,
        // but they do not get into Pass::placed, so the event for the whole batch names only the
        // main chip.
        if (e.hasFacility()) e.facility().parent = &main;
        Link(world, e, part, at);
        world.Send(EventType::PlaceMapChip, &e);
        y += float(part.height);
    }
}

// … or around the main one, in a square. The first place of the square is that of the main chip.
void PlaceNeighbors(World& world, Entity& main, const Chip& chip, Location at, int dir) {
    const Ints& chips = chip.facilityData().chips;
    // With three parts the side is (3 + 1) / 2 = 2, so the square has four places: number 0 for
    // the main chip and 1 to 3 for the parts.
    int side = int(chips.size() + 1) / 2;
    for (int i = 1; i < side * side && i <= int(chips.size()); i++) {
        const Chip& part = Data::mapChipData.Get(chips[i - 1]);
        // Places are two cells apart, and `at` is the last cell of the main chip. With a side of
        // 2, a part of 2 by 2 in place 1 begins at (at.x + 1, at.y - 1) and ends at (at.x + 2,
        // at.y), right beside the main chip.
        Location to{at.x + 2 * (i % side) + 1 - part.sizeWidth,
                    at.y + 2 * (i / side) + 1 - part.sizeHeight};
        ChipPlaceSystem::PlaceChip(world, {.xi = to.x,
                                           .yi = to.y,
                                           .dir = dir,
                                           .chip = &part,
                                           .range = CellUtil::GetRange(to.x, to.y, 2, 2, 0),
                                           .constructEnd = true,
                                           .animation = true,
                                           .force = true,
                                           .skipConstruction = true});
        Entity* e = MapSystem::GetMapChipBuild(world.map(), to.x, to.y);
        if (IsAlive(e) && e->hasFacility()) e->facility().parent = &main;
    }
}

void LightTorch(World& world, Entity& torch, const Chip& chip) {
    const PositionComponent& foot = torch.position();
    Entity& flame = world.CreateEffect({.at = {foot.x, foot.y + float(chip.height), foot.z},
                                        .seb = EffectIds::SebId(EffectIds::TORCH_FLAME),
                                        .img = EffectIds::TORCH_FLAME,
                                        .depth = true,
                                        .loop = true,
                                        .anim = true,
                                        .parent = &torch});
    CellSystem::AddChild(&torch, &flame);
}

// A new ground removes the road, field or building that is there, for instance under a town hall.
void MakeRoom(World& world, const std::vector<Location>& cells) {
    Entities gone;
    for (Location at : cells) {
        if (Entity* top = MapSystem::GetMapChipBuild(world.map(), at.x, at.y);
            IsAlive(top) && top->hasMapChip() &&
            top->mapChip().GetData().type == Chip::TYPE_BUILDING)
            DestructSystem::DestructChip(
                world, {.xi = at.x,
                        .yi = at.y,
                        .range = CellUtil::GetRange(Footprint::Of(*top), Direction::DOWN)});
        // Ground with a facility is not removed here but only reported, because PlaceGround
        // changes its chip in place. The event has to go out before that, while listeners can
        // still see the old data.
        if (Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
            IsAlive(ground) && ground->hasFacility())
            gone.push_back(ground);
    }
    if (!gone.empty()) world.Send(EventType::DestructMapChips, gone, false);
}

// Places chips cell by cell, after the rules have been checked.
struct Pass {
    World& world;
    const Placing& p;
    const Chip& chip;  // the requested chip, or the building site for it
    int limitLevel;
    Entities placed = {};
    int count = 0, roads = 0;
    std::vector<Placing> doors = {};  // in the walls of old carpets

    // The door replaces the walls there, and stands in the place of the one that is seen.
    void PlaceDoor(Entity& ground, Location at) {
        const Entity* wall = WallPlaceSystem::SeenWall(ground, p.dir);
        if (!wall) return;
        // Place, direction and look are copied before the wall is destroyed, since the door takes
        // over all three.
        Location place = At(*wall);
        int dir = wall->direction().dir, looks = wall->image().texIds[0];
        Location ahead{at.x + Direction::OFFSETS[p.dir].x, at.y + Direction::OFFSETS[p.dir].y};
        // Both cells at this edge can have a wall of their own, so the neighbour's, which faces
        // the opposite way, has to go as well. At the end of the map there may be no neighbour.
        WallPlaceSystem::DestroyWall(ground, p.dir);
        if (Entity* next = MapSystem::GetMapChip(world, ahead.x, ahead.y, false))
            WallPlaceSystem::DestroyWall(*next, Direction::Invert(p.dir));
        // The door gets its own seb but the image of the wall, which is why DoorsOf recognises a
        // door by its seb and not by its look.
        Entity& door = world.CreateWall({.at = place,
                                         .y = float(MapSystem::GetHeight(&ground)),
                                         .res = chip.res,
                                         .seb = chip.seb,
                                         .img = looks,
                                         .dir = dir},
                                        true);
        CellSystem::AddChild(MapSystem::GetMapChip(world, place.x, place.y, false), &door);
        if (p.animation) PopUp(door);
    }

    void PlaceObject(Location at) {
        Entity& ground = *MapSystem::GetMapChip(world, at.x, at.y, false);
        // Old carpets have to go before the new one is linked, because the search for carpets on
        // this cell would find and remove the new one too. Their doors wait in `doors` until the
        // whole floor has been laid.
        if (chip.type == Chip::TYPE_FLOOR)
            std::ranges::move(ChipPlaceSystem::RollUpCarpets(ground, p.constructStart),
                              std::back_inserter(doors));
        // The first object gets 0, the second -1, the third -2, so they pop up in turn; Stack
        // counts down further from this number.
        int frame = -count++;
        if (chip.type == Chip::TYPE_DOOR) return PlaceDoor(ground, at);
        Entity& e = Create(world, chip, at, MapSystem::GetHeight(&ground), p.dir, limitLevel);
        int combination = chip.type == Chip::TYPE_BUILDING ? chip.facilityData().combinatoin
                                                           : int(FacilityData::COMBINATION_NONE);
        if (combination == FacilityData::COMBINATION_STACK)
            Stack(world, e, chip, at, p, frame, limitLevel);
        if (combination == FacilityData::COMBINATION_NEIGHBOR)
            PlaceNeighbors(world, e, chip, at, p.dir);
        if (chip.category == Chip::CATEGORY_TORCH) LightTorch(world, e, chip);
        if (chip.IsTownHall()) world.ostrelEntity()->parameter().extras.push_back(&e);
        if (chip.category == Chip::CATEGORY_WAREHOUSE)
            ChipPlaceSystem::SetupWarehouse(world, e, p.xi, p.yi, limitLevel);
        if (chip.category == Chip::CATEGORY_MATERIAL_PLACE)
            AddPile(world, ground, at, int(e.position().y) + chip.height,
                    Data::materialData.Get(chip.facilityData().dataId), limitLevel);
        Link(world, e, chip, at);
        if (p.animation) PopUp(e, frame);
        world.Send(EventType::PlaceMapChip, &e);
        placed.push_back(&e);
    }

    void PlaceGround(Location at) {
        // The old data must be fetched before the change, which gives the cell its new chip; the
        // stock and the event below still need the old id.
        const Chip& old = MapSystem::GetMapChip(world, at.x, at.y, false)->mapChip().GetData();
        int id = chip.category == Chip::CATEGORY_RECLAIM ? RandomGround() : chip.id;
        MapSystem::ChangeMapChip(world.map(), at.x, at.y, id, true);
        Entity& ground = *MapSystem::GetMapChip(world, at.x, at.y, false);
        // Only the start of a construction returns something to the stock, and only if the new and
        // the old chip can both be overridden. p.chip is tested rather than chip, which may be the
        // site by now.
        if (p.constructStart && p.chip->Check(Chip::FLAG_OVERRIDABLE) &&
            old.Check(Chip::FLAG_PLACABLE) && old.Check(Chip::FLAG_OVERRIDABLE))
            Data::mapChipData.Get(old.id).AddStock(1);  // the old one goes back into the stock
        if (ground.hasDirection())
            ground.direction().dir = p.dir;
        else
            ground.AddDirection({.dir = p.dir});
        if (p.animation) {
            // Roads grow cell by cell. The third cell gets frame -2, and its dummy ground gets 20
            // + 2 = 22, so that number grows with the wait.
            int frame = chip.type == Chip::TYPE_ROAD ? -roads++ : 0;
            PopUp(ground, frame);
            world.CreateDummyGround(at, 20 - frame);
        }
        if (chip.type == Chip::TYPE_BURNMARK) ground.seb().frame = Random::Rand(3);
        if (chip.category == Chip::CATEGORY_WAREHOUSE)
            ChipPlaceSystem::SetupWarehouse(world, ground, p.xi, p.yi, limitLevel);
        placed.push_back(&ground);
        world.Send(EventType::ChangeMapChip, {&ground, old.id, ground.mapChip().dataId});
    }
};

}  // namespace

// Returns false only before the map has been changed, so a caller can simply try. True does not
// mean that each cell was used: cells that break the rules are left out if enough others remain.
bool ChipPlaceSystem::PlaceChip(World& world, const Placing& p) {
    const MapComponent& map = world.map();
    const Chip* chip = p.chip;
    int unitWidth = p.overrideUnitWidth == -1 ? chip->unitWidth : p.overrideUnitWidth;
    int unitHeight = p.overrideUnitHeight == -1 ? chip->unitHeight : p.overrideUnitHeight;
    if (!MapSystem::CheckLocationInRange(map, p.xi, p.yi, unitWidth, unitHeight)) return false;

    std::vector<Location> cells = p.range;
    if (cells.empty())
        cells = CellUtil::GetRange(p.xi, p.yi, chip->sizeWidth, chip->sizeHeight, Direction::DOWN);
    // Later code uses the cells without a test for null, so those beyond the map must go first,
    // even with force.
    std::erase_if(cells, [&](Location at) { return !map.Contains(at.x, at.y); });
    if (!p.force && !p.constructEnd)
        std::erase_if(cells,
                      [&](Location at) { return !CheckPlace(world, at.x, at.y, p.dir, chip); });
    // A road of 1 by 1 dragged over five cells, two of them refused, goes on with three, as 3 >=
    // 1. A building of 2 by 2 with three free cells is refused, as 3 < 4. This count applies at
    // the end of a construction too, unless force is set.
    if (!p.force && int(cells.size()) < chip->sizeWidth * chip->sizeHeight) return false;

    if (NeedsSite(world, p)) {
        const Chip* site = Chip::FirstDataTypeOf(Chip::TYPE_CONSTRUCTION);
        if (!site) {
            Log::Println("工事現場のマップチップデータが見つかりません。");
            return false;
        }
        List<int> oldIds;
        if (chip->layer != Chip::LAYER_BOTTOM)
            for (Location at : cells)
                oldIds.push_back(MapSystem::GetMapChip(map, at.x, at.y, false)->mapChip().dataId);
        BeginSite(world, p, cells, chip->facilityData().constructionTime, std::move(oldIds));
        // From here on the site is placed in the same way as a chip, with its own size, layer and
        // type. The requested chip remains in p.chip and, by its id, in the construction data.
        chip = site;
    } else if (p.rebuild) {
        // Rebuilding takes half the time, but never less than 1: a time of 5 gives 2, and 1 gives
        // 1 instead of 0.
        BeginSite(world, p, cells, std::max(chip->facilityData().constructionTime / 2, 1), {});
        chip = DataCache::burnmarkData();
    } else if (chip->type == Chip::TYPE_BUILDING && !KeepsGround(p)) {
        for (Location at : cells)
            PlaceChip(world, {.xi = at.x,
                              .yi = at.y,
                              .dir = p.dir,
                              .chip = &Data::mapChipData.Get(RandomGround()),
                              .range = {at},
                              .constructEnd = true,
                              .overrideUnitWidth = p.overrideUnitWidth,
                              .overrideUnitHeight = p.overrideUnitHeight});
    }

    Entity* town = world.system<TownSystem>().SearchTown(p.xi, p.yi);
    Pass pass{world, p, *chip, town ? Param::GetValue(town, Param::Rank) : 0};
    // A chip of several cells is created once, at its last cell, as Link expects; one of 1 by 1 is
    // created on each cell of the range.
    bool large = chip->sizeWidth > 1 || chip->sizeHeight > 1;
    Location last{p.xi + chip->sizeWidth - 1, p.yi + chip->sizeHeight - 1};
    if (chip->layer == Chip::LAYER_BOTTOM) MakeRoom(world, cells);
    for (Location at : cells) {
        if (large && at != last) continue;
        chip->layer == Chip::LAYER_BOTTOM ? pass.PlaceGround(at) : pass.PlaceObject(at);
    }
    world.Send(EventType::PlaceMapChips, pass.placed);
    // The doors come back last, because PlaceDoor needs a wall to replace and does nothing without
    // one.
    for (const Placing& door : pass.doors) PlaceChip(world, door);
    if (p.hide)
        for (Entity* e : pass.placed)
            if (IsAlive(e)) e->RemoveColor().AddColor({0, 0, 0, 128});
    return true;
}

void ChipPlaceSystem::OnDropoff(Entity* thing) {
    if (!IsAlive(thing) || !thing->hasMapChip()) return;
    Location at = At(*thing);
    const Chip& chip = thing->mapChip().GetData();
    Rect cells{at.x, at.y, chip.sizeWidth, chip.sizeHeight};
    if (PlaceChip(world_, {.xi = at.x,
                           .yi = at.y,
                           .dir = int(Direction::UP),
                           .chip = &chip,
                           .range = CellUtil::GetRange(cells, Direction::DOWN),
                           .animation = true}))
        thing->Destroy();
}

std::vector<ChipPlaceSystem::Placing> ChipPlaceSystem::DoorsOf(const Entity& floor) {
    std::vector<Placing> doors;
    for (int dir : Direction::DIRECTIONS) {
        const Entity* wall = WallPlaceSystem::WallBetween(floor, dir);
        const Chip* door = !wall ? nullptr : Data::mapChipData.First([&](const Chip& chip) {
            return chip.type == Chip::TYPE_DOOR && chip.seb == wall->seb().id;
        });
        if (door)
            doors.push_back({.xi = floor.cell().xi,
                             .yi = floor.cell().yi,
                             .dir = dir,
                             .chip = door,
                             .constructEnd = true});
    }
    return doors;
}

std::vector<ChipPlaceSystem::Placing> ChipPlaceSystem::RollUpCarpets(Entity& floor, bool addStock) {
    // The doors are noted while the old walls still stand, before the first carpet goes.
    std::vector<Placing> doors = DoorsOf(floor);
    while (Entity* old = floor.cell().SearchChildHasMapChipTypeOf(Chip::TYPE_FLOOR)) {
        // The carpet is unlinked whether it is alive or not, so that the search cannot find the
        // same child again and the loop ends.
        CellSystem::RemoveChild(&floor, old);
        if (IsAlive(old)) DestructSystem::DestructChip(*old, addStock, false, false);
    }
    return doors;
}

// Events tell all lists of buildings that the old one has gone and a new one has come.
bool ChipPlaceSystem::EvolveChip(World& world, int xi, int yi, const Chip& chip) {
    Entity* e = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(e) || !e->hasFacility()) return false;
    const FacilityData& old = e->mapChip().GetData().facilityData();
    if (old.evolutionChipId != chip.id || old.isUpgrading) return false;
    int limitLevel = e->facility().limitLevel();
    // The removal is announced while the entity still has its old data. The limit level is read
    // even earlier, because it comes from the old facility.
    world.Send(EventType::DestructMapChips, Entities{e}, false);
    e->mapChip().dataId = chip.id;
    world.entityManager().OnChipChanged(*e);
    e->facility().dataId = chip.facilityData().id;
    e->facility().staffs.resize(size_t(chip.facilityData().capacity));
    e->facility().belongTown = nullptr;  // handlers of the new building set the town
    e->image().texIds = {chip.img};
    e->seb().id = chip.seb;
    if (e->hasParameter())
        e->parameter().paramSet = std::make_shared<ParamSet>(CreateParamSet(chip, limitLevel));
    PopUp(*e, 0);
    world.Send(EventType::PlaceMapChip, e);
    world.Send(EventType::PlaceMapChips, Entities{e});
    return true;
}

void ChipPlaceSystem::SetupWarehouse(World& world, Entity& e, int xi, int yi, int limitLevel) {
    const Chip& chip = e.mapChip().GetData();
    const WarehouseData& data = Data::warehouseData.Get(chip.facilityData().dataId);
    // Only a store on the bottom layer that holds a plain value gets its pile here. It shows the
    // first material of the right type, and the break leaves out any further ones.
    if (chip.layer == Chip::LAYER_BOTTOM &&
        data.dataStructure == WarehouseData::DATA_STRUCTURE_VALUE)
        for (const MaterialData& material : Data::materialData) {
            if (material.type != data.materialType) continue;
            AddPile(world, e, {e.cell().xi, e.cell().yi}, chip.height, material, limitLevel);
            break;
        }
    auto params = std::make_shared<ParamSet>(CreateParamSet(chip, limitLevel));
    if (e.hasParameter())
        e.parameter().paramSet = params;
    else
        e.AddParameter({.paramSet = params});
    auto& towns = world.system<TownSystem>();
    // The town is searched at the first cell of the placing, from which the limit level was taken
    // too, and not at the entity's own cell, which is the last one for a large chip.
    TownSystem::AddWarehouseToOstrelOrTownParam(e, towns.SearchTown(xi, yi));
}

}  // namespace game
