/*
 * Moves goods into and out of stores and keeps, for each town, lists of its stores by material. A
 * store that holds things has them as children of its cell while its parameter counts them, so
 * PushGatherableToWarehouse and Pop change both together, and the count also decides where the
 * next thing lies. The lists are built in Init and then follow the events for new towns, placed
 * and destroyed buildings, and changes of town. Searches, sums, the numbers on screen and the
 * hiding of goods read these lists, so a store without a living town is absent from them.
 */
#include "game/economy/warehouse_system.h"

#include <algorithm>

#include "base/config.h"
#include "base/log.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/faults.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/warehouse_data.h"
#include "game/economy/item_system.h"
#include "game/economy/stamina_system.h"
#include "game/economy/stock_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"

namespace game {
namespace {

bool IsOfCategory(const Entity& e, int category) {
    return e.hasMapChip() && e.mapChip().GetData().category == category;
}

// For callers that rely on the data being there. HidesContents and DrawDynamic go through
// GetWarehouseData instead and test for null.
const WarehouseData& DataOf(const Entity& warehouse) {
    return Data::warehouseData.Get(warehouse.facility().GetData().dataId);
}

// The amount of the material in this store alone. Null: it does not store this material.
Parameter* Own(const Entity& warehouse, int paramId) {
    const ParameterComponent* parameters = warehouse.findParameter();
    return parameters ? parameters->Get(paramId) : nullptr;
}

// Clamped at 0, so a store that holds more than its maximum takes nothing in and no caller gets a
// negative room.
int Free(const Parameter& stock) { return std::max(stock.maxValue() - stock.value(), 0); }

// The number of visible layers: the floor, and one more for each quarter of the capacity.
int PileLayers(int rate) { return rate == 0 ? 1 : std::max(rate / 25 + 1, 2); }

// The height of the number above the floor: it stands on top of the goods.
int HeightOf(const Parameter& stock, bool piled) {
    // An amount at rate 50 shows 3 layers, so its number stands at 6 + 7 * 3 = 27. An empty store
    // of either kind has one layer and gives 13.
    constexpr int kFloor = 6, kLayer = 7, kGoods = 28;
    return piled || stock.value() == 0 ? kFloor + kLayer * PileLayers(stock.rate()) : kGoods;
}

bool IsItem(const Entity& e) { return e.hasProduct() && e.product().dataType == DataTypes::Item; }
// The cell of a store can have other children too, such as the map chip of its pile. This test
// keeps them from being taken out or taken in as goods.
bool IsKept(const Entity& e) { return e.hasTreasure() || e.hasProduct() || e.hasEgg(); }

void SetHidden(Entity& e, bool hidden) {
    // The component is added or removed just when the state really changes, so callers may ask for
    // the same state repeatedly.
    if (hidden == e.hasInvisible()) return;
    hidden ? e.AddInvisible() : e.RemoveInvisible();
}
bool HidesContents(const Entity& warehouse) {
    const WarehouseData* data = WarehouseSystem::GetWarehouseData(warehouse);
    return data && data->Check(WarehouseData::FLAG_HIDE_CONTENTS);
}

// Places a thing in its layer; each layer has four.
void Lay(Entity& gatherable, const Entity& warehouse, int index) {
    // The index runs through two places along x, then two along z, then goes up a layer. Index 5
    // gives half 1 in x, half 0 in z and layer 1, so in an item store y is 4.
    const MapComponent& map = warehouse.world().map();
    const CellComponent& cell = warehouse.cell();
    int material = DataOf(warehouse).materialType;
    int layer = material == Param::Treasure ? 8 : material == Param::Egg ? 27 : 4;
    // The two places lie half a step apart. With a step of 16 and cell 3 they are 48 - 4 + 2 = 46
    // and 46 + 8 = 54.
    auto place = [](int step, int at, int half) {
        return step * at - step / 4 + half * (step / 2) + 2;
    };
    PositionComponent& position = gatherable.position();
    position.x = float(place(map.stepX, cell.xi, index % 2));
    position.z = float(place(map.stepZ, cell.yi, index / 2 % 2));
    position.y = float(index / 4 * layer);
}

// Closes the gap that a removed thing leaves. Without it the next push, which uses the count as
// its index, would land on a place that is still taken. The test must accept all the goods of the
// store, since the others are neither moved nor counted here.
template <class Test>
void LayAgain(const Entity& warehouse, Test belongs) {
    int index = 0;
    for (Entity* child : warehouse.cell().children)
        if (IsAlive(child) && belongs(*child)) Lay(*child, warehouse, index++);
}

// Takes the newest thing that fits, or null.
template <class Test>
Entity* Pop(Entity& warehouse, Test fits) {
    Parameter* stock = Own(warehouse, DataOf(warehouse).materialType);
    if (!stock || stock->value() < 1) return nullptr;
    const Entities& children = warehouse.cell().children;
    // Goes from the back, where the newest children are. The index is tested before it is lowered,
    // so the unsigned value does not wrap inside the loop, even with no children.
    for (size_t i = children.size(); i-- > 0;) {
        Entity* child = children[i];
        if (!IsAlive(child) || !IsKept(*child) || !fits(*child)) continue;
        // The child leaves the cell and the count drops by one in the same step. The loop must end
        // here, because removing the child changes the list it walks through. The caller then owns
        // the thing and has to lay the others again.
        CellSystem::RemoveChild(&warehouse, child);
        stock->Sub(1);
        return child;
    }
    return nullptr;
}

Entity* PopTreasure(Entity& warehouse) {
    auto isTreasure = [](Entity& e) { return e.hasTreasure(); };
    Entity* chest = Pop(warehouse, isTreasure);
    if (!chest) return nullptr;
    chest->depth().extra = 25;
    LayAgain(warehouse, isTreasure);
    return chest;
}

// Puts the amount on the ground as one pile, in the cell of the store. The Location here has cell
// indices, while PlaceOf gives positions multiplied by the step of the map.
Entity* DropPile(Entity& warehouse, int paramId, int num) {
    for (const MaterialData& material : Data::materialData)
        if (material.type == paramId)
            return &warehouse.world().CreateMaterial(
                Location{warehouse.cell().xi, warehouse.cell().yi}, material.id, num);
    return nullptr;
}

}  // namespace

bool WarehouseSystem::IsWarehouse(const Entity& e) {
    return IsOfCategory(e, MapChipData::CATEGORY_WAREHOUSE) ||
           IsOfCategory(e, MapChipData::CATEGORY_TOWN_HALL);
}

WarehouseData* WarehouseSystem::GetWarehouseData(const Entity& warehouse) {
    return Data::warehouseData.Find(warehouse.facility().GetData().dataId);
}

// ---- Putting things in

int WarehouseSystem::AddMaterialToWarehouse(Entity& warehouse, int paramId, int num) {
    // Takes what fits and returns the rest: with room for 30 and a num of 50, it stores 30 and
    // returns 20. If the store lacks this material or is full, num comes back unchanged and the
    // picture is not touched.
    Parameter* stock = Own(warehouse, paramId);
    int stored = stock ? std::min(Free(*stock), num) : 0;
    if (stored < 1) return num;
    stock->Add(stored);
    UpdateWarehouseMaterialSebLayer(warehouse);
    return num - stored;
}

// The entity is used up as far as the store has room. When 0 is returned it has been destroyed, so
// the caller must not touch it again. Otherwise it lives on, and its stock, if it has one, is
// lowered to the rest.
int WarehouseSystem::DropMaterialToWarehouse(Entity& warehouse, int paramId, Entity& gatherable) {
    World& world = warehouse.world();
    int num = gatherable.hasStock() ? gatherable.stock().num : 1;
    Parameter* stock = Own(warehouse, paramId);
    if (!stock) return num;
    int rest = num;
    if (DataOf(warehouse).dataStructure == WarehouseData::DATA_STRUCTURE_VALUE) {
        rest = AddMaterialToWarehouse(warehouse, paramId, num);
    } else {
        // Turns a stack into single children. With a stock of 5 and room for 3, three clones go in
        // and the rest is 2.
        for (int room = Free(*stock); rest > 0 && room > 0; rest--, room--) {
            Entity& one = gatherable.Clone(world, false);
            one.RemoveStock();
            // PushGatherableToWarehouse checks the parameter of the store's own material, not
            // paramId, so it can refuse although there was room above. The clone then belongs to
            // no cell and must be destroyed. The break skips the countdown, so this unit stays in
            // the rest.
            if (!PushGatherableToWarehouse(warehouse, one)) {
                one.Destroy();
                break;
            }
            // Sent once for each unit. PushGatherableToWarehouse does not send it, so code that
            // calls that method directly has to tell others itself.
            if (IsItem(gatherable))
                world.Send(EventType::AddedItemToWarehouse, &warehouse,
                           &Data::itemData.Get(gatherable.product().dataId));
        }
    }
    if (rest < 1)
        gatherable.Destroy();
    else if (gatherable.hasStock())
        gatherable.stock().num = rest;
    return rest;
}

bool WarehouseSystem::PushGatherableToWarehouse(Entity& warehouse, Entity& gatherable) {
    Parameter* stock = Own(warehouse, DataOf(warehouse).materialType);
    // A refused thing is left exactly as it was, because this test comes before the first change.
    if (!IsKept(gatherable) || !stock || stock->rate() > 99) return false;
    // The count before the push is the index of the new thing: with 5 inside, it gets index 5, the
    // second place of the second layer. So this has to come before the Add below.
    Lay(gatherable, warehouse, stock->value());
    gatherable.position().parent = nullptr;
    // A stored thing must not be gathered like one on the ground.
    // PopAndDropGatherableFromWarehouse gives the component back.
    gatherable.RemoveGatherable();
    // Two reasons can hide a thing: the store hides all its contents, or the setting of the player
    // hides products. Treasures and eggs depend on the store alone.
    SetHidden(gatherable, HidesContents(warehouse) ||
                              (gatherable.hasProduct() && !AppData::IsPriorityDrawing()));
    CellSystem::AddChild(&warehouse, &gatherable);
    stock->Add(1);
    return true;
}

// ---- Taking things out

Entity* WarehouseSystem::PickupMaterialFromWarehouse(Entity& warehouse, int paramId, int num) {
    Parameter* stock = Own(warehouse, paramId);
    if (!stock) return nullptr;
    if (DataOf(warehouse).dataStructure == WarehouseData::DATA_STRUCTURE_VALUE) {
        // One pile can hold at most kMost, so a larger request is cut before anything is
        // subtracted. A caller who wants more has to call again.
        num = std::min(num, StockComponent::kMost);
        // The result of Sub is read as the part that was lacking. If 50 are asked for and 20 are
        // lacking, 30 were taken and the pile gets 30.
        int taken = num - stock->Sub(num);
        UpdateWarehouseMaterialSebLayer(warehouse);
        return taken > 0 ? DropPile(warehouse, paramId, taken) : nullptr;
    }
    // Eggs and treasures come out one by one, whatever num says.
    if (paramId == Param::Egg) return PopEggFromWarehouse(warehouse);
    if (paramId == Param::Treasure) return PopTreasure(warehouse);
    if (paramId == Param::Item)  // else the numbers of ItemSystem would be wrong
        Log::Info("[PickupMaterialFromWarehouse] アイテムを倉庫から拾おうとしました。");
    return nullptr;
}

Entity* WarehouseSystem::PopItemFromWarehouse(Entity& warehouse, int num, const Fits& fits) {
    auto fitting = [&](Entity& e) {
        return IsItem(e) && fits(Data::itemData.Get(e.product().dataId));
    };
    // The first item decides the kind. The others must have the same id, because fits may accept
    // several kinds and a stack can be of one kind alone. If num is 3 and the store has two of
    // that kind, the result is a stack of 2.
    Entity* first = Pop(warehouse, fitting);
    if (!first) return nullptr;
    // Starts the stack at 1, whatever stock the entity had before.
    first->RemoveStock().AddStock({.num = 1});
    auto same = [id = first->product().dataId](Entity& e) {
        return IsItem(e) && e.product().dataId == id;
    };
    for (; num > 1; num--) {
        Entity* next = Pop(warehouse, same);
        if (!next) break;
        first->stock().num++;
        // The unit lives on in the stock of the first one, so its own entity has to go.
        next->Destroy();
    }
    // Covers all products, not just items, because furniture and equipment in the same store use
    // places as well.
    LayAgain(warehouse, [](Entity& e) { return e.hasProduct(); });
    return first;
}

// With an egg given, takes that one or returns null if it is not in this store. The eggs that stay
// close up in either case.
Entity* WarehouseSystem::PopEggFromWarehouse(Entity& warehouse, Entity* egg) {
    Entity* taken = Pop(warehouse, [=](Entity& e) { return e.hasEgg() && (!egg || &e == egg); });
    if (taken) LayAgain(warehouse, [](Entity& e) { return e.hasEgg(); });
    return taken;
}

// When a store is removed, its contents stay on the ground.
void WarehouseSystem::PopAndDropGatherableFromWarehouse(Entity& warehouse) {
    int material = DataOf(warehouse).materialType;
    // Energy does not lie on the ground. OnDestructMapChips adds it up and hands it on.
    if (material == Param::Stamina) return;
    auto takeOne = [&]() -> Entity* {
        if (material != Param::Item)
            return PickupMaterialFromWarehouse(warehouse, material, StockComponent::kMost);
        if (Entity* item = world_.system<ItemSystem>().PopItemFromWarehouse(
                warehouse, [](const ItemData&) { return true; }, 1))
            return item;
        // The store can also contain furniture and equipment that people have found.
        Entity* other = Pop(warehouse, [](Entity& e) { return e.hasProduct(); });
        if (other) other->RemoveStock().AddStock({.num = 1});
        return other;
    };
    // Each round takes one thing or one pile out, so the loop ends when the store has nothing more
    // to give.
    while (Entity* e = takeOne()) {
        e->RemoveModifyAnimation().AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::Jump, .maxFrame = 20});
        if (!e->hasGatherable()) e->AddGatherable({});
        // The store or the setting may have hidden the thing, but on the ground it has to be seen.
        // Its height must go back to 0 too, since it still has that of its layer.
        e->RemoveInvisible();
        e->position().y = 0;
    }
}

int WarehouseSystem::CountItemInWarehouse(const Entity& warehouse, const ItemData& item) {
    // Looks at the children, because the parameter counts the other kinds of product as well.
    return int(std::ranges::count_if(warehouse.cell().children, [&](const Entity* e) {
        return IsAlive(e) && IsItem(*e) && e->product().dataId == item.id;
    }));
}

// ---- The list of stores for each material

void WarehouseSystem::FindWarehouses() {
    townWarehouseTable_.clear();
    // Towns come first, so a town without stores also gets its empty entry. Without it the
    // comparison in OnBeforeSerialize would find a difference.
    for (Entity& town : world_.GetSubSet(ComponentType::Town)) OnTownCreate(&town);
    for (Entity* warehouse : GetAllWarehouses()) AddWarehouseToSet(*warehouse);
}

void WarehouseSystem::OnBeforeSerialize() {
    // In debug mode, builds the lists anew and compares them with those that the events have kept
    // up. The order counts as well, which works because AddWarehouseToSet sorts by id, whatever
    // the order of the calls. The new lists stay in use.
    if (!Config::DEBUG) return;
    auto known = townWarehouseTable_;
    FindWarehouses();
    if (known != townWarehouseTable_)
        Faults::Report("WarehouseSystem", std::logic_error("the list of stores is not up to date"));
}

void WarehouseSystem::Init(World&) {
    // Must come first, because the hiding and showing below reach the goods through the lists.
    FindWarehouses();
    AppData::IsPriorityDrawing() ? RemoveInvisibleFromAllItems() : AddInvisibleToAllItems();
}

void WarehouseSystem::OnEnabled() {
    world_.AddEventHandler<&WarehouseSystem::OnTownCreate>(EventType::TownCreate, this);
    world_.AddEventHandler<&WarehouseSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world_.AddEventHandler<&WarehouseSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world_.AddEventHandler<&WarehouseSystem::OnBelongToTown>(EventType::BelongToTown, this);
}

// The access alone creates an empty table. If the town already has one, it stays as it is.
void WarehouseSystem::OnTownCreate(Entity* town) { townWarehouseTable_[town->town().id]; }

void WarehouseSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips)
        if (IsAlive(e) && IsWarehouse(*e)) AddWarehouseToSet(*e);
}

void WarehouseSystem::OnBelongToTown(const BelongToTownEventArgs& args) {
    if (!IsWarehouse(*args.Facility)) return;
    // A building that had no town when it was placed was skipped then and enters the lists now.
    // One that is already listed is not added twice.
    AddWarehouseToSet(*args.Facility);
    Log::Info(fmt::format("{} を倉庫セットへ追加", args.Facility->mapChip().GetData().name));
}

void WarehouseSystem::OnDestructMapChips(const Entities& chips, bool byAttack) {
    int energy = 0;  // nobody can carry it, so it goes to other barrels and to the town halls
    for (Entity* e : chips) {
        if (!IsAlive(e) || !IsWarehouse(*e)) continue;
        // After an attack nothing is dropped and the energy is not kept, but the store still
        // leaves the lists.
        if (!byAttack) {
            PopAndDropGatherableFromWarehouse(*e);
            if (const Parameter* held = Param::Get(e, Param::Stamina)) energy += held->value();
        }
        RemoveWarehouseFromSet(*e);
    }
    // Waits until the loop is over, when the stores that go are off the lists.
    if (energy > 0) world_.system<StaminaSystem>().AddStamina(energy);
}

void WarehouseSystem::AddWarehouseToSet(Entity& warehouse) {
    const FacilityComponent* facility = warehouse.findFacility();
    if (!facility || !IsAlive(facility->belongTown)) return;
    WarehouseTable& table = townWarehouseTable_[facility->belongTown->town().id];
    // A store is listed under each material for which it has a parameter, so one building can
    // stand in several lists.
    for (int paramId = kFirst; paramId < kEnd; paramId++) {
        if (!Own(warehouse, paramId)) continue;
        Entities& stores = table[paramId];  // oldest first
        // Keeps the list sorted by id without duplicates. With 3 and 9 listed, store 5 is put
        // before 9. If 9 is added again, the search finds it and nothing is inserted.
        auto at = std::ranges::lower_bound(stores, warehouse.id(), {}, &Entity::id);
        if (at == stores.end() || *at != &warehouse) stores.insert(at, &warehouse);
    }
}

void WarehouseSystem::RemoveWarehouseFromSet(Entity& warehouse) {
    const FacilityComponent* facility = warehouse.findFacility();
    // Finds the lists through the current town, so this must run while the facility still belongs
    // to it and the town is alive.
    if (!facility || !IsAlive(facility->belongTown)) return;
    for (Entities& stores : townWarehouseTable_[facility->belongTown->town().id])
        std::erase(stores, &warehouse);
    Log::Info(fmt::format("{} を倉庫セットから削除", warehouse.mapChip().GetData().name));
}

// Gives an empty list for a dead town, an unknown one or a material outside the range. The result
// is a reference into the table, and the search views read through it, so do not add or remove
// stores of that town while looping over it.
const Entities& WarehouseSystem::Warehouses(const Entity* town, int paramId) const {
    static const Entities none;
    if (!IsAlive(town) || paramId < kFirst || paramId >= kEnd) return none;
    auto found = townWarehouseTable_.find(town->town().id);
    return found == townWarehouseTable_.end() ? none : found->second[paramId];
}

bool WarehouseSystem::HasRoom(const Entity& warehouse, int paramId) {
    // Reads the parameter without a test for null. That holds for stores from the lists, since
    // AddWarehouseToSet lets in just those that have this parameter.
    return warehouse.parameter().GetRate(paramId) < 100;
}
bool WarehouseSystem::HasStock(const Entity& warehouse, int paramId) {
    return warehouse.parameter().GetValue(paramId) > 0;
}
bool WarehouseSystem::HoldsItem(const Entity& warehouse, const Fits& fits) {
    return std::ranges::any_of(warehouse.cell().children, [&](const Entity* e) {
        return IsAlive(e) && IsItem(*e) && fits(Data::itemData.Get(e->product().dataId));
    });
}

// The filtered views cannot be accessed by index, so the stores are copied to a list before one is
// drawn. No stores gives null.
static Entity* ByLot(auto&& stores) {
    Entities all;
    for (Entity* store : stores) all.push_back(store);
    return Random::PickOr<Entities, Entity*>(all, nullptr);
}
static std::optional<Location> PlaceOf(const Entity* store) {
    if (!store) return {};
    const MapComponent& map = store->world().map();
    // Cell 3 with a step of 16 gives 48.
    return Location{store->cell().xi * map.stepX, store->cell().yi * map.stepZ};
}

Entity* WarehouseSystem::ChooseRandomlyWarehouseHasStock(const Entity* town, int paramId) const {
    return ByLot(SearchWarehousesHasStock(town, paramId));
}
std::optional<Location> WarehouseSystem::ChooseRandomlyWarehousePositionHasStock(
    const Entity* town, int paramId) const {
    return PlaceOf(ChooseRandomlyWarehouseHasStock(town, paramId));
}
std::optional<Location> WarehouseSystem::SearchEmptyWarehousePosition(const Entity* town,
                                                                      int paramId) const {
    return PlaceOf(ByLot(SearchEmptyWarehouses(town, paramId)));
}

bool WarehouseSystem::IsItemWarehousesFull(const Entity* town) const {
    // Also true for a town that has no store for items at all.
    return SearchEmptyWarehouses(town, kItems).empty();
}

int WarehouseSystem::TotalCapacityOfWarehouse(const Entity* town, int paramId) const {
    int sum = 0;
    for (Entity* store : Warehouses(town, paramId)) sum += store->parameter().GetMaxValue(paramId);
    return sum;
}

int WarehouseSystem::TotalStockInWarehouse(const Entity* town, int paramId) const {
    int sum = 0;
    for (Entity* store : Warehouses(town, paramId)) sum += store->parameter().GetValue(paramId);
    return sum;
}

Entities WarehouseSystem::EnumerateWarehouses() const {
    Entities all;
    for (const auto& [town, table] : townWarehouseTable_)
        for (const Entities& stores : table) all.insert(all.end(), stores.begin(), stores.end());
    return all;
}

Entities WarehouseSystem::GetAllWarehouses() const {
    Entities all;
    // Searches the entities instead of the lists, so FindWarehouses can build the lists from it.
    for (Entity& e : world_.GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Facility)))
        if (IsWarehouse(e)) all.push_back(&e);
    return all;
}

// ---- Pictures

void WarehouseSystem::UpdateWarehouseMaterialSebLayer(Entity& warehouse) {
    if (!IsAlive(&warehouse) || !warehouse.hasMapChip()) return;
    const MapChipData& chip = warehouse.mapChip().GetData();
    int material = DataOf(warehouse).materialType;
    const Parameter* stock = Own(warehouse, material);
    int rate = stock ? stock->rate() : 0;
    if (chip.category == MapChipData::CATEGORY_MATERIAL_PLACE) {
        warehouse.seb().id = chip.seb;
        // The frame has the number of the material, and frame 0 stands for an empty place.
        warehouse.seb().frame = rate > 0 ? material : 0;
    } else if (chip.category == MapChipData::CATEGORY_WAREHOUSE &&
               chip.layer == MapChipData::LAYER_BOTTOM) {
        const CellComponent& cell = warehouse.cell();
        Entity* pile = cell.SearchChildHasMapChipTypeOf(MapChipData::TYPE_MATERIAL);
        // The pile may be a child of the store's own cell or of the ground below it, so both are
        // searched.
        if (!pile)
            if (const Entity* ground =
                    MapSystem::GetMapChip(warehouse.world(), cell.xi, cell.yi, false))
                pile = ground->cell().SearchChildHasMapChipTypeOf(MapChipData::TYPE_MATERIAL);
        if (!pile) return;
        // The layers above the goods are set to -1. With five layers and a rate of 60, 60 / 25 + 1
        // = 3 are shown: 0, 1, 2, -1, -1. A picture with fewer layers shows what it has.
        std::vector<int> layers(pile->seb().layers.size(), -1);
        for (int i = 0; i < std::min(PileLayers(rate), int(layers.size())); i++) layers[i] = i;
        pile->seb().layers = layers;
    } else {
        return;
    }
    // Reached just when a picture was set above. The form of the game may not exist yet, hence the
    // test.
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

void WarehouseSystem::DrawDynamic(Graphics& g) {
    constexpr int kMiddle = 3;  // of a digit
    for (const auto& [id, table] : townWarehouseTable_)
        for (int paramId = kFirst; paramId < kEnd; paramId++)
            for (Entity* store : table[paramId]) {
                const WarehouseData* data = GetWarehouseData(*store);
                if (!data || !data->Check(WarehouseData::FLAG_DISPLAY_STOCK)) continue;
                const Parameter* stock = Own(*store, data->materialType);
                if (!stock) continue;
                Pos at = AppData::ToScreenPos(store, true);
                // Moves the number up, so that it stands on the goods and rises with the pile.
                at.y -=
                    HeightOf(*stock, data->dataStructure == WarehouseData::DATA_STRUCTURE_VALUE);
                // The box is 34 wide and starts at at.x - 16, so its middle is at.x + 1, where the
                // number is centred. The test for buildings uses the middle row of the digits.
                if (AppData::IsInOffscreen(at.x - 16, at.y, 34, 7) &&
                    !IsBehindBuilding(world_, At(*store), {at.x, at.y + kMiddle}))
                    DrawNumImage(g, stock->value(), RESCOM_SEB_NUM_S_01, at.x + 1, at.y,
                                 {.anchor = Graphics::ANCHOR_CENTER});
            }
}

void WarehouseSystem::AddInvisibleToAllItems() {
    for (auto& [id, table] : townWarehouseTable_)
        for (Entity* store : table[kItems])
            for (Entity* e : store->cell().children)
                if (IsAlive(e) && e->hasProduct()) SetHidden(*e, true);
}

// Not a plain reverse of AddInvisibleToAllItems: goods in a store that hides its contents stay
// hidden.
void WarehouseSystem::RemoveInvisibleFromAllItems() {
    for (auto& [id, table] : townWarehouseTable_)
        for (Entity* store : table[kItems])
            for (Entity* e : store->cell().children)
                if (IsAlive(e) && e->hasProduct()) SetHidden(*e, HidesContents(*store));
}

}  // namespace game
