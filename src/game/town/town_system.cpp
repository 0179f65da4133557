#include "game/town/town_system.h"
#include "base/cell_util.h"
#include "game/ai/character_factories.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/job_data.h"
#include "game/data/parameter.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_area.h"
#include "language/language.h"

#include <algorithm>

#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {

void TownSystem::OnEnabled() {
    world_.AddEventHandler<&TownSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&TownSystem::OnAddTownArea>(EventType::AddTownArea, this);
    world_.AddEventHandler<&TownSystem::OnTownCreate>(EventType::TownCreate, this);
}

Entity* TownSystem::SearchTown(int xi, int yi) const {
    for (Entity& town : world().GetSubSet(ComponentType::Town))
        for (const Entity* chip : town.town().territoryChips)
            if (IsAlive(chip) && GetTownAreaExpansionRect(*chip).Contains(xi, yi)) return &town;
    return nullptr;
}

bool TownSystem::ContainsExpansionChip(int xi, int yi) const {
    for (const Entity& town : world().GetSubSet(ComponentType::Town))
        for (const Entity* chip : town.town().territoryChips)
            if (IsAlive(chip) &&
                chip->mapChip().GetData().category != MapChipData::CATEGORY_TOWN_HALL &&
                GetTownAreaExpansionRect(*chip).Contains(xi, yi))
                return true;
    return false;
}

bool TownSystem::AddWarehouseToOstrelOrTownParam(Entity& warehouse, Entity* town) {
    const MapChipData& chip = warehouse.mapChip().GetData();
    int material = Data::warehouseData.Get(chip.facilityData().dataId).materialType;
    bool forRealm = material == Param::Stamina;
    if (!forRealm && (!town || material > Param::Stamina ||
                      chip.category == MapChipData::CATEGORY_MATERIAL_PLACE))
        return false;
    Entity* owner = forRealm ? warehouse.world().ostrelEntity() : town;
    Entities& extras = owner->parameter().extras;
    if (std::ranges::find(extras, &warehouse) != extras.end()) return false;
    extras.push_back(&warehouse);
    return true;
}

void TownSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips) {
        if (!IsAlive(e) || !e->hasMapChip() || !e->hasMapChipRect()) continue;
        const ConstructionComponent* site = e->findConstruction();
        const MapChipData& data = site ? site->GetData() : e->mapChip().GetData();
        if (data.type == MapChipData::TYPE_BUILDING)
            if (Entity* town = SearchTown(e->cell().xi, e->cell().yi))
                AddBuilding(town->town().id, e);
        bool isHall = data.category == MapChipData::CATEGORY_TOWN_HALL;
        if (!isHall && !data.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND)) continue;
        const MapChipRectComponent& area = e->mapChipRect();
        Rect land = RectUtil::GetRangeRect(area.xi, area.yi, area.width, area.height,
                                           data.facilityData().validRange);
        auto& territory = world_.system<TerritorySystem>();
        for (Location cell : CellUtil::GetRange(land, Direction::DOWN))
            if (world_.map().Contains(cell.x, cell.y)) territory.SetTerritory(cell.x, cell.y, true);
        if (site) continue;
        if (isHall) {
            Found(*e, land);
        } else if (Entity* town = SearchTown(e->cell().xi, e->cell().yi)) {
            town->town().territoryChips.push_back(e);
            world_.Send(EventType::AddTownArea, {land, e, town});
        }
    }
}

// Around a new town hall lie a ring of paving, a fence and its first stores; in front of the first
// one of all waits the ruler.
void TownSystem::Found(Entity& hall, Rect land) {
    const MapChipRectComponent area = hall.mapChipRect();
    Entity& town = world_.CreateEntity();
    int id = ++createdTownsNum_;
    town.Addtown({.id = id,
                  .xi = land.x,
                  .yi = land.y,
                  .width = land.width,
                  .height = land.height,
                  .townhall = &hall,
                  .territoryChips = {&hall},
                  .name = Language::LT("<0>つ目の街", std::to_string(id))});
    town.AddParameter({.paramSet = std::make_shared<ParamSet>(CreateTownParamSet())});
    hall.facility().belongTown = &town;
    world_.Send(EventType::AddTownArea, {land, &hall, &town});
    world_.Send(EventType::TownCreate, &town);

    auto place = [&](const MapChipData& chip, Location at, int dir, bool force) {
        ChipPlaceSystem::PlaceChip(world_, {.xi = at.x,
                                            .yi = at.y,
                                            .dir = dir,
                                            .chip = &chip,
                                            .range = {at},
                                            .animation = true,
                                            .force = force,
                                            .skipConstruction = true});
    };
    if (const auto* paving = MapChipData::FirstDataTypeOf(MapChipData::TYPE_TOWNHALL_BOUNDARY)) {
        auto ring = CellUtil::GetRect(area.xi - 1, area.yi - 1, 4, 4, false);
        for (Location at : ring) place(*paving, at, 0, true);
        for (Location at : ring)
            world_.Send(EventType::PlaceMapChip, MapSystem::GetMapChip(world_, at.x, at.y, true));
    }
    if (const auto* fence = MapChipData::FirstDataFlagOf(MapChipData::FLAG_INIT_BARRIER))
        for (Location at : CellUtil::GetRect(land.x, land.y, land.width, land.height, false))
            place(*fence, at, 0, false);
    int stores = 0;
    for (const MapChipData& chip : Data::mapChipData)
        if (chip.Check(MapChipData::FLAG_TOWN_HALL_WAREHOUSE))
            place(chip, {area.xi + stores++, area.yi + area.height}, 1, true);

    if (id == 1 && DataCache::kingData()) {
        Entity* king =
            world_.CreateHuman({.job = DataCache::kingData()->id,
                                .at = Location{area.xi + area.width + 1, area.yi + area.height / 2},
                                .gender = AppData::Saved(AppData::SAVEI_GENDER),
                                .town = &town});
        king->AddResident({.town = &town});
        king->human().name = AppData::Saved(AppData::SAVES_NAME);
    }
    AddBuilding(id, &hall);
}

// Whatever stood alone on the new land belongs to the town.
void TownSystem::OnAddTownArea(const TownArea& area) {
    for (Entity& e : world_.GetSubSet(ComponentType::Facility)) {
        FacilityComponent& facility = e.facility();
        if (IsAlive(facility.belongTown) || &e == area.centerChip || !e.hasCell() ||
            !area.rect.Contains(e.cell().xi, e.cell().yi))
            continue;
        facility.belongTown = area.town;
        world_.Send(EventType::BelongToTown, {&e, area.town});
    }
}

Rect TownSystem::GetTownAreaExpansionRect(const Entity& chip) {
    const MapChipRectComponent& area = chip.mapChipRect();
    return RectUtil::GetRangeRect(area.xi, area.yi, area.width, area.height,
                                  GetTownAreaExpansionRadius(chip));
}

// A town hall reaches two cells further with every tenth rank of its town.
int TownSystem::GetTownAreaExpansionRadius(const Entity& chip) {
    const MapChipData& data = chip.mapChip().GetData();
    int radius = data.facilityData().validRange;
    const FacilityComponent* facility = chip.findFacility();
    if (data.category == MapChipData::CATEGORY_TOWN_HALL && facility &&
        IsAlive(facility->belongTown))
        radius += facility->belongTown->parameter().GetValue(Param::Rank) / 10 * 2;
    return radius;
}

int TownSystem::townsCount() const { return world().GetSubSet(ComponentType::Town).count(); }

void TownSystem::TurnTown(int step) {
    Entities towns = world().GetSubSet(ComponentType::Town).ToList();
    if (towns.empty()) return;
    int count = int(towns.size()),
        now = int(std::ranges::find(towns, currentTown_) - towns.begin());
    currentTown_ = towns[(now + count + step) % count];
}

}  // namespace game
