/*
 * Moves the realm between two devices by means of a data code. Sending asks the service for a
 * code, hands it to Migration and closes the form. Receiving first looks for a realm that waits at
 * the player's account, if he is logged in, and otherwise asks for a typed code. Both ways meet in
 * Receive, which asks before it overwrites a realm and calls for a restart when the data has
 * arrived.
 */
#include "game/online/migration.h"

#include "app/main_panel.h"
#include "base/calendar.h"
#include "base/errors.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/system_save.h"
#include "game/online/account.h"
#include "game/program/save_recorder.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

constexpr const char* kExplanation =
    "① "
    "現在プレイしている端末で\n「ゲームデータを送る」を選び、\n表示されるデータコードをメモします。"
    "\n\n② 移行先の端末でアプリを起動し\n「ゲームデータを受け取る」を選び、"
    "\nパスワードを入力してダウンロードします。"
    "\n\n<co=255,64,0>データコードの有効期限は1週間です\n移行元の端末ではプレイ出来なくなります</"
    "co>";
// Limit for the input panel.
constexpr int kCodeLength = 12;

std::string Stamp(int64_t seconds) {  // "2026/01/30 09:05:00"
    // The service counts in seconds, the calendar in milliseconds.
    JCalendar when(seconds * 1000);
    // MONTH counts from 0, so January is 0 and is printed as 01. The padding keeps the two-digit
    // parts equally wide.
    return fmt::format("{}/{:02}/{:02} {:02}:{:02}:{:02}", when.Get(JCalendar::YEAR),
                       when.Get(JCalendar::MONTH) + 1, when.Get(JCalendar::DATE),
                       when.Get(JCalendar::HOUR_OF_DAY), when.Get(JCalendar::MINUTE),
                       when.Get(JCalendar::SECOND));
}

// Sends this realm to another device, or receives one from another device.
class MigrationForm final : public SubForm {
    enum Button { SEND, RECEIVE };

    using Move = MorvoAccountConnect::Move;

    // A save that has already been moved away does not count. It cannot be sent again, and
    // receiving over it needs no question.
    static bool HasRealm() {
        return AppData::SaveDataExists() && !Migration::GetInstance().IsComplete();
    }

    void OnButton(int button) override {
        if (button == SEND && !HasRealm())
            Notice("セーブデータがありません");
        else if (button == SEND)
            Ask("ゲームデータの移行を始めます", [this] { Send(); });
        else
            AskToReceive();
    }

    // A realm that waits for the player's account needs no code.
    void AskToReceive() {
        // Without a login there is no account to ask, so the request is skipped.
        if (!LoginForm::IsLogined()) return AskForCode();
        Online(*this, MorvoAccountConnect::GetMorvoAccountMigData(),
               [this](std::optional<std::optional<Move>> waiting) {
                   // The outer optional is empty if the request failed, the inner one if nothing
                   // waits. Both lead to the code without a notice, since a typed code works in
                   // either case.
                   if (!waiting || !*waiting) return AskForCode();
                   Offer(**waiting);
               });
    }

    // The handler is for errors thrown while the move is being prepared. A request that fails is
    // reported through an empty `code` instead.
    void Send() try {
        Online(*this, Migration::GetInstance().ConnectMigrationStart(),
               [this](std::optional<std::string> code) {
                   if (!code) return Notice(Http::GetErrorText());
                   // The code is handed over before Pop, because this form does not keep it.
                   Migration::GetInstance().Start(*code);
                   Pop();  // the title screen shows the code
               });
    } catch (const MorvoException& error) {
        Notice(SaveRecorder::FailureText(error));
    }

    void Offer(const Move& waiting) {
        // The order must match the labels of the dialog, which are separated by a tab: the first
        // is code entry, the second is yes. Another answer does nothing.
        enum { kCode, kYes };
        Push(MakeDialog(
            Language::LT("最終更新[<0>]<br>モルヴォアカウントに紐づいたデータが見つかりました。"
                         "<br>このデータで復元しますか?",
                         Stamp(waiting.time)),
            "ｺｰﾄﾞ入力\tはい", [this, code = waiting.code](int answer) {
                if (answer == kYes) Receive(code);
                if (answer == kCode) AskForCode();
            }));
    }

    void AskForCode() {
        auto panel = MainPanel::Create(Language::LT("ﾃﾞｰﾀｺｰﾄﾞを入力して下さい"), "", kCodeLength,
                                       MainPanel::ALPHA, Language::LT("ﾃﾞｰﾀｺｰﾄﾞ"));
        panel->SetEndMark(false);
        panel->SetTrim(true);
        panel->Show(Keep([this](std::optional<std::string> code) {
            // A cancelled or empty entry leaves the form as it was.
            if (code && !code->empty()) Receive(*code);
        }));
    }

    void Receive(const std::string& code) {
        // Holds its own copy of the code, because it may run only after the player has answered
        // the question, when the parameter is gone.
        auto receive = [this, code] {
            Online(*this, Migration::Receive(code), [this](std::optional<int> state) {
                if (!state) return Notice(Http::GetErrorText());
                // Two failures are told apart: no state means that the request failed, a state
                // other than complete means that the code was not accepted.
                if (*state != Migration::MIGRATION_COMPLETE)
                    return Notice("このデータコードは使えません");
                Migration::AskForRestart();
            });
        };
        // The question is asked only if there is a realm to lose.
        if (HasRealm())
            Ask("このデータで上書きします。\nｱﾌﾟﾘを終了します", receive);
        else
            receive();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "ゲームデータの移行方法", CLOSE_BUTTON);
        g.PushFont(10);
        TextLayout::Draw(g, Language::LT(kExplanation), 12, kMiddle, 212, 132,
                         AppData::Rgb(30, 30, 30), 3, kMiddle);
        g.PopFont();
        constexpr int kWidth = 140;
        ButtonLook wide = {.seb = RESCOM_SEB_BUTTON_WIDE, .width = kWidth};
        // Centres both buttons: a window 240 wide gives (240 - 140) / 2 = 50.
        int x = (winW_ - kWidth) / 2;
        DrawButton(g, "ゲームデータを送る", x, 174, SEND, wide);
        DrawButton(g, "ゲームデータを受け取る", x, 202, RECEIVE, wide);
    }
};

}  // namespace

SubFormRef CreateMigration() { return std::make_shared<MigrationForm>(); }

}  // namespace game
