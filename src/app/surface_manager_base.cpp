#include "app/surface_manager_base.h"

#include <algorithm>

#include "graphics/graphics.h"

namespace morvo {

void SurfaceManagerBase::ClearTouchComponent() {
    for (SurfaceBase* surface : surfaceList_) surface->ClearTouchComponent();
}

void SurfaceManagerBase::BeginTouchRegist() {
    for (SurfaceBase* surface : surfaceList_) surface->SetTouchRegistEnable(true);
}

void SurfaceManagerBase::EndTouchRegist(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) surface->EndTouchRegist(g);
}

void SurfaceManagerBase::OnKeyDown(int key) {
    for (SurfaceBase* surface : surfaceList_) surface->OnKeyDown(key);
}

void SurfaceManagerBase::DoEvents() {
    for (SurfaceBase* surface : surfaceList_) surface->DoBegin();
    components_.clear();
    for (SurfaceBase* surface : surfaceList_)
        components_.insert(components_.end(), surface->GetComponents().begin(),
                           surface->GetComponents().end());
    // Of equal ones the last one drawn comes first, since it lies on top.
    std::ranges::stable_sort(components_, [](const auto& a, const auto& b) {
        return a->GetPriority() < b->GetPriority();
    });
    for (size_t i = components_.size(); i-- > 0;)
        if (components_[i]->surface_->DoEvent(components_[i])) break;
    components_.clear();
    for (size_t i = surfaceList_.size(); i-- > 0;) surfaceList_[i]->DoEnd();
}

void SurfaceManagerBase::Draw(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) {
        struct Current {
            ~Current() { currentSurface_ = nullptr; }
        } current;
        g.ResetRender();
        currentSurface_ = surface;
        surface->OnDraw(g);
    }
}

void SurfaceManagerBase::DrawComponents(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) {
        float ratio = surface->GetScaleRatio() / 100;
        for (const auto& region : surface->GetComponents()) {
            auto [x, y] = surface->LocalTouchToScreen(region->x, region->y);
            int w = int(float(region->width) * ratio), h = int(float(region->height) * ratio);
            g.PushRenderMode(Graphics::OP_ADD, 32, 223);
            g.FillRect(x, y, w, h, Graphics::AQUA);
            g.PopRenderMode();
            g.DrawRect(x, y, w - 1, h - 1, Graphics::RED);
        }
    }
}

}  // namespace morvo
