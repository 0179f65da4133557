#include "game/online/support.h"

#include "app/application.h"
#include "app/main_panel.h"
#include "base/errors.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kCodeLength = 12;

// Sends the player's saves to those who help, and fetches what they have mended. After a fault that
// ends the game it offers to report it.
class SupportForm final : public SubForm {
  public:
    explicit SupportForm(std::string error) : error_(std::move(error)) {}

  private:
    struct Row {
        const char* label;
        std::function<void()> choose;
        bool tellsSize = false;
    };

    void OnInit() override {
        Row all{"全てのﾃﾞｰﾀを送信",
                [this] {
                    Ask("全てのデータを送信します", [this] { Send(Support::PlanToSend(true)); });
                },
                true};
        if (error_.empty())
            rows_ = {all, {"お問合せコードを入力", [this] { AskForCode(); }}};
        else
            rows_ = {{"エラー情報だけを送信", [this] { Send(Support::PlanToSend(false)); }},
                     all,
                     {"エラー内容を表示する", [this] { Notice(error_); }}};
        list_.Show(int(rows_.size()));
    }
    void OnSelect() override {
        if (auto row = list_.chosen()) rows_[*row].choose();
    }

    void Send(Support::TransferRef transfer) {
        Online(*this, Support::Send(transfer), [this, transfer](std::optional<bool> sent) {
            if (!sent) return AskAgain([this, transfer] { Send(transfer); });
            AppData::Saved(AppData::SYSSAVES_ERROR) = AppData::Saved(AppData::SYSSAVES_SAVE_ERROR) =
                "";
            AppData::SaveSystemLater();
            Notice(
                "送信を完了しました。\nご協力ありがとうございます。\nサポートへのご連絡も\nお願い致"
                "します。",
                [this] { Pop(); });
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
            if (code && !code->empty()) Receive(std::make_shared<Support::Transfer>(), *code);
        }));
    }
    void Receive(Support::TransferRef transfer, const std::string& code) {
        Online(*this, Support::Receive(transfer, code), [=, this](std::optional<size_t> size) {
            if (!size) return AskAgain([=, this] { Receive(transfer, code); });
            if (*size == 0) return Notice("該当するデータが存在しません。");
            Take(transfer->file, code);
        });
    }

    // The service keeps the file until it has been written here.
    void Take(const Bytes& file, const std::string& code) {
        try {
            if (Support::Check(file) == Support::Received::Realm) {
                Support::Take(file, true);
                Start(Job<bool>{.fetch = Support::Remove(code)}, Lane::Service);
                return Notice("受信完了しました。", [this] { Pop(); });
            }
        } catch (const MorvoException& error) {
            return Notice("受信したデータが壊れています。");
        }
        auto take = [=, this](bool keepsIdentity) {
            return [=, this] {
                Support::Take(file, keepsIdentity);
                Online(*this, Support::Remove(code),
                       [](std::optional<bool>) { IApplication::GetCurrentApp().Terminate(); });
            };
        };
        Ask("このデータで上書きします。\nｱﾌﾟﾘを終了します",
            [=, this] { Ask("システムデータも上書きしますか", take(false), take(true)); });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "お問合せﾃﾞｰﾀの送信", CLOSE_BUTTON);
        list_.Draw(g, 12, 40, [&](int i, int x, int y) {
            const Row& row = rows_[i];
            g.SetColor(AppData::Rgb(255, 225, 159));
            g.FillRect(x, y, 212, 24);
            g.SetColor(AppData::Rgb(30, 30, 30));
            g.DrawString(row.label, x + 8, y + 7);
            if (row.tellsSize)
                g.DrawString(fmt::format("{}k", (Support::SavesSize() + 1023) / 1024), x + 204,
                             y + 7, Graphics::ANCHOR_RIGHT);
        });
        g.SetColor(AppData::Rgb(60, 100, 200));
        g.DrawString(Language::LT("送る内容を選んでください"), 118, 190, Graphics::ANCHOR_CENTER);
    }

    const std::string error_;
    List<Row> rows_;
    ScreenList list_{*this, {.cellW = 212, .cellH = 24, .gapY = 6, .height = 140}};
};

}  // namespace

SubFormRef CreateSupport() { return std::make_shared<SupportForm>(""); }
SubFormRef CreateErrorReport(std::string error) {
    return std::make_shared<SupportForm>(std::move(error));
}

}  // namespace game
