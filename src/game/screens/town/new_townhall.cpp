/*
 * Presents a newly founded town and lets the player name it. The screen closes at opening if the
 * town is gone or has no town part. Otherwise the large name button leads to the input panel as
 * often as wanted, and the lower button or the select key closes the screen. Finishing asks for an
 * automatic save, so the name need not be saved separately.
 */
#include "game/common/colors.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/program/game_save.h"
#include "game/screens/people/name_panels.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/chip_model.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// A town was founded and gets its name. A tap anywhere on the picture changes the name.
class NewTownhall final : public SubForm {
  public:
    explicit NewTownhall(Entity* town)
        : SubForm({.type = TYPE_NEW_TOWN_HALL, .right = SOFT_NONE}), town_(town) {}

  private:
    enum Button { NAME, DONE };

    void OnInit() override {
        // The other methods read the town without a test, so an unusable one has to be turned away
        // here.
        if (!game::IsAlive(town_) || !town_->hasTown()) Pop();
    }
    void OnSelect() override { Pop(); }
    void OnButton(int button) override {
        if (button == NAME)
            ShowTownNameInputPanel(*town_);
        else
            Pop();
    }
    void OnFinish() override { AppData::ReserveAutoSave(); }

    void OnDraw(Graphics& g) override {
        using AppData::Rgb;
        DrawWindow(g, "新しいタウンホール");
        // Needs a town with its hall in place: the picture is taken from the hall's own chip.
        const MapChipData& hall = town_->town().townhall->mapChip().GetData();
        DrawBackdrop(g, [&] { DrawScaledChipModel(g, hall, 118, 158, 100, 1); });
        // The name button reaches down to y 28 + 136 = 164 and so ends above the lower button at
        // 190.
        GameView::AddButton(g, NAME, 2, 28, 232, 136);

        DrawBox(g, 17, 31, 200, 24, {Rgb(112, 90, 51), Rgb(239, 185, 81), Rgb(254, 245, 155)});
        g.DrawString("名前:", 25, 37, kTopLeft, AppData::ColorBrown);
        g.SetColor(AppData::ColorBlack);
        g.DrawText(town_->town().name, 66, 37, 126, Graphics::ANCHOR_CENTER);
        DrawSprite(g, Sprites(), RESCOM_SEB_FINGER_L, 197, 42, {.frame = loopCounter_ / 4});

        g.PushFont(10);
        DrawAssistFukidashi(g, "街に名前をつけましょう", 8, 164, 220, 22, loopCounter_);
        g.PopFont();
        DrawButton(g, "決定", 69, 190, DONE);
    }

    Entity* town_;
};

}  // namespace

SubFormRef CreateNewTownhall(Entity* town) { return std::make_shared<NewTownhall>(town); }

}  // namespace game
