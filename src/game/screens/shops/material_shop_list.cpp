/*
 * Sells packs of material for one of three kinds of coin, paid by the current town. Refresh
 * gathers the offers that are on sale, and OnSelect trades the coins for the pack, counts the
 * purchase and rebuilds the list, because an offer may then have reached its limit. IsOnSale
 * decides both what this screen lists and what MaterialShopWith accepts when it looks for an
 * explored shop on the map. CreateMaterialBuy makes the receipt that follows a purchase.
 */
#include <algorithm>
#include <array>

#include "game/common/colors.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_shop_data.h"
#include "game/economy/trade.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/game_save.h"
#include "game/progress/terms.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/material_shop.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The limit is tested first, so a used-up offer is off sale whatever its term says.
bool IsOnSale(const MaterialShopData& offer) {
    return !offer.IsBuyLimit() && AppData::CheckTerm(offer.saleTerm, true);
}

// Sells packs of building material for the stores of the current town. Each purchase raises the
// price.
class MaterialShopList final : public SubForm {
  public:
    MaterialShopList() : SubForm({.type = TYPE_MATERIAL_SHOP_LIST, .window = WINDOW_FULL}) {}

  private:
    enum Button { PREVIOUS_COIN, NEXT_COIN };

    // coinType_ is used directly as an index, so it has to stay between 0 and 2, and the coin
    // items must be in the order of these types.
    ItemData& Coin() const { return *ItemData::EnumerateCoinItem()[coinType_]; }

    void OnInit() override { Refresh(); }
    void OnTown() override { Refresh(); }
    void Refresh() {
        offers_.clear();
        for (MaterialShopData& offer : Data::materialShopData)
            if (IsOnSale(offer)) offers_.push_back(&offer);
        list_.SetCount(int(offers_.size()));
        list_.Deselect();
    }
    void OnButton(int button) override {
        // Adding 2 modulo 3 is one step down without a negative value: NEXT_COIN goes 0, 2, 1, 0,
        // while PREVIOUS_COIN goes 0, 1, 2, 0. Refresh then also drops the choice, which was made
        // at a price in the former coin.
        coinType_ = (coinType_ + (button == NEXT_COIN ? 2 : 1)) % 3;
        Refresh();
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        MaterialShopData& offer = *offers_[*index];
        ItemData& item = Data::itemData.Get(offer.saleItemId);
        // This is the amount that the receipt names: a pack of 10 with room for 4 gives 4. It has
        // to be worked out before the trade, which itself changes the room that is left.
        int stored = std::min(offer.saleAmount, AppData::GetRoom(town(), item));
        std::string refusal =
            AppData::Trade(town(), {&Coin(), offer.GetPrice(coinType_)}, {&item, offer.saleAmount});
        // A refused trade ends here, before the purchase is counted, so it does not affect the
        // price.
        if (!refusal.empty()) return Notice(refusal);
        // Counting comes after the trade, because GetPrice would otherwise already charge the
        // raised price for this pack.
        offer.AddPurchaseCount();
        AppData::ReserveAutoSave();
        Push(CreateMaterialBuy(offer.saleItemId, stored));
        Refresh();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawPurse(g, "素材ショップ", Coin());
        // The last enum value given to each arrow is the button number that OnButton receives.
        DrawArrow(g, 131, 62, false, PREVIOUS_COIN, loopCounter_);
        DrawArrow(g, 227, 62, true, NEXT_COIN, loopCounter_);
        if (offers_.empty())
            g.DrawString("現在、販売品はありません。", 120, 114, Graphics::ANCHOR_CENTER,
                         AppData::ColorBrown);
        list_.Draw(g, 9, 79, [&](int i, int x, int y) { DrawOffer(g, *offers_[i], x, y); });
        DrawAssistPopup(g, loopCounter_,
                        Language::LT("<0>のある街を選んでから<br><1>を選んでください。", "倉庫",
                                     "購入する素材"));
    }
    void DrawOffer(Graphics& g, const MaterialShopData& offer, int x, int y) {
        const ItemData& item = Data::itemData.Get(offer.saleItemId);
        int price = offer.GetPrice(coinType_);
        ShopRow row{.drawGoods = [&](Graphics& cell, int cx,
                                     int cy) { DrawGoodsIcon(cell, cx, cy, item, 200); },
                    .name = Language::LT(offer.name),
                    .note = Language::LT("残り<0>", offer.RestBuyCount()),
                    .owned = AppData::GetHeld(town(), item),
                    .width = 218};
        // The flag tells whether the current town holds enough of the selected coin, so it changes
        // with both the town and the coin.
        row.prices.push_back(
            {[this](Graphics& cell, int cx, int cy) { DrawCoin(cell, cx, cy, coinType_); }, price,
             AppData::GetHeld(town(), Coin()) >= price});
        DrawShopRow(g, x, y, row);
    }

    int coinType_ = ItemData::Copper;
    // Points into Data::materialShopData; the position in this vector is the row in the list.
    std::vector<MaterialShopData*> offers_;
    TownHeader header_{*this, {.byKeys = true}};
    ScreenList list_{*this, {.cellW = 218, .cellH = 48, .gapY = 2, .asksTwice = true}};
};

}  // namespace

// First looks for an offer of the item that is on sale, and searches the map only if there is one.
// Of several explored shops, the first in the order of the facility subset is returned.
Entity* MaterialShopWith(World& world, int itemId) {
    auto sells = [=](const MaterialShopData& offer) {
        return offer.saleItemId == itemId && IsOnSale(offer);
    };
    if (!Data::materialShopData.First(sells)) return nullptr;
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.mapChip().GetData().IsMaterialShop() &&
            world.system<AreaSystem>().GetAreaState(e.cell().xi, e.cell().yi) ==
                AreaData::STATE_EXPLORED)
            return &e;
    return nullptr;
}

SubFormRef CreateMaterialShopList() { return std::make_shared<MaterialShopList>(); }

// For a ticket the text always speaks of one piece and gives the total from stock(), so num is
// ignored and the call belongs after the ticket has been added. For other items num is the amount
// shown as stored.
SubFormRef CreateMaterialBuy(int itemId, int num) {
    const ItemData& item = Data::itemData.Get(itemId);
    return CreateReceipt(
        item, item.IsTicket()
                  ? Language::LT("<0>を1つ入手<br>計<1>個になった", item.name, item.stock())
                  : Language::LT("アイテム倉庫に<br><0>を<1>個しまった", item.name, num));
}

}  // namespace game
