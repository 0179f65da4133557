/*
 * Shows one treasure and sells it through up to two buttons. The diamond button asks, then pays,
 * with Buy handed to the payment as its last step; the other button checks the conditions, runs
 * Buy and consumes the goods afterwards. Both ways meet in Buy, which counts the purchase,
 * reserves a save, opens the screen for the new treasure and closes this one. Keys and taps share
 * OnButton, so the rules for buying stand in one place.
 */
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/script.h"
#include "game/data/valuable_data.h"
#include "game/economy/costs.h"
#include "game/economy/grant.h"
#include "game/program/game_save.h"
#include "game/progress/terms.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/view/amount.h"
#include "game/view/icons.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Sells one treasure, for diamonds or for the goods in its conditions.
class ValuableConfirm final : public SubForm {
  public:
    explicit ValuableConfirm(int id)
        : SubForm({.type = TYPE_VALUABLE_CONFIRM}), valuable_(Data::valuableData.Get(id)) {}

  private:
    enum Button { BY_TERMS, BY_COINS };

    // Used both for the look of the button and for the purchase itself, so that the two cannot
    // disagree.
    bool TermsHold() const { return AppData::CheckTerm(valuable_.buyTerm, false); }

    // If both ways are offered, the select key takes the one with goods.
    void OnReturn() override { OnButton(valuable_.buyTerm.empty() ? BY_COINS : BY_TERMS); }
    void OnButton(int button) override {
        // Read once and captured below, so that the question, its button and the payment name the
        // same amount.
        int price = valuable_.GetCoinPrice();
        if (button == BY_COINS) {
            Ask(
                Language::LT("<0><1>個で<br><2>を購入します", "ダイヤ", price, valuable_.name),
                [this, price] {
                    Pay({{price, AppData::CURRENCY_COIN, 0}}, [this] { return Buy(); });
                },
                {}, fmt::format("いいえ\t<pic=money>{}", price));
        } else if (TermsHold() && Buy()) {
            // The conditions were checked again just before, because the select key gets here
            // without regard to whether the button is enabled.
            AppData::ConsumeScript(valuable_.buyTerm);
        }
    }

    // The result is what Pay expects: true means that the goods were handed over, so the price is
    // kept.
    bool Buy() {
        valuable_.AddPurchaseCount();
        AppData::ReserveAutoSave();
        Push(CreateGetEvent({.kind = GetEventType::valuable, .id = valuable_.id}));
        Pop();
        return true;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "秘宝の購入", CLOSE_BUTTON);
        // The clip ends at y = 27 + 108 = 135, where the box with the text begins, so the
        // animation cannot run into it.
        g.ClipRect(3, 27, 230, 108, true);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, -2, 20, RESEVENT_SEB_VALUABLE_GET);
        g.PopClip();
        DrawValuable(g, winW_ / 2, 82, valuable_, kMiddle, 200);
        DrawBox(g, 4, 135, 228, 62,
                {AppData::Rgb(0xA8, 0x6F, 0x48), AppData::Rgb(0xF3, 0xED, 0xDA)});
        g.DrawString(valuable_.name, winW_ / 2, 139, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        TextLayout::Draw(g, valuable_.explain, 12, 153, 212, 26, AppData::ColorBrown, 4, kMiddle);
        DrawTerms(g);
        // A lone button stands at x = 69; two share the row at 14 and 124.
        bool terms = !valuable_.buyTerm.empty(), coins = valuable_.coinPrice > 0;
        if (terms)
            DrawButton(g, "購入する", coins ? 14 : 69, 203, BY_TERMS, {.enabled = TermsHold()});
        if (coins)
            DrawButton(g, "", terms ? 124 : 69, 203, BY_COINS,
                       {.price = valuable_.GetCoinPrice(), .frame = loopCounter_});
    }

    // The goods in the conditions, and how many of them the realm has. A single one is also
    // named.
    void DrawTerms(Graphics& g) {
        constexpr int kStep = 70;
        bool single = valuable_.buyTerm.size() == 1;
        // Centers the row. In a window 240 wide, two goods start at (240 - 140) / 2 = 50 and 120.
        int x = (winW_ - kStep * int(valuable_.buyTerm.size())) / 2;
        for (const Ints& term : valuable_.buyTerm) {
            if (term[0] != Script::Item) continue;
            const ItemData& item = Data::itemData.Get(term[1]);
            if (single) {
                // Half of the name's width moves the anchor right, so the name is centered where
                // the row would have started. With x = 85 and a name 40 wide, the text covers 65
                // to 105 and the icon follows at 117.
                x += g.StringWidth(item.name) / 2;
                g.DrawString(item.name, x, 180, Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
            }
            DrawGoodsIcon(g, x + 12, 186, item, 50);
            // With 3 in stock and 5 needed, the text is "3/5" and the flag is false.
            DrawAmount(g, fmt::format("{}/{}", item.stock(), term[2]), item.stock() >= term[2],
                       x + 24, 182);
            x += kStep;
        }
    }

    // Refers to the shared entry in Data::valuableData, so a purchase counted here is seen by the
    // list, too.
    ValuableData& valuable_;
};

}  // namespace

SubFormRef CreateValuableConfirm(int id) { return std::make_shared<ValuableConfirm>(id); }

}  // namespace game
