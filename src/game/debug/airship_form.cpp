/*
 * Runs a separate screen over the sky, with its own world, camera and zoom. Update and the touch
 * events change the camera, the zoom and the scroll counter; Render uses them to fill an offscreen
 * image, and Draw stretches the visible part of that image over the view. Camera changes go
 * through SetCameraPosition, which keeps them in range, and zoom changes through SetScale.
 */
#include "game/debug/airship_form.h"

#include <algorithm>
#include <cmath>

#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/debug/debug_form.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/program/systems.h"
#include "game/view/game_view.h"
#include "game/view/shortcut.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "host/host.h"
#include "io/record_store.h"

namespace game {
namespace {

constexpr int kNearest = 200;  // percent

// The lowest zoom in percent. A smaller number shows more, so the saved setting 0 lets the view go
// 20 points farther out.
int Farthest() {
    int least = AppData::IsPriorityDrawing() ? GameForm::SCALE_MIN_DRAWING
                                             : GameForm::SCALE_MIN_PERFORMANCE;
    return AppData::Saved(AppData::SYSSAVEI_ZOOM_OUT) == 0 ? least - 20 : least;
}

}  // namespace

AirshipForm::AirshipForm() : MyFormBase(AppData::FORMID_AIRSHIP) {}
AirshipForm::~AirshipForm() = default;

bool AirshipForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
    sky_.Load(RecordStore::ReadRecord(1, AppData::RSRES_AIRSHIP));
    offscreen_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen&) { return Render(g); }, {},
        [this] {
            // Sized for the farthest zoom, where most is visible: at a limit of 50 percent, a view
            // 240 wide needs 240 * 100 / 50 + 1 = 481 pixels.
            return Offscreen::Layout{.width = view_->GetGameWidth() * 100 / Farthest() + 1,
                                     .height = view_->GetGameHeight() * 100 / Farthest() + 1,
                                     .format = Image::Format::ARGB32};
        });
    world_ = std::make_shared<World>("Airship");
    world_->CreateOstrel();
    world_->CreateMap({.width = 160,
                       .height = 160,
                       .sizeW = 48,
                       .sizeH = 24,
                       .stepX = 24,
                       .stepZ = 24,
                       .areaWidth = 16,
                       .areaHeight = 16});
    Systems::CreateSystems(*world_);
    Worlds::Instance().Airship = world_;
    world_->Init();
    return true;
}

// The world leaves Worlds before it is destroyed, so no lookup there can find a destroyed world.
bool AirshipForm::Finish() {
    offscreen_ = nullptr;
    Shortcut::removeAllShortcuts();
    Worlds::Instance().Airship = nullptr;
    world_->Destroy();
    return true;
}

int AirshipForm::GetGameWidth() const { return view_->GetGameWidth() * 100 / scale_; }
int AirshipForm::GetGameHeight() const { return view_->GetGameHeight() * 100 / scale_; }

// The middle of the view can go 1440 to either side: with a width of 240, x runs from -1560 to
// 1320. Vertically, the middle stops at 0 and the lower edge at 1440.
void AirshipForm::SetCameraPosition(int x, int y) {
    constexpr int kReach = 1440;
    int width = GetGameWidth(), height = GetGameHeight();
    camX_ = std::clamp(x, -width / 2 - kReach, width / 2 - width + kReach);
    camY_ = std::min(std::max(y, -height / 2), kReach - height);
}

void AirshipForm::SetScale(int percent) {
    // The old size must be read before scale_ changes. From 100 to 50 percent a width of 240
    // becomes 480, so camX_ goes down by 120.
    int width = GetGameWidth(), height = GetGameHeight();
    scale_ = std::clamp(percent, Farthest(), kNearest);
    SetCameraPosition(camX_ - (GetGameWidth() - width) / 2, camY_ - (GetGameHeight() - height) / 2);
}

bool AirshipForm::Update() {
    MyFormBase::Update();
    if (DebugForm::IsAsked()) return Push(std::make_shared<DebugForm>()), true;
    Shortcut::removeAllShortcuts();
    AppData::PlayBgm(AppData::RESSOUND_SND_BGM_MAIN);
    if (AppData::IsPushSoftLabel(AppData::SOFT_MODORU)) return Pop(), true;
    if (canvas_->CheckKeyPulse(KEY_SELECT)) {  // back to the ship
        // Zoom first: SetScale moves the camera itself, and the limits of the position depend on
        // the zoom.
        SetScale(100);
        SetCameraPosition(0, 0);
    }
    int count =
        AppData::Saved(AppData::SYSSAVEI_GAME_SPEED) == AppData::GAME_SPEED_HIGH_SPEED ? 3 : 1;
    for (int i = DebugForm::CountUpdates(count); i > 0; i--) {
        MoveCamera();
        backScroll_++;
    }
    // Forgets the oldest step. After at most five updates without a drag none is left, and lifting
    // the finger starts no fling.
    if (!touchCameraPoint_.empty()) touchCameraPoint_.pop_back();
    return true;
}

// By keys, faster and faster, or after a fling
void AirshipForm::MoveCamera() {
    auto held = [&](int less, int more) {
        return canvas_->CheckKeyState(more) - canvas_->CheckKeyState(less);
    };
    int x = held(KEY_LEFT, KEY_RIGHT), y = held(KEY_UP, KEY_DOWN);
    PointF &speed = touchCameraSpeed_, &rest = touchCameraDecimal_;
    if (x || y) {
        // Slow for counts 0 to 3, faster up to 20, then full speed. On a diagonal y moves half as
        // far as x, like the shape of the 48 by 24 map cells.
        int phase = cursorPressCnt_ < 4 ? 0 : cursorPressCnt_ <= 20 ? 1 : 2;
        constexpr int kDiagonal[] = {4, 8, 10}, kStraight[] = {3, 6, 12};
        int step = x && y ? kDiagonal[phase] : kStraight[phase];
        cursorPressCnt_++;
        speed = {};
        return SetCameraPosition(camX_ + x * step, camY_ + y * (x ? step / 2 : step));
    }
    cursorPressCnt_ = 0;
    if (speed == PointF{}) return;
    rest.x += speed.x, rest.y += speed.y;
    // Above a length of 3 the speed fades gently, from 10 to 8.3 and so on. At 3 or less, dividing
    // by 100 brings both parts under 0.5, and the fling ends.
    float slowdown = std::hypot(speed.x, speed.y) > 3 ? 1.2f : 100.f;
    for (float* part : {&speed.x, &speed.y}) {
        *part /= slowdown;
        if (std::abs(*part) < 0.5f) *part = 0;
    }
    // The fraction waits for the next step. Conversion cuts towards zero, so -2.7 moves by -2 and
    // keeps -0.7.
    int dx = int(rest.x), dy = int(rest.y);
    rest.x -= float(dx), rest.y -= float(dy);
    SetCameraPosition(camX_ + dx, camY_ + dy);
}

bool AirshipForm::OnTouchEvent(const TouchEvent& e) {
    constexpr int kSteps = 5, kSlow = 10;
    if (!e.component || e.component->id != ID_CAMERA) return true;
    Pos step{e.dx * 100 / scale_, e.dy * 100 / scale_};
    if (e.type == TouchEvent::TYPE_DOWN) {
        touchCameraPoint_.clear();
        touchCameraSpeed_ = touchCameraDecimal_ = {};
    } else if (e.type == TouchEvent::TYPE_GRID_DRAG && Host::Get().Touches().size() <= 1) {
        SetCameraPosition(camX_ - step.x, camY_ - step.y);
        if (touchCameraPoint_.size() == kSteps) touchCameraPoint_.pop_back();
        touchCameraPoint_.push_front(step);
    } else if (e.type == TouchEvent::TYPE_UP && !touchCameraPoint_.empty()) {
        // If the release brings no movement of its own, the speed is the newest step reversed,
        // which is the way the camera moved: 8 gives -8.
        int x = step.x - touchCameraPoint_.front().x, y = step.y - touchCameraPoint_.front().y;
        if (x * x + y * y >= kSlow) touchCameraSpeed_ = {float(x), float(y)};
    } else if (e.type == TouchEvent::TYPE_PINCH) {
        Pinch(e.pinch);
    }
    return false;
}

// Zooming stops for a moment at 50 and at 100 percent.
void AirshipForm::Pinch(int change) {
    constexpr int kRest = 40;
    // The raw value runs on while the zoom rests: 10 to 50 give 50 percent, 100 to 140 give 100,
    // and 180 gives 140. Its range is 40 wider at both ends so that the zoom limits can still be
    // reached.
    int value = pinchScaleValue_ =
        std::clamp(pinchScaleValue_ + change, Farthest() - kRest, kNearest + kRest);
    SetScale(value < 50    ? std::min(value + kRest, 50)
             : value > 100 ? std::max(value - kRest, 100)
                           : value);
    // Steps from before the pinch must not cause a fling when the fingers lift.
    touchCameraPoint_.clear();
}

// The sky passes by. The ship and its companion stay where they are.
bool AirshipForm::Render(Graphics& g) {
    constexpr int kSky = 240, kShipX = 120, kShipY = 160, kNextX = 512, kNextY = 256;
    int width = GetGameWidth(), height = GetGameHeight();
    // The sky ignores the camera and moves one pixel every two steps. A count of 500 gives 250 %
    // 240 = 10, so the first column starts at -10.
    for (int y = 0; y < height; y += kSky)
        for (int x = -(backScroll_ / 2 % kSky); x < width; x += kSky) DrawSprite(g, sky_, 0, x, y);
    for (int ship : {0, 1})
        DrawSprite(g, Sprites(AppData::RSRES_VEHICLE), RESVEHICLE_SEB_AIRSHIP,
                   kShipX + ship * kNextX - camX_, kShipY + ship * kNextY - camY_,
                   {.frame = update_ / 20 % 4});
    return true;
}

void AirshipForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    int width = view_->GetGameWidth(), height = view_->GetGameHeight();
    g.BeginGLRender(true);
    g.DrawScaledImage(offscreen_->GetImage(), 0, 0, width, height, 0, 0, GetGameWidth(),
                      GetGameHeight());
    g.EndGLRender(false);
    GameView::AddTouch(g, ID_CAMERA, 0, 0, width, height, 0, TouchOption::Drag(1, 1));
    Shortcut::AddShortcut(g, Shortcut::Ok, width - 50, 8, KEY_SELECT);
    Shortcut::RegisterTouches(g);
}

}  // namespace game
