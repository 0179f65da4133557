/*
 * Moves the coins of towns into coin boxes and keeps the amounts as parameters of the box
 * entities. Once a second Update throws coins from streets and stores at a box; they fly as
 * projectiles, and OnProjectileImpact turns them into a deposit when they land. The methods for a
 * whole town pay in and out directly, without a flight. All of this rests on boxes_, which Init
 * builds and which the map events and Update keep current.
 */
#include "game/town/coin_system.h"

#include <algorithm>

#include "base/deref.h"
#include "base/list_util.h"
#include "base/random.h"
#include "game/ai/route.h"
#include "game/common/time_units.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/item_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/progress/mission_system.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The parameter ids of the coins must follow GoldCoin in the order of CoinType: the type with the
// value 2 has the id GoldCoin + 2.
int ParamIdOf(ItemData::CoinType type) { return Param::GoldCoin + int(type); }

bool IsCoinBox(const Entity& e) {
    return e.hasMapChip() && e.hasFacility() &&
           e.mapChip().GetData().category == MapChipData::CATEGORY_COIN_BOX;
}

bool Fits(const Entity& box, const ItemData& coin) {
    auto type = ItemData::ItemDataToCoinType(coin);
    return type && CoinSystem::GetCoinParamId(box.mapChip().GetData()) == ParamIdOf(*type);
}

Vector3 PlaceOf(const Entity& e) {
    const PositionComponent& p = e.position();
    return {p.x, p.y, p.z};
}

// Flying coins are no longer gatherable, so nobody else can take them.
void ThrowInto(const Entity& box, Entity& coins) {
    coins.RemoveGatherable();
    coins.RemoveInvisible();
    FireProjectile(coins, {.start = PlaceOf(coins), .end = PlaceOf(box)});
}

}  // namespace

void CoinSystem::Init(World& world) {
    boxes_.clear();
    missingBoxes_.clear();
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Facility)))
        if (IsCoinBox(e)) boxes_.push_back(&e);
    world.AddEventHandler<&CoinSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&CoinSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&CoinSystem::OnProjectileImpact>(EventType::ProjectileImpact, this);
}

void CoinSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips)
        if (IsAlive(e) && IsCoinBox(*e)) AddIfNotContains(boxes_, e);
}
void CoinSystem::OnDestructMapChips(const Entities& chips, bool) {
    std::erase_if(boxes_, [&](Entity* box) { return IndexOf(chips, box) >= 0; });
}

// ---- Coins that fly into boxes

void CoinSystem::Update(int) {
    constexpr int kSecond = Lib::SecToFrame(1);
    // The counter stays below INT32_MAX, so adding 1 cannot overflow. If SecToFrame(1) is 60,
    // updates 60, 120 and 180 collect, and those between them only drop destroyed boxes.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    std::erase_if(boxes_, &IsNullOrDestroyed);
    if (loopCounter_ % kSecond != 0) return;
    CollectFromStreets();
    CollectFromStores();
}

void CoinSystem::CollectFromStreets() {
    auto& towns = world_.system<TownSystem>();
    // Coins in flight are left out, or they could be thrown again at the next pass. Busy coins
    // wait for a later one.
    for (Entity& e : world_.GetSubSet(
             Filter::And(ComponentType::Product, ComponentType::Gatherable, ComponentType::Cell)
                 .Nor(ComponentType::Projectile))) {
        const ItemData* item = e.product().itemData();
        auto type = item ? ItemData::ItemDataToCoinType(*item) : std::nullopt;
        if (!type || e.gatherable().isBusy()) continue;
        const Entity* town = towns.SearchTown(e.cell().xi, e.cell().yi);
        if (!town) continue;
        Entity* box = ChooseBox(town, *type);
        box ? ThrowInto(*box, e) : TellThatBoxIsMissing(*town, *type);
    }
}

void CoinSystem::CollectFromStores() {
    auto& warehouses = world_.system<WarehouseSystem>();
    for (const Entity* town : world_.system<TownSystem>().towns())
        for (const ItemData* coin : ItemData::EnumerateCoinItem()) {
            CoinType type = *ItemData::ItemDataToCoinType(Deref(coin));
            // The box is chosen once per town and coin, so the coins of one kind that leave the
            // stores in this pass fly to the same box.
            const Entity* box = ChooseBox(town, type);
            // Without a box the coins stay in the store. The notice comes only if the town has
            // such coins, since a town without them needs no box yet.
            if (!box) {
                if (world_.system<ItemSystem>().HasItem(town, *coin))
                    TellThatBoxIsMissing(*town, type);
                continue;
            }
            // The comparison is by address: it accepts the very object from the list of coins, not
            // an equal copy.
            auto isCoin = [coin](const ItemData& item) { return &item == coin; };
            for (Entity* store : warehouses.SearchInStockItemWarehouses(town, isCoin))
                world_.system<ItemSystem>().PopAllItemFromWarehouse(*store, *coin,
                                                                    [&](Entity& coins) {
                                                                        // The height is set before the throw, because
                                                                        // ThrowInto takes the start of the flight from the
                                                                        // position.
                                                                        coins.position().y = 0;
                                                                        ThrowInto(*box, coins);
                                                                    });
        }
}

// Coins without a box fill the goods yard or get lost. Each town says so once after the start.
void CoinSystem::TellThatBoxIsMissing(const Entity& town, CoinType type) {
    const TownComponent& data = town.town();
    // The hall is tested first, because emplace already marks the notice as given. A town without
    // a hall is therefore not marked and can still be told later.
    if (!IsAlive(data.townhall) || !missingBoxes_.emplace(&town, type).second) return;
    const MapChipData* box = Data::mapChipData.First(
        [=](const MapChipData& chip) { return GetCoinParamId(chip) == ParamIdOf(type); });
    InfoSystem::AddPopupAt(
        world_, Language::LT("<0> 硬貨をしまう<1>がありません", data.name, Deref(box).name),
        At(*data.townhall));
}

void CoinSystem::OnProjectileImpact(Entity* e) {
    if (!IsAlive(e) || !e->hasCell() || !e->hasProduct()) return;
    const ItemData* coin = e->product().itemData();
    if (!coin || !coin->IsCoinItem()) return;
    Entity* box = MapSystem::GetMapChip(world_, e->cell().xi, e->cell().yi, true);
    if (IsAlive(box) && IsCoinBox(*box)) {
        AddDeposit(*box, *coin, e->hasStock() ? e->stock().num : 1);
        const PositionComponent& p = e->position();
        world_.CreateEffect({p.x, p.y + 10, p.z}, EffectIds::KIRAKIRA);
        e->Destroy();
    } else if (!e->hasGarbage()) {
        // Coins that land where no box is, for instance because it was torn down during the
        // flight, get a fresh gatherable component in place of the one that ThrowInto removed.
        // CollectFromStreets can find them again once they are no longer projectiles.
        e->RemoveGatherable();
        e->AddGatherable({});
    }
}

// ---- The coins of a town

int CoinSystem::GetCoinParamId(const MapChipData& chip) {
    if (chip.category != MapChipData::CATEGORY_COIN_BOX) return -1;
    // In a coin box the dataId of the facility is the id of an item, so the category has to be
    // tested before this lookup.
    const ItemData* coin = Data::itemData.Find(chip.facilityData().dataId);
    auto type = coin ? ItemData::ItemDataToCoinType(*coin) : std::nullopt;
    return type ? ParamIdOf(*type) : -1;
}

Entities CoinSystem::SearchCoinBoxes(const Entity* town, CoinType type) const {
    Entities boxes;
    if (!town) return boxes;
    for (Entity* box : boxes_)
        if (game::IsAlive(box) && box->facility().belongTown == town &&
            GetCoinParamId(box->mapChip().GetData()) == ParamIdOf(type))
            boxes.push_back(box);
    return boxes;
}

Entity* CoinSystem::ChooseBox(const Entity* town, CoinType type) const {
    // The random choice spreads the deposits over the boxes of one kind.
    return Random::PickOr<Entities, Entity*>(SearchCoinBoxes(town, type), nullptr);
}

int CoinSystem::AddDepositToTown(Entity* town, const ItemData& coin, int value) {
    auto type = ItemData::ItemDataToCoinType(coin);
    Entity* box = type ? ChooseBox(town, *type) : nullptr;
    // The deposit is all or nothing: one box takes the whole value, or all of it comes back if the
    // town has no box for the coin.
    if (!box) return value;
    AddDeposit(*box, coin, value);
    return 0;
}

bool CoinSystem::SubDepositFromTown(Entity* town, const ItemData& coin, int value) {
    auto type = ItemData::ItemDataToCoinType(coin);
    // The sum is checked first, so a payment that the town cannot afford changes no box.
    if (!type || !CheckTownDeposit(town, coin, value)) return false;
    for (Entity* box : SearchCoinBoxes(town, *type)) {
        // With 30 and 50 coins in two boxes and a value of 60, the first gives 30 and the second
        // the other 30. A third box would then give 0.
        int part = std::min(GetDeposit(*box), value);
        SubDeposit(*box, coin, part);
        value -= part;
    }
    return true;
}

int CoinSystem::GetTownDeposit(const Entity* town, const ItemData& coin) const {
    auto type = ItemData::ItemDataToCoinType(coin);
    if (!type) return 0;
    int sum = 0;
    for (const Entity* box : SearchCoinBoxes(town, *type)) sum += GetDeposit(*box);
    return sum;
}

void CoinSystem::AddDeposit(Entity& box, const ItemData& coin, int value) {
    // Flights and AddDepositToTown both end here, so they count for missions in the same way. A
    // box for another coin takes nothing and adds no points.
    if (!Fits(box, coin)) return;
    MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_ITEM_GET, value, coin.id);
    Param::AddValue(&box, GetCoinParamId(box.mapChip().GetData()), value);
}
void CoinSystem::SubDeposit(Entity& box, const ItemData& coin, int value) {
    if (Fits(box, coin)) Param::SubValue(&box, GetCoinParamId(box.mapChip().GetData()), value);
}
int CoinSystem::GetDeposit(const Entity& box) {
    // A box without the parameter counts as holding 0 coins.
    return box.parameter().GetValueOrDefault(GetCoinParamId(box.mapChip().GetData()), 0);
}

void CoinSystem::DrawDynamic(Graphics& g) {
    for (const Entity* box : boxes_) {
        Pos at = AppData::ToScreenPos(box, true);
        if (AppData::IsInOffscreen(at.x - 14, at.y - 31, 48, 12) &&
            !IsBehindBuilding(world_, At(*box), {at.x + 9, at.y - 25}))
            DrawNumImage(g, GetDeposit(*box), RESCOM_SEB_NUM_S_01, at.x + 14, at.y - 21,
                         {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM});
    }
}

}  // namespace game
