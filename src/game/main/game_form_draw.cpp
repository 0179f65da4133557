#include <algorithm>

#include "base/log.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/form_ids.h"
#include "game/main/game_form.h"
#include "game/main/game_save.h"
#include "game/main/resource_sets.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/lighting_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

// The town's picture: the world at one pixel to a pixel in a target of its own, then enlarged, then
// the interface over it.
namespace game {
namespace {

constexpr int kSky = 70;  // picture of the set game_2
constexpr int kSkyWidth = 120, kSkyHeight = 200;

}  // namespace

void GameForm::InitOffscreen() {
    if (offscreen_) return;
    offscreen_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& o) { return DynamicRender(g, o); },
        [this](Graphics& g, Offscreen& o) { return StaticRender(g, o); },
        [this] {
            // Large enough for the farthest view, so zooming makes no new picture.
            int scale = std::max(GetScaleMin(), 1);
            return Offscreen::Layout{.width = view_->GetGameWidth() * 100 / scale + 1,
                                     .height = view_->GetGameHeight() * 100 / scale + 1,
                                     .format = Image::Format::ARGB32,
                                     .filter = Image::Filter::Point};
        });
}

void GameForm::SetBlur(bool on) {
    if (offscreen_) offscreen_->SetBlur(on);
}

bool GameForm::Finish() {
    if (state_ != STATE_MAIN) ChangeState(STATE_MAIN);  // what was being placed is not there yet
    offscreen_ = nullptr;
    return true;
}

void GameForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    MyFormBase* top = AppData::GetTopForm();
    if (AppData::IsTopForm(AppData::FORMID_EXPEDITION_BATTLE) || AppData::IsFullScreenForm(top))
        return;
    if (top == this) AddViewTouch(g);
    VIEW_W = view_->GetGameWidth() - VIEW_X;
    VIEW_H = view_->GetGameHeight() - VIEW_Y;
    SetScale(scale_);
    g.BeginGLRender(true);
    DrawContents(g);
    g.EndGLRender(false);
    g.SetOrigin(0, 0);
}

// A drag that began on the view keeps working anywhere.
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
    world_->Draw(g);
    GameView::AddDelayTouches(g);
    if (autoSaveDispTime_ > 0 && AppData::IsTopForm(this))
        Sprites().DrawSebAnchor(g, VIEW_W / 2, VIEW_H / 2, RESCOM_SEB_SAVING, 0,
                                Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

// While another screen covers the town, its last picture stays.
bool GameForm::KeepsPicture(const Offscreen& offscreen) const {
    return (!shouldDraw_ && !offscreen.IsEmpty() && !Active()) ||
           AppData::IsTopForm(AppData::FORMID_EXPEDITION_BATTLE);
}

// A window of another size shows more of the town than its last update listed.
void GameForm::ListAgain() {
    AppData::ClearZSortObjects();
    world_->LateUpdate();
    UpdateStaticRender();
}

bool GameForm::DynamicRender(Graphics& g, Offscreen& offscreen) {
    if (KeepsPicture(offscreen)) return false;
    if (offscreen.IsEmpty() && !AppData::IsTopForm(this)) ListAgain();
    g.SetClipEnable(false);
    DrawSky(g);
    if (std::exchange(isUpdateStaticRender_, false)) offscreen.RenderStatics();
    int width = std::exchange(VIEW_W, GetGameWidth());
    int height = std::exchange(VIEW_H, GetGameHeight());
    try {
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.GetMeshManager().SetDepthLayer(AppData::GetMaxDepthLayer() + 1);
        world_->DynamicDraw(g);
    } catch (const std::exception& error) {
        Log::Error("world", error);
    }
    VIEW_W = width, VIEW_H = height;
    return true;
}

bool GameForm::StaticRender(Graphics& g, Offscreen& offscreen) {
    if (KeepsPicture(offscreen)) return false;
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_STATIC);
    return true;
}

// The far sea and sky drift behind the island, a little lighter than the land.
void GameForm::DrawSky(Graphics& g) {
    const Ref<Image>& sky = AppData::GetResourceManager(AppData::RSRES_GAME2)->GetImage(kSky);
    int percent = backScroll_ / 2 % 240 * 100 / 240;
    int width = GetGameWidth(), height = GetGameHeight();
    int first = width - width * percent / 100, cut = kSkyWidth * percent / 100;
    int32_t light = LightingSystem::GetTimeZoneColor(LightingSystem::TIME_ZONE_COLOR_MAP);
    g.PushBlendMode(Graphics::BLEND_LIGHT, AppData::AddColor(light, 50, 50, 30));
    g.DrawScaledImage(sky, 0, 0, first, height, cut, 0, kSkyWidth - cut, kSkyHeight);
    if (cut > 0) g.DrawScaledImage(sky, first, 0, width - first, height, 0, 0, cut, kSkyHeight);
    g.PopBlendMode();
}

}  // namespace game
