/*
 * Sells single gold coins for copper or silver, with one list row for each way to pay. The table
 * offers_ drives the screen: OnInit shows as many rows as it has entries, and the index from list_
 * picks the entry both for drawing and for buying. A purchase checks the coins held, lets
 * AppData::Trade make the exchange, and reserves an autosave and pushes a receipt if the trade was
 * not refused.
 */
#include <array>

#include "game/common/currency.h"
#include "game/data/item_data.h"
#include "game/economy/costs.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "language/language.h"

namespace game {
namespace {

// Exchanges many copper or silver coins from the boxes of the current town for one gold coin.
class CoinTradeShop final : public SubForm {
  public:
    CoinTradeShop()
        : SubForm({.type = TYPE_COIN_TRADE_SHOP, .offsetY = 13, .window = WINDOW_FULL}) {}

  private:
    static constexpr int GOLD_COIN_EXCHANGE_UNIT = 1;
    struct Offer {
        ItemData::CoinType coin;
        int currency;
        std::string_view picture;
        int price;
    };
    // The position in this array is the row number in list_, so its order is the order on the
    // screen. The prices are worked out once, when the screen is created, and stay fixed while it
    // is open.
    const std::array<Offer, 2> offers_ = {{
        {ItemData::Copper, AppData::CURRENCY_COPPER_COIN, "coin_copper",
         GetPriceToExchangeForGoldCoin(*ItemData::CopperCoinItem())},
        {ItemData::Silver, AppData::CURRENCY_SILVER_COIN, "coin_silver",
         GetPriceToExchangeForGoldCoin(*ItemData::SilverCoinItem())},
    }};

    static ItemData& Gold() { return *ItemData::GoldCoinItem(); }
    // The number is asked for anew on each call, so the rows and CanPay follow a trade without any
    // refresh.
    int Held(const Offer& offer) const {
        return AppData::GetHeld(town(), *ItemData::EnumerateCoinItem()[offer.coin]);
    }
    bool CanPay(const Offer& offer) const { return Held(offer) >= offer.price; }

    void OnInit() override { list_.Show(int(offers_.size())); }
    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        const Offer& offer = offers_[*index];
        // A shortage ends here with the event for that currency, before Trade is asked. At a price
        // of 50, 49 coins would stop here and exactly 50 would go on.
        if (!CanPay(offer)) return AppData::ExecNotEnoughEvent(offer.currency);
        std::string refusal =
            AppData::Trade(town(), {ItemData::EnumerateCoinItem()[offer.coin], offer.price},
                           {&Gold(), GOLD_COIN_EXCHANGE_UNIT});
        // An empty string means that the trade took place. The receipt has to come after it,
        // because it reads the new total of gold coins when it is created.
        if (!refusal.empty()) return Notice(refusal);
        AppData::ReserveAutoSave();
        Push(CreateCoinReceipt(Gold(), GOLD_COIN_EXCHANGE_UNIT, town()));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawPurse(g, "金貨ショップ", Gold());
        list_.Draw(g, 9, 84, [&](int i, int x, int y) {
            const Offer& offer = offers_[i];
            ShopRow row{.drawGoods = [](Graphics& cell, int cx,
                                        int cy) { DrawCoin(cell, cx, cy, ItemData::Gold, 200); },
                        .name = Language::LT("交換する"),
                        .note = fmt::format("{}: <pic={}> {}", Language::LT("所持数"),
                                            offer.picture, Held(offer)),
                        .width = 218};
            // The price is marked by the same CanPay that OnSelect tests, so the row and the
            // reaction to a tap agree.
            row.prices.push_back(
                {[&](Graphics& cell, int cx, int cy) { DrawCoin(cell, cx, cy, offer.coin); },
                 offer.price, CanPay(offer)});
            DrawShopRow(g, x, y, row);
        });
        DrawAssistPopup(g, loopCounter_, "金貨をしまう街を選んでから<br>交換を選んでください。");
    }

    TownHeader header_{*this, {.byKeys = true}};
    ScreenList list_{*this, {.cellW = 218, .cellH = 48, .gapY = 6, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateCoinTradeShop() { return std::make_shared<CoinTradeShop>(); }

}  // namespace game
