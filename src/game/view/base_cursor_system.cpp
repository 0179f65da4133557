#include "game/view/base_cursor_system.h"

#include "base/deref.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/game_form.h"

namespace game {
namespace {

Location CellAt(World& world, Pos point) {
    const MapComponent& map = world.map();
    return Coordinate::IsometricToCellLocation(float(point.x), float(point.y), map.stepX,
                                               map.stepZ);
}

}  // namespace

void BaseCursorSystem::Init(World&) { FollowCursor(); }

void BaseCursorSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    world_.AddEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                  this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    FollowCursor();
}

void BaseCursorSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    world_.RemoveEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                     this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
}

void BaseCursorSystem::OnCursorCellChange(const Location&, const Location& to) {
    cursorLocation_ = to;
}

void BaseCursorSystem::FollowCursor() {
    if (world_.findMap()) cursorLocation_ = CellAt(world_, GameForm::GetCursor());
}

void BaseCursorSystem::OnCameraTouch(const Vector2D<int>& point) {
    Location cell = CellAt(world_, {point.x, point.y});
    if (!GetDragRect().Contains(cell.x, cell.y)) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.touchBuildDrag_ = true;
    town.touchDragCamera_ = false;
}

}  // namespace game
