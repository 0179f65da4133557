/*
 * Handles the input and the common drawing for screens that put residents into the posts of a
 * facility. A derived screen draws its frame first, then the scene with its own figures in a
 * callback, then its rows and the buttons, since later parts are painted over earlier ones.
 * Presses come back through OnButton, which leads to ChooseStaff, Pause or Confirm. ChooseStaff
 * waits for the resident list and passes the result to Appoint, so the derived class decides which
 * post is filled.
 */
#include "game/screens/town/staff_screen.h"

#include "game/common/colors.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/screens/people/open.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/chip_model.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

using AppData::Rgb;

void StaffScreen::OnButton(int button) {
    if (button == CHOOSE) ChooseStaff();
    if (button == PAUSE) Pause(), hasPaused_ = true;
    if (button == DONE) Confirm();
}

void StaffScreen::Confirm() {
    // An empty facility brings only a reminder, and none if hasPaused_ is set; the screen closes
    // in every case.
    if (facility_.facility().EnumerateAssignedStaffs().empty() && !hasPaused_)
        Toast::Add(Language::LT("担当者がまだ決まっていません"));
    Pop();
}

// Offers the people of the building's own town, also if the current town is another one.
void StaffScreen::ChooseStaff() {
    if (Entity* home = facility_.facility().belongTown; game::IsAlive(home))
        world_->system<TownSystem>().TurnTo(home);
    Await(
        CreateResidentList(
            {.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &facility_, .townSwitch = false}),
        [this](SubForm& list) {
            // Leaving the list without a choice keeps the post as it was.
            if (Entity* chosen = GetChosenResident(list)) Appoint(*chosen);
        });
}

void StaffScreen::DrawFrame(Graphics& g, std::string_view title, std::string_view task) {
    DrawWindow(g, title);
    DrawBox(g, 9, 28, 218, 16, {Rgb(209, 152, 92), Rgb(252, 244, 200)});
    if (const Entity* home = facility_.facility().belongTown; game::IsAlive(home))
        DrawTownIcon(g, home->town().id - 1, 13, 28);
    g.PushFont(10);
    g.DrawString(Language::LT(task), 32, 36, Graphics::ANCHOR_MIDDLE, AppData::ColorBlack);
    g.PopFont();
    DrawBox(g, 12, 46, 212, 142, {Rgb(209, 152, 92), Rgb(252, 244, 200)});
}

void StaffScreen::DrawScene(Graphics& g, SceneSize size, const std::function<void()>& draw) {
    constexpr int kVeil = 128;
    g.ClipRect(14, 48, 208, size, true);
    // Keeps the lower edge of the land at the lower edge of the clip: FULL gives y = 48, BAND
    // gives 48 + 64 - 118 = -6, which hides the top 54 pixels.
    DrawSprite(g, Sprites(AppData::RSRES_EVENT), BACKDROP_PLAIN, 2, 48 + size - FULL, {.frame = 0});
    if (size == FULL) {
        // The weights 128 and 127 add up to 255, so land and white mix about half and half. The
        // callback runs after this and keeps its full colours.
        g.PushRenderMode(Graphics::OP_ADD, kVeil, 255 - kVeil);
        g.FillRect(14, 48, 208, size, Graphics::WHITE);
        g.PopRenderMode();
    }
    draw();
    g.PopClip();
}

void StaffScreen::DrawBuilding(Graphics& g, int x, int y) {
    const MapChipData& chip = facility_.mapChip().GetData();
    DrawScaledChipModel(g, chip, x, y, 100, chip.FrontDirection());
}

void StaffScreen::DrawRow(Graphics& g, const Row& row, std::string_view label,
                          std::string_view value) {
    int middle = row.y + row.h / 2;
    DrawBox(g, row.x, row.y, row.w, row.h,
            {Rgb(93, 56, 27), AppData::ColorWhite, Rgb(255, 217, 93)});
    g.SetColor(Rgb(0, 90, 154));
    g.DrawStringBold(label, row.x + 5, middle, AppData::ColorWhite, Graphics::ANCHOR_MIDDLE);
    std::string shown = value.empty() ? Language::LT("未設定") : std::string(value);
    int right = row.x + row.w - 8;
    g.DrawString(shown, right, middle, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE,
                 AppData::ColorBlack);
    // An element of a list gets neither the hint nor a button of its own.
    if (row.button == -1) return;
    // The hint sits left of the right-aligned text and shifts by one pixel every 8 counts.
    if (value.empty())  // only here, not in the buttons below
        DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, right - g.StringWidth(shown) - 20,
                   middle - 7 + loopCounter_ / 8 % 2);
    GameView::AddButton(g, row.button, row.x, row.y, row.w, row.h);
}

void StaffScreen::DrawButtons(Graphics& g, bool canPause, bool canConfirm) {
    DrawButton(g, "休止する", 12, 189, PAUSE, {.enabled = canPause, .fontColor = Rgb(204, 0, 0)});
    DrawButton(g, "決定", 125, 189, DONE, {.enabled = canConfirm});
}

}  // namespace game
