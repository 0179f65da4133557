/*
 * Two offers show how many diamonds friends have earned, and the player takes them or puts them
 * off. Taking pays nothing yet: Take() opens one or more reports, and a report pays when it
 * closes. It first calls the function that it was given, which marks the bonus as paid in
 * MyFriend, then hands out the diamonds and saves the game. Offers and reports share DrawBonus,
 * which also sets the origin that the buttons of an offer count from.
 */
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/online/my_friend.h"
#include "game/program/save_recorder.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"
#include "graphics/text_layout.h"
#include "language/language.h"

// Diamonds for friends: for the hours that they play, and once for each new friend.
namespace game {
namespace {

constexpr int kWidth = 204, kHeight = 116;

// A strip with a title. Under it a panel with two people who cheer about `count` diamonds.
void DrawBonus(Graphics& g, const std::string& title, const std::string& text, int count,
               int frame) {
    using AppData::Rgb;
    // Moves the origin so that the area of 204 by 116 is centred. It is not put back here, and the
    // callers go on drawing from it.
    SetOffsetPosCenter(g, kWidth, kHeight);
    DrawBox(g, -6, -6, kWidth + 12, kHeight + 12, {Rgb(109, 84, 51), Rgb(252, 244, 200)});
    DrawBox(g, 26, 0, 152, 19, {Rgb(255, 210, 25), Rgb(255, 250, 226)});
    g.DrawString(title, kWidth / 2, 4, Graphics::ANCHOR_CENTER, AppData::ColorBlack);
    DrawBox(g, 0, 22, kWidth, 68, {Rgb(7, 56, 158), Rgb(206, 217, 152)});
    Shape::FillGradationRectV(g, 2, 24, kWidth - 4, 64, Rgb(114, 142, 176), Rgb(80, 86, 155), 4);
    DrawChara(g, 18, 84, RESCOM2_SEB_CHARA_JUMP, frame, RESCOM2_IMG_TOWNSWOMAN);
    DrawChara(g, kWidth - 18, 84, RESCOM2_SEB_CHARA_JUMP, frame, RESCOM2_IMG_WREN);
    TextLayout::Draw(g, text, 4, 25, kWidth - 8, 30, AppData::ColorWhite, 2, kMiddle);
    // The amount is 136 wide from x = 34, so it ends at 170 and stays between the two people, who
    // stand at 18 and 186.
    TextLayout::Draw(g, fmt::format("<pic=money> {}", count), 34, 64, kWidth - 68, 20,
                     AppData::ColorWhite, 0, kMiddle);
}

// Answers one string for two places in a text: 135 minutes give 2 and 15 with a tab between them,
// for <0> and <1>.
std::string Hours(int minutes) { return fmt::format("{}\t{}", minutes / 60, minutes % 60); }

// The diamonds are paid exactly once, when the screen closes for any reason.
class FriendBonusReport final : public SubForm {
  public:
    FriendBonusReport(int count, std::string text, std::function<bool()> take)
        : SubForm({.type = TYPE_FRIEND_PRESENT, .right = SOFT_NONE}),
          count_(count),
          text_(std::move(text)),
          take_(take) {}

  private:
    // A tap does nothing up to count 20, so the report cannot close the moment it appears. Count
    // 21 is the first that closes it.
    static constexpr int kDeaf = 20;

    void OnInit() override { paper_.Start(); }
    void OnUpdate() override {
        if (loopCounter_ == 1) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        paper_.Update();
    }
    void OnSelect() override {
        if (loopCounter_ > kDeaf) Pop();
    }
    // std::exchange empties take_ before the call, so a second run finds nothing to pay. An empty
    // take_, or one that answers false, ends here without diamonds and without saving. The save
    // comes last so that it holds both the mark and the payment.
    void OnFinish() override {
        if (!take_ || !std::exchange(take_, nullptr)()) return;
        MyFriend::PlayBonus(count_);
        SaveRecorder::SaveGameOrTell();  // the system save knows what was paid
    }
    void OnDraw(Graphics& g) override {
        DrawBonus(g, Language::LT("ﾌﾚﾝﾄﾞﾎﾞｰﾅｽGET"), text_, count_, loopCounter_);
        paper_.Draw(g);
        GameView::AddTouch(ID_DLGCMD);
    }

    int count_;
    std::string text_;
    std::function<bool()> take_;  // marks it as paid; false: it was paid before
    PaperStorm paper_;
};

// The player can take the diamonds now or later.
class FriendBonusOffer : public SubForm {
  public:
    FriendBonusOffer() : SubForm({.type = TYPE_FRIEND_PRESENT, .right = SOFT_NONE}) {}

  protected:
    static MyFriend& Me() { return MyFriend::GetInstance(); }
    virtual void Take() = 0;
    // Answers the flag itself and not a copy, so that OnButton can set it. The flag belongs to
    // MyFriend and outlives this screen.
    virtual bool& PutOff() = 0;
    void DrawOffer(Graphics& g, const std::string& title, const std::string& text, int count) {
        // Has to come first, since the buttons use its origin. They start at y = 94, just below
        // the panel, which ends at 22 + 68 = 90.
        DrawBonus(g, title, text, count, loopCounter_);
        DrawButton(g, "受け取る", 3, 94, TAKE);
        DrawButton(g, "また次回", kWidth - 101, 94, LATER);
    }

  private:
    enum Button { TAKE, LATER };
    // Both answers close the offer, but only LATER sets the flag.
    void OnButton(int button) override {
        if (button == TAKE)
            Take();
        else
            PutOff() = true;
        Pop();
    }
};

class PlayBonus final : public FriendBonusOffer {
    bool& PutOff() override { return Me().alreadyCheckPlayTimeBonus_; }
    void Take() override {
        int minutes = Me().Saved(MyFriend::FRISAVEI_MINUTE_DIFF);
        // With no bonus due, no report opens and the offer just closes.
        if (Me().GetPlayBonus() == 0) return;
        Push(std::make_shared<FriendBonusReport>(
            Me().GetPlayBonus(), Language::LT("<0>時間<1>分", Hours(minutes)), [minutes] {
                // Takes off only the minutes that this report stands for. With 130 minutes at the
                // tap and 10 more added before the report closes, 10 are left; writing 0 would
                // lose them.
                SecureInt& left = Me().Saved(MyFriend::FRISAVEI_MINUTE_DIFF);
                left = left - minutes;
                return true;
            }));
    }
    void OnDraw(Graphics& g) override {
        int count = Me().GetPlayBonus(), minutes = Me().Saved(MyFriend::FRISAVEI_MINUTE_DIFF);
        std::string text = Language::LT("ﾌﾚﾝﾄﾞから <0>時間<1>分 取得", Hours(minutes));
        if (count == MyFriend::PLAY_BONUS_MAX) text += "<br>" + Language::LT("(最大)");
        DrawOffer(g, Language::LT("ﾌﾚﾝﾄﾞﾎﾞｰﾅｽ(<0>分毎)", int(MyFriend::PLAY_BONUS_INTERVAL_MINUTE)),
                  text, count);
    }
};

class NewFriendBonus final : public FriendBonusOffer {
    bool& PutOff() override { return Me().alreadyCheckNewFriendBonus_; }
    // Each new screen opens below the one before.
    void Take() override {
        // The talks are pushed before the reports, so the player reads them first.
        for (const char* text :
             {"おめでとうございます!<br>新しい<co=60,100,200>フレンド</"
              "co>が登録されボーナスが入りました!",
              "一緒にプレイしていれば今後もボーナスが入っていきますよ!",
              "ちなみに<co=255,0,0>アプリは削除しないで</"
              "co>下さいね。削除するとフレンドが全部消えて戻せなくなってしまいます。"})
            Push(MakeTalkForm(0, text, "", 2));
        // Three new friends give three reports, and each pays one PLAY_NEW_FRIEND_BONUS. The id is
        // copied because the function runs later, when `other` may be gone. If TakeNewFriend
        // answers false, that report pays nothing.
        for (const Friend& other : Me().newFriendList())
            Push(std::make_shared<FriendBonusReport>(
                MyFriend::PLAY_NEW_FRIEND_BONUS,
                Language::LT("<0>さんが\nﾌﾚﾝﾄﾞになりました!", other.name),
                [id = other.friendId] { return Me().TakeNewFriend(id); }));
    }
    void OnDraw(Graphics& g) override {
        // The offer shows the sum of what the reports pay one by one.
        int count = int(Me().newFriendList().size());
        DrawOffer(g, Language::LT("ﾌﾚﾝﾄﾞﾎﾞｰﾅｽ"),
                  Language::LT("フレンドが<co=254,233,1><0>人</co>増えました!", count),
                  MyFriend::PLAY_NEW_FRIEND_BONUS * count);
    }
};

}  // namespace

SubFormRef CreatePlayBonus() { return std::make_shared<PlayBonus>(); }
SubFormRef CreateNewFriendBonus() { return std::make_shared<NewFriendBonus>(); }

}  // namespace game
