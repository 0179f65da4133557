#include "game/screens/menus/new_game.h"

#include <algorithm>

#include "app/main_panel.h"
#include "game/common/colors.h"
#include "game/common/records.h"
#include "game/common/resource_sets.h"
#include "game/data/define.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/ruler_name.h"
#include "game/screens/screen_types.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/gender_pedestal.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "io/record_store.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kFigure = 10;  // in the title's figures, with a picture for each gender
constexpr int kPictures[] = {13, 14};

bool IsDefaultName(std::string name) {
    std::erase(name, MainPanel::END_MARK);
    return std::ranges::any_of(Define::DEFAULT_KING_NAME,
                               [&](const char* other) { return name == Language::LT(other); });
}

}  // namespace

NewGame::NewGame()
    : SubForm({.type = TYPE_NEW_GAME}), name_(Language::LT(Define::DEFAULT_KING_NAME[0])) {}

void NewGame::OnInit() {
    ResourceManager::ListNames lists{};
    lists[ResourceManager::RES_IMAGE] = "img_chara.inf";
    lists[ResourceManager::RES_SEB] = "seb_chara.inf";
    figures_ = std::make_shared<ResourceManager>(lists);
    figures_->Load(RecordStore::ReadRecord(AppData::RS_RESOURCE, AppData::RSRES_TITLE));
}

void NewGame::OnButton(int button) {
    if (button == BEGIN)
        Close(0);
    else if (button == NAME)
        AskName();
    else
        Choose(button);
}

void NewGame::AskName() {
    AskRulerName(name_, Keep([this](const std::string& name) { name_ = name; }));
}

// If the player has not typed a name, the suggested name changes with the figure.
void NewGame::Choose(int gender) {
    gender_ = gender;
    if (IsDefaultName(name_)) name_ = Language::LT(Define::DEFAULT_KING_NAME[gender]);
}

void NewGame::DrawFigure(Graphics& g, int x, int gender) {
    DrawGenderPedestal(g, x, 156, gender, gender_ == gender, [&](int figureX, int figureY) {
        DrawSprite(g, *figures_, kFigure, figureX, figureY,
                   {.frame = loopCounter_, .picture = kPictures[gender]});
    });
}

void NewGame::OnDraw(Graphics& g) {
    DrawWindow(g, "ニューゲーム", CLOSE_BUTTON);
    g.SetColor(AppData::ColorBrown);
    g.DrawString("キャラクタの作成", winW_ / 2, 31, Graphics::ANCHOR_CENTER);
    Sprites(AppData::RSRES_EVENT).DrawSeb(g, 2, 49, RESEVENT_SEB_BG_NORMAL_00);

    DrawBox(g, 18, 60, 200, 24, {AppData::Rgb(0xFF, 0xC6, 0xA5), AppData::ColorWhite});
    g.DrawString("国王の名前:", 24, 66);
    g.SetColor(Graphics::BLACK);
    g.DrawText(name_, 98, 66, 116, Graphics::ANCHOR_CENTER);
    GameView::AddButton(g, NAME, 18, 60, 200, 24, TouchOption::Create().Margin(10, 10, 10, 10));

    DrawFigure(g, 87, 0);
    DrawFigure(g, 144, 1);
    g.PushFont(10);
    DrawAssistFukidashi(g, "性別も選んでくださいね", 8, 162, 220, 25, loopCounter_);
    g.PopFont();
    DrawButton(g, "建国開始", 69, 190, BEGIN);
}

SubFormRef CreateNewgame() { return std::make_shared<NewGame>(); }

}  // namespace game
