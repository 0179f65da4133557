/*
 * Registers the player's name with the service, either for the first time or as a change. OnInit
 * decides which by looking for an existing name, and `isNew_` then selects the texts, the button
 * for the terms and the data that is sent. Typing changes only `name_`; Register checks it, sends
 * it and stores it locally once the service has agreed. After that the form closes and the screen
 * from `next_`, if there is one, opens.
 */
#include "app/canvas.h"
#include "app/main_panel.h"
#include "base/config.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"
#include "service/http.h"
#include "service/player_name.h"

namespace game {
namespace {

// Limit of the input panel, in half-width characters; a full-width one takes the space of two.
constexpr int kNameLength = 12;

// Asks for the name that other players see. The player also agrees to the terms.
class Nickname final : public SubForm {
  public:
    explicit Nickname(std::function<SubFormRef()> next) : next_(std::move(next)) {}

  private:
    enum Button { TERMS, NAME, START };

    void OnInit() override {
        MyFriend& me = MyFriend::GetInstance();
        name_ = me.CheckRegistFriend() ? me.GetFriendName() : "";
        // A registered player whose stored name is empty is also treated as new.
        isNew_ = name_.empty();
        AppData::Saved(AppData::SYSSAVEI_AGREE_KIYAKU) = 1;  // the terms were shown
    }
    void OnButton(int button) override {
        if (button == TERMS)
            Canvas::OpenBrowser(Config::PORTAL_SITE + "/terms.html");
        else if (button == NAME)
            EnterName();
        else
            Register();
    }

    void EnterName() {
        std::string label = Language::LT("ﾆｯｸﾈｰﾑ");
        // Only the Japanese label states the limit, in full-width characters: 12 / 2 = 6.
        if (Language::Japanese()) label += Language::LT("(全角<0>文字)", kNameLength / 2);
        MainPanel::Create(label, name_, kNameLength, MainPanel::KANA, Language::LT("ﾆｯｸﾈｰﾑ"))
            ->Show(Keep([this](std::optional<std::string> name) {
                // Cancelling or clearing the input keeps the former name. The new one is not sent
                // until the player presses START.
                if (name && !name->empty()) name_ = *name;
            }));
    }
    void Register() {
        // The checks run from plain to special, so that the player gets the most fitting message:
        // a name of blanks passes this one and is stopped by the next.
        if (name_.empty()) return Notice("ﾆｯｸﾈｰﾑを入力してください");
        if (Trim(name_).empty()) return Notice("空白以外で入力してください");
        // An end mark from the panel is not counted: the comparison gives 1 or 0, so 13 characters
        // including the mark count as 12.
        if (CountCodePoints(name_) - name_.ends_with(MainPanel::END_MARK) > kLongestPlayerName)
            return Notice("内容を短くして下さい");
        if (!MyFriend::IsEffectiveRegistName(name_)) return Notice("利用できない文字があります");
        MyFriend& me = MyFriend::GetInstance();
        // An unchanged name needs no request. The form just closes, and `next_` is not opened on
        // this path.
        if (!isNew_ && name_ == me.GetFriendName()) return void(Pop());
        // The stored minute goes along only with a first registration; a change of name sends -1
        // in its place.
        int minutes = isNew_ ? int(me.Saved(MyFriend::FRISAVEI_MINUTE_MY)) : -1;
        Online(*this, MyFriend::CgiRegistFriend(name_, minutes), [this](std::optional<bool> done) {
            if (!done) return Notice(Http::GetErrorText());
            // Set only after the service has accepted the name, so that a failed request leaves
            // the old name in place on this device.
            MyFriend::GetInstance().SetFriendName(name_);
            AppData::SaveSystemLater();
            Pop();
            // Pushed after Pop, so the next screen takes the place of this form instead of lying
            // on top of it.
            if (next_) AppData::Push(next_());
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, isNew_ ? "ゲームの前に…" : "改名", CLOSE_BUTTON);
        // Drawn only for a new player, who agrees to the terms with the START button.
        if (isNew_)
            DrawButton(g, "利用規約を確認する", 28, 40, TERMS,
                       {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 180});
        g.SetColor(AppData::Rgb(30, 30, 30));
        g.DrawString(Language::LT(isNew_ ? "ﾆｯｸﾈｰﾑを入力" : "新しいﾆｯｸﾈｰﾑを入力してね"), 118, 82,
                     Graphics::ANCHOR_CENTER);
        DrawBox(g, 24, 98, 188, 24, {AppData::Rgb(116, 90, 57), AppData::ColorWhite});
        // An empty name is replaced by a hint in grey, so that the hint does not look like a name.
        g.SetColor(name_.empty() ? AppData::Rgb(166, 167, 179) : AppData::Rgb(30, 30, 30));
        g.DrawString(name_.empty() ? Language::LT("ここをタッチ") : name_, 118, 105,
                     Graphics::ANCHOR_CENTER);
        // Makes the drawn box act as the NAME button. The rectangle repeats that of DrawBox above,
        // and the two must be changed together.
        GameView::AddTouch(g, ID_BUTTON, 24, 98, 188, 24, VALUE_BUTTON | NAME);
        g.PushFont(8);
        g.SetColor(AppData::Rgb(109, 84, 51));
        g.DrawString(Language::LT("※あとで変更できます※"), 118, 128, Graphics::ANCHOR_CENTER);
        g.PopFont();
        DrawButton(g, isNew_ ? "規約に同意してスタート" : "OK", 28, 160, START,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 180});
    }

    // May be empty, as it is by default; Register tests it before the call.
    std::function<SubFormRef()> next_;  // opens when the player has a name
    std::string name_;
    bool isNew_ = true;
};

}  // namespace

SubFormRef CreateNickname(std::function<SubFormRef()> next) {
    return std::make_shared<Nickname>(std::move(next));
}

}  // namespace game
