#include <algorithm>

#include "app/application.h"
#include "base/config.h"
#include "base/log.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/ecs/world.h"
#include "game/map/map_chip_color_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/glide.h"
#include "game/view/lighting_system.h"
#include "game/view/projection.h"
#include "game/view/return_notice.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/hidden_parts.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "host/host.h"

// Drawing of the town. The world is drawn into an offscreen at its original size. Then this is
// enlarged, and the interface is drawn over it.
namespace game {
namespace {

constexpr int kSky = 70;  // picture of the set game_2
constexpr int kSkyWidth = 120, kSkyHeight = 200;

// During a fight the fight is the viewer, and the realm stands still. While this object exists, the
// town is the viewer again, so that it can be painted.
class LookAtTown {
  public:
    explicit LookAtTown(World& world) : world_(world) {
        world_.Active = true;
        AppData::SetViewer(nullptr);
    }
    ~LookAtTown() {
        world_.Active = active_;
        AppData::SetViewer(fight_);
    }
    LookAtTown(const LookAtTown&) = delete;

  private:
    World& world_;
    bool active_ = world_.Active;
    const MyFormBase* fight_ = AppData::Fight();
};

}  // namespace

// While this object exists, the camera is where this picture needs it: between its places in two
// updates, or under the finger that drags the view.
class GameForm::Picture {
  public:
    explicit Picture(GameForm& town)
        : town_(town), kept_{town.camX_, town.camY_}, glide_(town.StepPart()) {
        town.shown_ = {town.PictureCamera(), town.scale_};
        Put(town.shown_.camera);
    }
    ~Picture() { Put(kept_); }
    Picture(const Picture&) = delete;

    // Whether this picture differs from the state after the last update.
    bool IsBetween() const {
        return town_.shown_.camera != kept_ || (town_.anyoneMoves_ && town_.StepPart() < 1);
    }

  private:
    void Put(Pos camera) {
        town_.camX_ = camera.x, town_.camY_ = camera.y;
        town_.TellCamera();
    }

    GameForm& town_;
    Pos kept_;
    Glide::Painting glide_;
};

float GameForm::StepPart() const { return AppData::IsTopForm(this) ? Host::Get().StepPart() : 1; }

bool GameForm::Moves() {
    return AppData::IsTopForm(this) &&
           (anyoneMoves_ || IsDraggingView() || from_.camera != Pos{camX_, camY_});
}

bool GameForm::IsDraggingView() const {
    return touchDragCamera_ && !buildLock_ && view_->CheckFirstTouch(ID_CAMERA) &&
           Host::Get().Touches().size() <= 1;
}

Pos GameForm::PictureCamera() const {
    constexpr int kJump = 300;  // longer steps are not smoothed
    Pos now{camX_, camY_};
    if (!AppData::IsTopForm(this)) return now;
    if (IsDraggingView()) {
        PointF hand = Host::Get().HandAhead() * (10000 / (view_->GetScaleRatio() * float(scale_)));
        if (hand == PointF{}) return now;
        return ClampCamera({now.x - ToInt(hand.x), now.y - ToInt(hand.y)});
    }
    Pos way{now.x - from_.camera.x, now.y - from_.camera.y};
    if (from_.scale != scale_ || std::abs(way.x) + std::abs(way.y) > kJump) return now;
    float left = 1 - StepPart();
    return {now.x - ToInt(float(way.x) * left), now.y - ToInt(float(way.y) * left)};
}

void GameForm::InitOffscreen() {
    if (offscreen_) return;
    UpdateStaticRender();
    offscreen_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& o) { return DynamicRender(g, o); },
        [this](Graphics& g, Offscreen& o) { return StaticRender(g, o); },
        [this] {
            // The size is for the smallest zoom, so zooming needs no new offscreen.
            int scale = std::max(GetScaleMin(), 1);
            return Offscreen::Layout{.width = view_->GetGameWidth() * 100 / scale + 1,
                                     .height = view_->GetGameHeight() * 100 / scale + 1,
                                     .format = Image::Format::ARGB32};
        });
}

void GameForm::SetBlur(bool on) {
    if (offscreen_) offscreen_->SetBlur(on);
}

bool GameForm::Finish() {
    if (state_ != STATE_MAIN) ChangeState(STATE_MAIN);  // it is not placed yet
    DisposeOffscreen();
    return true;
}

void GameForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    MyFormBase* top = AppData::GetTopForm();
    int64_t frame = IApplication::GetCurrentApp().GetTotalFrames();
    // After a flight of the view, the next tap on the same button may follow at once.
    if (top != this && !AppData::IsTopSubForm(TYPE_CAMERA_MOVE)) coveredAt_ = frame;
    if (AppData::IsTopForm(AppData::FORMID_EXPEDITION_BATTLE) || AppData::IsFullScreenForm(top))
        return;
    if (top == this) AddViewTouch(g);
    VIEW_W = view_->GetGameWidth() - VIEW_X;
    VIEW_H = view_->GetGameHeight() - VIEW_Y;
    SetScale(scale_);
    InitOffscreen();
    Picture picture(*this);
    g.BeginGLRender(true);
    DrawContents(g);
    g.EndGLRender(false);
    g.SetOrigin(0, 0);
    if (top == this && frame - coveredAt_ < GameView::kDoubleTap) view_->ClearTouchComponent();
}

// A drag that started on the view continues outside of it.
void GameForm::AddViewTouch(Graphics& g) {
    constexpr int kFlags = TouchOption::FLAG_THROUGH | TouchOption::FLAG_TOP_PRIORITY;
    if (view_->CheckFirstTouch(ID_CAMERA))
        GameView::AddTouch(g, ID_CAMERA, -1000, -1000, 2000, 2000, 0,
                           TouchOption::Drag(1, 1, kFlags | TouchOption::FLAG_CANCEL_SCREEN_LIMIT));
    else
        GameView::AddTouch(g, ID_CAMERA, VIEW_X, VIEW_Y, VIEW_W, VIEW_H, 0,
                           TouchOption::Drag(1, 1, kFlags));
}

void GameForm::DrawContents(Graphics& g) {
    g.LinearFilter(scale_ % 100 != 0);
    g.DrawScaledImage(offscreen_->GetImage(), VIEW_X, VIEW_Y, VIEW_W, VIEW_H, VIEW_X, VIEW_Y,
                      GetGameWidth(), GetGameHeight());
    g.LinearFilter(false);
    // The texts and the touch areas of the world are below those of the interface, too.
    g.FlushGLRender(false);
    GameView::AddDelayTouches(g);
    HiddenParts::BeginForeground();
    if (AppData::IsTopFormWorld()) world_->Draw(g);
    if (state_ == STATE_CAPTURE) photo_.DrawFrame(g);
    if (state_ == STATE_CAPTURE || state_ == STATE_CAPTURE_EXE) photo_.DrawScore(g);
    if (state_ == STATE_MAIN && AppData::IsTopForm(this)) AppData::DrawReturnTownPopup(g);
    if (autoSaveDispTime_ > 0 && AppData::IsTopForm(this))
        Sprites().DrawSebAnchor(g, VIEW_W / 2, VIEW_H / 2, RESCOM_SEB_SAVING, 0, kMiddle);
    if (Config::DEBUG && zoomShown_ > 0) {
        g.PushFont(10);
        g.FillRect(0, 14, 25, 14, int32_t(0x80000000));
        g.DrawString(fmt::format("{}%", scale_), 24, 16, Graphics::ANCHOR_RIGHT,
                     AppData::ColorWhite);
        g.PopFont();
    }
}

// While another screen covers the town, its last picture is reused. If a screen opens right after
// an edit mode, there is no picture without the marks of that mode yet.
bool GameForm::KeepsPicture(const Offscreen& offscreen) const {
    return !isOffscreenEnabled_ ||
           (!shouldDraw_ && !offscreen.IsEmpty() && !Active() &&
            !(isPictureOld_ && offscreen.GetBlur())) ||
           AppData::IsTopForm(AppData::FORMID_EXPEDITION_BATTLE);
}

// Creates the draw list again, because the last one was for another size of the window or another
// camera.
void GameForm::ListAgain() {
    AppData::ClearZSortObjects();
    world_->LateUpdate();
    UpdateStaticRender();
}

bool GameForm::DynamicRender(Graphics& g, Offscreen& offscreen) {
    if (KeepsPicture(offscreen)) return false;
    LookAtTown look(*world_);
    Picture picture(*this);
    bool isCovered = !AppData::IsTopForm(this);
    if (offscreen.IsEmpty() || isPictureOld_ ? isCovered : picture.IsBetween()) ListAgain();
    g.SetClipEnable(false);
    DrawSky(g);
    if (std::exchange(isUpdateStaticRender_, false)) offscreen.RenderStatics();
    int width = std::exchange(VIEW_W, GetGameWidth());
    int height = std::exchange(VIEW_H, GetGameHeight());
    try {
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.GetMeshManager().SetDepthLayer(AppData::GetMaxDepthLayer() + 1);
        LightingSystem::DrawGlow(g);
        world_->DynamicDraw(g);
    } catch (const std::exception& error) {
        Log::Error("world", error);
    }
    VIEW_W = width, VIEW_H = height;
    isPictureOld_ = false;
    return true;
}

bool GameForm::StaticRender(Graphics& g, Offscreen& offscreen) {
    if (KeepsPicture(offscreen)) return false;
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_STATIC);
    return true;
}

// The sea and the sky in the distance move a little slower than the land.
void GameForm::DrawSky(Graphics& g) {
    const Ref<Image>& sky = AppData::GetResourceManager(AppData::RSRES_GAME2)->GetImage(kSky);
    int percent = backScroll_ / 2 % 240 * 100 / 240;
    int width = GetGameWidth(), height = GetGameHeight();
    int first = width - width * percent / 100, cut = kSkyWidth * percent / 100;
    g.PushBlendMode(Graphics::BLEND_LIGHT, world_->system<MapChipColorSystem>().GetSkyColor());
    g.DrawScaledImage(sky, 0, 0, first, height, cut, 0, kSkyWidth - cut, kSkyHeight);
    if (cut > 0) g.DrawScaledImage(sky, first, 0, width - first, height, 0, 0, cut, kSkyHeight);
    g.PopBlendMode();
}

}  // namespace game
