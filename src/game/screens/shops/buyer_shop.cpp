#include <algorithm>
#include <array>

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/news.h"
#include "game/data/skill_data.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// This shop buys things that the realm does not need: a number of pieces for one copper coin.
class BuyerShop final : public SubForm {
  public:
    BuyerShop() : SubForm({.type = TYPE_BUYER_SHOP, .offsetY = 13, .window = WINDOW_FULL}) {}

  private:
    enum Tab { GLOBAL_ITEM, ITEM, EQUIP, SKILL, TAB_END };

    static int RateOf(const BaseData& goods) {
        return dynamic_cast<const ICopperCoinExchange&>(goods).copperCoinExchangeRateNum;
    }
    bool IsEnoughStockToExchangeCopperCoin(const BaseData& goods) const {
        return AppData::GetHeld(town(), goods) >= RateOf(goods);
    }

    void OnInit() override {
        List(GLOBAL_ITEM, Data::itemData, [](const ItemData& item) {
            return item.category == ItemData::CATEGORY_GLOBAL_ITEM &&
                   item.type == ItemData::TYPE_ITEM;
        });
        List(ITEM, Data::itemData, [](const ItemData& item) {
            return item.category == ItemData::CATEGORY_ITEM && item.type == ItemData::TYPE_FOOD;
        });
        List(EQUIP, Data::equipData, [](const EquipData&) { return true; });
        List(SKILL, Data::skillData, [](const SkillData&) { return true; });
        OnTab(tabs_.current());
    }
    void OnFinish() override {
        AppData::DeleteNew({&Data::itemData, &Data::equipData, &Data::skillData});
    }
    // The list is made only once, so things that were sold keep their place.
    template <class Record, class Fits>
    void List(Tab tab, Table<Record>& table, Fits fits) {
        for (Record& record : table)
            if (record.isFound() && record.canExchange() && fits(record))
                goods_[tab].push_back(&record);
        std::ranges::stable_partition(goods_[tab], [this](const BaseData* goods) {
            return IsEnoughStockToExchangeCopperCoin(*goods);
        });
        tabs_.SetNew(tab, std::ranges::any_of(goods_[tab], &BaseData::isNew));
    }
    void OnTab(int tab) override { list_.Show(int(goods_[tab].size())); }

    void OnSelect() override {
        BaseData* goods = Chosen();
        if (!goods) return;
        if (IsKept(*goods)) return Ask(kGivesKept, [this, goods] { Sell(*goods); });
        Sell(*goods);
    }
    void Sell(BaseData& goods) {
        bool enough = IsEnoughStockToExchangeCopperCoin(goods);
        ItemData& copper = *ItemData::CopperCoinItem();
        std::string refusal = AppData::Trade(town(), {&goods, RateOf(goods)}, {&copper, 1});
        if (!refusal.empty()) return enough ? Toast::Add(refusal) : Notice(refusal);
        AppData::ReserveAutoSave();
        Push(CreateCoinReceipt(copper, 1, town()));
    }
    BaseData* Chosen() const {
        auto index = list_.chosen();
        return index ? goods_[tabs_.current()][*index] : nullptr;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawPurse(g, "買い取り屋", *ItemData::CopperCoinItem());
        tabs_.Draw(g, 3, 79);
        const auto& goods = goods_[tabs_.current()];
        if (goods.empty())
            DrawAssistFukidashi(g, "まだ発見されていません…", 40, 160, 164, 24, loopCounter_);
        list_.Draw(g, 8, 105, [&](int i, int x, int y) {
            bool enough = list_.opens = IsEnoughStockToExchangeCopperCoin(*goods[i]);
            DrawGoodsCell(g, x, y, {.goods = goods[i], .veiled = !enough, .frame = loopCounter_});
            DrawAmount(g,
                       fmt::format("{}/{}", AppData::GetHeld(town(), *goods[i]), RateOf(*goods[i])),
                       enough, x + 51, y + 46, {Graphics::ANCHOR_RIGHT, Digits::Small});
        });
        DrawAssistPopup(g, loopCounter_, "銅貨1枚と交換します。<br>街を選んでください。");
    }

    std::array<std::vector<BaseData*>, TAB_END> goods_;
    TownHeader header_{*this};
    TabBar tabs_{*this, {{"全体用ｱｲﾃﾑ"}, {"ｱｲﾃﾑ"}, {"装備"}, {"技"}}};
    ScreenList list_{*this,
                     {.cellW = GoodsCell::kWidth,
                      .cellH = GoodsCell::kHeight,
                      .gapX = 2,
                      .gapY = 2,
                      .columns = 4,
                      .lower = 27,
                      .asksTwice = true}};
};

}  // namespace

SubFormRef CreateBuyerShop() { return std::make_shared<BuyerShop>(); }

}  // namespace game
