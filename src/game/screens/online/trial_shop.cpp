/*
 * Sells introductions to strangers for energy, where one offer can also have free uses.
 * TrialShopSelect takes the free use or the payment and then opens TrialShopList with the number
 * of persons and the price paid. The list makes two requests in turn, for the strangers and for
 * their characters, and shows those found in both. Since the price is taken beforehand, refund_
 * holds a debt to the player, and Settle works out what goes back from the number of strangers
 * that are missing.
 */
#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/traits.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/button_column.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/status.h"
#include "game/town/define.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "graphics/graphics.h"
#include "language/language.h"
#include "service/http.h"

// The shop that introduces the player to strangers, several at a time.
namespace game {
namespace {

// Index of the offer that can be free. The same index selects the button, the number of persons
// and the cost.
constexpr int kFreeOffer = 1;

// Returns a reference to the saved counter, so ++ and -- on the result change the saved value
// itself.
int& FreeUses() { return AppData::Saved(AppData::SAVEI_FREE_TRIAL_FRIEND_REST_NUM); }

// On the board: the name of the shop, and the energy, which is the currency here.
void DrawPlank(Graphics& g) {
    g.DrawString("お試しフレンド屋", 72, 55, Graphics::ANCHOR_CENTER, AppData::ColorWhite);
    DrawStaminaBox(g, fmt::to_string(AppData::GetStamina()), 140, 53, 78, 17,
                   AppData::Rgb(0xFF, 0xF1, 0xE2), AppData::Rgb(0xBF, 0xA1, 0x82));
}

class TrialShopSelect final : public SubForm {
  public:
    TrialShopSelect() : SubForm({.type = TYPE_TRIAL_SHOP_SELECT, .window = WINDOW_FULL}) {}

  private:
    void OnButton(int offer) override {
        if (offer == kFreeOffer && FreeUses() > 0) {
            FreeUses()--;
            // The cost of 0 marks a free use. Settle then gives back a use instead of energy.
            return void(Push(CreateTrialShopList(Define::TRIAL_FRIEND_PERSONS[offer], 0)));
        }
        Pay({{Define::TRIAL_FRIEND_COST[offer], AppData::CURRENCY_STAMINA, 0}}, [this, offer] {
            return Push(CreateTrialShopList(Define::TRIAL_FRIEND_PERSONS[offer],
                                            Define::TRIAL_FRIEND_COST[offer]));
        });
    }
    void OnBack() override { column_.Leave(); }

    // Tests the same condition as OnButton, so the caption promises a free use just when a touch
    // would take one.
    static std::string Caption(int offer) {
        std::string persons = Language::LT("<0>人紹介", Define::TRIAL_FRIEND_PERSONS[offer]);
        if (offer == kFreeOffer && FreeUses() > 0)
            return persons + "  " + Language::LT("あと<0>回 無料", FreeUses());
        return fmt::format("{}  <pic=stamina> {}", persons, Define::TRIAL_FRIEND_COST[offer]);
    }
    void OnDraw(Graphics& g) override {
        DrawCurtain(g);
        DrawWindow(g, "");
        DrawPlank(g);
        // The captions are built again at each draw, so they follow the counter when a free use is
        // taken or given back.
        column_.Draw(g, {{.caption = Caption(0)}, {.caption = Caption(1)}});
        DrawAssistPopup(g, loopCounter_, "フレンドになれるかもしれない<br>プレイヤーを紹介するよ");
    }

    ButtonColumn column_{*this, 9};
};

// Introduces strangers. The player only pays for those that the service finds.
class TrialShopList final : public SubForm {
  public:
    TrialShopList(int count, int cost)
        : SubForm({.type = TYPE_TRIAL_SHOP_LIST, .window = WINDOW_FULL}),
          count_(count),
          cost_(cost) {}

  private:
    struct Stranger {
        Friend who;
        // Not null for entries in strangers_, because Take leaves out those without a character.
        // OnDraw relies on this.
        std::shared_ptr<GameFriend> sent;
    };

    void OnInit() override {
        Online(*this, MyFriend::CgiTrialFriendList(count_),
               [this](std::optional<List<Friend>> found) {
                   if (!found) return TellFailure();
                   List<int> ids;
                   for (const Friend& other : *found) ids.push_back(other.friendId);
                   // With nobody to ask about, the second request is skipped. strangers_ is empty,
                   // so Settle counts everyone as missing.
                   if (ids.empty()) return refund_.Give();
                   // `found` is copied into the inner callback, because the parameter is gone once
                   // the outer callback returns.
                   Online(*this, GameFriendManager::CgiGeFriendDataList(ids),
                          [this, found = *found](std::optional<GameFriendManager::Rows> rows) {
                              if (!rows) return TellFailure();
                              Take(found, GameFriendManager::ReadFriends(*rows));
                              // Must come after Take, since Settle counts the entries in
                              // strangers_.
                              refund_.Give();
                          });
               });
    }
    // Both callers come here before Take has run, so the debt is settled as if nobody had been
    // found.
    void TellFailure() {
        refund_.Give();
        Notice(Http::GetErrorText());
    }
    // Joins the two answers by friendId and keeps the order of `found`. A stranger without a
    // character is dropped, and so counts as missing in Settle.
    void Take(const List<Friend>& found, const List<std::shared_ptr<GameFriend>>& sent) {
        for (const Friend& other : found) {
            auto chara = Search(sent, other.friendId, &GameFriend::friendId);
            if (chara) strangers_.push_back({other, chara});
        }
        list_.Show(int(strangers_.size()));
    }
    // Gives back the share of those not found. With a cost of 20 for 5 persons and 3 found, 20 / 5
    // * 2 = 8 energy returns. A free use comes back only if nobody was found. If nobody is missing
    // it leaves early, which also keeps a count of 0 away from the division.
    void Settle() {
        int missing = count_ - int(strangers_.size());
        if (missing <= 0) return;
        if (cost_)
            AppData::AddStamina(cost_ / count_ * missing);
        else if (strangers_.empty())
            FreeUses()++;
        AppData::ReserveAutoSave();
    }

    void OnSelect() override {
        // Passes on only the Friend part; the character is needed just for drawing here.
        if (list_.chosen()) Push(CreateFriendApply(strangers_[*list_.chosen()].who));
    }

    void OnDraw(Graphics& g) override {
        DrawCurtain(g);
        DrawWindow(g, "");
        DrawPlank(g);
        if (strangers_.empty()) {
            g.DrawString("お試しフレンドは見つかりませんでした。", 120, 114,
                         Graphics::ANCHOR_CENTER, AppData::ColorRed);
            return;
        }
        list_.Draw(g, 14, 79, [&](int index, int x, int y) {
            const auto& [who, sent] = strangers_[index];
            DrawHumanListBox(g, x, y,
                             {.name = who.name,
                              .rank = sent->rank,
                              .drawFigure = [&](Graphics& g, int x, int y) {
                                  DrawHuman(g, sent->GetFriendCharaEntity(), x, y,
                                            {.dir = 1, .frame = loopCounter_});
                              }});
            // One string carries both values, separated by a tab: 125 minutes become 2 and 5, for
            // <0> and <1>.
            std::string played = fmt::format("{}\t{}", who.minute / 60, who.minute % 60);
            g.PushFont(8);
            g.DrawString(Language::LT("ﾌﾟﾚｲ <0>時間<1>分", played), x + 143, y + 26,
                         Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
            g.PopFont();
            DrawRequestButton(g, "申請", x + 145, y + 22);
        });
        DrawAssistPopup(g, loopCounter_, "気になるユーザーに積極的に<br>申請してみよう");
    }

    int count_, cost_;
    std::vector<Stranger> strangers_;
    // Declared after count_, cost_ and strangers_, and therefore destroyed before them, so Settle
    // can still read them at that point.
    Debt refund_{*this, [this] { Settle(); }};  // also if the screen closes before the answer
    ScreenList list_{*this,
                     {.cellW = HUMAN_LIST_BOX_CHIP_W, .cellH = HUMAN_LIST_BOX_CHIP_H, .gapY = 1}};
};

}  // namespace

SubFormRef CreateTrialShopSelect() { return std::make_shared<TrialShopSelect>(); }
SubFormRef CreateTrialShopList(int count, int cost) {
    return std::make_shared<TrialShopList>(count, cost);
}

}  // namespace game
