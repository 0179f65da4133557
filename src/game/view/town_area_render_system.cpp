/*
 * Reacts to taps on buildings in the town. A tap first clears what the previous one left, then may
 * mark a building whose expansion area DrawDynamic shows, and may create one button beside the
 * building. Update counts frame_ down and forgets the building at 0, while the button carries its
 * own time limit. A touch on that button comes back through OnButtonTouch, which finds the
 * building as the button's parent and opens the staff form or starts the replace mode.
 */
#include "game/view/town_area_render_system.h"

#include "app/touch.h"
#include "game/common/app_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/button_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_replace_system.h"
#include "game/program/game_form.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/cell_marks.h"
#include "game/view/effect_factories.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/popup_bar.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "game/view/touched_building.h"

namespace game {
namespace {

// The area and the button use the same number, so that neither is set to outlast the other.
constexpr int HIDE_AREA_FRAME = 60;

// The upper edge of the bars once the one with the building's name is there. It takes the place of
// the last one.
int TopOfBars(const InfoSystem& bars) {
    constexpr int kBar = 42;
    // A bar at the bottom that is still shown and not on its way out gives up its place to the new
    // name, so the edge stays. Otherwise the name adds a bar: an edge at 400 moves up to 358.
    for (int i = 0; const PopupBar* bar = bars.GetPopupBar(i); i++)
        if (bar->frame > 0 && bar->state != PopupBar::STATE_POPDOWN &&
            bar->kind.category == PopupBarIds::CategoryBottomInfoBar)
            return bars.GetTopY();
    return bars.GetTopY() - kBar;
}

}  // namespace

void TownAreaRenderSystem::Init(World& world) {
    world.AddEventHandler<&TownAreaRenderSystem::OnCameraTouchClick>(EventType::CameraTouchClick,
                                                                     this);
    world.AddEventHandler<&TownAreaRenderSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

void TownAreaRenderSystem::Update(int) {
    // At 0 the counter rests, so a building is forgotten once, on the step from 1 to 0.
    if (frame_ > 0 && --frame_ == 0) focusEntity_ = nullptr;
}

void TownAreaRenderSystem::DrawDynamic(Graphics& g) {
    const auto& town = AppData::Get().frmGame_;
    // The building may have been destroyed since the tap, so this is asked at each drawing.
    if (IsAlive(focusEntity_) && !(town && town->IsCaptureState()))
        DrawArea(g, world_, TownSystem::GetTownAreaExpansionRect(*focusEntity_));
}

void TownAreaRenderSystem::OnCameraTouchClick(const Vector2D<int>& point) {
    constexpr int kStaff = 90, kMove = 4;
    focusEntity_ = nullptr;  // in the edit modes no time passes that would hide its area
    WithdrawButtons();       // of the building that was touched before
    // This is null if a character was touched, so a tap on a person only clears the old area and
    // buttons.
    Entity* e = TouchedBuilding(world_, point);
    if (!IsAlive(e) || !e->hasMapChip()) return;
    const MapChipData& chip = e->mapChip().GetData();
    const FacilityData& facility = chip.facilityData();
    if (facility.validRange > 0 && facility.Check(FacilityData::FLAG_TOWN_AREA_EXPAND)) {
        focusEntity_ = e;
        // The area of a building that is touched in an edit mode goes when the mode ends.
        const auto& town = AppData::Get().frmGame_;
        // With 1, the first Update after the edit mode hides the area at once instead of after 60
        // frames.
        bool edits = town && town->GetState() != GameForm::STATE_MAIN;
        frame_ = edits ? 1 : HIDE_AREA_FRAME;
    }
    // The area above is shown even during a pause, but a button is not offered then. OfferButton
    // also reads the facility component, so it must exist.
    if (!e->hasFacility() || world_.systemManager().isPause) return;
    // The two buttons exclude each other: an assignable building with running research gets none,
    // even if it could be moved.
    if (facility.Check(FacilityData::FLAG_ASSIGNABLE)) {
        if (!world_.system<ResearchSystem>().IsRunningResearch(*e))
            OfferButton(*e, kStaff, 0, ButtonIds::Assign, 13);
    } else if (ChipReplaceSystem::IsMovableShop(*e)) {
        OfferButton(*e, RESGAME2_SEB_PLACE_BUTTONS, kMove, ButtonIds::Replace, 16);
    }
}

void TownAreaRenderSystem::OfferButton(Entity& building, int seb, int frame, int button,
                                       int offsetY) {
    constexpr int kBelow = -14, kRight = 22, kLeft = -46, kButton = 26, kShortcuts = 36;
    int offsetX = building.facility().isUpgrading() ? kRight : kBelow;
    // The scale is a percentage and a divisor below, so it has to be above 0. Without a town form
    // the default place is kept.
    if (const auto& town = AppData::Get().frmGame_; town && town->GetScale() > 0) {
        int free = TopOfBars(world_.system<InfoSystem>()) - kShortcuts;
        Pos foot = AppData::ToScreenPos(&building, true);
        // The largest offset, in game pixels, that keeps the whole button above the bars and
        // shortcuts. With free = 400, a scale of 200 and a foot at 170 it is 200 - 26 - 170 = 4.
        // That is less than 13, so the button moves to the side with an offset of -27 and ends
        // just above the foot.
        int lowest = free * 100 / town->GetScale() - kButton - foot.y;
        // Higher up it stands beside the other buttons of the building, away from the menus and
        // above its name.
        if (lowest < offsetY) {
            offsetX = foot.x > town->GetGameWidth() / 2 ? kLeft : kRight;
            offsetY = std::min(lowest, -kButton - 1);
        }
        int menu = town->GetGameWidth() - MenuSystem::kColumn * 100 / town->GetScale();
        // This holds for all places chosen above: a button that would reach into the menu column
        // goes to the left.
        if (foot.x + offsetX + kButton > menu) offsetX = kLeft;
    }
    world_
        .CreateButton(
            {.res = button == ButtonIds::Assign ? AppData::RSRES_GAME : AppData::RSRES_GAME2,
             .seb = seb,
             .frame = frame,
             .id = ID_BUTTON,
             .value = VALUE_BUTTON | button,
             .dynamic = true,
             .parent = &building,
             .offsetX = offsetX,
             .offsetY = offsetY,
             .uniqueValue = true})
        .AddGarbage({.frame = HIDE_AREA_FRAME})
        .On(Entity::FLAG_NOT_SERIALIZE);
}

// Recognizes the buttons made by OfferButton. A further kind has to be added here, or it is
// neither withdrawn nor answered.
static bool IsOffered(int value) {
    int number = TouchNumberOf(value);
    return TouchValueTypeOf(value) == VALUE_BUTTON &&
           (number == ButtonIds::Assign || number == ButtonIds::Replace);
}

void TownAreaRenderSystem::WithdrawButtons() {
    // Goes through a list made beforehand, because Destroy must not disturb a walk through the
    // subset itself.
    for (Entity* button : world_.GetSubSet(ComponentType::Button).ToList())
        if (IsOffered(button->button().value)) button->Destroy();
}

void TownAreaRenderSystem::OnButtonTouch(const TouchEvent& e, Entity* button) {
    int value = ButtonSystem::GetClicked(e), number = TouchNumberOf(value);
    if (!IsOffered(value) || !IsAlive(button)) return;
    Entity* building = button->button().parent;
    // The building may have gone, or may no longer be movable, since the button was offered.
    if (!IsAlive(building) ||
        (number == ButtonIds::Replace && !ChipReplaceSystem::IsMovableShop(*building)))
        return;
    // The town of the building becomes the current one before the form or the mode opens.
    if (Entity* town = building->facility().belongTown; IsAlive(town))
        world_.system<TownSystem>().SetCurrentTown(town);
    if (number == ButtonIds::Assign) {
        AppData::Push(CreateStaffAssignForm(building));
    } else {
        // The source is set first, so that it is known when the state changes.
        world_.system<ChipReplaceSystem>().SetSrcFacility(building);
        AppData::Get().frmGame_->ChangeState(GameForm::STATE_REPLACE);
    }
}

}  // namespace game
