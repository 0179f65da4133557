/*
 * Shows the player's friends in pages of cells, and the people who ask to become friends in rows.
 * FriendList reads the live list of MyFriend as it draws, and loads friends and characters again
 * when it opens and when a search or request screen closes. FriendRequests works on its own copy
 * of the requests, which OnUpdate brings up to date, so that rows and indices fit together. Both
 * match characters to people by friendId and can do without a character.
 */
#include <algorithm>

#include "base/list_util.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/account.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/online/friend_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/owner_player_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kBonusStep = 15;  // a bonus for each group of this many friends

// All friends with the characters that they have sent, and the places for more friends.
class FriendList final : public SubForm {
    enum Button { REQUESTS, SITE };

    void OnInit() override { Refresh(); }
    void Refresh() {
        FetchFriends(*this, [this] {
            // A full page is shown even without friends, because a tap on a free place leads to
            // the search. If the friend list cannot be loaded, FetchFriends closes the screen and
            // this does not run.
            list_.Show(FriendPages::kCells);
            ExplainOnce();
        });
    }
    void ExplainOnce() {
        // One bit of a saved number remembers that the player has been told, and the other bits
        // stay as they are. It is set before the message opens, so a further Refresh() does not
        // bring the message back.
        SecureInt& flag = MyFriend::GetInstance().Saved(MyFriend::FRISAVEI_FLAG);
        if (flag & MyFriend::FRISAVE_FLAG_ABOUT_FRIEND) return;
        flag = flag | MyFriend::FRISAVE_FLAG_ABOUT_FRIEND;
        Notice(
            Language::LT("全国に散らばるユーザーを<br>フレンドとして最大<0>人まで<br>"
                         "登録できます。<br>IDを聞いて申請してみましょう。",
                         int(MyFriend::FRIEND_MAX)));
    }

    static const List<Friend>& Friends() { return MyFriend::GetInstance().friendList(); }
    static const List<Friend>& Requests() { return MyFriend::GetInstance().applyList(); }

    void OnTurn(int step) override { pages_.Turn(step); }
    void OnSelect() override {
        if (!list_.chosen()) return;
        // Friends fill the places from the start, so a place past the last friend is free.
        size_t place = pages_.IndexOf(*list_.chosen());
        if (place >= Friends().size()) return MakeFriends(CreateFriendSearch());
        const Friend& other = Friends()[place];
        // The profile needs a character, so a friend who has sent none gets CreateFriendRefuse
        // instead. Neither screen is awaited: DrawPlace reads the live list, so a removed friend
        // disappears without a Refresh().
        if (auto sent = GameFriendManager::GetInstance().GetGameFriend(other.friendId))
            Push(CreateResidentProfile(&sent->GetFriendCharaEntity(),
                                       {.ctrl = RESIDENT_CTRL_FRIEND_CHECK}));
        else
            Push(CreateFriendRefuse(other));
    }
    void OnButton(int button) override {
        if (button == REQUESTS) return MakeFriends(CreateFriendRequests());
        // SITE opens the search of the login form and the one in the game. The second is awaited,
        // so the list is loaded again when it closes.
        LoginForm::OpenFriendSearch();
        MakeFriends(CreateFriendSearch());
    }
    void MakeFriends(SubFormRef screen) {
        Await(screen, [this](SubForm&) { Refresh(); });  // new friends may have sent characters
    }

    void DrawPlace(Graphics& g, int cell, int x, int y) const {
        size_t index = pages_.IndexOf(cell);
        bool isFree = index >= Friends().size();
        // A free place is drawn as a default Friend, so that the same calls serve both kinds of
        // cell.
        Friend other = isFree ? Friend() : Friends()[index];
        auto sent = GameFriendManager::GetInstance().GetGameFriend(other.friendId);
        DrawFriendCell(g, x, y, other.name, sent.get(), loopCounter_);
        g.PushFont(8);
        g.SetColor(AppData::ColorWhite);
        // There is one label for a cell, and the order decides: a free place, then a stay, then
        // the rank. A friend who stays shows no rank, and one who neither stays nor has sent a
        // character shows no label.
        if (isFree)
            g.DrawString("探す", x + 20, y + 18, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        else if (OwnerPlayerSystem::IsStaying(*world_, other.friendId))
            g.DrawStringBold("滞在中", x + 20, y + 1, AppData::Rgb(20, 110, 20),
                             Graphics::ANCHOR_CENTER);
        else if (sent)
            g.DrawStringBold(std::to_string(sent->rank), x + 38, y + 1, AppData::ColorBrown,
                             Graphics::ANCHOR_RIGHT);
        g.PopFont();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, pages_.Title(), CLOSE_BUTTON);
        // Counts from the highest number of friends so far, not from the present one. A best of 12
        // shows 3 more, and from 15 on the line is left out.
        int missing = kBonusStep - AppData::Saved(AppData::SAVEI_BEST_FRIEND_NUM);
        if (missing > 0) {
            g.SetColor(AppData::ColorBlack);
            g.DrawString(Language::LT("ボーナスまであと <0>人", missing), 118, 30,
                         Graphics::ANCHOR_CENTER);
        }
        DrawBox(g, 10, 43, 216, 138, {AppData::Rgb(209, 152, 92), AppData::Rgb(252, 244, 200)});
        list_.Draw(g, 18, 45, [&](int cell, int x, int y) { DrawPlace(g, cell, x, y); });
        pages_.DrawArrows(g, loopCounter_);
        if (Requests().empty())
            g.DrawString("ともだちを探して申請しよう", 118, 194, Graphics::ANCHOR_CENTER,
                         AppData::ColorBlack);
        else
            DrawButton(g, Language::LT("申請 <0>件", Requests().size()), 14, 186, REQUESTS,
                       {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
        // Leaves the origin of the window, because this button is placed from the bottom of the
        // game view. PopOrigin has to follow, or later drawing would be shifted.
        g.PushOrigin(0, 0, false);
        std::string site = Language::LT("グレニックの<br>フレンドから探す");
        // The break is replaced after the translation, so that it also goes from a translated text
        // and the caption stays on one line.
        DrawButton(g, StringUtil::Replace(site, "<br>", " "), 2,
                   GameView::GetInstance().GetGameHeight() - 32, SITE,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 160, .fontSize = 10});
        g.PopOrigin();
    }

    FriendPages pages_;
    ScreenList list_{*this, {.cellW = 40, .cellH = 45, .columns = 5, .height = 135}};
};

// People who have sent a friend request.
class FriendRequests final : public SubForm {
    void OnInit() override {
        // Fills requests_ first, since the ids for the service are taken from it.
        OnUpdate();
        List<int> ids;
        for (const Friend& other : requests_) ids.push_back(other.friendId);
        // The rows do not wait for this answer. If it fails, characters_ stays empty and the rows
        // show names and play times alone.
        Online(*this, GameFriendManager::CgiGeFriendDataList(ids),
               [this](std::optional<GameFriendManager::Rows> rows) {
                   if (rows) characters_ = GameFriendManager::ReadFriends(*rows);
               });
    }
    // The list in MyFriend can change while this screen is open, so it is compared here by ids and
    // their order. If they are the same, the copy and the rows stay untouched. When no request is
    // left, the screen closes.
    void OnUpdate() override {
        const List<Friend>& now = MyFriend::GetInstance().applyList();
        if (now.empty()) Pop();
        if (std::ranges::equal(now, requests_, {}, &Friend::friendId, &Friend::friendId)) return;
        requests_ = now;
        list_.Show(int(requests_.size()));
    }
    void OnSelect() override {
        if (list_.chosen()) Push(CreateFriendApprove(requests_[*list_.chosen()]));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "申請リスト", CLOSE_BUTTON);
        list_.Draw(g, 12, 36, [&](int index, int x, int y) {
            // The index is in range because OnUpdate sets the number of rows together with
            // requests_.
            const Friend& other = requests_[index];
            DrawBox(g, x, y, 212, 42, {AppData::Rgb(201, 201, 201), AppData::Rgb(241, 241, 241)});
            // Looked up by id, so the service may answer in another order or leave people out.
            if (auto sent = Search(characters_, other.friendId, &GameFriend::friendId)) {
                DrawHuman(g, sent->GetFriendCharaEntity(), x + 18, y + 38,
                          {.dir = 1, .frame = loopCounter_});
                g.DrawString(Language::LT("ﾗﾝｸ:") + std::to_string(sent->rank), x + 204, y + 6,
                             Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
            }
            g.SetColor(AppData::ColorBlack);
            g.DrawString(other.name, x + 38, y + 6);
            g.PushFont(8);
            // 135 minutes become 2 hours and 15 minutes, with a tab between the values for <0> and
            // <1>.
            g.DrawString(Language::LT("ﾌﾟﾚｲ <0>時間<1>分",
                                      fmt::format("{}\t{}", other.minute / 60, other.minute % 60)),
                         x + 38, y + 24);
            g.PopFont();
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold("詳細", x + 204, y + 24, AppData::ColorBrown, Graphics::ANCHOR_RIGHT);
        });
    }

    List<Friend> requests_;
    List<std::shared_ptr<GameFriend>> characters_;
    // Rows are 42 + 2 = 44 apart, so a height of 166 shows three whole rows and 34 of the fourth,
    // a sign that there is more to scroll.
    ScreenList list_{*this, {.cellW = 212, .cellH = 42, .gapY = 2, .height = 166}};
};

}  // namespace

SubFormRef CreateFriendList() { return std::make_shared<FriendList>(); }
SubFormRef CreateFriendRequests() { return std::make_shared<FriendRequests>(); }

}  // namespace game
