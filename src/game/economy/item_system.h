#pragma once
#include <functional>
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct ItemData;

// Items are stored in warehouses or coin boxes of a town, with the diamonds, or by the realm. This
// system counts the items of each town, so that other code does not have to search the warehouses.
class ItemSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using Fits = std::function<bool(const ItemData&)>;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnBeforeSerialize() override;

    int AddItem(Entity* town, ItemData& item, int num);   // returns what did not fit
    bool SubItem(Entity* town, ItemData& item, int num);  // all or nothing
    int GetItemStock(const Entity* town, const ItemData& item) const;
    bool CheckItem(const Entity* town, const ItemData& item, int num) const {
        return num < 1 || GetItemStock(town, item) >= num;
    }
    bool HasItem(const Entity* town, const ItemData& item) const {
        return GetItemStock(town, item) > 0;
    }

    // Takes up to `num` pieces from one warehouse, as one pile. Null: it had none.
    Entity* PopItemFromWarehouse(Entity& warehouse, const ItemData& item, int num);
    Entity* PopItemFromWarehouse(Entity& warehouse, const Fits& fits, int num);
    // Calls `take` for one pile after the other until none is left.
    void PopAllItemFromWarehouse(Entity& warehouse, const ItemData& item,
                                 const std::function<void(Entity&)>& take);
    static List<ItemData*> EnumerateItemData(const Entity& warehouse);  // one for each piece

  private:
    using StockTable = std::map<int, int>;  // id of the item → number

    int AddItemToWarehouse(Entity* town, ItemData& item, int num);
    bool SubItemFromWarehouse(Entity* town, const ItemData& item, int num);
    bool PushItemToWarehouse(Entity& warehouse, const ItemData& item);
    StockTable CreateStockTable(const Entity& town) const;
    void ChangeStockInTable(const Entity* town, const ItemData& item, int num);
    void OnAddedItemToWarehouse(Entity* warehouse, const ItemData* item);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnTownCreate(Entity* town);

    std::map<int, StockTable> townItemStockTable_;  // by id of the town
};

}  // namespace game
