#include <algorithm>
#include <cmath>
#include <utility>

#include "base/clock.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/town/town_system.h"
#include "game/view/camera_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/game_view.h"
#include "graphics/graph.h"
#include "host/host.h"

// Movement of the town's view: drag, fling, pinch, keys, and the edges of the screen while
// something is being placed.
namespace game {
namespace {

constexpr int kCursorHideWait = 40;  // updates
constexpr int kEdge = 24;  // closer to the edge than this, a finger moves the view while placing
constexpr int kMaxDragSteps = 5;

bool touchEnabled = true;

// Moves the cursor of an edit mode with the keys, starting where a finger has left it. The view
// follows if the cursor would become invisible.
void StepCursor(GameForm& town, Pos step) {
    Pos to{GameForm::GetCursor().x + step.x, GameForm::GetCursor().y + step.y};
    Rect clear = town.GetClearLand();
    if ((step.x < 0 && to.x < clear.x) || (step.x > 0 && to.x >= clear.Right()) ||
        (step.y < 0 && to.y < clear.y) || (step.y > 0 && to.y >= clear.Bottom()))
        town.SetCameraPosition(town.camX_ + step.x, town.camY_ + step.y);
    town.PointAt(to);
}

// What is to be removed or moved stays chosen while the player scrolls and zooms, and so does the
// far end of a line after a touch. All other cursors follow the middle of the view.
bool StaysChosen(const World& world, bool touched) {
    const auto* place = world.findSystem<ChipPlaceSystem>();
    const auto* remove = world.findSystem<DestructSystem>();
    const auto* move = world.findSystem<ChipReplaceSystem>();
    return (place && place->enabled() && place->HasFarEnd() && touched) ||
           (remove && remove->enabled() &&
            (!remove->isRangeMode() || (remove->HasFarEnd() && touched))) ||
           (move && move->enabled() && !move->mapChipData());
}

}  // namespace

void GameForm::SetTouchEnable(bool on) { touchEnabled = on; }

int GameForm::OnLand(int pixels) const { return scale_ == 0 ? pixels : pixels * 100 / scale_; }
int GameForm::GetGameWidth() const { return OnLand(MyFormBase::GetGameWidth() - VIEW_X); }
int GameForm::GetGameHeight() const { return OnLand(MyFormBase::GetGameHeight() - VIEW_Y); }

void GameForm::SetScale(int percent) {
    percent = Clamp(percent, GetScaleMin(), GetScaleMax());
    if (percent == scale_) return;
    int width = GetGameWidth(), height = GetGameHeight();
    Pos cursor = GetCursor();
    bool isPlaced = IsCursorState() && touchCursorRevision_ &&
                    Rect{camX_, camY_, width, height}.Contains(cursor.x, cursor.y);
    scale_ = percent;
    if (isPlaced) {  // what the player has put somewhere stays there, also on the screen
        SetCameraPosition(cursor.x - (cursor.x - camX_) * GetGameWidth() / width,
                          cursor.y - (cursor.y - camY_) * GetGameHeight() / height);
        return PointAt(cursor);
    }
    SetCameraPosition(camX_ - (GetGameWidth() - width) / 2, camY_ - (GetGameHeight() - height) / 2);
}

Pos GameForm::ClampCamera(Pos topLeft) const {
    const MapComponent& map = world_->map();
    int width = GetGameWidth(), height = GetGameHeight();
    int half = map.width * map.stepX + width / 2;
    return {Clamp(topLeft.x, -half, half - width),
            std::min(std::max(topLeft.y, -height / 2), map.height * map.stepZ - height)};
}

void GameForm::SetCameraPosition(int x, int y) {
    int width = GetGameWidth(), height = GetGameHeight();
    Pos camera = ClampCamera({x, y});
    camX_ = camera.x, camY_ = camera.y;
    if (!StaysChosen(*world_, touchCursorRevision_)) {
        AppData::Saved(AppData::SAVEI_CURSOR_X) = camX_ + width / 2;
        AppData::Saved(AppData::SAVEI_CURSOR_Y) = camY_ + height / 2;
    }
    TellCamera();
    UpdateStaticRender();
}

// Stores the middle of the view. Not in an edit mode, where the cursor must stay at the thing that
// is being placed.
void GameForm::RememberView() {
    if (IsCursorState()) return;
    auto [x, y] = GetMiddle();
    AppData::Saved(AppData::SAVEI_CURSOR_X) = x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = y;
}

void GameForm::SetCursor(int x, int y) {
    const MapComponent& map = world_->map();
    int width = GetGameWidth(), height = GetGameHeight();
    int half = map.width * map.stepX + width / 2, bottom = map.height * map.stepZ;
    int cursorX = Clamp(x, -half, half), cursorY = Clamp(y, -height / 2, bottom);
    AppData::Saved(AppData::SAVEI_CURSOR_X) = cursorX;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = cursorY;
    camX_ = Clamp(cursorX - width / 2, -half - width, half - width);
    camY_ = std::min(std::max(cursorY - height / 2, 0), bottom - height);
    TellCamera();
}

void GameForm::LookAt(Location cell) {
    FollowWindow();  // it may have been resized while a fight covered the town
    if (auto* cursor = world_->findSystem<CursorRenderSystem>())
        cursor->StopCatch();  // the view would go back to the person whom it follows
    const MapComponent& map = world_->map();
    Pos at = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
    SetCursor(at.x, at.y);
}

Pos GameForm::GetMiddle() const {
    return {camX_ + GetGameWidth() / 2, camY_ + GetGameHeight() / 2};
}

Rect GameForm::GetClearLand() const {
    constexpr int kSide = 36, kTop = 90, kBottom = 110;  // on the screen
    return {camX_ + OnLand(kSide), camY_ + OnLand(kTop), GetGameWidth() - OnLand(2 * kSide),
            GetGameHeight() - OnLand(kTop + kBottom)};
}

void GameForm::PointAt(Pos point) {
    AppData::Saved(AppData::SAVEI_CURSOR_X) = point.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = point.y;
    touchCursorRevision_ = true;
}

void GameForm::TellCamera() {
    if (auto* camera = world_->findSystem<CameraSystem>()) camera->SetCameraPosition(camX_, camY_);
}

// Moves the view by one step, in each update of the world. Returns whether it has moved.
bool GameForm::MoveCursor(bool key) {
    int diagonal = cursorPressCnt_ < 4 ? 4 : cursorPressCnt_ <= 20 ? 8 : 10;
    int straight = cursorPressCnt_ < 4 ? 3 : cursorPressCnt_ <= 20 ? 6 : 12;
    bool up = false, down = false, left = false, right = false, byEdge = false;
    if (key) {
        up = canvas_->CheckKeyState(KEY_UP);
        down = canvas_->CheckKeyState(KEY_DOWN);
        left = canvas_->CheckKeyState(KEY_LEFT);
        right = canvas_->CheckKeyState(KEY_RIGHT);
    }
    if (!up && !down && !left && !right && IsCursorState() && touchBuildDrag_ &&
        !touchDragCamera_ && view_->CheckFirstTouch(ID_CAMERA)) {
        up = touch_.y < VIEW_Y + kEdge;
        down = touch_.y > VIEW_Y + VIEW_H - 46;
        left = touch_.x < VIEW_X + kEdge;
        right = touch_.x > VIEW_X + VIEW_W - kEdge;
        byEdge = true;
    }
    int dx = 0, dy = 0;
    if ((up || down) && (left || right)) {
        dx = right ? diagonal : -diagonal;
        dy = up ? -(diagonal / 2) : diagonal / 2;
    } else if (up || down) {
        dy = up ? -straight : straight;
    } else if (left || right) {
        dx = right ? straight : -straight;
    }

    int& cursorX = AppData::Saved(AppData::SAVEI_CURSOR_X);
    int& cursorY = AppData::Saved(AppData::SAVEI_CURSOR_Y);
    int oldX = cursorX, oldY = cursorY;
    if (dx == 0 && dy == 0) {
        cursorPressCnt_ = 0;
        if (Coast()) return true;
    } else {
        cursorPressCnt_++;
        if (byEdge) {
            Pos camera = ClampCamera({camX_ + dx, camY_ + dy});
            cursorX += camera.x - camX_, cursorY += camera.y - camY_;
            camX_ = camera.x, camY_ = camera.y;
            TellCamera();
        } else {
            if (auto* cursor = world_->findSystem<CursorRenderSystem>()) cursor->StopCatch();
            if (IsCursorState() && touchCursorRevision_) {
                StepCursor(*this, {dx, dy});
            } else {
                CenterCursor();
                SetCursor(cursorX + dx, cursorY + dy);
            }
        }
        touchCameraSpeed_ = {};
        UpdateStaticRender();
    }
    bool moved = cursorX != oldX || cursorY != oldY;
    cursorHideWait_ = moved ? kCursorHideWait : std::max(cursorHideWait_ - 1, 0);
    return moved;
}

// Drags, flights, edit modes and loading all move the view. Once it rests, the panel is about the
// town that is seen. After that the player can touch another one.
void GameForm::SelectTownInView() {
    if (state_ != STATE_MAIN) return;
    Pos middle = GetMiddle();
    if (std::exchange(lastMiddle_, middle) != middle)
        hasMoved_ = true;
    else if (std::exchange(hasMoved_, false))
        world_->system<TownSystem>().SelectTownNear(middle);
}

void GameForm::KeepTown() {
    lastMiddle_ = GetMiddle();
    hasMoved_ = false;
}

// After a fling the view continues to move for a while.
bool GameForm::Coast() {
    Speed &speed = touchCameraSpeed_, &rest = touchCameraDecimal_;
    if (speed.x == 0 && speed.z == 0) return false;
    rest.x += speed.x, rest.z += speed.z;
    float slowdown = std::hypot(speed.x, speed.z) > 3 ? 1.2f : 100.f;
    speed.x /= slowdown, speed.z /= slowdown;
    if (std::abs(speed.x) < 0.5f) speed.x = 0;
    if (std::abs(speed.z) < 0.5f) speed.z = 0;
    int dx = int(rest.x), dy = int(rest.z);
    rest.x -= dx, rest.z -= dy;
    MoveView(dx, dy);
    if (speed.x == 0 && speed.z == 0)
        cursorHideWait_ = kCursorHideWait;
    else if (state_ == STATE_MAIN)
        cursorHideWait_ = 0;
    UpdateStaticRender();
    return true;
}

Pos GameForm::GetCursor() {
    return {AppData::Saved(AppData::SAVEI_CURSOR_X), AppData::Saved(AppData::SAVEI_CURSOR_Y)};
}

void GameForm::MoveView(int dx, int dy) {
    if (!IsCursorState() || StaysChosen(*world_, touchCursorRevision_))
        return SetCameraPosition(camX_ + dx, camY_ + dy);
    SetCursor(GetCursor().x + dx, GetCursor().y + dy);
    // At the edges of the map the view stands still, and the cursor must not leave it.
    Rect clear = GetClearLand();
    int& cursorY = AppData::Saved(AppData::SAVEI_CURSOR_Y);
    cursorY = Clamp(cursorY, clear.y, std::max(clear.Bottom(), clear.y));
}

// Taps leave the cursor where they were. For keys and drags it is first set to the middle of the
// view.
void GameForm::CenterCursor() {
    if (StaysChosen(*world_, touchCursorRevision_)) return;
    if (touchCursorRevision_) PointAt(GetMiddle());
    touchCursorRevision_ = false;
}

bool GameForm::OnTouchEvent(const TouchEvent& e) {
    if (!touchEnabled) return false;
    world_->Send(EventType::TouchEvent, e);
    int id = e.component->id;
    if (id == ID_CAMERA) OnTouchCamera(e);
    if (id == ID_BUTTON || id == ID_KEYCLICK || id == ID_OVER)
        touchButton_ = true;  // the tap is not for the land below
    return id != ID_BUTTON;
}

void GameForm::OnTouchCamera(const TouchEvent& e) {
    if (state_ == STATE_CAPTURE_EXE) return;
    Pos point = {camX_ + e.x * 100 / scale_, camY_ + (e.y - VIEW_Y) * 100 / scale_};
    Pos step = {e.dx * 100 / scale_, e.dy * 100 / scale_};
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            return TouchDown(e, point);
        case TouchEvent::TYPE_UP:
            return TouchUp(step);
        case TouchEvent::TYPE_CLICK:
            return TouchClick(point);
        case TouchEvent::TYPE_GRID_DRAG:
            return TouchDrag(e, point, step);
        case TouchEvent::TYPE_PINCH:
            return Pinch(e.pinch);
        case TouchEvent::TYPE_ON:  // held without movement
            UpdateStaticRender();
            if (!std::exchange(dragged_, false) && !touchCameraPoint_.empty()) {
                touchCameraPoint_.pop_back();
                touchCameraPoint_.push_front({0, 0});
            }
            return;
        default:
            return;
    }
}

void GameForm::TouchDown(const TouchEvent& e, Pos point) {
    touchButton_ = false;  // the event for its end may have gone to another screen
    touchCameraPoint_.clear();
    touchCameraSpeed_ = {};
    touchDragCamera_ = true;
    touchBuildDrag_ = false;
    cursorHideWait_ = kCursorHideWait;
    touch_ = touchDown_ = {e.x, e.y};
    buildLock_ = true;
    world_->Send(EventType::CameraTouchDown, point);  // the thing at this point may use the drag
    touchDragCamera_ |= StaysChosen(*world_, false);  // … but not this one
    if (state_ == STATE_MAIN) PointAt(point);
}

void GameForm::TouchUp(Pos step) {
    if (!touchCameraPoint_.empty() && touchDragCamera_) {
        Pos last = touchCameraPoint_.front();
        int strength = Graph::Easing(
            100, 0, 500, int(std::min<int64_t>(Clock::ElapsedMs() - dragStartTimeMillis_, 500)),
            100);
        touchCameraSpeed_ = {float(strength * (step.x - last.x) / 100),
                             float(strength * (step.y - last.y) / 100)};
        touchCameraDecimal_ = {};
    }
    touchDragCamera_ = false;
}

void GameForm::TouchClick(Pos point) {
    bool onButton = std::exchange(touchButton_, false);
    if (!touchCameraPoint_.empty() || onButton) return;
    // Most lists open with a second tap, so some players also tap twice in that of the explorers.
    constexpr int kSecondTap = 900;  // ms
    if (state_ == STATE_DISPATCH && Clock::ElapsedMs() - stateStart_ < kSecondTap) return;
    world_->Send(EventType::CameraTouchClick, point);
    if (state_ == STATE_MAIN || touchBuildDrag_) canvas_->KeyClick(KEY_SELECT);
    touchCursorRevision_ = true;
}

void GameForm::TouchDrag(const TouchEvent& e, Pos point, Pos step) {
    if (Host::Get().Touches().size() > 1) return;
    if (buildLock_ && std::abs(e.x - touchDown_.x) <= 3 && std::abs(e.y - touchDown_.y) <= 3)
        return;
    buildLock_ = false;
    touch_ = {e.x, e.y};
    world_->Send(EventType::CameraTouchDrag, point);
    UpdateStaticRender();
    if (touchDragCamera_) {
        CenterCursor();
        cursorHideWait_ = 0;
        MoveView(-step.x, -step.y);
    }
    if (touchBuildDrag_ && !touchDragCamera_) {
        constexpr int kPanel = 66;  // of the edit mode, and a cell above it
        int lowest = camY_ + GetGameHeight() - OnLand(kPanel);
        PointAt({point.x, std::min(point.y + touchBuildBelow_, lowest)});
    }
    if (IsCursorState()) cursorHideWait_ = kCursorHideWait;
    if (touchCameraPoint_.size() == kMaxDragSteps) touchCameraPoint_.pop_back();
    touchCameraPoint_.push_front(step);
    if (!std::exchange(dragged_, true)) dragStartTimeMillis_ = Clock::ElapsedMs();
}

// Zooming stops for a moment at 50 and at 100 percent.
void GameForm::Pinch(int change) {
    constexpr int kRest = 40, kZoomShown = 40;
    touchBuildDrag_ = false;
    zoomShown_ = kZoomShown;
    int value = Clamp(pinchScaleValue_ + change, GetScaleMin() - kRest, 240);
    pinchScaleValue_ = value;
    int scale = value < 50    ? std::min(value + kRest, 50)
                : value > 100 ? std::max(value - kRest, 100)
                              : value;
    if (scale > 100) scaleMin_ = 95;
    if (scale < 100)
        scaleMin_ = AppData::IsPriorityDrawing() ? SCALE_MIN_DRAWING : SCALE_MIN_PERFORMANCE;
    SetScale(scale);
    touchDragCamera_ = false;
    world_->Send(EventType::CameraTouchPinch, scale);
}

}  // namespace game
