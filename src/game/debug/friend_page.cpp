/*
 * Makes the player friends with an ID that is typed in or picked from a list of recent users.
 * Update turns keys and touches into requests, and Draw shows the ID, the button and the list.
 * Answers come back later in callbacks, which write to a State shared with the page, and Draw
 * reads it from there. The cursor and the scroll position belong to the menu, not to the page.
 */
#include "app/main_panel.h"
#include "base/text.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/debug/debug_form.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/view/game_view.h"
#include "game/view/library_texts.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "service/http.h"
#include "service/request.h"

namespace game {
namespace {

// The list shows 8 rows of 18, from y = 142 to 286.
constexpr int kRows = 8, kTop = 142, kHeight = 18;

// The answer has the same format as that of a search.
Fetch<bool> DebugBecomeFriend(const std::string& id) {
    // The address is put together now and moved into the closure, so a later change of the ID
    // doesn't affect a request under way. Any number but 0 in the answer means success.
    return [cgi = "debug/debug_become_friend.php" + MakeQuery("targetFriendid", id) +
                  MakeQuery("max", MyFriend::FRIEND_MAX)] {
        return ParseInt(MorvoService::ConnectText(cgi)) != 0;
    };
}
Fetch<List<Friend>> DebugGetFriendList() {
    return
        [] { return Friend::ReadList(MorvoService::ConnectText("debug/debug_get_user_list.php")); };
}

// Makes a friendship with any player without a request. Only test services allow this.
class FriendPage final : public DebugPage {
  public:
    void Update(DebugForm& menu) override {
        Canvas& canvas = Canvas::GetInstance();
        if (canvas.CheckKeyPulse(KEY_USER1)) EnterId();
        // Ignored while no ID is entered, so no request goes out with an empty one.
        if (canvas.CheckKeyPulse(KEY_USER1 << 1) && !state_->id.empty()) BecomeFriend(menu);
        DebugForm::MoveCursor(menu.select_, menu.scrollValue_, int(state_->players.size()), kRows);
        // The cast turns a cursor of -1 into a huge number, so this one comparison rejects both
        // "nothing chosen" and an empty list.
        if (canvas.CheckKeyPulse(KEY_SELECT) && size_t(menu.select_) < state_->players.size())
            state_->id = fmt::to_string(state_->players[menu.select_].friendId);
        if (AppData::IsPushSoftLabel(AppData::SOFT_KAKUNIN)) AskForPlayers(menu);
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        constexpr int kCenter = Graphics::ANCHOR_CENTER;
        // Draws a label with a box 14 below it. For the second field y is 54, so the box starts at
        // 68, just where the touch area below is placed; move them together.
        auto field = [&](const char* label, const std::string& text, int y) {
            g.SetColor(AppData::ColorWhite);
            g.DrawString(label, 120, y, kCenter);
            DrawBox(g, 36, y + 14, 168, 22, {AppData::Rgb(106, 106, 106), AppData::ColorWhite});
            g.DrawString(text, 120, y + 19, kCenter, AppData::ColorBlack);
        };
        field("あなたのIDはこちら", MyFriend::GetFriendID(), 10);
        field("相手のIDはこちら", state_->id.empty() ? AppData::LT("ここに入力") : state_->id, 54);
        GameView::AddTouch(g, ID_KEYCLICK, 36, 68, 168, 22, KEYID_USER1);
        // The command returns the rectangle it took up, so the touch area fits the button even if
        // its text changes.
        auto [x, y, w, h] = DrawCommand(g, "ﾌﾚﾝﾄﾞになる", 120, 100, kCenter, true, &menu, 10);
        GameView::AddTouch(g, ID_KEYCLICK, x, y, w, h, KEYID_USER1 + 1);
        g.SetColor(AppData::ColorWhite);
        const auto& players = state_->players;
        g.DrawString(players.empty() ? "[左ｿﾌﾄでﾘｽﾄ取得]" : "[直近のユーザーリスト(ﾀｯﾁでID入力)]",
                     120, 128, kCenter);
        g.PushFont(10);
        // Draws only the rows in view. Scrolled to 3 with 20 players, it draws rows 3 to 10, with
        // row 3 at the top.
        for (int i = menu.scrollValue_;
             i < std::min(menu.scrollValue_ + kRows, int(players.size())); i++)
            DrawPlayer(g, players[i], i, kTop + kHeight * (i - menu.scrollValue_),
                       i == menu.select_);
        g.PopFont();
        GameView::AddTouch(g, ID_VSCROLLBAR, 232, kTop, 5, kHeight * kRows, VALUE_SCROLL,
                           TouchOption::Create({int(players.size()), kRows, VALUE_SELECT},
                                               TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN));
    }
    int LeftLabel() const override { return AppData::SOFT_KAKUNIN; }

  private:
    // The page may be closed before the answers arrive.
    struct State {
        // Kept as text, as the input panel delivers it, while the players' IDs are numbers that
        // get formatted for comparison.
        std::string id;
        List<Friend> players;
    };

    static void DrawPlayer(Graphics& g, const Friend& player, int row, int y, bool chosen) {
        if (chosen) g.FillRect(8, y, 220, kHeight, AppData::Rgb(0, 255, 128, 128));
        g.SetColor(AppData::ColorWhite);
        g.DrawString(fmt::format("{} {}", player.friendId, player.name), 10, y + 4);
        // The time is stored in seconds and the formatter takes milliseconds. Widening comes first
        // because 1,700,000,000 * 1000 doesn't fit into 32 bits.
        g.DrawString(Lib::FormatDateString(int64_t(player.updated) * 1000, "yyyy-MM-dd HH:mm"), 226,
                     y + 4, Graphics::ANCHOR_RIGHT);
        // The row number travels in the low bits of the value, and it counts from the start of the
        // list, not from the first row in view.
        GameView::AddTouch(g, ID_SLIST, 8, y, 220, kHeight, VALUE_SELECT | row,
                           TouchOption::Create(TouchOption::FLAG_MARKER));
    }

    void EnterId() {
        constexpr int kIdLength = 12;
        auto panel =
            MainPanel::Create(AppData::LT("IDを入力"), state_->id, kIdLength, MainPanel::NUMBER);
        panel->SetEndMark(false);
        // Captures the shared state instead of the page. A cancelled or empty input leaves the
        // previous ID in place.
        panel->Show([state = state_](std::optional<std::string> id) {
            if (id && !id->empty()) state->id = *id;
        });
    }
    void BecomeFriend(DebugForm& menu) {
        Online(menu, DebugBecomeFriend(state_->id), [&menu, state = state_](auto answer) {
            // A failed connection has no value and counts as a refusal, so both lead to the same
            // message.
            if (!answer.value_or(false))
                return menu.Message(
                    "ﾌﾚﾝﾄﾞになれませんでした。<br>ID間違い、ﾌﾚﾝﾄﾞ済、"
                    "BANｱｶｳﾝﾄ等の可能性があります。");
            // A new friend is no longer a candidate and leaves the list.
            std::erase_if(state->players, [&](const Friend& player) {
                return fmt::to_string(player.friendId) == state->id;
            });
            // Rows may have moved up, so the cursor is cleared rather than left on a different
            // player.
            menu.select_ = -1;
            menu.Message("フレンドになりました。");
            // A second request brings the game's own friend list up to date. If it fails, the old
            // list stays without a message, since the friendship itself was already made.
            Online(menu, MyFriend::CgiGetFriendList(), [](auto lists) {
                if (lists) MyFriend::GetInstance().RefreshFriendList(*lists);
            });
        });
    }
    void AskForPlayers(DebugForm& menu) {
        Online(menu, DebugGetFriendList(),
               [&menu, state = state_](std::optional<List<Friend>> players) {
                   // The list is replaced only by a good answer; after an error the old one
                   // remains usable.
                   if (players)
                       state->players = *players;
                   else
                       menu.Message(Http::GetErrorText());
               });
    }

    // Each callback holds a share of it, so it lives until the last answer has been handled.
    std::shared_ptr<State> state_ = std::make_shared<State>();
};

}  // namespace

std::unique_ptr<DebugPage> MakeFriendPage() { return std::make_unique<FriendPage>(); }

}  // namespace game
