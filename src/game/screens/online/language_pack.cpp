#include "app/main_panel.h"
#include "base/config.h"
#include "base/text.h"
#include "game/common/colors.h"
#include "game/common/connect_form.h"
#include "game/online/morvo_service.h"
#include "game/screens/online/late_forms.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "graphics/graphics.h"
#include "io/asset_reader.h"
#include "io/checksum.h"
#include "language/language.h"
#include "language/pack_template.h"
#include "service/analytics_tracker.h"
#include "service/http.h"
#include "service/request.h"

namespace game {
namespace {

// Asks first, since the service may have just this text.
Fetch<bool> SendTemplate(const TranslatorPack& pack) {
    return [pack] {
        Bytes text(pack.text.begin(), pack.text.end());
        std::string about = MakeQuery("file", pack.file) + MakeQuery("ver", Config::APPLI_VERSION) +
                            MakeQuery("hash", int64_t(CRC64::GetValue(text)));
        const std::string cgi = "com/cgi/langpack.php";
        if (MorvoService::ConnectText(cgi + MakeQuery("mode", "check") + about) == "1")
            MorvoService::Connect(cgi + MakeQuery("mode", "set") + about, text);
        return true;
    };
}

// Another language for the game: one that it came with, or any file of translations. And a file for
// whoever wants to write one.
class LanguageForm final : public SubForm {
    enum Button { DOWNLOAD, TEMPLATE };

    void OnInit() override {
        for (const Language::PackFile& pack : Packs())  // as its speakers call it
            Language::AddPlayerText(pack.title);
        list_.Show(int(Packs().size()));
    }
    static const std::vector<Language::PackFile>& Packs() {
        return Language::GetSystemLanguagePackFiles();
    }
    void OnSelect() override {
        if (!list_.chosen()) return;
        const std::string& file = Packs()[*list_.chosen()].file;
        if (file == Language::GetLanguagePackFile()) return;
        Language::SetLanguagePack(file, {}, true);
        AnalyticsTracker::TrackPageView(true, Config::ANALYTICS_ID, {"language", file});
        AnalyticsTracker::DispatchPageView();
    }
    void OnButton(int button) override { button == DOWNLOAD ? AskForAddress() : MakeTemplate(); }

    void AskForAddress() {
        constexpr int kLongest = 200;
        auto panel = MainPanel::Create(Language::LT("翻訳ファイルのアドレス"),
                                       Language::GetCustomLanguagePackLocation().value_or(""),
                                       kLongest, MainPanel::ALPHA);
        panel->SetEndMark(false);
        panel->SetProhibition(U"");
        panel->Show(Keep([this](std::optional<std::string> url) {
            if (url && !url->empty()) Download(*url);
        }));
    }
    void Download(const std::string& url) {
        Fetch<Bytes> fetch = [url] { return Http::Connect({.url = url, .check = false}).at(0); };
        Online(*this, fetch, [this, url](std::optional<Bytes> pack) {
            if (!pack) return Notice(Http::GetErrorText());
            if (!Language::SetLanguagePack(url, *pack, true)) Notice("翻訳ファイルが読めません");
        });
    }
    void MakeTemplate() {
        bool japanese = Language::Japanese();
        auto texts = AssetReader::GetData(japanese ? "language_pack_template_ja.txt"
                                                   : "language_pack_template_en.txt");
        if (!texts || texts->empty()) return Notice("翻訳用ファイルがありません");
        TranslatorPack pack = MakeLangPackTemplate(AsText(*texts), japanese, Config::APPLI_VERSION);
        Online(*this, SendTemplate(pack), [this, file = pack.file](std::optional<bool> sent) {
            Notice(sent ? Language::LT("<0> を送りました", file) : Http::GetErrorText());
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "言語", CLOSE_BUTTON);
        list_.Draw(g, 24, 32, [&](int i, int x, int y) {
            bool used = Packs()[i].file == Language::GetLanguagePackFile();
            DrawMenuListBox(g, (used ? "● " : "") + Packs()[i].title, x, y);
        });
        DrawButton(g, "翻訳を読み込む", 14, 150, DOWNLOAD,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
        DrawButton(g, "翻訳用ファイルを送る", 14, 182, TEMPLATE,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
    }

    ScreenList list_{*this,
                     {.cellW = 94, .cellH = 24, .gapX = 4, .gapY = 4, .columns = 2, .height = 110}};
};

}  // namespace

SubFormRef CreateLanguagePack() { return std::make_shared<LanguageForm>(); }

}  // namespace game
