#include <algorithm>

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/system_save.h"
#include "game/data/item_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/world.h"
#include "game/online/account_ranking.h"
#include "game/program/game_form.h"
#include "game/screens/menus/best_score.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

// The best score together with people of the realm, as a picture to share.
class HighscoreRegister final : public SubForm {
  public:
    HighscoreRegister() : SubForm({.type = TYPE_HIGHSCORE_RESIGSTER}) {}

  private:
    void OnInit() override {
        people_ = TownSystem::GetResidents(*world_, town());
        std::ranges::stable_sort(people_, {}, [](const Entity* e) { return e->human().jobId; });
    }
    enum Button { RANKING, SHARE };

    void OnButton(int button) override {
        if (button == RANKING)
            return RankingForm::DoProcRanking(RankingForm::PROC_TYPE_SET_OPEN, "0",
                                              std::to_string(AppData::GetHighScore()));
        AppData::PopAllSubForms();
        AppData::Get().frmGame_->CaptureMode(
            false, {.sharing = true, .mode = TownPhoto::CAPTURE_MODE_HIGHSCORE});
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "ハイスコア", CLOSE_BUTTON);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, 2, 26, RESEVENT_SEB_BG_NORMAL_00);
        DrawHighscoreBox(g, 14, 35);
        DrawPeople(g);
        ButtonLook look{.seb = RESCOM_SEB_BUTTON_TALL, .fontSize = 10};
        if (Config::INTERNET) DrawButton(g, "ランキング\n登録", 37, 149, RANKING, look);
        DrawButton(g, "シェア\nする", Config::INTERNET ? 119 : 78, 149, SHARE, look);
        g.PushFont(8);
        g.DrawString("街のランク5、10、15…で数えます", 118, 196, kMiddle, AppData::Rgb(93, 56, 27));
        g.PopFont();
    }
    // A better score shows more people. The first one stands in the middle.
    void DrawPeople(Graphics& g) const {
        constexpr struct {
            size_t person;
            int x, above;
        } kPlaces[] = {{4, 56, 3000}, {2, 86, 1000}, {0, 116, -1}, {1, 146, 500}, {3, 176, 2000}};
        for (auto [person, x, above] : kPlaces)
            if (person < people_.size() && AppData::GetHighScore() > above &&
                game::IsAlive(people_[person]))
                DrawHuman(g, *people_[person], x, 132, {.dir = 2, .frame = loopCounter_});
    }

    Entities people_;
};

// Hides all screens, so that the player can photograph the town and get a present for it.
class Capture final : public SubForm {
  public:
    explicit Capture(int itemId)
        : SubForm({.type = TYPE_CAPTURE, .window = WINDOW_NONE}), itemId_(itemId) {}

  private:
    void OnInit() override {
        AppData::Get().frmGame_->CaptureMode(false, {.sharing = true, .shopItemId = itemId_});
        Pop();
    }

    int itemId_;
};

}  // namespace

void DrawHighscoreBox(Graphics& g, int x, int y) {
    using namespace AppData;
    DrawBox(g, x, y, kHighscoreBoxWidth, 26,
            {Rgb(0xB2, 0xA1, 0x7E), Rgb(0xFD, 0xFA, 0xDA), Rgb(0x6F, 0x5E, 0x41)});
    g.SetColor(ColorWhite);
    g.DrawString("ｽｺｱ", x + 10, y + 7);
    g.DrawStringBold(Language::LT("<0>pt", Comma(GetHighScore())), x + 198, y + 7, ColorBlack,
                     Graphics::ANCHOR_RIGHT);
}

SubFormRef CreateHighscoreRegister() { return std::make_shared<HighscoreRegister>(); }
SubFormRef CreateCapture(const ItemData* itemData) {
    return std::make_shared<Capture>(Deref(itemData).id);
}

}  // namespace game
