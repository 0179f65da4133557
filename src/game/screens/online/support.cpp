/*
 * Lets the player send saves or error information to support, or fetch a save with a code and
 * write it over the local one. The reason passed by the three Create functions decides which rows
 * the menu has. A row's action starts a request through Online, whose callback clears transfer_
 * and then retries, shows a notice or hands the file to Take. While transfer_ is set, OnDraw shows
 * its progress in place of the hint. Take checks a file before it stores it, and a failed step
 * leads to a notice or a retry.
 */
#include "game/online/support.h"

#include "app/application.h"
#include "app/main_panel.h"
#include "base/errors.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/program/save_recorder.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kCodeLength = 12;
constexpr const char* kThanks =
    "送信を完了しました。\nご協力ありがとうございます。\nサポートへのご連絡も\nお願い致します。("
    "連絡先はサイトへ)";
constexpr const char* kThanksForReport =
    "送信ありがとうございました。\n調査完了まで時間がかかる場合がございます。"
    "\n\n※ストアで最新版をご確認ください。\n※アプリは削除しないでください。";

// Sends the player's saves to the support team and loads the repaired ones. After a fault that ends
// the game it offers to send a report.
class SupportForm final : public SubForm {
  public:
    enum Reason { ASKED, CRASH, NO_BOOT };
    SupportForm(Reason reason, std::string error) : reason_(reason), error_(std::move(error)) {}

  private:
    struct Row {
        const char* label;
        std::function<void()> choose;
        // Set for the row that sends the saves, so that OnDraw writes their size at its right
        // edge.
        bool tellsSize = false;
    };

    void OnInit() override {
        // The rows copy this function, since they call it after OnInit has returned. The `all` row
        // asks before it calls it, the `report` row calls it at once.
        auto send = [this](bool withSaves) {
            Send(Support::PlanToSend(withSaves, reason_ == CRASH));
        };
        Row all{"全てのﾃﾞｰﾀを送信",
                [this, send] { Ask("全てのデータを送信します", [send] { send(true); }); }, true};
        Row report{"エラー情報だけを送信", [send] { send(false); }};
        Row error{"エラー内容を表示する", [this] { Notice(error_); }};
        Row code{"お問合せコードを入力", [this] { AskForCode(); }};
        if (reason_ == ASKED) rows_ = {all, code};
        if (reason_ == CRASH) rows_ = {report, all, error};
        if (reason_ == NO_BOOT) rows_ = {all, error, code};
        // The list only knows a count. OnSelect and OnDraw use its indexes directly in rows_, so
        // the two must agree in length.
        list_.Show(int(rows_.size()));
    }
    void OnSelect() override {
        if (auto row = list_.chosen()) rows_[*row].choose();
    }

    void Send(Support::TransferRef transfer) {
        // The member is for OnDraw. The callback holds a reference of its own, so a retry can use
        // the same transfer after transfer_ was cleared.
        transfer_ = transfer;
        way_ = "データの送信中";
        Online(*this, Support::Send(transfer), [this, transfer](std::optional<bool> sent) {
            transfer_ = nullptr;
            // The saved error texts are cleared only below, so an attempt without an answer keeps
            // them.
            if (!sent) return AskAgain([this, transfer] { Send(transfer); });
            AppData::Saved(AppData::SYSSAVES_ERROR) = AppData::Saved(AppData::SYSSAVES_SAVE_ERROR) =
                "";
            AppData::SaveSystemLater();
            Notice(reason_ == CRASH ? kThanksForReport : kThanks, [this] { Pop(); });
        });
    }
    void AskAgain(std::function<void()> again) {
        Ask("エラーが発生しました\nリトライしますか？", std::move(again));
    }

    void AskForCode() {
        auto panel =
            MainPanel::Create(Language::LT("サポート専用\nお問合せｺｰﾄﾞを入力して下さい"), "",
                              kCodeLength, MainPanel::ALPHA, Language::LT("お問合せｺｰﾄﾞ"));
        panel->SetEndMark(false);
        panel->SetTrim(true);
        panel->Show(Keep([this](std::optional<std::string> code) {
            // A missing or empty code starts no request. Each accepted code gets a new Transfer,
            // while a retry goes on with the one it has.
            if (code && !code->empty()) Receive(std::make_shared<Support::Transfer>(), *code);
        }));
    }
    void Receive(Support::TransferRef transfer, const std::string& code) {
        transfer_ = transfer;
        way_ = "データの受信中";
        // `code` is a reference parameter, so it is copied for the callback, which may run after
        // this method has returned.
        Online(*this, Support::Receive(transfer, code), [=, this](std::optional<size_t> size) {
            transfer_ = nullptr;
            if (!size) return AskAgain([=, this] { Receive(transfer, code); });
            // A size of 0 is an answer, not a failure: nothing belongs to this code, so a retry is
            // not offered.
            if (*size == 0) return Notice("該当するデータが存在しません。");
            Take(transfer->file, code);
        });
    }

    // The service deletes the file only after it was written here.
    void Take(const Bytes& file, const std::string& code) {
        Support::Received received = {};
        try {
            // Neither Store nor Remove has run yet, so a damaged file ends here without replacing
            // a save.
            received = Support::Check(file);
        } catch (const MorvoException& error) {
            return Notice("受信したデータが壊れています。");
        }
        // This kind is stored without a question and the game goes on. Any other kind asks first
        // and ends the application.
        if (received == Support::Received::Realm) {
            if (!Store(file, true)) return;
            // Nobody waits for this result. The notice appears at once, and closing it closes the
            // form.
            Start(Job<bool>{.fetch = Support::Remove(code)}, Lane::Service);
            return Notice("受信完了しました。", [this] { Pop(); });
        }
        // Calling take stores nothing yet. It returns the function that does, which the dialog
        // below runs at once with the trailing ().
        auto take = [=, this](bool keepsIdentity) {
            return [=, this] {
                if (!Store(file, keepsIdentity)) return;
                // The application ends whatever the result of the removal is, because the file is
                // already stored.
                Online(*this, Support::Remove(code),
                       [](std::optional<bool>) { IApplication::GetCurrentApp().Terminate(); });
            };
        };
        Ask("このデータで上書きします。\nｱﾌﾟﾘを終了します", [=, this] {
            enum { kNo, kYes };
            Push(MakeDialog("システムデータも上書きしますか", "いいえ\tはい", [=](int answer) {
                // "No" is 0 and gives take(true), so the identity is kept. "Yes" is 1 and gives
                // take(false). Any other answer stores nothing.
                if (answer == kYes || answer == kNo) take(answer == kNo)();
            }));
        });
    }

    // Turns the exception into a notice and false. Callers must then return before Remove, so that
    // the file can be fetched again with the same code.
    bool Store(const Bytes& file, bool keepsIdentity) try {
        Support::Take(file, keepsIdentity);
        return true;
    } catch (const MorvoException& error) {  // the disk is full, for instance
        Notice(SaveRecorder::FailureText(error));
        return false;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "お問合せﾃﾞｰﾀの送信", CLOSE_BUTTON);
        list_.Draw(g, 12, 40, [&](int i, int x, int y) {
            const Row& row = rows_[i];
            g.SetColor(AppData::Rgb(255, 225, 159));
            g.FillRect(x, y, 212, 24);
            g.SetColor(AppData::Rgb(30, 30, 30));
            g.DrawString(row.label, x + 8, y + 7);
            // Rounds up to whole units: a size of 1 gives 1024 / 1024 = 1k, and 1025 gives 2048 /
            // 1024 = 2k.
            if (row.tellsSize)
                g.DrawString(fmt::format("{}k", (Support::SavesSize() + 1023) / 1024), x + 204,
                             y + 7, Graphics::ANCHOR_RIGHT);
        });
        g.SetColor(AppData::Rgb(60, 100, 200));
        std::string hint = Language::LT("送る内容を選んでください");
        if (transfer_) hint = fmt::format("{} {}%", Language::LT(way_), int(transfer_->percent));
        g.DrawString(hint, 118, 190, Graphics::ANCHOR_CENTER);
    }

    const Reason reason_;
    const std::string error_;
    Support::TransferRef transfer_;  // in progress
    // Points to a literal set by Send or Receive, and is read only while transfer_ is set.
    const char* way_ = "";
    List<Row> rows_;
    ScreenList list_{*this, {.cellW = 212, .cellH = 24, .gapY = 6, .height = 140}};
};

}  // namespace

SubFormRef CreateSupport() { return std::make_shared<SupportForm>(SupportForm::ASKED, ""); }
SubFormRef CreateErrorReport(std::string error) {
    return std::make_shared<SupportForm>(SupportForm::CRASH, std::move(error));
}
SubFormRef CreateBootReport(std::string error) {
    return std::make_shared<SupportForm>(SupportForm::NO_BOOT, std::move(error));
}

}  // namespace game
