#include "game/view/surface_manager.h"

#include "app/adverts.h"
#include "app/application.h"
#include "app/canvas.h"
#include "app/measuring_tool.h"
#include "base/log.h"
#include "game/view/game_banner.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"
#include "game/view/touch_effect.h"
#include "host/host.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"

namespace game {

void SurfaceManager::Setup() {
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.GetSurfaceManager()) return;
    canvas.SetSurfaceManager(std::unique_ptr<SurfaceManager>(new SurfaceManager));
    try {
        if (auto data = AssetReader::GetData("system.dat")) {
            JarInflater archive(std::move(*data));
            GameView::Load(archive);
            GamePad::Load(archive);
        }
    } catch (const std::exception& e) {  // everything can still be touched
        Log::Error("system.dat", e);
    }
}

SurfaceManager::SurfaceManager() {
    surfaceList_.push_back(&GameView::GetInstance());
    surfaceList_.push_back(&GamePad::GetInstance());
    surfaceList_.push_back(&GameBanner::GetInstance());
}

void SurfaceManager::AdjustSurfaceLayout() {
    const Canvas& canvas = Canvas::GetInstance();
    float scale = IApplication::GetCurrentApp().GetScaleRatio();
    int banner = AdMobView::GetAdHeight();
    int width = canvas.GetWidth(), height = canvas.GetHeight() - banner;
    auto place = [&](SurfaceBase& surface, int y, int h, float ratio) {
        if (surface.GetWidth() != width || surface.GetHeight() != h)
            TouchEffectManager::GetInstance().RemoveSurface(&surface);
        surface.SetLocation(0, y);
        surface.SetSize(width, h);
        surface.SetScaleRatio(ratio);
    };
    place(GameView::GetInstance(), 0, height, scale);
    place(GamePad::GetInstance(), 0, height, scale * 3 / 4);
    place(GameBanner::GetInstance(), height, banner, 100);
}

void SurfaceManager::Draw(Graphics& g) {
    SurfaceManagerBase::Draw(g);
    TouchEffectManager::GetInstance().Draw(g);
}

void SurfaceManager::DrawComponents(Graphics& g) {
    if (GamePad::GetInstance().visibleTouchRange_) SurfaceManagerBase::DrawComponents(g);
    MeasuringTool::Draw(g, GameView::GetInstance());
}

}  // namespace game
