#include "base/config.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/manual_data.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Explains page by page how to play. The last page is about the game itself.
class Manual final : public SubForm {
  public:
    Manual() : SubForm({.type = TYPE_MANUAL, .offsetY = 13}) {}

  private:
    void OnInit() override {
        bool phone = Config::APPLI_TYPE == Config::APPLITYPE_ANDROID;
        for (const ManualData& page : Data::manualData)
            pages_.push_back(page.texts.at(!phone && page.texts.size() > 1));
        text_.SetSize(196, 156);
        text_.SetLineSpace(4);
        text_.SetTextFormat(true);
        text_.SetColor(AppData::ColorBlack);
        OnTurn(0);
    }
    void OnSelect() override { OnTurn(1); }
    void OnTurn(int step) override {
        int count = int(pages_.size());
        page_ = (page_ + step + count) % count;
        const std::string& page = pages_[page_];
        size_t end = std::min(page.find(kBreak), page.size());
        heading_ = page.substr(0, end);
        text_.SetText(page.substr(std::min(end + kBreak.size(), page.size())));
        text_.Flush();
    }

    void OnDraw(Graphics& g) override {
        constexpr int kTitle = 14;
        DrawWindow(g, fmt::format("{} {} / {}", Language::LT("遊び方"), page_ + 1, pages_.size()),
                   CLOSE_BUTTON);
        GameView::AddTouch(ID_DLGCMD);  // anywhere but on the arrows
        DrawTurnArrows(g, winW_ / 2 - 70, winW_ / 2 + 70, kTitle, loopCounter_);
        bool about = page_ + 1 == int(pages_.size());
        DrawBox(g, 2, 27, 232, about ? 187 : 193,
                {AppData::ColorWhite, AppData::Rgb(0x8D, 0xBB, 0xCF), AppData::ColorWhite});
        if (about) DrawAbout(g);
        DrawBox(g, 7, 32, 222, 18,
                {AppData::Rgb(0xFF, 0xE3, 0xAA), AppData::Rgb(0xFF, 0xEF, 0xCA)});
        g.DrawString(heading_, winW_ / 2, 36, Graphics::ANCHOR_CENTER, AppData::ColorBlack);
        if (!about) text_.Draw(g, 20, 56);
    }
    void DrawAbout(Graphics& g) const {
        constexpr int kPortrait = 101;
        Sprites(AppData::RSRES_COM2).DrawSeb(g, 5, 30, kPortrait);
        g.SetColor(AppData::ColorBlack);
        g.DrawString("テサリー港", winW_ / 2, 177, Graphics::ANCHOR_CENTER);
        g.DrawString("西風の吹く島の、街づくりの話", winW_ / 2, 193, Graphics::ANCHOR_CENTER);
    }

    static constexpr std::string_view kBreak = "<br>";
    std::vector<std::string> pages_;
    int page_ = 0;
    std::string heading_;
    TextLayout text_;
};

}  // namespace

SubFormRef CreateManual() { return std::make_shared<Manual>(); }

}  // namespace game
