#include <algorithm>

#include "base/coordinate.h"
#include "game/common/app_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/program/game_form.h"
#include "game/progress/tutorial_system.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/cursor_render_system.h"
#include "game/view/draw_list.h"
#include "graphics/graph.h"

namespace game {
namespace {

// Moves the view of the town smoothly to a place. This screen draws nothing.
class CameraMove final : public SubForm {
  public:
    CameraMove(Pos to, std::function<void()> moved, int length)
        : SubForm({.type = TYPE_CAMERA_MOVE,
                   .right = SOFT_NONE,
                   .window = WINDOW_NONE,
                   .layer = LAYER_CAMERA}),
          to_(to),
          moved_(std::move(moved)),
          length_(length) {
        blur_ = false;
    }

  private:
    GameForm& Town() { return *AppData::Get().frmGame_; }

    void OnInit() override {
        Town().FollowWindow();  // it may have been resized while a list covered the town
        from_ = {Town().camX_ + Town().GetGameWidth() / 2,
                 Town().camY_ + Town().GetGameHeight() / 2};
    }

    void OnUpdate() override {
        Town().FollowWindow();  // or the town would move its view after the flight
        Town().shouldDraw_ = ++frame_ <= length_;
        if (!Town().shouldDraw_) {
            if (moved_) moved_();
            return void(Pop());
        }
        Pos now = {Graph::Easing(from_.x, to_.x, length_, frame_, 100),
                   Graph::Easing(from_.y, to_.y, length_, frame_, 100)};
        Town().SetCursor(now.x, now.y);
        world_->Send(EventType::CameraTouchDrag, now);
        Town().UpdateStaticRender();
        AppData::ClearZSortObjects();
        world_->LateUpdate();
    }

    void OnFinish() override { Town().shouldDraw_ = false; }  // also when all screens close at once

    Pos from_, to_;
    std::function<void()> moved_;
    int length_;
};

}  // namespace

SubFormRef CreateCameraMove(int cursorTargetX, int cursorTargetY, std::function<void()> cameraMoved,
                            int frameLength) {
    return std::make_shared<CameraMove>(Pos{cursorTargetX, cursorTargetY}, std::move(cameraMoved),
                                        frameLength);
}
SubFormRef CreateCameraMoveToBuilding(int cellX, int cellY, std::function<void()> cameraMoved,
                                      int frameLength) {
    constexpr int kLower = 44;  // the bars and buttons take more room below than above
    World& world = Worlds::Instance().Main;
    if (auto* cursor = world.findSystem<CursorRenderSystem>())
        cursor->StopCatch();  // the view would go back to the person whom it follows
    const MapComponent& map = world.map();
    Pos at = Coordinate::CellLocationToIsometric(cellX, cellY, map.stepX, map.stepZ);
    // The arrow in the middle of the view must not point at something behind a low thing.
    const Entity* building = MapSystem::GetMapChip(world, cellX, cellY, true);
    bool isBuilt = IsAlive(building) && building->hasFacility();
    int lower = isBuilt ? std::min(RiseOf(building->mapChip().GetData()), kLower) : kLower;
    auto arrived = [building, &world, moved = std::move(cameraMoved)] {
        if (auto* guide = world.findSystem<TutorialSystem>()) guide->KeepOff(building);
        if (moved) moved();
    };
    return CreateCameraMove(at.x, at.y - lower, arrived, frameLength);
}

}  // namespace game
