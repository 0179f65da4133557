/*
 * Fills the shops and triggers deliveries from rows of the developer menu. The handlers act only
 * when the decide key is set, so they can be called again and again without effect. PrepareShops
 * changes the current town and the tables in Data directly, while the gift and the diamonds are
 * handed to MyBilling and MyTapjoy. GiftChoice and SendGift share the index of the chosen gift.
 */
#include "game/debug/shop_rows.h"

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/progress/my_billing.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/shops/tapjoy_form.h"
#include "game/town/town_system.h"

namespace game {
namespace {

constexpr std::string_view kGifts[] = {"item20_3", "dia_50",         "treasure4_1",
                                       "job7_2",   "PlayTimeAdd_30", "2\tにしんはいかが?"};
// Outlives the menu, so the choice is still there when it is opened again. It must stay a valid
// index of kGifts.
int gift = 0;

// On the first free cell near the town hall
void PlaceNearHall(World& world, const Entity& town, const MapChipData& chip) {
    constexpr int kReach = 12;
    const CellComponent& hall = town.town().townhall->cell();
    // Starts with a 4 by 4 rectangle from two cells before the hall and grows up to reach 11. If
    // no cell takes the chip, it is left out silently.
    for (int reach = 2; reach < kReach; reach++)
        for (Location cell :
             CellUtil::GetRect(hall.xi - reach, hall.yi - reach, 2 * reach, 2 * reach, false))
            if (ChipPlaceSystem::PlaceChip(world, {.xi = cell.x, .yi = cell.y, .chip = &chip}))
                return;
}

template <class Record>
void CraftAll(Table<Record>& table, int stock) {
    for (Record& record : table) {
        if (!record.IsCraftable()) continue;
        if (record.isUnfound()) record.Find(true);
        record.AddCraftCount(1);
        // With a stock of 0 the goods become known but their stock stays as it is. Each further
        // run adds to the counts again.
        if (stock > 0) record.AddStock(stock);
    }
}

}  // namespace

void PrepareShops(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    Entity* town = menu.Sys<TownSystem>().currentTown();
    if (!town) return menu.Message("ﾀｳﾝﾎｰﾙなし");
    for (const MapChipData& chip : Data::mapChipData)
        if (chip.category == MapChipData::CATEGORY_COIN_BOX)
            PlaceNearHall(menu.world(), *town, chip);
    // Indexed by the coin type, so the order must match the values in ItemData.
    constexpr int kCoins[] = {3, 80, 2500};  // gold, silver, copper
    for (int type : {ItemData::Gold, ItemData::Silver, ItemData::Copper})
        AppData::AddCoinDeposit(town, Deref(ItemData::EnumerateCoinItem()[type]), kCoins[type]);
    AppData::AddCoin(6000);
    CraftAll(Data::itemData, 0);
    CraftAll(Data::equipData, 5);
    CraftAll(Data::mapChipData, 0);
    CraftAll(Data::skillData, 0);
    menu.Message("お店の棚がいっぱいになりました。");
}

std::string GiftChoice(DebugForm&) { return fmt::format("← {} →", kGifts[gift]); }

void SendGift(DebugForm& menu, const Keys& keys) {
    // Comes before the check for decide, because the choice also changes without it.
    gift = Cycle(gift, int(std::size(kGifts)), keys);
    if (!keys.decide) return;
    MyBilling::GetInstance().AddGift(kGifts[gift]);
    menu.Message("船に乗せました。");
}

void EarnDiamonds(DebugForm& menu, const Keys& keys) {
    constexpr int kOffer = 25;
    if (!keys.decide) return;
    MyTapjoy::GetInstance().AddBalance(kOffer);
    menu.Message("島に戻ると届きます。");
}

void TellSale(DebugForm&, const Keys& keys) {
    if (keys.decide) TapjoyForm::ShowCurrencySale("currencysale_x2");
}

}  // namespace game
