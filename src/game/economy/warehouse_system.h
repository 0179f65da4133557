#pragma once
#include <array>
#include <functional>
#include <map>
#include <optional>
#include <ranges>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct BelongToTownEventArgs;
struct ItemData;
struct WarehouseData;

// The stores of the towns. Some store an amount, as a parameter of their material. Others store the
// things themselves as children, which lie on them in layers of four.
class WarehouseSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using Fits = std::function<bool(const ItemData&)>;

    void Init(World& world) override;
    void OnEnabled() override;
    void DrawDynamic(Graphics& g) override;  // called by StockSystem, so that boards cover it
    bool NeedsDrawDynamic() override { return false; }
    void OnBeforeSerialize() override;

    static bool IsWarehouse(const Entity& e);  // includes town halls
    static WarehouseData* GetWarehouseData(const Entity& warehouse);

    // These return what did not fit.
    static int AddMaterialToWarehouse(Entity& warehouse, int paramId, int num);
    static int DropMaterialToWarehouse(Entity& warehouse, int paramId, Entity& gatherable);
    static bool PushGatherableToWarehouse(Entity& warehouse,
                                          Entity& gatherable);  // true: it was taken in

    // The things that were taken, as free entities. Null: there was nothing.
    static Entity* PickupMaterialFromWarehouse(Entity& warehouse, int paramId, int num);
    static Entity* PopItemFromWarehouse(Entity& warehouse, int num, const Fits& fits);
    static Entity* PopEggFromWarehouse(Entity& warehouse, Entity* egg = nullptr);  // null: the last

    static int CountItemInWarehouse(const Entity& warehouse, const ItemData& item);
    static void UpdateWarehouseMaterialSebLayer(Entity& warehouse);  // shows how full it is

    // The stores of a town for one Param from Grass to Egg, oldest first.
    const Entities& Warehouses(const Entity* town, int paramId) const;
    // These check each store only when the loop reaches it. So a caller who fills the stores one by
    // one sees the changes that he has made so far.
    auto SearchEmptyWarehouses(const Entity* town, int paramId) const {
        return Warehouses(town, paramId) |
               std::views::filter([=](Entity* store) { return HasRoom(*store, paramId); });
    }
    auto SearchWarehousesHasStock(const Entity* town, int paramId) const {
        return Warehouses(town, paramId) |
               std::views::filter([=](Entity* store) { return HasStock(*store, paramId); });
    }
    auto SearchInStockItemWarehouses(const Entity* town, Fits fits) const {
        return Warehouses(town, kItems) |
               std::views::filter(
                   [fits = std::move(fits)](Entity* store) { return HoldsItem(*store, fits); });
    }
    // A random one of them.
    Entity* ChooseRandomlyWarehouseHasStock(const Entity* town, int paramId) const;
    std::optional<Location> ChooseRandomlyWarehousePositionHasStock(const Entity* town,
                                                                    int paramId) const;
    std::optional<Location> SearchEmptyWarehousePosition(const Entity* town, int paramId) const;

    bool IsItemWarehousesFull(const Entity* town) const;
    int TotalCapacityOfWarehouse(const Entity* town, int paramId) const;
    int TotalStockInWarehouse(const Entity* town, int paramId) const;
    Entities EnumerateWarehouses() const;  // of all towns; stores for two materials appear twice
    Entities GetAllWarehouses() const;     // also those without a town

    // A setting of the player hides or shows stored goods.
    void AddInvisibleToAllItems();
    void RemoveInvisibleFromAllItems();

  private:
    static constexpr int kFirst = 1, kItems = 8, kEnd = 10;  // Param::Grass, Item, Egg + 1
    using WarehouseTable = std::array<Entities, kEnd>;

    static bool HasRoom(const Entity& warehouse, int paramId);
    static bool HasStock(const Entity& warehouse, int paramId);
    static bool HoldsItem(const Entity& warehouse, const Fits& fits);

    void FindWarehouses();
    void OnTownCreate(Entity* town);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnBelongToTown(const BelongToTownEventArgs& args);
    void AddWarehouseToSet(Entity& warehouse);
    void RemoveWarehouseFromSet(Entity& warehouse);
    void PopAndDropGatherableFromWarehouse(Entity& warehouse);

    std::map<int, WarehouseTable> townWarehouseTable_;  // by id of the town
};

}  // namespace game
