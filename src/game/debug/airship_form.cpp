#include "game/debug/airship_form.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/debug/debug_form.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/systems.h"
#include "game/view/game_view.h"
#include "game/view/shortcut.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "io/record_store.h"

namespace game {
namespace {

constexpr int kFarthest = 45, kNearest = 200;  // percent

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
            return Offscreen::Layout{.width = view_->GetGameWidth() * 100 / kFarthest + 1,
                                     .height = view_->GetGameHeight() * 100 / kFarthest + 1,
                                     .format = Image::Format::ARGB32,
                                     .filter = Image::Filter::Point};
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

bool AirshipForm::Finish() {
    offscreen_ = nullptr;
    Shortcut::removeAllShortcuts();
    Worlds::Instance().Airship = nullptr;
    world_->Destroy();
    return true;
}

void AirshipForm::SetCameraPosition(int x, int y) {
    constexpr int kReach = 1440;
    camX_ = std::clamp(x, -kReach, kReach);
    camY_ = std::clamp(y, -kReach, kReach);
}
void AirshipForm::SetScale(int percent) { scale_ = std::clamp(percent, kFarthest, kNearest); }

bool AirshipForm::Update() {
    constexpr int kStep = 8;
    MyFormBase::Update();
    if (DebugForm::IsAsked()) return Push(std::make_shared<DebugForm>()), true;
    Shortcut::removeAllShortcuts();
    AppData::PlayBgm(AppData::RESSOUND_SND_BGM_MAIN);
    if (AppData::IsPushSoftLabel(AppData::SOFT_MODORU)) return Pop(), true;
    if (canvas_->CheckKeyPulse(KEY_SELECT)) {  // back to the ship
        SetScale(100);
        SetCameraPosition(0, 0);
    }
    auto held = [&](int less, int more) {
        return kStep * (canvas_->CheckKeyState(more) - canvas_->CheckKeyState(less));
    };
    SetCameraPosition(camX_ + held(KEY_LEFT, KEY_RIGHT), camY_ + held(KEY_UP, KEY_DOWN));
    return true;
}

bool AirshipForm::OnTouchEvent(const TouchEvent& e) {
    if (!e.component || e.component->id != ID_CAMERA) return true;
    if (e.type == TouchEvent::TYPE_PINCH)
        SetScale(scale_ + e.pinch);
    else if (e.type == TouchEvent::TYPE_GRID_DRAG)
        SetCameraPosition(camX_ - e.dx * 100 / scale_, camY_ - e.dy * 100 / scale_);
    else
        return true;
    return false;
}

bool AirshipForm::Render(Graphics& g) {
    constexpr int kSky = 240;
    int width = view_->GetGameWidth() * 100 / scale_,
        height = view_->GetGameHeight() * 100 / scale_;
    auto first = [](int camera) { return -((camera % kSky + kSky) % kSky); };
    for (int y = first(camY_); y < height; y += kSky)
        for (int x = first(camX_); x < width; x += kSky) DrawSprite(g, sky_, 0, x, y);
    DrawSprite(g, Sprites(AppData::RSRES_VEHICLE), RESVEHICLE_SEB_AIRSHIP, width / 2 - camX_,
               height / 2 - camY_, {.frame = update_ / 20 % 4});
    return true;
}

void AirshipForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    int width = view_->GetGameWidth(), height = view_->GetGameHeight();
    g.BeginGLRender(true);
    g.DrawScaledImage(offscreen_->GetImage(), 0, 0, width, height, 0, 0, width * 100 / scale_,
                      height * 100 / scale_);
    g.EndGLRender(false);
    GameView::AddTouch(g, ID_CAMERA, 0, 0, width, height, 0, TouchOption::Drag(1, 1));
    Shortcut::AddShortcut(g, Shortcut::Ok, width - 50, 8, KEY_SELECT);
    Shortcut::RegisterTouches(g);
}

}  // namespace game
