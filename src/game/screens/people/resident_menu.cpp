/*
 * Lays a small menu over the profile, from which a resident can be renamed, dismissed or followed
 * by the cursor. OnDraw registers one button per row under the row's index, and OnButton maps that
 * index back to an action. Dismissal is the only path with conditions: it can end in an event that
 * explains the refusal, or in a question whose confirmation removes the resident and reserves a
 * save.
 */
#include "game/ai/ai_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/event_data.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/people/name_panels.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/marked_button.h"
#include "game/view/cursor_render_system.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// More actions for a resident, on top of the profile.
class ResidentMenu final : public SubForm {
  public:
    explicit ResidentMenu(Entity& resident)
        : SubForm({.type = TYPE_RESIDENT_MENU, .window = WINDOW_NONE, .layer = LAYER_MENU}),
          resident_(resident) {}

  private:
    // The step is one more than the height, which leaves a gap of one pixel between rows.
    static constexpr int kWidth = 92, kHeight = 28, kStep = 29;
    // The order must match kRows, because OnDraw uses the position in kRows as the button number
    // that OnButton compares with these values.
    enum Row { RENAME, DISMISS, TRACE };
    static constexpr const char* kRows[] = {"改名", "別れる", "追跡"};

    void Rename() { ShowResidentNameInputPanel(resident_); }
    void Trace() { CursorRenderSystem::Follow(resident_); }

    void Dismiss() {
        const HumanComponent& human = resident_.human();
        if (human.job().isKing()) return void(AppData::ExecEvent(EVENT_KING_STAYS));
        // The reason is looked up with the relocation mode, so leaving for good is explained in
        // the same words as in the list of people to relocate.
        if (!AISystem::CanRemoveResident(resident_))
            return void(AppData::ExecEvent(
                EVENT_CAN_NOT_LEAVE_NOW, nullptr,
                WhyNotSelect({.mode = RESIDENT_LIST_MODE_RELOCATION_SELECT}, resident_)));
        Ask(AskFarewell(resident_), [this] {
            // The name is copied and the farewell event started before RemoveResident, while the
            // resident can still be read.
            std::string name = resident_.human().name;
            AppData::PopAllSubForms();
            AppData::ExecEvent(EVENT_FAREWELL, nullptr, name);
            AISystem::RemoveResident(resident_, {});
            AppData::ReserveAutoSave();
        });
    }

    void OnButton(int row) override {
        row == RENAME ? Rename() : row == DISMISS ? Dismiss() : Trace();
    }
    void OnDraw(Graphics& g) override {
        // Three rows take 29 * 3 - 1 = 86 pixels, since the last one needs no gap beneath it.
        SetOffsetPosCenter(g, kWidth, kStep * int(std::size(kRows)) - 1);
        int strength = Graph::Easing(0, 255, 5, loopCounter_, 0);
        // The two strengths add up to 255, so the menu fades in as the picture beneath gives way.
        // PopRenderMode must close this, or later drawing would be blended too.
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        for (int i = 0; i < int(std::size(kRows)); i++) {
            int y = kStep * i;
            DrawSprite(g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_MENU_BUTTON, 0, y);
            g.SetColor(AppData::ColorBlack);
            g.DrawStringBold(kRows[i], kWidth / 2, y + 13, AppData::ColorWhite, kMiddle);
            marked_.Draw(g, i, {0, y, kWidth, kHeight});
            GameView::AddButton(g, i, 0, y, kWidth, kHeight);
        }
        g.PopRenderMode();
    }

    Entity& resident_;
    MarkedButton marked_{*this};
};

}  // namespace

SubFormRef CreateResidentMenu(Entity* resident) {
    // The pointer is dereferenced at once and kept as a reference, so it must not be null and the
    // resident must outlive the menu.
    return std::make_shared<ResidentMenu>(*resident);
}

}  // namespace game
