/*
 * Lets the player switch the language to an included pack or to a file from an address, and sends
 * templates for translators to the service. Each choice of a language ends in Use, which loads the
 * pack, closes the form and calls the callback that the language button left behind. That button
 * can be drawn on any screen: drawing it stores the callback and registers the touch, and
 * OnLanguageButton opens the form. Downloads and uploads run as requests, and their results come
 * back to the form.
 */
#include "language/language_pack.h"
#include "app/canvas.h"
#include "app/main_panel.h"
#include "app/touch.h"
#include "base/config.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/connect_form.h"
#include "game/online/morvo_service.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "io/checksum.h"
#include "io/storage.h"
#include "language/language.h"
#include "language/language_choice.h"
#include "language/translator_pack.h"
#include "service/analytics_tracker.h"
#include "service/http.h"
#include "service/request.h"

namespace game {
namespace {

// Asks the service first whether it already has this text.
void Send(const std::string& file, const std::string& pack) {
    // Name, version and checksum of the text go into both requests, so the check concerns exactly
    // the text that would be sent.
    Bytes text = ToBytes(pack);
    std::string about = MakeQuery("file", file) + MakeQuery("ver", Config::APPLI_VERSION) +
                        MakeQuery("hash", int64_t(CRC64::GetValue(text)));
    std::string cgi = "com/cgi/langpack.php";
    // The pack is uploaded only after the reply "1". With another reply nothing is sent, and the
    // caller doesn't learn of it.
    if (MorvoService::ConnectText(cgi + MakeQuery("mode", "check") + about) == "1")
        MorvoService::Connect(cgi + MakeQuery("mode", "set") + about, text);
}

// The pack that the player has added, with its own name: "title@author"
std::optional<Language::PackFile> OwnPack() {
    auto place = Language::GetCustomLanguagePackLocation();
    auto data = Storage::Read(Storage::MEDIA_DATAFOLDER, "_custom_lang_pack.csv");
    // Both the address and the stored file are needed. One alone doesn't make an entry in the
    // list.
    if (!place || !data) return {};
    auto info = Language::GetLanguagePackInfo(AsText(*data));
    // The "@" stays even if a part is missing: a pack with the title "Test" and no author appears
    // as "Test@".
    return Language::PackFile{info.Title.value_or("") + "@" + info.Author.value_or(""), *place,
                              info.Code.value_or("")};
}

// Shared by all language buttons: the one drawn last sets it. It stays after the call, so whatever
// it captures must live until another callback replaces it.
std::function<void()> changed;  // another language was chosen

// Chooses the language: one that is included, or any file with translations. Can also write a
// template for translators.
class LanguageForm final : public SubForm {
    enum Button { DOWNLOAD, TEMPLATE, HELP };

    void OnInit() override {
        packs_ = Language::GetSystemLanguagePackFiles();
        // The player's own pack comes last. The list shows packs_ in this order, and OnSelect uses
        // the chosen position as an index into it.
        if (auto own = OwnPack()) packs_.push_back(*own);
        for (const Language::PackFile& pack : packs_)  // the name in its own language
            Language::AddPlayerText(pack.title);
        list_.Show(int(packs_.size()));
    }
    // Takes the content from data if there is some, as after a download. Otherwise the pack is
    // known by its name alone. If it can't be read, the form stays open for another choice.
    void Use(const std::string& file, std::optional<Bytes> data = {}) {
        if (!Language::SetLanguagePack(file, std::move(data), true))
            return Notice("翻訳ファイルが読めません");
        Pop();
        AnalyticsTracker::TrackPageView(true, Language::GetPageView());
        AnalyticsTracker::DispatchPageView();
        // Called last, when the new language is already set and the form has been closed. It is
        // empty if no button has set it.
        if (changed) changed();
    }
    void OnSelect() override {
        if (!list_.chosen()) return;
        std::string file = packs_[*list_.chosen()].file;
        // The language in use is not loaded again. The form just closes, and the callback is not
        // called.
        if (file == Language::GetLanguagePackFile())
            Pop();
        else
            Use(file);
    }
    void OnButton(int button) override {
        if (button == DOWNLOAD) AskForAddress();
        if (button == TEMPLATE) MakeTemplate();
        if (button == HELP) Canvas::OpenBrowser(Config::PORTAL_SITE + "/language_pack_en.html");
    }

    void AskForAddress() {
        constexpr int kLongest = 200;
        // The field starts with the address of the last pack, so the player can fetch a newer
        // state of it without typing.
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
        // The address is captured by value, because the request runs after this method has
        // returned.
        Fetch<Bytes> fetch = [url] { return Http::Connect({.url = url, .check = false}).at(0); };
        Online(*this, fetch, [this, url](std::optional<Bytes> pack) {
            if (!pack) return Notice(Http::GetErrorText());
            // The address also serves as the name of the pack. OwnPack lists it under the same
            // name, which lets the form recognise it as the one in use.
            Use(url, *pack);
        });
    }
    void MakeTemplate() {
        // In Japanese the template needs no library. For other languages it is fetched first and
        // handed on to the same method.
        if (Language::Japanese()) return SendTemplate({});
        Online(*this, Fetch<std::vector<Bytes>>(MorvoService::ConnectLangPackLib),
               [this](std::optional<std::vector<Bytes>> library) {
                   if (!library) return Notice(Http::GetErrorText());
                   SendTemplate(Language::ReadLibrary(*library));
               });
    }
    void SendTemplate(const Language::Library& library) {
        auto pack = Language::MakeLangPackTemplate(Language::Japanese(), Config::APPLI_VERSION,
                                                   true, library);
        std::string name = pack.file.substr(0, pack.file.rfind('.'));
        // A template with a second part becomes two files: "pack.csv" turns into "pack(org).csv"
        // and "pack(cpy).csv". Otherwise the name stays as it is, and an empty copy means that
        // there is no second file.
        std::string file = pack.copyData.empty() ? pack.file : name + "(org).csv",
                    copy = pack.copyData.empty() ? "" : name + "(cpy).csv";
        // Captures copies of the names and the texts, since the request still needs them when this
        // method has ended. The value true only marks the end; a failure shows as a missing result
        // below.
        Fetch<bool> send = [=] {
            Send(file, pack.orgData);
            if (!copy.empty()) Send(copy, pack.copyData);
            return true;
        };
        Online(*this, send, [=, this](std::optional<bool> sent) {
            if (!sent) return Notice(Http::GetErrorText());
            Notice(Language::LT("<0> を送りました", file),  // page for translators
                   [=] { MorvoService::ConnectLangPackWeb(file, copy); });
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "言語", CLOSE_BUTTON);
        list_.Draw(g, 24, 32, [&](int i, int x, int y) {
            bool used = packs_[i].file == Language::GetLanguagePackFile();
            DrawMenuListBox(g, (used ? "● " : "") + packs_[i].title, x, y);
        });
        DrawButton(g, "翻訳を読み込む", 14, 150, DOWNLOAD,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
        // What follows is for translators and appears only if creating languages is enabled, or in
        // debug mode.
        if (!Language::IsLanguageCreate() && !Config::DEBUG) return;
        // Makes room for the help button if there is a site to open: 14 + 168 ends at 182, 4
        // pixels before the "?" at 186. Its right edge, 222, is also that of the full width, 14 +
        // 208.
        DrawButton(
            g, "翻訳用ファイルを送る", 14, 182, TEMPLATE,
            {.seb = RESCOM_SEB_BUTTON_WIDE, .width = Config::PORTAL_SITE.empty() ? 208 : 168});
        if (!Config::PORTAL_SITE.empty())
            DrawButton(g, "?", 186, 182, HELP, {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 36});
    }

    std::vector<Language::PackFile> packs_;

    // Four rows need 4 × 24 + 3 × 4 = 108 pixels and fit into the height. From y = 32 the list
    // ends at 142, above the first button at 150.
    ScreenList list_{*this,
                     {.cellW = 94, .cellH = 24, .gapX = 4, .gapY = 4, .columns = 2, .height = 110}};
};

}  // namespace

SubFormRef CreateLanguagePack() { return std::make_shared<LanguageForm>(); }

// Other touches can have the id ID_DLGSEL too. This value tells the button apart from them, so
// drawing, pressing and OnLanguageButton must use the same one.
constexpr int kLanguageButton = 20160614;  // part of the values of touches

void DrawLanguageButton(Graphics& g, int x, int y, std::function<void()> onChange) {
    constexpr int kSize = 24;
    // If switching is not allowed, there is no button, and the callback is not stored either.
    if (!Language::IsLanguageSwitch()) return;
    changed = std::move(onChange);
    bool pressed = GameView::GetInstance().CheckTouch(ID_DLGSEL, kLanguageButton);
    g.PushOrigin(0, 0, false);
    // The point given is the middle of the button, so the box starts 12 pixels to the left and
    // above. The touch area below has the same rectangle.
    DrawBox(g, x - kSize / 2, y - kSize / 2, kSize, kSize,
            {AppData::DEF_COLOR_LIGHT_BROWN, pressed ? AppData::ColorYellow : AppData::ColorWhite});
    g.DrawString(Lower(Language::GetLanguageCode()).substr(0, 2), x, y, kMiddle,
                 AppData::ColorBlack);
    GameView::AddTouch(g, ID_DLGSEL, x - kSize / 2, y - kSize / 2, kSize, kSize, kLanguageButton);
    g.PopOrigin();
}
void DrawLanguageButton(Graphics& g, int anchor, std::function<void()> onChange) {
    constexpr int kEdge = 20;
    // Works for either axis. The flag for the middle is tested first, then the one for the far
    // end, and without both the button is at the near end. With a length of 240 this gives 120,
    // 220 or 20.
    auto place = [&](int middle, int end, int length) {
        return anchor & middle ? length / 2 : anchor & end ? length - kEdge : kEdge;
    };
    const GameView& view = GameView::GetInstance();
    DrawLanguageButton(
        g, place(Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT, view.GetGameWidth()),
        place(Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM, view.GetGameHeight()),
        std::move(onChange));
}
bool OnLanguageButton(const TouchEvent& e) {
    if (!e.component || e.component->id != ID_DLGSEL || e.component->value != kLanguageButton)
        return true;
    // The form opens when the finger is lifted. The other touches on the button return false as
    // well, so that the screen below doesn't act on them.
    if (e.type == TouchEvent::TYPE_UP) AppData::Push(CreateLanguagePack());
    return false;
}

}  // namespace game
