/*
 * Flies the camera to a cell and calls back on arrival. StartScrollCamera notes the start, the
 * target and the duration and holds the world; Update then eases the view frame by frame, releases
 * the world and runs the callback. Requests made in the cursor state wait in `waiting_` until the
 * town is back in its main state. Whether a movement runs is a static flag, shared by the systems
 * of all worlds.
 */
#include "game/view/camera_scroll_system.h"

#include <algorithm>
#include <cmath>

#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/town/define.h"
#include "game/view/button_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {

// Needs a town screen; StartScrollCamera checks for one before it relies on this.
static GameForm& Town() { return Deref(AppData::Get().frmGame_.get()); }

// Stops following a character who is outside of the view. Otherwise the camera would go back to
// this character at once.
static void LetGoOfFarAway(World& world) {
    auto* cursor = world.findSystem<CursorRenderSystem>();
    const Entity* followed = cursor ? cursor->GetCaught() : nullptr;
    if (IsAlive(followed) && !AppData::IsInOffscreen(followed)) cursor->StopCatch();
}

void CameraScrollSystem::Init(World&) {
    // The flag for a running movement is static, so one cut off in another world would still count
    // as running here.
    ResetScrollCamera();
    waiting_.clear();
    GameForm::SetTouchEnable(true);  // the last realm may have ended during a movement
}
bool CameraScrollSystem::NeedsUpdate(int) {
    // Waiting flights need updates too, since Update is what starts them.
    return enabled() && (duringCamera_ || !waiting_.empty());
}
bool CameraScrollSystem::NeedsDraw() { return enabled() && duringCamera_ && flags_ & FLAG_BOSS; }

// Drops the callback without calling it and does not release the world. Whoever ends a movement
// has to do both, as Update does.
void CameraScrollSystem::ResetScrollCamera() {
    scrollLength_ = scrollFrame_ = flags_ = 0;
    arrived_ = nullptr;
    duringCamera_ = false;
}

void CameraScrollSystem::HoldWorld(bool hold) {
    world().systemManager().PauseSystems(hold);
    if (ButtonSystem* buttons = world().findSystem<ButtonSystem>()) buttons->SetEnabled(!hold);
    GameForm::SetTouchEnable(!hold);
}

// For a view of 320 by 480 and a cell at (1000, 600) the corner is (840, 360).
Pos CameraScrollSystem::CornerAround(int xi, int yi) const {
    const MapComponent& map = world().map();
    Pos middle = Coordinate::CellLocationToIsometric(xi, yi, map.stepX, map.stepZ);
    return {middle.x - Town().GetGameWidth() / 2, middle.y - Town().GetGameHeight() / 2};
}

bool CameraScrollSystem::ScrollCamera(int xi, int yi, float speed) {
    Pos from{Town().camX_, Town().camY_}, to = CornerAround(xi, yi);
    if (from == to) return true;
    auto dx = float(to.x - from.x), dy = float(to.y - from.y);
    // The step is the remaining way divided by the speed, between a third of the speed and the
    // full speed, which must be above 0. At speed 12, a way of 90 pixels along one axis gives 7.5;
    // from 144 pixels on it is 12, below 48 it is 4.
    float step = std::clamp((std::abs(dx) + std::abs(dy)) / speed, speed / 3, speed);
    float distance = std::hypot(dx, dy);
    auto next = [&](int at, int target, float way) {
        // An axis with no more than one step left jumps to its goal. Without this, rounding could
        // keep the camera from ever matching the goal exactly.
        return std::abs(way) <= step ? target : ToInt(float(at) + step * way / distance + 0.5f);
    };
    Town().SetCameraPosition(next(from.x, to.x, dx), next(from.y, to.y, dy));
    return false;
}

void CameraScrollSystem::StartScrollCamera(int targetXi, int targetYi,
                                           std::function<void()> arrived, int flags, int length) {
    constexpr int BASE_CAMERA_SCROLL_FRAME = 10;
    if (AppData::Get().frmGame_ && Town().IsCursorState()) {
        waiting_.push_back({{targetXi, targetYi}, std::move(arrived), flags, length});
        return;
    }
    // If a movement is already running, the camera goes only to the new place. Both callbacks are
    // called when it arrives there.
    if (arrived_)
        arrived = [first = std::exchange(arrived_, {}), then = std::move(arrived)] {
            // The first callback is known to be set, the second may be empty.
            first();
            if (then) then();
        };
    ResetScrollCamera();
    if (!AppData::Get().frmGame_) {  // without a screen
        // Nothing can move, but what depends on the arrival still has to happen.
        if (arrived) arrived();
        return;
    }
    GameForm& town = Town();
    from_ = {town.camX_, town.camY_};
    target_ = {targetXi, targetYi};
    Pos to = CornerAround(targetXi, targetYi);
    double distance = std::hypot(to.x + town.GetGameWidth() / 2 - from_.x,
                                 to.y + town.GetGameHeight() / 2 - from_.y);
    scrollLength_ = length >= 0 ? length
                                : int(distance) / Define::CAMERA_SCROLL_FRAME_ADD_LENGTH +
                                      BASE_CAMERA_SCROLL_FRAME;
    arrived_ = std::move(arrived);
    flags_ = flags;
    duringCamera_ = true;
    town.ChangeState(GameForm::STATE_CAMERA_SCROLL);
    HoldWorld(true);  // must be last: when an edit mode ends here, it releases the world
}

// Starts from `from_`, which StartScrollCamera sets. The frame counts from 1 and reaches the goal
// when it equals the length.
bool CameraScrollSystem::ScrollCameraEasing(int xi, int yi, int frame, int length) {
    Pos to = CornerAround(xi, yi);
    auto between = [&](int start, int end) { return Graph::Easing(start, end, length, frame, 50); };
    Town().SetCameraPosition(between(from_.x, to.x), between(from_.y, to.y));
    return frame >= length;
}

void CameraScrollSystem::Update(int) {
    if (!duringCamera_) {
        // The list is emptied before the loop, because StartScrollCamera can add to it again.
        // Several waiting flights become one movement to the last target, with their callbacks run
        // in order.
        if (Town().GetState() == GameForm::STATE_MAIN)
            for (Flight& flight : std::exchange(waiting_, {}))
                StartScrollCamera(flight.target.x, flight.target.y, std::move(flight.arrived),
                                  flight.flags, flight.length);
        return;
    }
    if (!ScrollCameraEasing(target_.x, target_.y, ++scrollFrame_, scrollLength_)) return;
    // Comes before the callback: if that starts another movement, a later release would undo its
    // hold.
    HoldWorld(false);
    LetGoOfFarAway(world());
    Town().UpdateStaticRender();
    auto arrived = std::exchange(arrived_, nullptr);
    ResetScrollCamera();  // must be first, because the callback can start another movement
    if (arrived) arrived();
}

void CameraScrollSystem::Draw(Graphics& g) {
    constexpr int kUpperBand = 157, kLowerBand = 158, kHeight = 70;
    ResourceManager& res = Deref(AppData::GetResourceManager(AppData::RSRES_GAME2));
    // The bands fade in during the first 15 frames while the picture behind them gives way by the
    // same amount.
    int strength = Graph::Easing(0, 255, 15, scrollFrame_, 100);
    g.FlushGLRender(false);  // the bands also cover the texts of the interface
    g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    g.PushOrigin(0, 0, false);
    DrawBand(g, res, kUpperBand, 0, 0);
    DrawBand(g, res, kLowerBand, 0, GameView::GetInstance().GetGameHeight() - kHeight);
    g.PopOrigin();
    g.PopRenderMode();
}

}  // namespace game
