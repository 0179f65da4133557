/*
 * Keeps the grid of ground chips, through which other code finds what lies or stands on a cell.
 * Things on the ground are children in its cell component, so lookups go from the grid to the
 * ground and then through its children. ChangeMapChip gives a ground chip another record and
 * brings its components into line. Event handlers note for changed cells whether a save must
 * contain them, and Init uses those notes to put saved chips back into the grid before it creates
 * chips for the map.
 */
#include "game/map/map_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/parameter.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map.h"
#include "game/town/land_system.h"

namespace game {

MapSystem::MapSystem(World& world) : BaseSystem(world) {}
MapSystem::~MapSystem() = default;

void MapSystem::OnEnabled() {
    // OnPlaceMapChip also serves GrowNature, and OnMapChips also OpenArea, since a grown plant or
    // an opened area can change what a save needs just as a placed chip does.
    world_.AddEventHandler<&MapSystem::OnPlaceMapChip>(EventType::PlaceMapChip, this);
    world_.AddEventHandler<&MapSystem::OnMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&MapSystem::OnChangeMapChip>(EventType::ChangeMapChip, this);
    world_.AddEventHandler<&MapSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world_.AddEventHandler<&MapSystem::OnDestructedMapChips>(EventType::DestructedMapChips, this);
    world_.AddEventHandler<&MapSystem::OnPlaceMapChip>(EventType::GrowNature, this);
    world_.AddEventHandler<&MapSystem::OnMapChips>(EventType::OpenArea, this);
}

void MapSystem::Init(World& world) {
    map_ = &world.map();
    // Records remembered from an earlier map must not answer for this one.
    records_ = {};
    map_->mapChips.assign(size_t(map_->height), Entities(size_t(map_->width)));
    if (world.isLoaded()) {
        for (Entity& chip : world.GetSubSet(ComponentType::MapChip)) {
            // Only ground chips belong in the grid: a chip with a parent stands on another one.
            // The saved states decide which cells count, so they must be there before LoadMapData
            // is called.
            const CellComponent* cell = chip.findCell();
            if (chip.IsMapChip() && cell && !cell->parent && map_->Contains(cell->xi, cell->yi) &&
                GetModifyState(world, cell->xi, cell->yi) == ModifyState::Serialized)
                SetMapChip(*map_, cell->xi, cell->yi, &chip);
        }
    } else {
        CreateAreas(world);
    }
    LoadMapData();
    CreateMapChips(world, 0, 0, map_->width, map_->height, MapChipCreationFlags::Default);
    if (!world.isLoaded()) PlacePorts(world);
}

void MapSystem::OnBeforeSerialize() {
    const MapComponent* map = world_.findMap();
    if (!map || map->modifyStates.empty()) return;
    const List<ModifyState>& cells = map->modifyStates;
    auto tell = [&](std::string_view what, ptrdiff_t count) {
        // Whole percent, rounded down: 255 of 25600 cells show as 0%. The list is not empty here,
        // so there is no division by zero.
        size_t percent = size_t(count) * 100 / cells.size();
        Log::Info(fmt::format("{} {} / {} ({}%)", what, count, cells.size(), percent));
    };
    tell("マップ変更率", std::ranges::count_if(
                             cells, [](ModifyState state) { return state != ModifyState::None; }));
    tell("マップ保存率", std::ranges::count(cells, ModifyState::Serialized));
}

Entity* MapSystem::GetMapChip(const MapComponent& map, int xi, int yi, bool building) {
    if (building) return GetMapChipBuild(map, xi, yi);
    return map.Contains(xi, yi) ? map.mapChips[yi][xi] : nullptr;
}

Entity* MapSystem::GetMapChip(World& world, int xi, int yi, bool building) {
    return GetMapChip(world.map(), xi, yi, building);
}

Entity* MapSystem::GetMapChipBuild(const MapComponent& map, int xi, int yi) {
    if (!map.Contains(xi, yi)) return nullptr;
    Entity* ground = map.mapChips[yi][xi];
    if (!ground || !ground->hasCell()) return ground;
    // The first living child of one of these types wins. Smoke, for example, is passed over, and
    // the ground is returned if nothing else fits. A log bridge counts as part of the ground.
    for (Entity* child : ground->cell().children) {
        if (!IsAlive(child) || !child->hasMapChip()) continue;
        const MapChipData& data = child->mapChip().GetData();
        switch (data.type) {
            case MapChipData::TYPE_BUILDING:
            case MapChipData::TYPE_FURNITURE:
            case MapChipData::TYPE_HOUSE:
            case MapChipData::TYPE_ROAD_WAY:
            case MapChipData::TYPE_BRIDGE:
                return data.category == MapChipData::CATEGORY_LOG_BRIDGE ? ground : child;
        }
    }
    return ground;
}

const MapChipData* MapSystem::RecordAt(Location at) {
    if (!map_->Contains(at.x, at.y)) return nullptr;
    // The search through the children is only a lambda here, so records_ decides when it runs.
    // Null is a valid answer, and WalkingRateAt turns it into 100.
    return records_.Get(world_, at, [&] {
        const Entity* chip = GetMapChipBuild(*map_, at.x, at.y);
        return IsAlive(chip) && chip->hasMapChip() ? &chip->mapChip().GetData() : nullptr;
    });
}

int MapSystem::WalkingRateAt(Location at) {
    const MapChipData* chip = RecordAt(at);
    return chip ? chip->moveSpeedRate : 100;
}

Entity* MapSystem::GetNeighborMapChip(const MapComponent& map, int xi, int yi, int dir) {
    Location offset = Direction::OFFSETS[dir];
    // The last argument asks for buildings, so a neighbouring house or bridge is returned instead
    // of its ground. Outside the map the result is null.
    return GetMapChip(map, xi + offset.x, yi + offset.y, true);
}

bool MapSystem::CheckLocationInRange(const MapComponent& map, int xi, int yi, int width,
                                     int height) {
    // Two opposite corners are enough, because the map is a rectangle. With xi 5 and width 3 the
    // last column tested is 7.
    return map.Contains(xi, yi) && map.Contains(xi + width - 1, yi + height - 1);
}

Location MapSystem::GetRandomLocation(const MapComponent& map, int xi, int yi, int width,
                                      int height) {
    int x = xi + Random::Rand(width);
    int y = yi + Random::Rand(height);
    // The rectangle may reach over the edge of the map. On a map 160 wide, an x of 162 becomes
    // 159, so cells at the edge come up more often then.
    return {std::clamp(x, 0, map.width - 1), std::clamp(y, 0, map.height - 1)};
}

Entity* MapSystem::SearchMapChip(World& world, int xi, int yi, int width, int height, int type,
                                 int category) {
    for (int y = yi; y < yi + height; y++)
        for (int x = xi; x < xi + width; x++) {
            // Cells outside the map yield null and are skipped, so the rectangle may reach over
            // the edge. Ground is tested before what stands on it.
            Entity* ground = GetMapChip(world, x, y, false);
            if (!IsAlive(ground)) continue;
            const MapChipData& data = ground->mapChip().GetData();
            if (data.type == type && data.category == category) return ground;
            if (Entity* child =
                    ground->cell().SearchChildHasMapChipTypeAndCategoryOf(type, category))
                return child;
        }
    return nullptr;
}

void MapSystem::VisitMapChipsOfCategories(World& world, int xi, int yi, int width, int height,
                                          const Search& search,
                                          const std::function<bool(Entity&)>& visit) {
    for (int y = yi; y < yi + height; y++)
        for (int x = xi; x < xi + width; x++) {
            Entity* chip = GetMapChip(world, x, y, true);
            if (!chip || !chip->hasMapChip()) continue;
            // With includesConstruction a building site counts as what is being built there, not
            // as the chip of the site.
            const MapChipData& data = search.includesConstruction && chip->hasConstruction()
                                          ? chip->construction().GetData()
                                          : chip->mapChip().GetData();
            if (!Contains(search.categories, data.category) ||
                Contains(search.excludeLocations, chip))
                continue;
            if (!search.excludeLands.empty() &&
                Contains(search.excludeLands, LandSystem::GetLandHits(world, x, y)))
                continue;
            // Some gates are only a part of the port behind them.
            if (data.category == MapChipData::CATEGORY_GATE &&
                data.facilityData().parentChipId == -1)
                continue;
            // False from visit ends the whole search, not just the row.
            if (!visit(*chip)) return;
        }
}

Entities MapSystem::GetMapChipsOfCategoriesInRect(World& world, int xi, int yi, int width,
                                                  int height, const Search& search) {
    Entities found;
    VisitMapChipsOfCategories(world, xi, yi, width, height, search, [&](Entity& chip) {
        found.push_back(&chip);
        return true;
    });
    return found;
}

Entities MapSystem::GetMapChipsOfCategoriesInRadius(World& world, int xi, int yi, int radius,
                                                    const Search& search) {
    // A square, not a circle: radius 2 gives 5 by 5 cells with the given cell in the middle.
    int side = radius * 2 + 1;
    return GetMapChipsOfCategoriesInRect(world, xi - radius, yi - radius, side, side, search);
}

Entity* MapSystem::GetMapChipOfCategoriesInRadiusRandomly(World& world, int xi, int yi, int radius,
                                                          const Search& search) {
    return Random::PickOr(GetMapChipsOfCategoriesInRadius(world, xi, yi, radius, search),
                          static_cast<Entity*>(nullptr));
}

int MapSystem::GetHeight(const Entity* mapChip) {
    if (!mapChip || !mapChip->hasMapChip()) return 0;
    // Adds up the ground and its direct children: ground of height 10 at y 0 with a child of
    // height 6 gives 16. Things on a child are not counted.
    int height = mapChip->mapChip().GetData().height + int(mapChip->position().y);
    for (const Entity* child : mapChip->cell().children)
        if (child && child->hasMapChip()) height += child->mapChip().GetData().height;
    return height;
}

int MapSystem::GetEntranceDir(int sebLayer) {
    constexpr int directions[] = {2, 1, 0, 3};
    return sebLayer >= 0 && sebLayer < 4 ? directions[sebLayer] : -1;
}

int MapSystem::GetEntranceDir(const Entity& building) {
    // A direction component takes precedence; the layer is read only for buildings without one.
    if (building.hasDirection()) return building.direction().dir;
    if (!building.hasSeb() || !building.hasMapChip() ||
        building.mapChip().GetData().type != MapChipData::TYPE_BUILDING)
        return -1;
    return GetEntranceDir(building.seb().layer());
}

ModifyState MapSystem::GetModifyState(World& world, int xi, int yi) {
    const MapComponent& map = world.map();
    // One row after the other, without a range check: at width 160, column 3 of row 2 has index
    // 323. Callers have to stay within the map.
    return map.modifyStates[xi + yi * map.width];
}

void MapSystem::SetModifyState(int xi, int yi, ModifyState state) {
    map_->modifyStates[xi + yi * map_->width] = state;
}

void MapSystem::SetMapChip(MapComponent& map, int xi, int yi, Entity* chip) {
    if (map.Contains(xi, yi)) map.mapChips[yi][xi] = chip;
    if (chip) chip->world().entityManager().chipRevisions.OnChange({xi, yi, 1, 1});
}

void MapSystem::DestroyChildren(World& world, int xi, int yi) {
    CellSystem::DestroyChildren(GetMapChip(world, xi, yi, false));
}

// A store, a field or a fence has no entity apart from the ground. When it goes, the ground gets a
// new entity. Otherwise references to the old one would mean whatever is there next.
Entity& MapSystem::TakeFacilityAway(Entity& gone) {
    Entity& ground = gone.Clone(gone.world(), false);
    CellComponent& cell = ground.cell();
    // Moves the children over instead of sharing them, so that they no longer hang on the old
    // entity when it is destroyed. The grid also gets the new ground before that, so it does not
    // point to a dead one.
    cell.children = std::exchange(gone.cell().children, {});
    for (Entity* child : cell.children)
        if (IsAlive(child) && child->hasCell() && child->cell().parent == &gone)
            child->cell().parent = &ground;
    ground.Removefacility();
    SetMapChip(gone.world().map(), cell.xi, cell.yi, &ground);
    gone.Destroy();
    return ground;
}

bool MapSystem::ChangeMapChip(MapComponent& map, int xi, int yi, int dataId, bool destroyChildren) {
    Entity* chip = GetMapChip(map, xi, yi, false);
    if (!IsAlive(chip)) return false;
    // After this the cell holds another entity. Whoever kept a pointer to the old chip has to
    // fetch it from the grid again.
    if (chip->hasFacility() && chip->mapChip().dataId != dataId) chip = &TakeFacilityAway(*chip);
    const MapChipData& data = Data::mapChipData.Get(dataId);
    // The id has to change first, because OnChipChanged gets the chip and can find its new record
    // only then.
    chip->mapChip().dataId = dataId;
    chip->world().entityManager().OnChipChanged(*chip);
    chip->image().texIds = {data.img};
    chip->seb().id = data.seb;
    chip->seb().frame = 0;

    chip->RemoveSyncAnimation();
    if (data.Check(MapChipData::FLAG_SYNC_ANIMATION)) chip->AddSyncAnimation();
    // Removed first, so that the chip ends with a fresh component or none, whatever it was before.
    chip->RemoveGatherable();
    if (data.type == MapChipData::TYPE_TERRAIN && data.category != MapChipData::CATEGORY_GROUND &&
        data.category != MapChipData::CATEGORY_WASTELAND)
        chip->AddGatherable({});

    // Read here because the facility may be removed or replaced below. It can differ from 0 only
    // when a chip is set to its own id again, since another id has already taken the facility
    // away.
    int limitLevel = chip->hasFacility() ? chip->facility().limitLevel() : 0;
    if (data.Check(MapChipData::FLAG_PARAMETER)) {
        chip->AddParameter({});
        chip->parameter().paramSet = std::make_shared<ParamSet>(CreateParamSet(data, limitLevel));
    } else {
        chip->RemoveParameter();
    }
    // The null record is recognised by its address. A new component has no staff yet, just as many
    // empty slots as the facility's capacity.
    const FacilityData& facility = data.facilityData();
    if (data.relatedDataType != MapChipData::RELATED_DATA_FACILITY ||
        &facility == &FacilityData::nullData() ||
        facility.Check(FacilityData::FLAG_NO_FACILITY_COMPONENT))
        chip->Removefacility();
    else
        chip->Addfacility({.dataId = facility.id, .staffs = Entities(size_t(facility.capacity))});

    if (destroyChildren) CellSystem::DestroyChildren(chip);
    return true;
}

void MapSystem::UpdateMapChipModifyState(Entity* chip) {
    if (!chip || !chip->hasCell()) return;
    const MapChipRectComponent* covered = chip->findMapChipRect();
    // A chip that covers several cells updates them all, otherwise only its own cell.
    Rect rect = covered ? covered->ToRect() : Rect{chip->cell().xi, chip->cell().yi, 1, 1};
    for (int yi = rect.y; yi < rect.y + rect.height; yi++)
        for (int xi = rect.x; xi < rect.x + rect.width; xi++) {
            Entity* ground = GetMapChip(*map_, xi, yi, false);
            if (!ground) continue;
            const MapChipData& data = ground->mapChip().GetData();
            bool plain = data.type == MapChipData::TYPE_TERRAIN &&
                         data.category == MapChipData::CATEGORY_GROUND &&
                         !ground->cell().HasChildren();
            // Bare ground is only noted as new ground and its entity is left out of the save. A
            // cell with anything else is saved, along with the chips that stand on it.
            SetModifyState(xi, yi, plain ? ModifyState::NewGround : ModifyState::Serialized);
            auto mark = [&](Entity& entity) {
                plain ? entity.On(Entity::FLAG_NOT_SERIALIZE)
                      : entity.Off(Entity::FLAG_NOT_SERIALIZE);
            };
            mark(*ground);
            for (Entity* child : ground->cell().children)  // smoke is created at every start
                if (IsAlive(child) && child->IsMapChip() &&
                    child->mapChip().GetData().type != MapChipData::TYPE_HIDE)
                    mark(*child);
        }
}

void MapSystem::OnMapChips(const Entities& chips) {
    for (Entity* chip : chips) UpdateMapChipModifyState(chip);
}

void MapSystem::OnChangeMapChip(const ChangeMapChipEventArgs& change) {
    enum { Water, Bridge, Land };
    auto kindOf = [](const MapChipData& chip) {
        return chip.category == MapChipData::CATEGORY_WATER ? Water
               : chip.type == MapChipData::TYPE_BRIDGE      ? Bridge
                                                            : Land;
    };
    // The chip already has its new record here, so the old one must come from oldDataId.
    const MapChipData& now = change.chip->mapChip().GetData();
    if (now.category == MapChipData::CATEGORY_GROUND) UpdateAroundWaterDarkness(*change.chip);
    // From one kind of dry land to another the shores are left alone. From water to ground the
    // kind changes, and the edges around the cell and the sea are worked out again.
    if (kindOf(now) != kindOf(Data::mapChipData.Get(change.oldDataId))) {
        UpdateAroundWaterEdge(*change.chip);
        UpdateSea({change.chip->cell().xi, change.chip->cell().yi, 1, 1});
    }
    UpdateMapChipModifyState(change.chip);
}

void MapSystem::OnDestructMapChips(const Entities& chips, bool) { OnMapChips(chips); }

void MapSystem::OnDestructedMapChips(const List<Vector2D<int>>& range) {
    // The cells come as locations, and the ground is looked up afresh, so the state follows what
    // is there now: a cell that has become bare turns into NewGround.
    for (const Location& cell : range)
        UpdateMapChipModifyState(GetMapChip(*map_, cell.x, cell.y, false));
}

}  // namespace game
