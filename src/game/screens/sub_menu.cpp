/*
 * Draws a column of buttons at a point that the caller gives and runs the command behind the
 * pressed one. The rows come from the ids in the options, and a parallel vector holds a news count
 * for each id, so one row index serves both. A press arrives in OnButton, which acts on the land
 * last selected in LandSystem or opens another screen; the menu then pops itself, except when
 * residents are to be swapped. While it is open, the menu also switches the drawing of the town
 * through the game form.
 */
#include <algorithm>
#include <vector>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/land_place_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/marked_button.h"
#include "game/town/land_removal.h"
#include "game/town/land_system.h"
#include "game/view/assistant.h"
#include "game/view/button_ids.h"
#include "game/view/game_view.h"
#include "game/view/news.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/wide_katakana.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// A column of buttons beside the thing that the player has touched.
class SubMenu final : public SubForm {
  public:
    // The parameter has been moved from by the time the body runs, so the body reads options_
    // instead. News is counted once here, in the order of the ids, and the numbers stay the same
    // while the menu is open.
    explicit SubMenu(SubMenuOptions options)
        : SubForm({.type = TYPE_SUB_MENU, .window = WINDOW_NONE}), options_(std::move(options)) {
        blur_ = options_.blur;
        for (int id : options_.ids) news_.push_back(CountNews(id));
    }

  private:
    static constexpr int kWidth = 100, kStep = 32;

    void OnButton(int row) override {
        // The cast turns a negative row into a huge number, so one comparison guards both ends.
        // With 3 ids, rows 0 to 2 pass, while 3 and -1 leave the menu open and do nothing.
        if (size_t(row) >= options_.ids.size()) return;
        auto& lands = world_->system<LandSystem>();
        // May be null or a land that has gone, so the cases that use it test it first. Moving,
        // destroying or adding an entrance then does nothing, but the menu still closes.
        Entity* land = lands.GetLastSelectLand();
        switch (int id = options_.ids[row]) {
            case SubMenuIds::LandMove:
                if (game::IsAlive(land)) MoveLand(*land);
                break;
            case SubMenuIds::LandResidentSwap:
                // This case returns instead of breaking and so skips the Pop below. The menu is
                // not closed, either after the resident list opens or when the land or its owner
                // is gone.
                if (!game::IsAlive(land) || !game::IsAlive(land->land().owner())) return;
                Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_RESIDENTS_SWAP, .land = land}));
                return;
            case SubMenuIds::LandDestroy:
                if (game::IsAlive(land)) AskToDestroy(*land);
                break;
            case SubMenuIds::ResidentList:
                Push(CreateResidentList());
                break;
            case SubMenuIds::AddEntrance:
                if (game::IsAlive(land)) LandSystem::ChangeToEntranceBuildState(*land);
                break;
            case SubMenuIds::BuildingList:
                Push(CreateBuildingList());
                break;
            default:
                // An id without a case of its own is taken as a tab of the item box, counted from
                // GrobalItem: GrobalItem + 2 opens tab 2. A new command needs its own case above,
                // or it ends up here.
                Push(CreateItemBox({.tab = id - SubMenuIds::GrobalItem}));
        }
        Pop();
    }

    // The boards of plots go while a menu is open, so the town is drawn once more.
    void OnUpdate() override { DrawTown(loopCounter_ <= 1); }
    // Takes the request back if the menu closes within its first updates, when OnUpdate has just
    // set it.
    void OnFinish() override { DrawTown(false); }
    static void DrawTown(bool draws) {
        if (auto& town = AppData::Get().frmGame_) town->shouldDraw_ = draws;
    }

    void MoveLand(Entity& land) {
        // The placing system gets the size, the source land and the mode before the game form
        // enters the state that works with them.
        auto& placing = world_->system<LandPlaceSystem>();
        placing.SetLandSize(land.land().width, land.land().height);
        placing.SetSrcLand(&land);
        placing.SetMode(LandPlaceSystem::MODE_REPLACE);
        AppData::Get().frmGame_->ChangeState(GameForm::STATE_LAND_PLACE);
    }

    // Whether the owner of the house is doing research at home and not in a laboratory of the town
    bool IsStudiedIn(const Entity& land) const {
        const Entity* owner = land.land().owner();
        if (!game::IsAlive(owner) ||
            land.land().houseData().category != HouseData::CATEGORY_RESEARCH ||
            !world_->system<ResearchSystem>().IsAttached(*owner))
            return false;
        // Research counts as done at home when no laboratory is remembered or when the remembered
        // one is a studio. With a chip of another category the work goes on elsewhere, and the
        // house may be removed.
        const Entity* lab = Recall(*owner, BKL::LAB_ENTITY_ID);
        return !lab || lab->mapChip().GetData().category == MapChipData::CATEGORY_STUDIO;
    }
    void AskToDestroy(const Entity& land) {
        const Entity* owner = land.land().owner();
        // A missing or dead owner passes this test and the next, so an empty house goes straight
        // to the dialog. An owner busy with both research and a survey gets only the first
        // message.
        if (IsStudiedIn(land)) return Toast::Add(Language::LT("研究中は撤去できません"));
        if (game::IsAlive(owner) && owner->human().Check(HumanComponent::FLAG_SURVEY))
            return Toast::Add(Language::LT("調査中は撤去できません"));
        // The callback captures the world and not this, since the menu pops itself right after the
        // dialog opens. It destroys whatever land is selected last when it runs, so the selection
        // must still be this land by then.
        Push(MakeClearDialog(
            land, [world = world_] { world->system<LandSystem>().DestroyLastSelectedLand(); }));
    }

    void OnDraw(Graphics& g) override {
        constexpr int kEdges = 8;
        const GameView& view = GameView::GetInstance();
        int rows = int(options_.ids.size());
        int x = std::clamp(options_.x, 0, view.GetGameWidth() - kWidth);
        // Keeps the column inside the view with 51 left free below. In a view 400 high, 3 rows at
        // y = 350 move up to 400 - 96 - 51 = 253. If the rows do not fit, the limit turns negative
        // and the outer max keeps the top row visible at 0.
        int y = std::max(std::min(options_.y, view.GetGameHeight() - kStep * rows - 51), 0);
        g.PushOrigin(x, y, false);
        for (int i = 0; i < rows; i++) {
            DrawTouchButton(g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_MENU_BUTTON, 0,
                            kStep * i,
                            {.kind = ID_BUTTON,
                             .value = VALUE_BUTTON | i,
                             .sprite = {.frame = 0},
                             .touch = TouchOption::Create().Margin(0, 0, 0, 0)});
            Rect box = GetSpriteRect(Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_MENU_BUTTON);
            g.SetColor(AppData::ColorBlack);
            // Names is indexed by the id and not by the row.
            std::string name = Language::LT(SubMenuIds::Names[options_.ids[i]]);
            g.DrawStringBold(WidenKatakana(g, name, box.width - kEdges), box.width / 2,
                             kStep * i + box.height / 2, AppData::ColorWhite, kMiddle);
            marked_.Draw(g, i, {0, kStep * i, box.width, box.height});
            if (news_[i] > 0) DrawNumberCircle(g, 0, kStep * i + 3, news_[i], 0);
        }
        g.PopOrigin();
        if (options_.draw) DrawAssistPopup(g, loopCounter_, options_.draw);
    }

    SubMenuOptions options_;
    std::vector<int> news_;
    MarkedButton marked_{*this};
};

}  // namespace

SubFormRef CreateSubMenu(SubMenuOptions options) {
    return std::make_shared<SubMenu>(std::move(options));
}

}  // namespace game
