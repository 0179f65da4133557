/*
 * Opens a menu with two rows once the player has a nickname and a character to send. OnInit asks
 * for the nickname if there is none, and Greet() then looks for the character. If there is none,
 * an explanation and the profile screen take the place of the menu. helper_ holds the character
 * that was found, and the menu is drawn only while it is alive.
 */
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/dialog.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/button_column.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "language/language.h"

namespace game {
namespace {

// Four people stand around the button under an explanation. A tap anywhere presses it.
class FriendAbout final : public Dialog {
  public:
    explicit FriendAbout(std::string_view text)
        : Dialog(text, "ｷｬﾗ登録", {}, {.title = "フレンド郵便局"}) {}

  private:
    void DrawMessage(Graphics& g) override {
        constexpr int kFeet = 140;
        constexpr struct {
            int picture, x;
        } kPeople[] = {{RESCOM2_IMG_TOWNSMAN, 22},
                       {RESCOM2_IMG_WREN, 46},
                       {RESCOM2_IMG_OLD_MAN, 184},
                       {RESCOM2_IMG_TOWNSWOMAN, 208}};
        DrawMessageBox(g, text_);
        // The animation frame stays 0, so the movement comes from the height alone: counts 0 to 7
        // give 140, 8 to 15 give 141, and then 140 comes again.
        for (auto [picture, x] : kPeople)
            DrawChara(g, x, kFeet + loopCounter_ / 8 % 2, RESCOM2_SEB_CHARA_JUMP, 0, picture);
        GameView::AddTouch(ID_DLGCMD);
    }
};

// The house for friends: the character that the player sends to help others, and the list of
// friends.
class FriendMenu final : public SubForm {
  public:
    FriendMenu() : SubForm({.window = WINDOW_NONE}) {}

  private:
    enum Row { SELF, SEARCH };

    void OnInit() override {
        if (!MyFriend::GetInstance().CheckRegistFriend()) {
            Await(CreateNickname(), [this](SubForm&) {
                // Checks again, since the nickname screen can close without a nickname. The menu
                // closes then, too.
                MyFriend::GetInstance().CheckRegistFriend() ? Greet() : void(Pop());
            });
        } else {
            Greet();
        }
    }

    // Friends help each other with the characters that they send. So the player has to choose one
    // first, and the menu closes.
    void Greet() {
        helper_ = FindHelper(*world_);
        if (helper_) return;
        // A saved id without a living character means that the chosen one has gone. An id of 0
        // means that none is saved, and the player gets the introduction.
        Await(std::make_shared<FriendAbout>(
                  AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID)
                      ? "設定していたキャラクターがいなくなりました。<br>あたらしく設定してください"
                      : "全国のユーザー達とフレンドになると<br>ともに助け合うことができます。<br>"
                        "<br>まずは自分のキャラを登録しましょう"),
              [this](SubForm&) {
                  // helper_ is null here, so the profile opens without a character chosen before.
                  Push(Profile());
                  Pop();
              });
    }
    SubFormRef Profile() const {
        return CreateResidentProfile(helper_, {.ctrl = RESIDENT_CTRL_FRIEND_DECIDE});
    }

    void OnButton(int row) override {
        if (row == SEARCH) return void(Push(CreateFriendList()));
        // The choice can change in the profile, so the character is looked up again before the
        // menu is used further. If none is found, the menu closes.
        Await(Profile(), [this](SubForm&) {
            helper_ = FindHelper(*world_);
            if (!helper_) Pop();
        });
    }
    void OnBack() override { column_.Leave(); }

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(helper_)) return;
        // The order has to match Row, because OnButton gets the place of a row as its number.
        column_.Draw(g, {{.caption = Language::LT("自分のキャラを確認"),
                          .captionX = 106,
                          .draw =
                              [this](Graphics& g, int x, int y) {
                                  DrawHuman(g, *helper_, x + 30, y + 43,
                                            {.dir = 1, .frame = loopCounter_});
                              }},
                         {.caption = Language::LT("フレンドを探す"),
                          .captionX = 106,
                          .draw = [this](Graphics& g, int x, int y) {
                              DrawChara(g, x + 30, y + 43, RESCOM2_SEB_CHARA_TALK_R, loopCounter_,
                                        RESCOM2_IMG_WREN);
                          }}});
        // Left out while another screen lies on top, so that the question does not show behind it.
        if (AppData::IsTopForm(this)) DrawAssistPopup(g, loopCounter_, "どちらにしましょう");
    }

    // Belongs to the world and not to the menu, so the character can disappear while the menu is
    // open. OnDraw therefore checks it each time.
    Entity* helper_ = nullptr;
    ButtonColumn column_{*this, 9};
};

}  // namespace

SubFormRef CreateFriendMenu() { return std::make_shared<FriendMenu>(); }

}  // namespace game
