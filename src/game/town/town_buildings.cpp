// A town hall founds a town. Buildings on the land of a town belong to it until they are torn down.
#include <algorithm>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/character_factories.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/treasure_data.h"
#include "game/data/warehouse_data.h"
#include "game/economy/facility_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/define.h"
#include "game/town/land_system.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/facility_boards.h"
#include "game/view/quiet.h"
#include "language/language.h"

namespace game {
namespace {

using Chip = MapChipData;

// The material is also the id of a parameter, which is why the stores below can be compared with
// Param::Stamina.
int MaterialOf(const Chip& warehouse) {
    return Data::warehouseData.Get(warehouse.facilityData().dataId).materialType;
}
bool IsWarehouseChip(const Entity& e) {
    return e.hasMapChip() && e.mapChip().GetData().category == Chip::CATEGORY_WAREHOUSE;
}

// The buttons above a hall that stands high in the view would be outside of the screen, or under
// the panel of a narrow one. So the view moves, behind the screen in which the town gets its name.
void ShowButtonsAbove(const Entity& hall) {
    const auto& view = AppData::Get().frmGame_;
    // The scale is a divisor below, so a view with scale 0 has to be left out.
    if (!view || view->GetScale() == 0) return;  // … in which the island is not shown yet
    int panel = AppData::IsPortrait() ? 62 : 0;
    // The panel is measured on the screen and the roof in the view. At a scale of 200 percent, a
    // panel of 62 covers 62 * 100 / 200 = 31 units of the view. Without a panel only the height of
    // the buttons counts.
    int hidden = panel * 100 / view->GetScale() + kButtonStep - RoofOf(hall).y;
    if (hidden > 0) view->SetCameraPosition(view->camX_, view->camY_ - hidden);
}

}  // namespace

// ---- The list of buildings of each town

bool TownSystem::RemoveBuilding(int townId, const Entity* building) {
    // False if the town has no list or the building is not in it. Leave uses this to log real
    // removals only.
    auto list = buildings_.find(townId);
    if (list == buildings_.end()) return false;
    auto at = std::ranges::find(list->second, building);
    if (at == list->second.end()) return false;
    list->second.erase(at);
    return true;
}

// Points to the list itself, not to a copy, so later changes to the buildings show through it.
// Null if the town has no list yet.
const Entities* TownSystem::GetBuildings(int townId) const {
    auto list = buildings_.find(townId);
    return list == buildings_.end() ? nullptr : &list->second;
}

Entities TownSystem::SearchBuildingsCategoryOf(const Entity* town, int category) {
    if (!IsAlive(town)) return {};
    Entities& buildings = buildings_[town->town().id];
    // Destroyed buildings have to go first, because the test below reads the chip of each entry
    // without checking it.
    std::erase_if(buildings, &IsNullOrDestroyed);
    Entities found;
    std::ranges::copy_if(buildings, std::back_inserter(found), [&](const Entity* e) {
        return e->mapChip().GetData().category == category;
    });
    return found;
}

int TownSystem::CountFacilities(const Entity* town, int mapChipDataId) const {
    const Entities* buildings = IsAlive(town) ? GetBuildings(town->town().id) : nullptr;
    if (!buildings) return 0;
    // The id -1 asks for the length of the whole list. With any other id only living buildings of
    // that kind are counted.
    if (mapChipDataId == -1) return int(buildings->size());
    return int(std::ranges::count_if(*buildings, [&](const Entity* e) {
        return IsAlive(e) && e->mapChip().dataId == mapChipDataId;
    }));
}

void TownSystem::RemoveInvalidBuildings() {
    for (auto& [townId, buildings] : buildings_)
        if (size_t count = std::erase_if(buildings, &IsNullOrDestroyed))
            Log::Info(fmt::format("[TownSystem] 無効な建物を {} 個削除", count));
}

void TownSystem::OnTownAttack(Entity* town) {
    if (IsAlive(town)) std::erase_if(buildings_[town->town().id], &IsNullOrDestroyed);
}

// ---- The contents of stores

bool TownSystem::AddWarehouseToOstrelOrTownParam(Entity& warehouse, Entity* town) {
    // A store counts for the realm or for a town, never for both: stamina goes to the realm, and
    // only materials below it go to a town.
    return AddWarehouseToOstrelParam(warehouse) || AddWarehouseToTownParam(warehouse, town);
}

bool TownSystem::AddWarehouseToOstrelParam(Entity& warehouse) {
    const Chip& chip = warehouse.mapChip().GetData();
    // Also false if the store was listed before, so its contents are not counted twice.
    if (MaterialOf(chip) != Param::Stamina ||
        !AddIfNotContains(warehouse.world().ostrelEntity()->parameter().extras, &warehouse))
        return false;
    Log::Info(fmt::format("王国の追加パラメータに{}を追加", chip.name));
    return true;
}

bool TownSystem::AddWarehouseToTownParam(Entity& warehouse, Entity* town) {
    // Places for materials are left out, even if their material would fit.
    const Chip& chip = warehouse.mapChip().GetData();
    if (!town || MaterialOf(chip) >= Param::Stamina ||
        chip.category == Chip::CATEGORY_MATERIAL_PLACE ||
        !AddIfNotContains(town->parameter().extras, &warehouse))
        return false;
    Log::Info(fmt::format("{}の追加パラメータに{}を追加", town->town().name, chip.name));
    return true;
}

void TownSystem::OnBelongToTown(const BelongToTownEventArgs& args) {
    Entity& e = *args.Facility;
    // Taken out of all lists before it is added to one, so a building is listed for one town at
    // most.
    for (auto& [townId, buildings] : buildings_) std::erase(buildings, &e);  // of another town
    if (WarehouseSystem::IsWarehouse(e)) AddWarehouseToOstrelOrTownParam(e, args.Town);
    if (e.hasMapChip() && e.mapChip().GetData().type == Chip::TYPE_BUILDING && IsAlive(args.Town))
        AddIfNotContains(buildings_[args.Town->town().id], &e);
}

// ---- A building is finished

void TownSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips) {
        if (!IsAlive(e) || !e->hasMapChip()) continue;
        // Only a note for later. ShowNewStores looks for the stores itself when there is time to
        // show them.
        hasNewStores_ |= e->mapChip().GetData().category == Chip::CATEGORY_WAREHOUSE;
        if (!e->hasMapChipRect()) continue;
        // While a building is under construction, its data comes from the site. Such a site does
        // not join the list of a town and does not count as a finished store, but it can reach
        // Claim.
        const ConstructionComponent* site = e->findConstruction();
        const Chip& data = site ? site->GetData() : e->mapChip().GetData();
        if (!site && data.type == Chip::TYPE_BUILDING) {
            const FacilityComponent* facility = e->findFacility();
            // The town that the building already belongs to comes first. Only without one does the
            // land under it decide.
            const Entity* town =
                facility && IsAlive(facility->belongTown) ? facility->belongTown : TownUnder(*e);
            if (town) AddBuilding(town->town().id, e);
        }
        if (!site && data.category == Chip::CATEGORY_WAREHOUSE) OnWarehouseCompleted(*e);
        if (data.IsTownHall() || data.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND))
            Claim(*e, data);
    }
}

void TownSystem::OnWarehouseCompleted(const Entity& warehouse) {
    const CellComponent& cell = warehouse.cell();
    const MapChipRectComponent& area = warehouse.mapChipRect();
    // A store covers several cells, and this may be called for each of them. Only the cell in the
    // corner of the area shows the balloon, so there is one for each store.
    if (cell.xi != area.xi || cell.yi != area.yi) return;
    world_.CreateEffect({.at = Location{cell.xi, cell.yi},
                         .type = EffectComponent::TYPE_WAREHOUSE_BALLOON,
                         .value1 = warehouse.mapChip().dataId,
                         .res = -1,
                         .maxFrame = 100});
}

// The camera moves to the first store of each kind, and a screen explains its use. Stores that were
// finished since the last quiet moment are shown one after the other.
bool TownSystem::ShowNewStores() {
    constexpr int kFirstOfKind[] = {-1,  // index: material
                                    EVENT_GRASS_WAREHOUSE_COMPLETE,
                                    EVENT_WOOD_WAREHOUSE_COMPLETE,
                                    EVENT_FOOD_WAREHOUSE_COMPLETE,
                                    EVENT_IRON_WAREHOUSE_COMPLETE,
                                    EVENT_MAGIC_WAREHOUSE_COMPLETE,
                                    EVENT_STAMINA_WAREHOUSE_COMPLETE};
    // If the moment does not suit, the note stays set and a later call tries again.
    if (!hasNewStores_ || !Quiet::IsMomentForTalk() || !AppData::IsTopFormGame()) return false;
    hasNewStores_ = false;
    // One store for each event: emplace keeps the first one found and ignores others of the same
    // kind.
    std::map<int, const Entity*> firstStores;  // by event
    for (const Entity* store : world_.system<WarehouseSystem>().EnumerateWarehouses()) {
        const Chip& chip = store->mapChip().GetData();
        if (chip.category != Chip::CATEGORY_WAREHOUSE || chip.Check(Chip::FLAG_TOWN_HALL_WAREHOUSE))
            continue;
        int material = MaterialOf(chip);
        // Materials past the end of the table get -1, the same as index 0.
        int event = material < int(std::size(kFirstOfKind)) ? kFirstOfKind[material] : -1;
        if (AppData::IsFirstExecEvent(event)) firstStores.emplace(event, store);
    }
    if (!firstStores.empty()) Quiet::Talk();
    const MapComponent& map = world_.map();
    for (auto [event, store] : firstStores) {
        Pos at = Coordinate::CellLocationToIsometric(store->cell().xi, store->cell().yi, map.stepX,
                                                     map.stepZ);
        // The camera move ends later, so the function keeps the id of the chip and not a pointer
        // to the store, which could be gone by then.
        AppData::Push(CreateCameraMove(at.x, at.y, [event, id = store->mapChip().dataId] {
            AppData::ExecEvent(event);
            AppData::Push(CreateBuildComplete(id));
        }));
    }
    return !firstStores.empty();
}

// The land around a new building becomes visible as soon as its site is placed.
void TownSystem::Claim(Entity& e, const Chip& data) {
    Rect land = GetTownAreaExpansionRect(e);
    // Has to be the first check. Otherwise the mere site of a town hall would already found a
    // town.
    if (e.hasConstruction()) return UncoverLand(world_, land);
    if (data.IsTownHall()) return Found(e, land);
    // Any other building extends the town on whose land it stands. Without such a town nothing is
    // gained.
    if (Entity* town = SearchTown(e.cell().xi, e.cell().yi)) GainLand(*town, e);
}

// A new town hall comes with a ring of paving, a fence and its first stores. In front of the very
// first town hall the ruler appears.
void TownSystem::Found(Entity& hall, Rect land) {
    // A copy, so the positions below stay the same while new chips and entities are added to the
    // world.
    MapChipRectComponent area = hall.mapChipRect();
    Entity& town = world_.CreateEntity();
    // Counted up and never reused here, so the id 1 marks the very first town.
    int id = ++createdTownsNum_;
    town.Addtown({.id = id,
                  .xi = land.x,
                  .yi = land.y,
                  .width = land.width,
                  .height = land.height,
                  .townhall = &hall,
                  .name = Language::LT("<0>つ目の街", std::to_string(id))});
    town.AddParameter({.paramSet = std::make_shared<ParamSet>(CreateTownParamSet())});
    // The hall needs its town before its strength is worked out again and before the land is
    // added.
    hall.facility().belongTown = &town;
    FacilitySystem::UpdateAndRecoveryFacilityMaxHp(hall);  // it was as strong as the best hall
    // The land comes before the event, so those who hear of the new town find it with its land.
    GainLand(town, hall);
    world_.Send(EventType::TownCreate, &town);

    auto place = [&](const Chip& chip, Location at, int dir, bool force) {
        ChipPlaceSystem::PlaceChip(world_, {.xi = at.x,
                                            .yi = at.y,
                                            .dir = dir,
                                            .chip = &chip,
                                            .range = {at},
                                            .animation = true,
                                            .force = force,
                                            .skipConstruction = true});
    };
    if (const auto* paving = Chip::FirstDataTypeOf(Chip::TYPE_TOWNHALL_BOUNDARY)) {
        // Starts one cell to the left of the hall and one above it, and is 4 cells wide. This fits
        // a hall of 2 by 2 cells: at xi 10 it covers columns 9 to 12.
        auto ring = CellUtil::GetRect(area.xi - 1, area.yi - 1, 4, 4, false);
        for (Location at : ring) place(*paving, at, 0, true);
        // A second pass, so that the whole ring already lies there when the first event is sent.
        for (Location at : ring)
            world_.Send(EventType::PlaceMapChip, MapSystem::GetMapChip(world_, at.x, at.y, true));
    }
    if (const auto* fence = Chip::FirstDataFlagOf(Chip::FLAG_INIT_BARRIER))
        for (Location at : CellUtil::GetRect(land.x, land.y, land.width, land.height, false))
            place(*fence, at, 0, false);
    // Counts the stores placed so far and moves each one a column further. Below a hall at (10,
    // 10) with height 2 they stand at (10, 12), (11, 12) and so on.
    int stores = 0;
    for (const Chip& chip : Data::mapChipData)
        if (chip.Check(Chip::FLAG_TOWN_HALL_WAREHOUSE))
            place(chip, {area.xi + stores++, area.yi + area.height}, 1, true);

    // The ruler appears only with the first town. The extra column keeps the place clear of the
    // paving: a hall at xi 10 with width 2 has its ring in column 12, and the ruler stands in
    // column 13.
    if (id == 1 && DataCache::kingData()) {
        Entity& king = *world_.CreateHuman(
            {.job = DataCache::kingData()->id,
             .at = Location{area.xi + area.width + 1, area.yi + area.height / 2},
             .gender = AppData::Saved(AppData::SAVEI_GENDER),
             .town = &town});
        king.AddResident({.town = &town});
        king.human().name = AppData::Saved(AppData::SAVES_NAME);
    }
    // OnPlaceMapChips looked for a town before this one existed, so the hall has to be added here.
    AddBuilding(id, &hall);
    ShowButtonsAbove(hall);
    AppData::Push(CreateNewTownhall(&town));
}

// Buildings on the new land that had no town now belong to this one. Sealed chests there can be
// opened.
void TownSystem::OnAddTownArea(const TownArea& area) {
    // Things without a cell are nowhere on the map and count as outside.
    auto isInside = [&](const Entity& e) {
        return e.hasCell() && area.rect.Contains(e.cell().xi, e.cell().yi);
    };
    for (Entity& e : world_.GetSubSet(ComponentType::Treasure)) {
        TreasureComponent& chest = e.treasure();
        if (!Data::treasureData.Get(chest.dataId).isSpecial() || !isInside(e)) continue;
        chest.isOpenable = true;
        e.RemoveColor();  // it was a shadow in the mist
    }
    // Leaves out anything that still has a living town, so new land takes no buildings from a
    // neighbour.
    auto join = [&](Entity* e) {
        if (!IsAlive(e) || !e->hasFacility() || IsAlive(e->facility().belongTown)) return;
        e->facility().belongTown = area.town;
        // Sent after the town has been set. OnBelongToTown takes these arguments and enters the
        // building in the lists.
        world_.Send(EventType::BelongToTown, {e, area.town});
        if (e->hasMapChip())
            Log::Info(fmt::format("{} の所属先に {} を設定", e->mapChip().GetData().name,
                                  area.town->town().name));
    };
    for (Entity& e : world_.GetSubSet(ComponentType::Facility)) {
        // The building that brought the land is skipped, as its town is settled elsewhere; Found
        // does this for a hall.
        if (!e.facility().isIndependence() || &e == area.centerChip || !isInside(e)) continue;
        if (!e.hasMapChipRect()) {
            join(&e);
            continue;
        }
        // Each chip of a larger building has its own link to the town. All cells of its area join,
        // even those that lie outside the new land.
        for (Location at : CellUtil::GetRange(e.mapChipRect().ToRect(), Direction::DOWN))
            join(MapSystem::GetMapChip(world_, at.x, at.y, true));
    }
}

// ---- A building is removed

void TownSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* e : chips) {
        if (!IsAlive(e)) continue;
        for (Entity* town : TownsOf(*e)) Leave(*town, *e);
        // A building that is only being moved leaves its town, but its monsters, users and staff
        // stay with it.
        if (FacilityComponent::Moves(*e)) continue;
        // Allied monsters that belong to the building go down with it. The children are gathered
        // before the first event is sent.
        for (Entity* monster : CellSystem::SearchAllChildren(
                 e, [](Entity& child) { return child.hasMonster() && child.hasAlly(); }))
            world_.Send(EventType::MonsterDown, monster, nullptr);
        SendUsersAway(*e);
        if (e->hasFacility() && e->facility().AnyStaff()) Dismiss(*e);
    }
    // After the loop, when the chips have been taken off the lists, other destroyed buildings are
    // cleared away too.
    RemoveInvalidBuildings();
}

// The town of the building, and towns that count its contents. If there are none: all towns that
// have it in their lists.
Entities TownSystem::TownsOf(Entity& building) const {
    Entities found;
    const FacilityComponent* facility = building.findFacility();
    if (facility && IsAlive(facility->belongTown)) {
        found.push_back(facility->belongTown);
        // Another town can count the contents of a store that does not belong to it. It has to be
        // found as well, or it would keep a pointer to the store.
        if (IsWarehouseChip(building))
            for (Entity* town : towns())
                if (Contains(town->parameter().extras, &building)) AddIfNotContains(found, town);
    }
    // Without a living town of its own, the building is searched for in the lists by the id of
    // each town. Ids whose town cannot be found are passed over.
    if (found.empty())
        for (const auto& [townId, buildings] : buildings_)
            if (Contains(buildings, &building))
                if (Entity* town = SearchTown(townId)) found.push_back(town);
    return found;
}

void TownSystem::Leave(Entity& town, Entity& building) {
    // Only for the log. A building without a chip has an empty name there.
    std::string name = building.hasMapChip() ? building.mapChip().GetData().name : "";
    if (RemoveBuilding(town.town().id, &building))
        Log::Info(fmt::format("{} の建物リストから {} を削除", town.town().name, name));
    if (IsWarehouseChip(building) && std::erase(town.parameter().extras, &building) > 0)
        Log::Info(fmt::format("{}の追加パラメータから{}を削除", town.town().name, name));
    // The land goes last, when the building is no longer in the list of the town or among its
    // stores.
    LoseLand(town, building);
}

// Sends away the people who worked or slept there.
void TownSystem::Dismiss(Entity& e) {
    // The order of the cases matters. A friend's character is a resident too, so it has to be
    // recognised before the case for residents, or it would only lose its bed.
    for (Entity* staff : e.facility().EnumerateAssignedStaffs()) {
        if (staff->hasMonster() && staff->hasAlly()) {
            world_.Send(EventType::MonsterDown, staff, nullptr);
        } else if (staff->hasVisitor() && staff->visitor().isAdventurer()) {
            // Sets the days to the full length of a stay, as if the adventurer had already spent
            // them here.
            staff->ai().bi.Set(BKI::ADVENTURER_STAYING_DAY_COUNT, Define::ADVENTURER_STAYING_DAYS);
        } else if (staff->hasOwnerPlayer()) {
            // The next update of OwnerPlayerSystem finds the stay used up and sends the friend
            // home.
            staff->ownerPlayer().stayLife = 0;
        } else if (staff->hasResident()) {
            LandSystem::LoseBed(e, *staff);
        }
    }
    // Comes after the loop, which still needs the seats. The building must not be destroyed yet,
    // because DetachStaff does nothing for a destroyed one.
    DetachAllStaffs(e);
}

// Replaces only the cells of the area that are water. Other ground, and cells without a living
// chip, stay as they are.
void TownSystem::FillWater(World& world, int xi, int yi, int w, int h) {
    for (Location at : CellUtil::GetRange(xi, yi, w, h, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!IsAlive(ground) || ground->mapChip().GetData().category != Chip::CATEGORY_WATER)
            continue;
        // The ground is drawn anew for each cell, so a filled area gets a mixture and not one
        // repeated chip.
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .dir = Direction::DOWN,
                                           .chip = Random::Pick(DataCache::groundData()),
                                           .range = {at},
                                           .force = true,
                                           .skipConstruction = true});
    }
}

}  // namespace game
