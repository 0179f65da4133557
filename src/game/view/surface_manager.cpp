/*
 * Creates the manager of the view, the soft keys and the banner, and divides the canvas among
 * them. Setup installs it and then loads the pictures of view and pad from one archive.
 * AdjustSurfaceLayout works from the bottom up: first the advertisement, then the strip for the
 * keys, and the rest goes to the view. Drawing is left to the base class, with the touch effects
 * and developer tools on top.
 */
#include "game/view/surface_manager.h"

#include <algorithm>

#include "app/adverts.h"
#include "app/application.h"
#include "app/canvas.h"
#include "app/measuring_tool.h"
#include "base/log.h"
#include "base/numbers.h"
#include "game/view/game_banner.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"
#include "game/view/touch_effect.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"

namespace game {

void SurfaceManager::Setup() {
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.GetSurfaceManager()) return;
    // Installed before the archive is read, so the manager is there even if loading throws. The
    // constructor is private, hence new and not make_unique.
    canvas.SetSurfaceManager(std::unique_ptr<SurfaceManager>(new SurfaceManager));
    try {
        if (auto data = AssetReader::GetData("system.dat")) {
            JarInflater archive(std::move(*data));
            GameView::Load(archive);
            GamePad::Load(archive);
        }
    } catch (const std::exception& e) {  // touches still work
        Log::Error("system.dat", e);
    }
}

SurfaceManager::SurfaceManager() {
    surfaceList_.push_back(&GameView::GetInstance());
    surfaceList_.push_back(&GamePad::GetInstance());
    surfaceList_.push_back(&GameBanner::GetInstance());
}

void SurfaceManager::SetLayoutMode(bool on) {
    layoutMode_ = on;
    if (!on) IApplication::GetCurrentApp().SetScaleRatio(0);
}

// The height of the strip for the soft keys: the space that the view leaves, within limits.
static int GetStripHeight(int free, float padRatio) {
    auto pixels = [&](int units) { return ToInt(padRatio * float(units) / 100 + 0.01f); };
    switch (GamePad::GetInstance().GetMode()) {
        case GamePad::MODE_FULL:
            return pixels(GamePad::SIZE_FULL);
        case GamePad::MODE_PLAIN:
            // If the view leaves too little or even a negative space, the strip still gets its
            // minimum and the view becomes shorter.
            return std::clamp(free, pixels(GamePad::SIZE_PLAIN_MIN), pixels(GamePad::SIZE_PLAIN));
        case GamePad::MODE_OVERLAP:
            return 0;
    }
    return 0;
}

void SurfaceManager::AdjustSurfaceLayout() {
    const Canvas& canvas = Canvas::GetInstance();
    float scale = IApplication::GetCurrentApp().GetScaleRatio();
    int banner = AdMobView::GetAdHeight();
    int width = canvas.GetWidth(), height = canvas.GetHeight() - banner;
    int lowest = ToInt(scale * float(IApplication::GetCurrentApp().GetViewport().height) / 100);
    // Say 750 pixels remain above the advertisement, the scale is 200 and the viewport is 320
    // high: lowest is 640 and 110 are free. A strip limited to 90 puts the foot at 660. The view
    // then fills all 660, or in layout mode takes 640 and starts at y = 20.
    int foot = height - GetStripHeight(height - lowest, scale * 3 / 4);
    int viewHeight = layoutMode_ ? std::min(lowest, foot) : foot;
    auto place = [&](SurfaceBase& surface, int y, int h, float ratio) {
        // Compares with the old size, so it must come before SetSize. Effects of a surface that
        // changes its size are dropped.
        if (surface.GetWidth() != width || surface.GetHeight() != h)
            TouchEffectManager::GetInstance().RemoveSurface(&surface);
        surface.SetLocation(0, y);
        surface.SetSize(width, h);
        surface.SetScaleRatio(ratio);
    };
    place(GameView::GetInstance(), foot - viewHeight, viewHeight, scale);
    // The pad spans the view and the strip, as its keys may lie over the view. Its ratio must be
    // the one given to GetStripHeight.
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
