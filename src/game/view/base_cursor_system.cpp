#include "game/view/base_cursor_system.h"

#include "base/deref.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/game_form.h"
#include "game/main/save_keys.h"

namespace game {
namespace {

Location CellAt(World& world, Pos point) {
    const MapComponent& map = world.map();
    return Coordinate::IsometricToCellLocation(point.x, point.y, map.stepX, map.stepZ);
}

}  // namespace

void BaseCursorSystem::Init(World&) { FollowCursor(); }

void BaseCursorSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    world_.AddEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                  this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
    FollowCursor();
}

void BaseCursorSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    world_.RemoveEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                     this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
}

void BaseCursorSystem::OnCursorCellChange(const Location&, const Location& to) {
    cursorLocation_ = to;
}

void BaseCursorSystem::FollowCursor() {
    if (world_.findMap()) cursorLocation_ = CellAt(world_, GameForm::GetCursor());
}

bool BaseCursorSystem::IsSelected(const Vector2D<int>& point) const {
    Location cell = CellAt(world_, {point.x, point.y});
    return GetDragRect().Contains(cell.x, cell.y);
}

void BaseCursorSystem::OnCameraTouch(const Vector2D<int>& point) {
    if (!IsSelected(point)) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.touchBuildDrag_ = true;
    town.touchDragCamera_ = false;
}

void BaseCursorSystem::OnCameraClick(const Vector2D<int>& point) {
    if (IsSelected(point)) return;
    AppData::Saved(AppData::SAVEI_CURSOR_X) = point.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = point.y;
}

}  // namespace game
