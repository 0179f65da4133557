/*
 * Keeps a count of the items that lie in the warehouses of each town, and routes additions and
 * withdrawals to coin boxes, warehouses, diamonds or the stock of the realm. A piece in a
 * warehouse is an entity of its own, and townItemStockTable_ holds the sums per town, so
 * GetItemStock does not walk the warehouses. The table is right only while pieces enter and leave
 * through PushItemToWarehouse, PopItemFromWarehouse or the AddedItemToWarehouse event. Init and
 * OnTownCreate count anew from the entities, on which later changes build.
 */
#include "game/economy/item_system.h"

#include <algorithm>

#include "base/config.h"
#include "base/log.h"
#include "game/common/faults.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {
namespace {

bool LiesInWarehouses(const ItemData& item) { return item.category == ItemData::CATEGORY_ITEM; }
// Coins are goods of a town too, because what is not in the boxes may lie in a warehouse. These
// items need a town, and the tables have an entry for them.
bool IsOfTowns(const ItemData& item) { return item.IsCoinItem() || LiesInWarehouses(item); }
bool IsDiamonds(const ItemData& item) {
    return item.category == ItemData::CATEGORY_DIA && item.type == ItemData::TYPE_DIA;
}
Entity* TownOf(const Entity& warehouse) { return warehouse.facility().belongTown; }
// Captures only the id, so the filter does not depend on how long `item` lives.
auto Like(const ItemData& item) {
    return [id = item.id](const ItemData& other) { return other.id == id; };
}

}  // namespace

void ItemSystem::Init(World& world) {
    townItemStockTable_.clear();
    for (Entity& town : world.GetSubSet(ComponentType::Town)) OnTownCreate(&town);
}

// In debug mode the tables are rebuilt from the warehouses and compared with the counted ones. The
// copy must be taken first, since Init clears the table. Afterwards the rebuilt one stays in use.
void ItemSystem::OnBeforeSerialize() {
    if (!Config::DEBUG) return;
    auto known = townItemStockTable_;
    Init(world_);
    if (known != townItemStockTable_)
        Faults::Report("ItemSystem", std::logic_error("goods were changed without an event"));
}

void ItemSystem::OnEnabled() {
    world_.AddEventHandler<&ItemSystem::OnAddedItemToWarehouse>(EventType::AddedItemToWarehouse,
                                                                this);
    world_.AddEventHandler<&ItemSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world_.AddEventHandler<&ItemSystem::OnTownCreate>(EventType::TownCreate, this);
}

// ---- Public functions

int ItemSystem::AddItem(Entity* town, ItemData& item, int num) {
    // The item counts as found even if the call then fails for lack of a town or room.
    if (item.isUnfound()) item.Find(true);
    if (IsOfTowns(item) && !town) {
        Log::Info("[ItemSystem.AddItem] アイテムを追加する街が未指定です。town = null");
        return num;
    }
    if (item.IsCoinItem())
        return AppData::AddCoinDeposit(town, item, num) ? AddItemToWarehouse(town, item, num) : 0;
    if (LiesInWarehouses(item)) return AddItemToWarehouse(town, item, num);
    // Diamonds, like the items of the realm below, are reported as fitting completely: the result
    // is 0.
    if (IsDiamonds(item)) return AppData::AddCoin(num), 0;
    item.AddStock(num);
    return 0;
}

bool ItemSystem::SubItem(Entity* town, ItemData& item, int num) {
    // This check makes the withdrawal all or nothing: SubItemFromWarehouse destroys pieces as it
    // goes and does not put them back if it runs short.
    if (!CheckItem(town, item, num)) return false;
    if (item.IsCoinItem()) {  // coins in boxes go first, those in warehouses last
        int boxed = std::min(AppData::GetCoinDeposit(town, item), num);
        if (boxed > 0) AppData::SubCoinDeposit(town, item, boxed);
        // With 20 coins in boxes and 30 to pay, `boxed` is 20 and the warehouses give the other
        // 10. If the boxes cover everything, 0 remains and the call succeeds at once.
        return SubItemFromWarehouse(town, item, num - std::max(boxed, 0));
    }
    if (LiesInWarehouses(item)) return SubItemFromWarehouse(town, item, num);
    item.SubStock(num);
    return true;
}

int ItemSystem::GetItemStock(const Entity* town, const ItemData& item) const {
    if (!IsOfTowns(item)) return item.stock();
    if (!town) {
        Log::Info(
            "[ItemSystem.GetItemStock] アイテムの所持数を取得する街が未指定です。town = null");
        return 0;
    }
    // For coins the table counts only those in warehouses, so the deposit is added to it. A town
    // without a table still reports its deposit.
    int boxed = item.IsCoinItem() ? AppData::GetCoinDeposit(town, item) : 0;
    auto table = townItemStockTable_.find(town->town().id);
    if (table == townItemStockTable_.end()) return boxed;
    auto stock = table->second.find(item.id);
    return boxed + (stock == table->second.end() ? 0 : stock->second);
}

// ---- Adding to and taking from warehouses

int ItemSystem::AddItemToWarehouse(Entity* town, ItemData& item, int num) {
    // Fills one warehouse before it goes on to the next. With 5 pieces and room for 3 and 1, the
    // result is 1.
    for (Entity* store : world_.system<WarehouseSystem>().SearchEmptyWarehouses(town, Param::Item))
        while (num > 0 && PushItemToWarehouse(*store, item)) num--;
    return num;
}

bool ItemSystem::PushItemToWarehouse(Entity& warehouse, const ItemData& item) {
    const ParameterComponent& room = warehouse.parameter();
    // Tested before the product is created, so a full warehouse costs no entity. The warehouse can
    // still refuse the product below; then it must be destroyed, or it would remain in the world
    // without an owner.
    if (room.GetValue(Param::Item) >= room.GetMaxValue(Param::Item)) return false;
    const PositionComponent& at = warehouse.position();
    Entity& product = world_.CreateProduct({at.x, at.y, at.z}, DataTypes::Item, item.id, 1);
    product.RemoveStock();
    if (!WarehouseSystem::PushGatherableToWarehouse(warehouse, product)) {
        product.Destroy();
        return false;
    }
    // Counts the piece directly, while OnAddedItemToWarehouse counts those announced by the event.
    // A piece must pass through just one of the two, or it is counted twice.
    ChangeStockInTable(TownOf(warehouse), item, 1);
    return true;
}

// Takes single pieces and changes to the next warehouse when one gives null. False means that the
// stock ran out, with the pieces found so far already gone.
bool ItemSystem::SubItemFromWarehouse(Entity* town, const ItemData& item, int num) {
    for (Entity* store :
         world_.system<WarehouseSystem>().SearchInStockItemWarehouses(town, Like(item)))
        while (num > 0) {
            Entity* taken = PopItemFromWarehouse(*store, item, 1);
            if (!taken) break;
            taken->Destroy();
            num--;
        }
    return num < 1;
}

Entity* ItemSystem::PopItemFromWarehouse(Entity& warehouse, const ItemData& item, int num) {
    return PopItemFromWarehouse(warehouse, Like(item), num);
}

Entity* ItemSystem::PopItemFromWarehouse(Entity& warehouse, const Fits& fits, int num) {
    // Both overloads end here, so the table is corrected in one place. It subtracts the size of
    // the pile and not `num`, because a warehouse may hold less than was asked for. The item is
    // read from the pile, since `fits` can accept several kinds.
    Entity* pile = WarehouseSystem::PopItemFromWarehouse(warehouse, num, fits);
    if (pile)
        ChangeStockInTable(TownOf(warehouse), Data::itemData.Get(pile->product().dataId),
                           -pile->stock().num);
    return pile;
}

void ItemSystem::PopAllItemFromWarehouse(Entity& warehouse, const ItemData& item,
                                         const std::function<void(Entity&)>& take) {
    while (Entity* pile = PopItemFromWarehouse(warehouse, item, INT32_MAX)) take(*pile);
}

List<ItemData*> ItemSystem::EnumerateItemData(const Entity& warehouse) {
    List<ItemData*> items;
    for (const Entity* e : warehouse.cell().children)
        if (IsAlive(e) && e->hasProduct() && e->product().dataType == DataTypes::Item)
            items.push_back(&Data::itemData.Get(e->product().dataId));
    return items;
}

// ---- The number of items in each town

void ItemSystem::OnTownCreate(Entity* town) {
    townItemStockTable_[town->town().id] = CreateStockTable(*town);
}

// Each item of towns gets an entry, even with 0 pieces. An item that was used up also keeps its
// entry with 0, so the comparison in OnBeforeSerialize finds equal keys.
ItemSystem::StockTable ItemSystem::CreateStockTable(const Entity& town) const {
    StockTable table;
    for (const ItemData& item : Data::itemData)
        if (IsOfTowns(item)) table[item.id] = 0;
    for (Entity* store : world_.system<WarehouseSystem>().Warehouses(&town, Param::Item))
        for (const ItemData* item : EnumerateItemData(*store)) table[item->id]++;
    return table;
}

// A town without a table is passed over; OnTownCreate will count its warehouses in full. The
// number does not fall below 0: a stock of 1 changed by −3 becomes 0.
void ItemSystem::ChangeStockInTable(const Entity* town, const ItemData& item, int num) {
    if (!IsAlive(town)) return;
    auto table = townItemStockTable_.find(town->town().id);
    if (table == townItemStockTable_.end()) return;
    int& stock = table->second[item.id];
    stock = std::max(stock + num, 0);
}

void ItemSystem::OnAddedItemToWarehouse(Entity* warehouse, const ItemData* item) {
    if (!TownOf(*warehouse)) return;
    ChangeStockInTable(TownOf(*warehouse), *item, 1);
    // `item` is const here, so the changeable record is fetched by its id to mark it as found.
    if (item->isUnfound()) Data::itemData.Get(item->id).Find(true);
}

// Items that nobody has carried out before are destroyed with the warehouse.
void ItemSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* e : chips) {
        if (!IsAlive(e) || !e->hasMapChip() ||
            e->mapChip().GetData().category != MapChipData::CATEGORY_WAREHOUSE)
            continue;
        // Goes through the counting overload, so the table of the town falls with each piece. For
        // this the facility must still know its town.
        while (Entity* item = PopItemFromWarehouse(
                   *e, [](const ItemData&) { return true; }, 1))
            item->Destroy();
    }
}

}  // namespace game
