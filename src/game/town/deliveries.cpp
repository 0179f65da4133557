/*
 * Handles what reaches a town, in two event handlers of TownSystem. OnDropoff looks up the
 * building on the cell of the thing and lets its category decide: stores fill up, the town hall
 * adds material to the parameters of the town, and the collector hall raises the stock in the data
 * of a monster or piece. OnProjectileImpact credits thrown experience and piles up goods that
 * land. Some helpers destroy the entity, so the handlers do not touch it after those calls.
 */
#include "game/ai/treasure.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/material_system.h"
#include "game/economy/stock_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/progress/mission_system.h"
#include "game/town/town_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "language/language.h"

// Things that people bring to a town, or that fall or fly there.
namespace game {
namespace {

using Chip = MapChipData;

Entity* BuildingUnder(const Entity& thing) {
    const CellComponent& cell = thing.cell();
    Entity* building = MapSystem::GetMapChip(thing.world(), cell.xi, cell.yi, true);
    return IsAlive(building) && building->hasMapChip() ? building : nullptr;
}
int CategoryOf(const Entity* building) {
    // The value −1 stands for no building, so callers need no null check before they compare
    // categories.
    return building ? building->mapChip().GetData().category : -1;
}
int CountOf(const Entity& thing) { return thing.hasStock() ? thing.stock().num : 1; }

// A full chest yard that nobody empties looks like any other one.
void TellIfChestsWait(const Entity& yard) {
    const Entity* town = yard.facility().belongTown;
    const auto& stores = yard.world().system<WarehouseSystem>();
    // An empty result of the search means that no store of the town has room for more chests. As
    // long as one has, the popup is left out.
    if (!IsAlive(town) || !std::ranges::empty(stores.SearchEmptyWarehouses(town, Param::Treasure)))
        return;
    // WhyChestsWait gives null if there is no reason to tell, and then no popup appears.
    if (const char* why = WhyChestsWait(*town))
        InfoSystem::AddPopupAt(yard.world(), Language::LT(why, town->town().name), At(yard));
}

// More things of this kind would lie beside the stores and be lost.
void TellIfFull(const Entity& store, int kind, const char* text) {
    const Entity* town = store.facility().belongTown;
    const auto& stores = store.world().system<WarehouseSystem>();
    if (IsAlive(town) && std::ranges::empty(stores.SearchEmptyWarehouses(town, kind)))
        InfoSystem::AddPopupAt(store.world(), Language::LT(text, town->town().name), At(store));
}

void Store(Entity& thing, Entity& warehouse) {
    // The kind, the number and the ids are read before the drop, and nothing after it touches the
    // thing, so it does not matter here what the drop leaves of it.
    int kind = MaterialSystem::GetParamId(thing), num = CountOf(thing);
    if (kind == -1) return;
    int material = thing.hasMaterial() ? thing.material().dataId : -1;
    constexpr int kNoItem = -1;  // furniture and equipment, which have ids of their own
    bool isProduct = thing.hasProduct();
    const ItemData* item = isProduct ? thing.product().itemData() : nullptr;
    // The drop returns what found no room. Of 20 pieces with a rest of 5, stored is 15, and only
    // these count for missions.
    int stored = num - WarehouseSystem::DropMaterialToWarehouse(warehouse, kind, thing);
    if (material != -1)
        MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_MATERIAL_GET, stored, material);
    else if (isProduct)
        MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_ITEM_GET, stored,
                                        item ? item->id : kNoItem);
    // A delivery that was refused whole gives no popup. The popup comes with a delivery that still
    // found room, so people who come to a full store do not repeat it.
    if (stored < 1) return;
    if (kind == Param::Item) TellIfFull(warehouse, kind, "<0> アイテム倉庫が満杯です");
    if (kind == Param::Egg) TellIfFull(warehouse, kind, "<0> タマゴの巣箱が満杯です");
    if (kind == Param::Treasure) TellIfChestsWait(warehouse);
}

void GiveToTown(Entity& pile, Entity& town) {
    int num = CountOf(pile);
    // AddIfContainsId returns the part that the town did not take: with 30 brought and a rest of
    // 10, missions count 20. The pile is destroyed in either case.
    int rest = town.parameter().AddIfContainsId(MaterialSystem::GetParamId(pile), num);
    MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_MATERIAL_GET, num - rest,
                                    pile.material().dataId);
    pile.Destroy();
}

void Exhibit(Entity& thing) {
    if (thing.hasMonster()) {
        thing.monster().data().AddStock(CountOf(thing));
        // The monster gets a garbage component and is not destroyed here, unlike the pieces below.
        thing.AddGarbage({1});
    } else if (thing.hasProduct()) {
        auto* piece = thing.product().GetData<CollectionData>();
        if (!piece) return;
        piece->AddStock(CountOf(thing));
        thing.Destroy();
    }
}

void Twinkle(const Entity& e) {
    const PositionComponent& p = e.position();
    e.world().CreateEffect({p.x, p.y + 10, p.z}, EffectIds::KIRAKIRA);
}

// Goods of one kind on one cell become one pile. On a shelf they belong to the shelf.
void LandGoods(Entity& goods) {
    const ProductComponent& product = goods.product();
    // Coins are left to CoinSystem, which handles the same event and deposits them or makes them
    // gatherable again.
    if (const ItemData* item = product.itemData(); item && item->IsCoinItem()) return;
    const CellComponent& cell = goods.cell();
    for (Entity* other :
         goods.world().system<CellCullingSystem>().GetCellEntities(cell.xi, cell.yi)) {
        if (other == &goods || !IsAlive(other) || !other->hasProduct() || !other->hasStock())
            continue;
        if (other->product().dataType == product.dataType &&
            other->product().dataId == product.dataId && StockSystem::PushStock(goods, other))
            return;
        break;
    }
    // Goods that joined a pile have returned above, so only goods that keep an entity of their own
    // become a child of the shelf.
    Entity* shelf = BuildingUnder(goods);
    if (CategoryOf(shelf) == Chip::CATEGORY_STORE_SHELF) CellSystem::AddChild(shelf, &goods);
}

}  // namespace

void TownSystem::OnDropoff(Entity* thing) {
    if (!IsAlive(thing) || !thing->hasCell()) return;
    Entity* building = BuildingUnder(*thing);
    switch (CategoryOf(building)) {
        case Chip::CATEGORY_WAREHOUSE:
            return Store(*thing, *building);
        case Chip::CATEGORY_MATERIAL_PLACE:  // it takes one kind, and people may bring another
            // Unlike Store, this branch adds no mission points and shows no popup.
            if (thing->hasMaterial())
                WarehouseSystem::DropMaterialToWarehouse(
                    *building, MaterialSystem::GetParamId(*thing), *thing);
            return;
        case Chip::CATEGORY_TOWN_HALL:
        case Chip::CATEGORY_TOWNHALL_BOUNDARY: {
            // The cell decides which town gets the material, whoever brought it.
            Entity* town = SearchTown(thing->cell().xi, thing->cell().yi);
            if (thing->hasMaterial() && town) GiveToTown(*thing, *town);
            return;
        }
        case Chip::CATEGORY_COLLECTOR_HALL:
            return Exhibit(*thing);
    }
}

void TownSystem::OnProjectileImpact(Entity* e) {
    if (!IsAlive(e)) return;
    if (e->hasEffect() && e->hasSeb() && e->seb().id == RESEFFECT_SEB_TOWN_EXP) {
        // The experience goes to the town where the thrower is a resident, not to the town where
        // it lands. If the thrower or that town is gone by then, nobody gets it.
        Entity* thrower = e->hasProjectile() ? e->projectile().parent : nullptr;
        const ResidentComponent* resident = IsAlive(thrower) ? thrower->findResident() : nullptr;
        if (!resident || !IsAlive(resident->town)) return;
        resident->town->parameter()[Param::Rank].ChargeExpBuf(e->effect().value1);
        world_.Send(EventType::GetExp, resident->town, Param::Rank);
        Twinkle(*e);
    } else if (e->hasProduct() && e->hasStock()) {
        LandGoods(*e);
    } else if (e->hasTreasure()) {
        Twinkle(*e);
    }
}

}  // namespace game
