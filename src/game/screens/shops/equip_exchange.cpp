/*
 * Lists the exchange recipes that the player can know about and carries out the chosen one. OnTab
 * rebuilds recipes_ for the current tab, and its filter guarantees that both pieces of equipment
 * of a listed recipe exist, which sorting, drawing and exchanging rely on. OnSelect leads to
 * Exchange, directly or after a question for goods marked to be kept. recipes_ holds pointers into
 * Data::exchangeData, so a raised count is stored in the shared table and not in this screen.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/exchange_data.h"
#include "game/economy/trade.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/view/assistant.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// Exchanges several pieces of equipment of one kind for one piece of another. Each exchange raises
// the price.
class EquipExchange final : public SubForm {
  public:
    EquipExchange()
        : SubForm({.type = TYPE_EQUIP_EXCHANGE, .offsetY = 13, .window = WINDOW_FULL}) {}

  private:
    enum Tab { ALL, WEAPON, SHIELD };

    // The lookup can yield null. Use the result without a test for recipes that have passed the
    // filter of OnTab.
    static EquipData* Given(const ExchangeData& recipe) {
        return Data::equipData.Find(recipe.srcEquipId);
    }
    static EquipData* Received(const ExchangeData& recipe) {
        return Data::equipData.Find(recipe.dstEquipId);
    }
    // This sorts and veils the rows but does not block a choice: OnSelect passes the recipe on,
    // and a refusal has to come from Trade.
    static bool IsEnough(const ExchangeData& recipe) {
        return Given(recipe)->stock() >= recipe.requiredNum();
    }

    void OnInit() override { OnTab(tabs_.current()); }
    void OnTab(int tab) override {
        recipes_.clear();
        // The null tests must stay before Given(recipe)->isFound(). The categories count from 0
        // and the tabs have ALL in front, so WEAPON, which is 1, matches category 0 and SHIELD
        // matches category 1.
        for (ExchangeData& recipe : Data::exchangeData)
            if (recipe.isFound() && Received(recipe) && Given(recipe) && Given(recipe)->isFound() &&
                (tab == ALL || recipe.category == tab - WEAPON))
                recipes_.push_back(&recipe);
        // Recipes used least come first, and among equal counts those with enough stock, because
        // false sorts before true. An unused recipe without enough stock thus precedes one used
        // once that could be paid. Remaining ties keep the order of the table.
        std::ranges::stable_sort(recipes_, {}, [](const ExchangeData* recipe) {
            return std::pair(recipe->exchangedCount(), !IsEnough(*recipe));
        });
        list_.Show(int(recipes_.size()));
    }
    void OnTurn(int step) override {
        constexpr int kTabs = 3;
        // Adding kTabs keeps the left operand of % from going negative: a step of −1 from ALL
        // gives (0 − 1 + 3) % 3 = 2, which is SHIELD.
        tabs_.Turn((tabs_.current() + step + kTabs) % kTabs);
        OnTab(tabs_.current());
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        ExchangeData& recipe = *recipes_[*index];
        // `recipe` refers to the entry in the data table and not to a slot of recipes_, so the
        // callback stays valid even if the list is rebuilt before the answer.
        if (IsKept(*Given(recipe))) return Ask(kGivesKept, [this, &recipe] { Exchange(recipe); });
        Exchange(recipe);
    }
    void Exchange(ExchangeData& recipe) {
        EquipData& received = *Received(recipe);
        std::string refusal =
            AppData::Trade(nullptr, {Given(recipe), recipe.requiredNum()}, {&received, 1});
        if (!refusal.empty()) return Notice(refusal);
        // The count goes up after the refusal test, so a refused trade does not raise the price.
        // Exchange does not sort again; the row keeps its place until OnTab runs.
        recipe.AddExchangedCount(1);
        AppData::ReserveAutoSave();
        Push(CreateReceipt(received, Language::LT("<0>を1つ入手<br>計<1>個になった", received.name,
                                                  received.stock())));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        tabs_.DrawBetweenArrows(g);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("装備交換所", 178, 63, AppData::ColorBrown, kMiddle);
        if (recipes_.empty())
            g.DrawString("現在、交換できるものがありません。", 120, 114, Graphics::ANCHOR_CENTER,
                         AppData::ColorBrown);
        list_.Draw(g, 9, 79, [&](int i, int x, int y) { DrawRecipe(g, *recipes_[i], x, y); });
        DrawAssistPopup(g, loopCounter_, "色んな装備を集めて交換してね");
    }
    // What the player gives, with the stock of it, and in the lower corner what he gets.
    static void DrawRecipe(Graphics& g, const ExchangeData& recipe, int x, int y) {
        constexpr int kWidth = 218;
        const EquipData &given = *Given(recipe), &received = *Received(recipe);
        // The given piece goes where the row asks for it, the received one at half that scale 14
        // pixels from the right edge of the row. The lambda refers to locals of DrawRecipe, so
        // DrawShopRow must call it before it returns.
        auto drawBoth = [&](Graphics& cell, int cx, int cy) {
            DrawGoodsIcon(cell, cx, cy, given);
            DrawGoodsIcon(cell, x + kWidth - 14, y + 36, received, 50);
        };
        DrawShopRow(g, x, y,
                    {.drawGoods = drawBoth,
                     .name = fmt::format("{}  {}", Language::LT(given.name),
                                         Language::LT("<0>個", recipe.requiredNum())),
                     .note = Language::LT("<0> と交換", received.name),
                     .owned = given.stock(),
                     .veiled = !IsEnough(recipe),
                     .width = kWidth});
    }

    std::vector<ExchangeData*> recipes_;
    TownHeader header_{*this, {.shown = false}};
    TabBar tabs_{*this, {{"全て"}, {"武器"}, {"盾"}}};
    ScreenList list_{*this, {.cellW = 218, .cellH = 48, .gapY = 2, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateEquipExchange() { return std::make_shared<EquipExchange>(); }

}  // namespace game
