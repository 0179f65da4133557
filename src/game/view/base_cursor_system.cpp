#include "game/view/base_cursor_system.h"

#include <utility>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/view/cursor_render_system.h"
#include "game/view/touched_building.h"

namespace game {

void BaseCursorSystem::Init(World&) { FollowCursor(); }

void BaseCursorSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    isPointed_ = false;
    if (auto* cursor = world_.findSystem<CursorRenderSystem>())
        cursor->StopCatch();  // the selection would stay at the person whom the view follows
    world_.AddEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                  this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
    FollowCursor();
}

void BaseCursorSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    Hide({});
    world_.RemoveEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                     this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
}

void BaseCursorSystem::OnCursorCellChange(const Location&, const Location& to) {
    cursorLocation_ = to;
    const auto& town = AppData::Get().frmGame_;
    if (town && town->touchBuildDrag_) isPointed_ = true;
}

void BaseCursorSystem::FollowCursor() {
    if (world_.findMap()) cursorLocation_ = TouchedCell(world_, GameForm::GetCursor());
    if (Canvas::GetInstance().CheckKeyState(KEY_UP | KEY_DOWN | KEY_LEFT | KEY_RIGHT))
        onlyPoints_ = false;  // the player has pointed at something with the keys
}

void BaseCursorSystem::PointAt(Location cell) {
    const MapComponent& map = world_.map();
    if (const auto& town = AppData::Get().frmGame_)
        town->PointAt(Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ));
    FollowCursor();
}

void BaseCursorSystem::Hide(Entities behindGhost) {
    if (behindGhost == std::exchange(behindGhost_, behindGhost)) return;
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

bool BaseCursorSystem::IsSelected(const Vector2D<int>& point) const {
    Location cell = TouchedCell(world_, point);
    return GetDragRect().Contains(cell.x, cell.y);
}

// A building can be pulled at its roof, too.
void BaseCursorSystem::OnCameraTouch(const Vector2D<int>& point) {
    constexpr int kStep = 4;
    int below = 0, rise = IsDrawn() ? GetRise() : 0;
    while (below <= rise && !IsSelected({point.x, point.y + below})) below += kStep;
    if (below > rise) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.touchBuildDrag_ = true;
    town.touchBuildBelow_ = below;
    town.touchDragCamera_ = false;
}

void BaseCursorSystem::OnCameraClick(const Vector2D<int>& point) {
    if (!std::exchange(onlyPoints_, false) && Confirms(point)) return;
    isPointed_ = true;
    Deref(AppData::Get().frmGame_.get()).touchBuildDrag_ = false;  // the tap does not choose
    AppData::Saved(AppData::SAVEI_CURSOR_X) = point.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = point.y;
}

}  // namespace game
