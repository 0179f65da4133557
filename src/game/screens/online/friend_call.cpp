/*
 * Lets the player pick a friend's character as a helper and writes the choice straight into the
 * vector that was passed in. Collect() builds the list of friends whose character is loaded, first
 * from what is there and then again after FetchFriends. The cells show one page of that list, so a
 * cell number has to go through pages_.IndexOf before it can index friends_. A tap calls a friend
 * or takes the call back, and a friend is added only while nobody is called.
 */
#include "base/list_util.h"
#include "game/combat/conquest.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/economy/holdings.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/online/friend_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/figures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kMillisAMinute = 60'000;

// The player can call the character of one friend into a party. After helping, a character has to
// rest.
class FriendCallSelect final : public SubForm {
  public:
    FriendCallSelect(std::shared_ptr<std::vector<int>> friends, std::shared_ptr<Conquest> conquest)
        : SubForm({.type = TYPE_FRIEND_CALL_SELECT, .right = SOFT_KETTEI}),
          called_(friends),
          conquest_(conquest) {}

  private:
    enum Button { REFRESH };
    static constexpr int kLeast = 10;  // with less energy nobody can be called

    static GameFriendManager& Manager() { return GameFriendManager::GetInstance(); }

    // The list and the characters of new friends may not have been loaded yet.
    void OnInit() override {
        Collect();
        const MyFriend& me = MyFriend::GetInstance();
        // An empty list is normal when the friend list has arrived and has nobody in it. Otherwise
        // something may still be missing, so the screen asks the service by itself. That counts as
        // the refresh, and the button is not drawn any more.
        if (friends_.empty() && !(me.IsReceived() && me.friendList().empty())) OnButton(REFRESH);
    }
    // Friends who have sent no character cannot be called.
    void Collect() {
        friends_.clear();
        for (const Friend& other : MyFriend::GetInstance().friendList())
            if (auto sent = Manager().GetGameFriend(other.friendId)) friends_.push_back(sent);
        // Removes called characters of people who are no longer friends.
        std::erase_if(*called_,
                      [&](int id) { return !Contains(friends_, id, &GameFriend::friendId); });
        // A whole page is shown even for one friend, and DrawFriend fills the other places with
        // empty frames. Without friends there are no cells, which leaves the space to the
        // explanation in OnDraw.
        list_.Show(friends_.empty() ? 0 : FriendPages::kCells);
    }
    void OnButton(int) override {
        // The button is not drawn from now on, so the player can refresh once each time the screen
        // is opened.
        isRefreshed_ = true;
        FetchFriends(*this, [this] { Collect(); });
    }

    bool IsCalled(int id) const { return Contains(*called_, id); }
    void OnTurn(int step) override { pages_.Turn(step); }
    void OnSelect() override {
        // No choice counts as friends_.size(), so the next test turns it away together with the
        // empty places.
        size_t index = list_.chosen() ? pages_.IndexOf(*list_.chosen()) : friends_.size();
        if (index >= friends_.size()) return;
        int id = friends_[index]->friendId;
        // This comes before the test for a called friend, so a resting one can be neither called
        // nor taken back. With 180,000 ms left the message says 3 minutes.
        if (Manager().IsFriendCoolingdownConquest(id))
            return Notice(Language::LT(
                "あと<0>分で選べます",
                Manager().GetRemainingConquestCooldownTimeMillis(id) / kMillisAMinute));
        if (IsCalled(id)) {
            // To change to another friend, the player has to tap the called one first. Emptying
            // the whole list is enough, since this screen adds only to an empty one.
            called_->clear();
        } else if (called_->empty()) {
            if (HasStaminaFor(kLeast)) called_->push_back(id);
        } else {
            Toast::Add("最大人数に達しています");
        }
    }

    void DrawFriend(Graphics& g, int cell, int x, int y) const {
        if (pages_.IndexOf(cell) >= friends_.size()) {
            // The mode has to be popped before leaving, or it would also apply to what is drawn
            // next.
            g.PushRenderMode(Graphics::OP_ADD, 128, 127);
            DrawFriendCell(g, x, y, "", nullptr, 0);
            return g.PopRenderMode();
        }
        GameFriend& sent = *friends_[pages_.IndexOf(cell)];
        DrawFriendCell(g, x, y, sent.name, &sent, loopCounter_);
        bool rests = Manager().IsFriendCoolingdownConquest(sent.friendId);
        g.PushFont(8);
        g.SetColor(rests ? AppData::ColorLightGray : AppData::ColorWhite);
        g.DrawStringBold(fmt::to_string(CalcFriendCost(sent)), x + 38, y + 2, AppData::ColorBrown,
                         Graphics::ANCHOR_RIGHT);
        g.PopFont();
        if (IsCalled(sent.friendId))
            DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 26, y + 17, {.frame = 0});
        // Drawn last, so that the shade covers the picture, the price and the check mark of the
        // cell.
        if (rests) DrawBox(g, x, y, 40, 45, {AppData::Rgb(60, 60, 60, 128)});
    }
    // The called character, and the price.
    void DrawCalled(Graphics& g) const {
        // Null when nobody is called or the manager has no character for the id. The invitation
        // stays in place then.
        auto sent = called_->empty() ? nullptr : Manager().GetGameFriend(called_->front());
        std::string text = Language::LT("フレンドに討伐を協力してもらおう!");
        if (sent)
            text = fmt::format("{}  {}{}  <pic=stamina>{}", sent->name, Language::LT("ﾗﾝｸ:"),
                               sent->rank, CalcFriendCost(*sent));
        TextLayout::Draw(g, text, 14, 27, 208, 16, AppData::ColorBlack, 0, kMiddle);
    }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, pages_.Title(), CLOSE_BUTTON);
        DrawCalled(g);
        DrawBox(g, 10, 43, 216, 138, {AppData::Rgb(209, 152, 92), AppData::Rgb(252, 244, 200)});
        if (friends_.empty())
            TextLayout::Draw(
                g,
                Language::LT("他のプレイヤーとフレンドに<br>なると討伐で協力してもらえるよ"
                             "<br>「ﾌﾚﾝﾄﾞ郵便局」に行ってみよう!"),
                14, 47, 208, 130, AppData::ColorBlack, 4, kMiddle);
        else
            pages_.DrawArrows(g, loopCounter_);
        list_.Draw(g, 18, 45, [&](int cell, int x, int y) { DrawFriend(g, cell, x, y); });
        if (!isRefreshed_)
            DrawButton(g, "フレンドリスト更新", 14, 186, REFRESH,
                       {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
    }

    // Shared with the code that opened the screen, so a tap changes its list at once and closing
    // needs no result.
    std::shared_ptr<std::vector<int>> called_;
    std::shared_ptr<Conquest> conquest_;
    // Shared ownership keeps the drawn characters alive while a refresh changes those in the
    // manager, until Collect() runs again.
    std::vector<std::shared_ptr<GameFriend>> friends_;
    bool isRefreshed_ = false;
    FriendPages pages_;
    // The visible part holds three rows of five, since 135 / 45 = 3.
    ScreenList list_{*this, {.cellW = 40, .cellH = 45, .columns = 5, .height = 135}};
};

}  // namespace

SubFormRef CreateFriendCallSelect(std::shared_ptr<std::vector<int>> friends,
                                  std::shared_ptr<Conquest> conquest) {
    return std::make_shared<FriendCallSelect>(std::move(friends), std::move(conquest));
}

}  // namespace game
