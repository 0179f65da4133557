/*
 * Shows the current monster hunt as a grid of targets, with the prize in the last cell. OnInit
 * looks up the campaign and counts with the numbers already at hand. With a network it then runs a
 * chain of requests: the friend list, the friends' characters, and last the player's own numbers
 * together with those of the friends. New numbers go through CountFriends, which also checks
 * whether the prize is due. The prize is held as a debt until its message has been closed.
 */
#include "base/config.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/data/script.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/game_network.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/screens/debt.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

constexpr int CAMPAIGN_WIDTH = 72, CAMPAIGN_HEIGHT = 98;

// The monster hunt: which monsters to drive off, how many are left, and the prize.
class Campaign final : public SubForm {
  public:
    Campaign() : SubForm({.type = TYPE_CAMPAIGN, .window = WINDOW_FULL}) {}

  private:
    enum Button { REFRESH };
    // In seconds, from the answer to a touch. The fetch at opening does not start this wait, and
    // neither does a failed touch, which can be repeated at once.
    static constexpr int WAIT_SYNC_TIME = 60;

    FriendCampaignSystem& campaigns() const { return world_->system<FriendCampaignSystem>(); }

    void OnInit() override {
        AppData::SetStartFlag(AppData::Campaign, true);
        campaign_ = campaigns().GetCurrentCampaignData();
        // campaign_ stays null on this path. The return keeps it from the code below, which
        // dereferences it, and OnDraw tests for it.
        if (!campaign_) {
            Pop();
            return void(Push(MakeDialog("現在開催されている討伐キャンペーンはありません。")));
        }
        list_.Show(int(campaign_->clearTerm.size()) + 1);  // … and the prize
        // Must run before the first draw, also without a network, because DrawTarget reads
        // friends_ by index without a check.
        CountFriends();
        if (Config::INTERNET) MeetFriends();
    }

    // ---- Numbers of friends. The player's own numbers are sent when the board opens.

    void MeetFriends() {
        // The friend list comes first, since FetchDefeats takes the ids it asks for from there.
        Online(*this, MyFriend::CgiGetFriendList(), [this](std::optional<MyFriend::Lists> lists) {
            // Without the list the chain ends quietly, and the board keeps the numbers it has.
            if (!lists) return;
            MyFriend::GetInstance().RefreshFriendList(std::move(*lists));
            MeetCharacters();
        });
    }
    // They stand beside the numbers.
    void MeetCharacters() {
        Online(*this, GameFriendManager::CgiRefreshFriend(true),
               [this](std::optional<GameFriendManager::Rows> rows) {
                   // A failure here does not stop the chain, because the numbers can be fetched
                   // without the characters.
                   if (rows) GameFriendManager::GetInstance().TakeFriends(*rows);
                   FetchDefeats(GameNetwork::SendCampaignData(campaign_->id));
               });
    }
    // The player who touches the button gets none of `before`, but hears why there was no answer.
    void FetchDefeats(const Fetch<bool>& before = {}) {
        List<int> ids;
        for (const Friend& other : MyFriend::GetInstance().friendList())
            ids.push_back(other.friendId);
        auto ask = GameFriendManager::CgiGetCampaignData(ids);
        // Runs `before` and `ask` in one fetch, so that the player's own numbers go out ahead of
        // the question about the friends. The result of `before` is not used, and the question
        // follows in either case. Both functions are copied, as the fetch may run after this
        // method has returned.
        Fetch<GameFriendManager::Rows> fetch = [before, ask] {
            if (before) before();
            MorvoService::ConnectTime();
            return ask();
        };
        // An empty `before` is the sign of a touch. It is read now because the reference may no
        // longer be valid when the answer arrives.
        bool isTouched = !before;
        Online(*this, fetch, [this, isTouched](std::optional<GameFriendManager::Rows> rows) {
            if (!rows) return isTouched ? Notice(Http::GetErrorText()) : void();
            if (isTouched) nextRefresh_ = AppData::GetTimeSeconds() + WAIT_SYNC_TIME;
            GameFriendManager::GetInstance().TakeCampaigns(*rows);
            CountFriends();
        });
    }
    // Needs campaign_ to be set. The check for the prize follows each count, since the friends'
    // numbers can complete the hunt.
    void CountFriends() {
        friends_ = FriendCampaignSystem::GetFriendToatlDefeat(*campaign_);
        CampaignRewardCheck();
    }
    // Zero or less means that the button is ready. With an answer at second 1000, nextRefresh_ is
    // 1060, and at 1045 the button shows 15. The initial 0 makes it ready when the screen opens.
    int64_t SecondsToWait() const { return nextRefresh_ - AppData::GetTimeSeconds(); }
    void OnButton(int) override {
        if (SecondsToWait() <= 0) FetchDefeats();
    }

    void CampaignRewardCheck() {
        // This runs after each count, so a prize already received must end it here, before the
        // hunt is checked again.
        if (campaign_->IsRewardGet() || !campaigns().CheckClear()) return;
        campaign_->ReceiveReward();
        // Captures the campaign pointer and not the form, so the script does not depend on the
        // form's members.
        prize_.Owe([campaign = campaign_] { AppData::ExecuteScript(campaign->bonusScript); });
        // The script waits until the message is closed, so the two do not run over each other.
        Await(CreateMessageBox("今週の討伐が達成されました!"), [this](SubForm&) { prize_.Give(); });
        AppData::ReserveAutoSave();
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        if (IsPrize(*index)) return void(Push(CreateCampaignReward(campaign_->id)));
        // A target has the same index here as in clearTerm. Without a network a touch on it does
        // nothing.
        if (Config::INTERNET) Push(CreateCampaignDefeatList(campaign_->id, *index));
    }
    // Targets take the indexes from 0 to size - 1, so with 3 targets the prize is at 3. clearTerm
    // must not be read at that index.
    bool IsPrize(int index) const { return size_t(index) == campaign_->clearTerm.size(); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, campaign_ ? campaign_->name : "");
        header_.Draw(g);
        if (!campaign_) return;
        std::string rest =
            AppData::FormatDateTime(campaigns().GetRestCampaignTime(), 0, true, true, false);
        bool online = Config::INTERNET;  // it adds a button beside the time
        g.PushFont(8);
        g.DrawString(Language::LT("残り") + " " + rest, online ? 84 : 120, online ? 83 : 77,
                     Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        if (online) DrawRefresh(g, 156, 78);
        list_.Draw(g, 10, online ? 100 : 90, [&](int i, int x, int y) {
            IsPrize(i) ? DrawPrize(g, x, y) : DrawTarget(g, i, x, y);
        });
        g.PopFont();
        DrawAssistPopup(g, loopCounter_,
                        online ? "ﾌﾚﾝﾄﾞと討伐数をｼｪｱできます。<br>全ﾓﾝｽﾀｰを倒して賞品をもらおう"
                               : "全ﾓﾝｽﾀｰを倒して賞品をもらおう");
    }

    void DrawRefresh(Graphics& g, int x, int y) {
        // Read once, so that the caption and the enabled state cannot disagree within one draw.
        int64_t wait = SecondsToWait();
        DrawButton(g, wait > 0 ? fmt::format("{} {}", Language::LT("更新"), wait) : "更新", x, y,
                   REFRESH,
                   {.enabled = wait <= 0, .seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
    }

    // Frames of finished targets are grey.
    static void DrawFrame(Graphics& g, int frame, bool done, int x, int y) {
        constexpr int kGrey = 2;
        DrawSprite(g, Sprites(), RESCOM_SEB_CAMPAIGN_FRAME, x, y, {.frame = done ? kGrey : frame});
    }

    void DrawPrize(Graphics& g, int x, int y) const {
        DrawFrame(g, 1, campaign_->IsRewardGet(), x, y);
        DrawSprite(g, Sprites(), RESCOM_SEB_GIFT, CAMPAIGN_WIDTH / 2.f + float(x),
                   CAMPAIGN_HEIGHT / 2.f + float(y), {.anchor = kMiddle});
        g.SetColor(AppData::ColorWhite);
        auto write = [&](const char* text, int at) {
            Lib::DrawStringShadow(g, Language::LT(text), x + CAMPAIGN_WIDTH / 2, y + at,
                                  AppData::ColorWhite, Graphics::ANCHOR_CENTER,
                                  AppData::ColorBlack);
        };
        write("今回の報酬", 6);
        write("中身を見る", CAMPAIGN_HEIGHT - 18);
    }

    void DrawTarget(Graphics& g, int index, int x, int y) const {
        // A term holds its kind, the id of the monster and the number to defeat. Cells with
        // another kind of term stay empty.
        const Ints& term = campaign_->clearTerm[index];
        if (term[0] != Script::FriendMonsterNum) return;
        const MonsterData& monster = Data::monsterData.Get(term[1]);
        int own = campaign_->defeateCount()[index], friends = friends_[index];
        // The player and the friends count together: 20 wanted, 5 own and 7 from friends leave 8.
        // A negative sum counts as 0. Going past the goal gives a value below 1, which is treated
        // as done.
        int left = term[2] - std::max(own + friends, 0);
        DrawFrame(g, 0, left < 1, x, y);

        constexpr int kAxis = CAMPAIGN_WIDTH / 2, kGround = 70;
        // Keeps a large monster from covering the neighbouring cells.
        g.ClipRect(x, y, CAMPAIGN_WIDTH, 88, true);
        DrawMonsterEx(g, monster, x + kAxis, y + kGround, {.seb = 1, .frame = loopCounter_},
                      {.xl = 50});
        // The clip ends at y + 88, so it must be gone before the lower line of numbers is drawn at
        // y + 85.
        g.PopClip();
        if (left < 1) {
            g.PushFont(12);
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold("達成", x + kAxis, y + 44, AppData::ColorBlue, kMiddle);
            g.PopFont();
        }
        // The text alternates between the task and the number that is left
        std::string task = left < 1 || loopCounter_ % 60 < 30
                               ? Language::LT("<0><br><1>体倒せ!", monster.name, term[2])
                               : Language::LT("残り<0>体", left);
        // A finished target keeps the first text, so the number left is not shown once it is 0 or
        // less.
        TextLayout::Draw(g, task, x + 2, y + 3, CAMPAIGN_WIDTH - 4, 26, AppData::ColorWhite, 2,
                         Graphics::ANCHOR_CENTER);
        DrawShare(g, "あなた", own, x, y + CAMPAIGN_HEIGHT - 24);
        if (Config::INTERNET) DrawShare(g, "ﾌﾚﾝﾄﾞ", friends, x, y + CAMPAIGN_HEIGHT - 13);
    }
    static void DrawShare(Graphics& g, const char* who, int defeats, int x, int y) {
        g.SetColor(AppData::ColorWhite);
        g.DrawString(who, x + 4, y, Graphics::ANCHOR_LEFT, AppData::ColorWhite);
        g.DrawString(int64_t(defeats), x + CAMPAIGN_WIDTH - 4, y, Graphics::ANCHOR_RIGHT);
    }

    // Null until OnInit has found a campaign. The form does not own it.
    CampaignData* campaign_ = nullptr;
    std::vector<int> friends_;  // the numbers of friends, for each target
    int64_t nextRefresh_ = 0;   // in seconds
    Debt prize_{*this};
    TownHeader header_{*this};
    // Three cells and two gaps are 3 * 72 + 2 * 2 = 220 wide, so drawn from x = 10 the grid ends
    // at 230.
    ScreenList list_{*this,
                     {.cellW = CAMPAIGN_WIDTH,
                      .cellH = CAMPAIGN_HEIGHT,
                      .gapX = 2,
                      .gapY = 14,
                      .columns = 3,
                      .lower = 22}};
};

}  // namespace

SubFormRef CreateCampaign() { return std::make_shared<Campaign>(); }

}  // namespace game
