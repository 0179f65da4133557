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

// The stores of the towns. Some hold an amount, as the parameter of their material; others hold the
// things themselves, as children that lie on them in layers of four.
class WarehouseSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using Fits = std::function<bool(const ItemData&)>;

    void Init(World& world) override;
    void OnEnabled() override;
    void DrawDynamic(Graphics& g) override;
    void OnBeforeSerialize() override;

    static bool IsWarehouse(const Entity& e);  // town halls are, too
    static WarehouseData* GetWarehouseData(const Entity& warehouse);

    // Each answers what did not fit.
    static int AddMaterialToWarehouse(Entity& warehouse, int paramId, int num);
    static int DropMaterialToWarehouse(Entity& warehouse, int paramId, Entity& gatherable);
    static bool PushGatherableToWarehouse(Entity& warehouse,
                                          Entity& gatherable);  // one, or refused

    // What is taken lies free in the world; null: there was nothing.
    static Entity* PickupMaterialFromWarehouse(Entity& warehouse, int paramId, int num);
    static Entity* PopItemFromWarehouse(Entity& warehouse, int num, const Fits& fits);
    static Entity* PopEggFromWarehouse(Entity& warehouse, Entity* egg = nullptr);  // null: the last

    static int CountItemInWarehouse(const Entity& warehouse, const ItemData& item);
    static void UpdateWarehouseMaterialSebLayer(Entity& warehouse);  // how full it looks

    // The stores of a town for a Param from Grass to Egg, in the order of their building.
    const Entities& Warehouses(const Entity* town, int paramId) const;
    // A store is looked at when a loop reaches it, so whoever fills them one by one sees each as it
    // is by then.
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
    // One of them by lot.
    Entity* ChooseRandomlyWarehouseHasStock(const Entity* town, int paramId) const;
    std::optional<Location> ChooseRandomlyWarehousePositionHasStock(const Entity* town,
                                                                    int paramId) const;
    std::optional<Location> SearchEmptyWarehousePosition(const Entity* town, int paramId) const;

    bool IsItemWarehousesFull(const Entity* town) const;
    int TotalCapacityOfWarehouse(const Entity* town, int paramId) const;
    int TotalStockInWarehouse(const Entity* town, int paramId) const;
    Entities EnumerateWarehouses() const;  // of all towns; whatever keeps two things comes twice
    Entities GetAllWarehouses() const;     // of any town or none

    // Whether stored goods are drawn, as the player has chosen.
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
