
/*
 * Shows three screens in which friends thank each other or say goodbye, and collects the thanks
 * that have arrived. A thank-you costs material or diamonds and is paid only once the service has
 * confirmed it. Arriving thanks take two steps: CheckCreateFriendPresent fetches their number into
 * a shared counter, and ShowFriendPresent later opens the screen and empties the counter. The
 * screen adds that number to the saved totals, which also decide about the ticket.
 */
#include "base/job.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/balloon_data.h"
#include "game/data/balloon_flags.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/game_network.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/define.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

// Thanks between friends: sending them after a fight, receiving them, and a farewell when a guest
// leaves.
namespace game {
namespace {

// Picks a random line for the situation. Without a fitting line the text is empty.
std::string Say(BalloonFlags situation) {
    const BalloonData* line = BalloonData::GetRandData(situation);
    return line ? Language::LT(line->text) : "";
}
int waitingThanks = 0;  // have arrived, but the player was busy

// The screens keep the shared pointer, so the friend's data lives as long as they do, whatever
// happens to the manager's list. An unknown friend gives null, which each screen checks.
std::shared_ptr<GameFriend> FindSent(int friendId) {
    return GameFriendManager::GetInstance().GetGameFriend(friendId);
}

// A person and the words that the person says.
void DrawSpeaker(Graphics& g, const std::string& text, const Entity& who, int frame) {
    DrawBackdrop(g, [&] {
        DrawFukidashi(g, text, AppData::ColorBlue, 84, 56, 130, 46, 24, kMiddle);
        DrawHuman(g, who, 52, 146, {.dir = 1, .frame = frame, .scale = 200});
    });
}

// Offers to thank a friend for help in a town. After the thanks the buttons give way to a message,
// and the screen closes by itself.
class FriendThank final : public SubForm {
  public:
    FriendThank(int friendId, Entity* town)
        : SubForm({.type = TYPE_FRIEND_THANK, .right = SOFT_NONE}),
          friendId_(friendId),
          town_(town),
          sent_(FindSent(friendId)) {}

  private:
    enum Button { THANK, NOTHING };
    static constexpr int kCost = 5, kShown = 50;

    void OnInit() override {
        // There is nobody to thank, or the town no longer exists.
        if (!sent_ || !game::IsAlive(town_)) return void(Pop());
        constexpr int kMaterials[] = {Param::Grass, Param::Wood, Param::Food, Param::Iron,
                                      Param::MagicStone};
        // The kind of material depends on the town alone, so the same town asks for the same kind
        // each time: id 7 gives 7 % 5 = 2, which is Food.
        material_ = kMaterials[town_->town().id % 5];
        text_ = Say(BalloonFlags::FriendThank);
        world_->system<TownSystem>().SetCurrentTown(town_);
    }
    void OnUpdate() override {
        // The count runs only after the thanks, so the player has as long as needed to decide.
        // Then the message stays until frame_ exceeds 50.
        if (isThanked_ && ++frame_ > kShown) Pop();
    }
    void OnButton(int button) override {
        // The screen is still open while it shows the message. Without this check a late touch
        // could send and pay for the thanks again.
        if (isThanked_) return;
        if (button == NOTHING) return void(Pop());
        // An amount of 0 coins tells SendThankYou to take the material.
        if (AppData::CheckPoint(material_, kCost, town_)) return SendThankYou(0);
        // With too little material in the town, diamonds can pay instead. The price is worked out
        // once and captured, so the amount taken is the one that the question named.
        int coins = AppData::DiscountCoinCost(1);
        Ask(
            Language::LT("費用が足りません。<br><0><1>個でお礼しますか?",
                         fmt::format("{}\t{}", Language::LT("ダイヤ"), coins)),
            [this, coins] {
                // The diamonds are checked only after the player has agreed. If they don't
                // suffice, no request is sent.
                AppData::CheckCoin(coins) ? SendThankYou(coins)
                                          : AppData::ExecNotEnoughEvent(AppData::CURRENCY_COIN);
            },
            {}, fmt::format("いいえ\t<pic=money>{}", coins));
    }
    // The player pays after the service has confirmed it. If the answer was lost, a second request
    // does not count again.
    void SendThankYou(int coins) {
        Online(*this, GameNetwork::AddHelperCount(friendId_),
               [this, coins](std::optional<bool> done) {
                   // The screen stays open after a failure with nothing paid, and the player can
                   // try again or leave.
                   if (!done) return Notice(Http::GetErrorText());
                   if (coins)
                       AppData::SubCoin(coins);
                   else
                       AppData::SubPoint(material_, kCost);
                   AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
                   isThanked_ = true;
                   text_ = Say(BalloonFlags::Surething);
                   // Comes after the payment, so that the save includes it.
                   AppData::ReserveAutoSave();
               });
    }

    void OnDraw(Graphics& g) override {
        // OnInit closes the screen in this case, but the drawing below needs the friend and must
        // not rely on that.
        if (!sent_) return;
        DrawWindow(g, "フレンドにお礼");
        Entity& who = sent_->GetFriendCharaEntity();
        DrawSpeaker(g, text_, who, loopCounter_);
        g.DrawStringBold(Language::LT("ﾌﾚﾝﾄﾞ <0>さん", sent_->name), 118, 148, AppData::ColorBlack,
                         Graphics::ANCHOR_CENTER);
        if (isThanked_) {
            TextLayout::Draw(g, Language::LT("<0>さんに<br>お礼を伝えました", sent_->name), 18, 166,
                             200, 50, AppData::ColorBlack, 4, kMiddle);
            return;
        }
        DrawButton(g,
                   fmt::format("{}  <pic={}> {}", Language::LT("お礼を伝える"),
                               Param::PicKeys[material_], kCost),
                   18, 167, THANK, {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 200});
        DrawButton(g, "今回は何もしない", 18, 194, NOTHING,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 200});
    }

    int friendId_;
    Entity* town_;
    std::shared_ptr<GameFriend> sent_;
    int material_ = 0;
    std::string text_;
    bool isThanked_ = false;
};

// Friends who have sent thanks since the last time. Every fifth thanks gives a ticket.
class FriendPresent final : public SubForm {
  public:
    explicit FriendPresent(int count)
        : SubForm({.type = TYPE_FRIEND_PRESENT, .right = SOFT_NONE}), count_(count) {}

  private:
    static constexpr int kPerTicket = Define::FRIEND_THANK_BONUS_BORDER, kDeaf = 20;

    void OnInit() override {
        // The speaker is a helper or, if there is none, a human resident. Even that one may be
        // missing or disappear while the screen is open, so OnDraw checks before it draws.
        helper_ = FindHelper(*world_);
        if (!helper_)
            helper_ = world_->GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human))
                          .entity();
        AppData::Saved(AppData::SAVEI_TOTAL_HELPER_COUNT) += count_;
        // A reference into the saved data, so the changes below are kept there. With a border of
        // 5, a rest of 3 and 4 new thanks make 7: a ticket is due, and 2 remain for the next one.
        int& bonus = AppData::Saved(AppData::SAVEI_HELPER_BONUS_COUNT);
        bonus += count_;
        hasTicket_ = bonus >= kPerTicket;
        bonus %= kPerTicket;
        if (hasTicket_) ticket_.Owe(&GiveTicket);
        text_ = Say(BalloonFlags::Surething);
        AppData::ReserveAutoSave();
    }
    void OnSelect() override {
        // Touches in the first 20 frames are ignored, so that one meant for the screen before
        // doesn't close this one unread.
        if (loopCounter_ > kDeaf) Pop();
    }
    // Static, so it needs nothing from the form that owes the ticket. If the data has no such
    // item, nothing is given.
    static void GiveTicket() {
        if (DataCache::friendTicket())
            AppData::Push(CreateGetEvent(
                {.kind = GetEventType::Item, .id = DataCache::friendTicket()->id, .message = 3}));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "フレンドからお礼が届きました");
        if (game::IsAlive(helper_)) DrawSpeaker(g, text_, *helper_, loopCounter_);
        g.SetColor(AppData::ColorBlack);
        auto line = [&](std::string_view text, int y) {
            g.DrawString(text, 118, y, Graphics::ANCHOR_CENTER);
        };
        line(Language::LT("新規 <0>件", count_), 168);
        line(Language::LT("累計 <0>件", AppData::Saved(AppData::SAVEI_TOTAL_HELPER_COUNT)), 184);
        // OnInit has reduced the saved count below the border, so at least one is missing here: a
        // count of 2 with a border of 5 gives 3.
        int missing = kPerTicket - AppData::Saved(AppData::SAVEI_HELPER_BONUS_COUNT);
        line(hasTicket_ ? Language::LT("<0>件達成! !", kPerTicket)
                        : Language::LT("次は <0>件でボーナス", missing),
             200);
        GameView::AddTouch(ID_DLGCMD);
    }

    int count_;
    Entity* helper_ = nullptr;
    bool hasTicket_ = false;
    Debt ticket_{*this};
    std::string text_;
};

// Tells the player that a guest has gone home, in a small box of its own instead of the usual
// window.
class FriendBye final : public SubForm {
  public:
    FriendBye(int friendId, const Entity* guest)
        : SubForm({.type = TYPE_FRIEND_BYE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          sent_(FindSent(friendId)),
          guest_(guest ? &guest->Clone(guest->world(), true) : nullptr) {}

  private:
    static constexpr int kDeaf = 10;

    void OnInit() override {
        if (!sent_) return void(Pop());
        text_ = Say(BalloonFlags::Surething);
        AppData::ReserveAutoSave();
    }
    void OnSelect() override {
        if (loopCounter_ > kDeaf) Pop();
    }
    void OnDraw(Graphics& g) override {
        if (!sent_) return;
        SetOffsetPosCenter(g, 240, 64);
        DrawBox(g, 0, 0, 240, 64, {AppData::Rgb(109, 84, 51), AppData::Rgb(252, 244, 200)});
        // The speech bubble lies above the box, hence the negative y. Without words it is left
        // out.
        if (!text_.empty())
            DrawFukidashi(g, text_, AppData::ColorBlue, 30, -46, 180, 36, 24, kMiddle);
        // Without a guest, the character that the friend has sent stands in.
        DrawHuman(g, guest_ ? *guest_ : sent_->GetFriendCharaEntity(), 36, 54,
                  {.dir = 1, .frame = loopCounter_});
        TextLayout::Draw(g, Language::LT("<0>さんが自分の王国へ帰りました", sent_->name), 66, 4,
                         164, 56, AppData::ColorBlack, 2, kMiddle);
        GameView::AddTouch(ID_DLGCMD);
    }

    std::shared_ptr<GameFriend> sent_;
    const Entity* guest_;  // the friend may have sent another character since
    std::string text_;
};

}  // namespace

SubFormRef CreateFriendThank(int friendId, Entity* town) {
    return std::make_shared<FriendThank>(friendId, town);
}
void CheckCreateFriendPresent() {
    // Clears the old number first, so that it can't be shown while the new request is running.
    waitingThanks = 0;
    Start(Job<int>{.fetch = GameNetwork::CollectHelperCount(),
                   .apply = [](int thanks) { waitingThanks = thanks; }},
          Lane::Service);
}
void ShowFriendPresent() {
    // The exchange empties the counter as it opens the screen, so the same thanks are not counted
    // twice in the saved totals.
    if (waitingThanks > 0) AppData::Push(CreateFriendPresent(std::exchange(waitingThanks, 0)));
}
SubFormRef CreateFriendPresent(int count) { return std::make_shared<FriendPresent>(count); }
SubFormRef CreateFriendBye(int friendId, const Entity* guest) {
    return std::make_shared<FriendBye>(friendId, guest);
}

}  // namespace game
