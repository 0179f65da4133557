/*
 * Lists treasures in two tabs, one for buying and one for those already owned. Find gathers
 * pointers to the matching entries of the shared data in shown_, while the list widget works with
 * a count and indexes into it, so both have to be renewed together. Choosing a row in the buying
 * tab opens the purchase screen, and the entries are gathered again once that has closed. The shop
 * and the menu use the same class and differ in the flag given to the constructor.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/script.h"
#include "game/data/valuable_data.h"
#include "game/economy/costs.h"
#include "game/progress/terms.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Treasures: those on sale, and those that the realm has. The main menu only shows the second kind.
class ValuableList final : public SubForm {
  public:
    explicit ValuableList(bool shop)
        : SubForm({.type = TYPE_VALUABLE_LIST, .window = WINDOW_FULL}), shop_(shop) {
        // The menu does not draw the tab bar, so its tab is set here, before OnInit gathers the
        // first entries.
        if (!shop) tabs_.Turn(OWNED);
    }

  private:
    enum Tab { ON_SALE, OWNED };
    bool OnSale() const { return tabs_.current() == ON_SALE; }

    // Opening takes the same path as a change of tab, so both fill the list in the same way.
    void OnInit() override { OnTab(tabs_.current()); }
    void OnTab(int) override {
        Find();
        list_.Show(int(shown_.size()));
    }
    // A choice in the tab of owned treasures does nothing.
    void OnSelect() override {
        auto index = list_.chosen();
        if (index && OnSale())
            Await(CreateValuableConfirm(shown_[*index]->id), [this](SubForm&) {
                Find();  // it may be sold out
                // OnDraw and OnSelect use the list's indexes on shown_ without a check, so the
                // count must follow whenever shown_ shrinks.
                list_.SetCount(int(shown_.size()));
            });
    }

    // A treasure for sale needs both EnableSale and its sale conditions; the other tab asks only
    // for stock.
    void Find() {
        shown_.clear();
        for (ValuableData& valuable : Data::valuableData)
            if (OnSale() ? valuable.EnableSale() && AppData::CheckTerm(valuable.saleTerm, true)
                         : valuable.isInStock())
                shown_.push_back(&valuable);
        // Treasures with equal sortId keep the order of the data. The owned ones are not sorted at
        // all.
        if (OnSale()) std::ranges::stable_sort(shown_, {}, &ValuableData::sortId);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, AppData::LT(OnSale() ? "幻の秘宝を手に入れる <0>種" : "幻の秘宝 <0>種",
                                  int64_t(shown_.size())));
        header_.Draw(g);
        if (shown_.empty())
            g.DrawString("現在、秘宝はありません。", 120, 114, Graphics::ANCHOR_CENTER,
                         AppData::ColorBrown);
        list_.Draw(g, 9, 104, [&](int i, int x, int y) { DrawValuableRow(g, *shown_[i], x, y); });
        if (shop_) tabs_.Draw(g, 9, 78);
    }

    // Only the middle of the picture, because half of its size could not be recognized.
    static void DrawSmallItem(Graphics& g, int x, int y, int item) {
        constexpr int kSize = 16;
        // The square lies around the given point: x = 100 shows 92 to 108.
        g.ClipRect(x - kSize / 2, y - kSize / 2, kSize, kSize, true);
        DrawGoodsIcon(g, x, y, Data::itemData.Get(item));
        g.PopClip();
    }
    void DrawValuableRow(Graphics& g, const ValuableData& valuable, int x, int y) {
        ShopRow row{.drawGoods = [&](Graphics& cell, int cx,
                                     int cy) { DrawGoodsIcon(cell, cx, cy, valuable); },
                    .name = AppData::LT(valuable.name),
                    .note = AppData::LT(valuable.explain),
                    .width = 218};
        // Owned treasures show their stock instead of a price. For sale, diamonds come first, then
        // one entry for each good in the conditions: 50 diamonds or 3 of an item give two entries.
        if (!OnSale())
            row.owned = valuable.stock();
        else if (valuable.coinPrice > 0)
            row.prices.push_back({DrawDiamond, valuable.GetCoinPrice(),
                                  AppData::CheckCoin(valuable.GetCoinPrice())});
        if (OnSale())
            for (const Ints& term : valuable.buyTerm)
                if (term[0] == Script::Item)
                    row.prices.push_back({[&](Graphics& cell, int cx, int cy) {
                                              // Here term refers to the element in the treasure's
                                              // own data, so it outlasts the loop that captured
                                              // it.
                                              DrawSmallItem(cell, cx, cy, term[1]);
                                          },
                                          term[2], AppData::CheckTerm({term}, true)});
        // The row must be drawn before this function returns, because its drawing functions refer
        // to the parameters.
        DrawShopRow(g, x, y, row);
    }

    bool shop_;
    // Not owned: these point into Data::valuableData.
    std::vector<ValuableData*> shown_;
    TownHeader header_{*this, {.byKeys = true}};
    TabBar tabs_{*this, {{"新しく探す"}, {"取得済み"}}, 108};
    ScreenList list_{*this, {.cellW = 218, .cellH = 48, .gapY = 2, .lower = 24}};
};

}  // namespace

SubFormRef CreateValuableListShop() { return std::make_shared<ValuableList>(true); }
SubFormRef CreateValuableListMenu() { return std::make_shared<ValuableList>(false); }

}  // namespace game
