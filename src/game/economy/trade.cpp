/*
 * Carries out exchanges between a town and a shop, whatever is being paid or bought. Trade
 * compares GetHeld with the price and asks GetRoom about the goods, and only then lets Take and
 * Store change anything. These helpers split things by kind: coins, other items, and things that
 * keep a stock of their own through IStock. GetRoom also answers whether a cart can unload and
 * whether the player must choose a town.
 */
#include "game/economy/trade.h"

#include <algorithm>
#include <climits>

#include "base/deref.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/world.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"
#include "language/language.h"

namespace game {

int GetPriceToExchangeForGoldCoin(const ItemData& coin) {
    // Compares addresses, so the argument must be the shared data record itself; a copy of it
    // would give −1.
    if (&coin == ItemData::SilverCoinItem())
        return ItemData::ExchangeSilverCoin(ItemData::Gold, 1, true);
    if (&coin == ItemData::CopperCoinItem())
        return ItemData::ExchangeCopperCoin(ItemData::Gold, 1, true);
    return -1;
}

}  // namespace game

namespace game::AppData {
namespace {

IStock& StockOf(BaseData& what) { return Deref(dynamic_cast<IStock*>(&what)); }

std::string NoRoomFor(const Entity* town, const BaseData& what) {
    auto* item = dynamic_cast<const ItemData*>(&what);
    if (!item || item->category == ItemData::CATEGORY_GLOBAL_ITEM)
        return Language::LT("これ以上は持てません。");
    switch (item->type) {
        case ItemData::TYPE_COIN_GOLD:
            return Language::LT("金貨箱に空きがありません。");
        case ItemData::TYPE_COIN_COPPER:
            return Language::LT("街に銅貨箱がありません");
        default: {
            // Without a town the list stays empty. With fewer than two towns the text speaks of
            // the warehouse alone, and the words about all towns appear only if none of several
            // has room.
            Entities towns = town ? town->world().system<TownSystem>().towns() : Entities();
            bool elsewhere = std::ranges::any_of(
                towns, [&](const Entity* other) { return GetRoom(other, what) > 0; });
            return Language::LT(elsewhere || towns.size() < 2
                                    ? "倉庫の空きがないため追加できませんでした。"
                                    : "どの街の倉庫にも、空きがありません。");
        }
    }
}

std::string ShortOf(const BaseData& what) {
    // An item with an icon is shown as a picture; all else is named in words, and that cast throws
    // if the thing has no IName.
    auto* item = dynamic_cast<const ItemData*>(&what);
    std::string_view tag = item ? item->GetIconTag() : "";
    return Language::LT("<0><br>が足りません",
                        tag.empty() ? Language::LT(dynamic_cast<const IName&>(what).name)
                                    : fmt::format("<pic={}>", tag));
}

void Store(Entity* town, const Goods& goods) {
    // Comes before the stock changes, so a thing gained for the first time is already found when
    // its number goes up.
    if (goods.what->isUnfound()) goods.what->Find(true);
    if (auto* item = dynamic_cast<ItemData*>(goods.what))
        AddItem(town, *item, goods.num);
    else
        StockOf(*goods.what).AddStock(goods.num);
}

void Take(Entity* town, const Goods& price) {
    // Does not check the amount. Trade has compared it with GetHeld, which makes the same split
    // into three kinds.
    auto* item = dynamic_cast<ItemData*>(price.what);
    if (!item)
        StockOf(*price.what).SubStock(price.num);
    else if (item->IsCoinItem())
        SubCoinDeposit(town, *item, price.num);
    else
        SubItem(town, *item, price.num);
}

}  // namespace

int GetHeld(const Entity* town, const BaseData& what) {
    auto* item = dynamic_cast<const ItemData*>(&what);
    // The town matters only for coins and items; any other stock is counted once for the whole
    // realm.
    if (!item) return dynamic_cast<const IStock&>(what).stock();
    return item->IsCoinItem() ? GetCoinDeposit(town, *item) : GetItemStock(town, *item);
}

bool HasRoomForCargo(const Entity* town, int type, int option) {
    auto coin = ItemData::ParamIdToCoinType(type);
    // For coins the kind decides and `option` is ignored; for goods `option` is the flag to check.
    // One matching item with room is enough.
    if (!coin && type != Param::Item) return GetPoint(type, town) < GetMaxPoint(type, town);
    return Data::itemData.First([&](const ItemData& item) {
        bool fits = coin ? ItemData::ItemDataToCoinType(item) == coin : item.Check(option);
        return fits && GetRoom(town, item) > 0;
    });
}

int GetRoom(const Entity* town, const BaseData& what) {
    auto* item = dynamic_cast<const ItemData*>(&what);
    if (item && (item->IsCoinItem() || item->category == ItemData::CATEGORY_ITEM)) {
        if (!town) return 0;
        World& world = town->world();
        if (item->IsCoinItem()) {
            // One box of the right kind counts as endless room, so INT_MAX is only good for
            // comparing: adding to it would overflow.
            auto boxes = world.system<CoinSystem>().SearchCoinBoxes(
                town, *ItemData::ItemDataToCoinType(*item));
            return boxes.empty() ? 0 : INT_MAX;
        }
        // Goods share one space: with a capacity of 50 and 48 pieces of any goods inside, the
        // answer is 2 for each item. It can be negative if the capacity falls below the stock, so
        // callers must compare and not test for zero.
        auto& stores = world.system<WarehouseSystem>();
        return stores.TotalCapacityOfWarehouse(town, Param::Item) -
               stores.TotalStockInWarehouse(town, Param::Item);
    }
    // There is no sense in getting more of a building that can already be placed without limit.
    if (auto* chip = dynamic_cast<const MapChipData*>(&what);
        chip && chip->facilityData().infiniteStock())
        return 0;
    auto& stock = dynamic_cast<const IStock&>(what);
    return stock.maxStock() - stock.stock();
}

bool IsTownToChoose(World& world, const ItemData& item) {
    auto& towns = world.system<TownSystem>().towns();
    // The comparison below uses IsCoinItem as 0 or 1. If one of three towns has room, goods give 1
    // > 0 and the player chooses, but coins give 1 > 1 and there is nothing to choose.
    auto fit =
        std::ranges::count_if(towns, [&](const Entity* town) { return GetRoom(town, item) > 0; });
    // Goods for a town that is full can arrive later by post, but coins need a box.
    return item.IsRequiredSelectTownWhenGet() && towns.size() > 1 && fit > item.IsCoinItem();
}

std::string Trade(Entity* town, const Goods& price, const Goods& goods) {
    // Both checks stand before the first change, so a refusal costs nothing. Room is measured
    // before the price is taken, so space that the payment would free does not count. An empty
    // result means success.
    if (price.what && GetHeld(town, *price.what) < price.num) return ShortOf(*price.what);
    if (goods.what && GetRoom(town, *goods.what) < 1) return NoRoomFor(town, *goods.what);
    if (price.what) Take(town, price);
    if (goods.what) Store(town, goods);
    return "";
}

}  // namespace game::AppData
