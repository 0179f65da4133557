/*
 * Passes calls on to a list of surfaces and decides which touch area gets a touch. Surfaces are
 * drawn from first to last, so later ones lie on top. An update collects the areas that the
 * surfaces have registered, sorts them so that the topmost is last, and offers the touch from the
 * end until one area keeps it. Pressed buttons are remembered between updates, so that a button
 * that slides away still gets its touch. A lookup by position uses a similar order but sends no
 * events.
 */
#include "app/surface_manager_base.h"

#include <algorithm>
#include <ranges>

#include "app/web_box.h"
#include "graphics/graphics.h"

namespace morvo {

void SurfaceManagerBase::ClearTouchComponent() {
    for (SurfaceBase* surface : surfaceList_) surface->ClearTouchComponent();
}

// Does not remove the areas of the last picture; ClearTouchComponent does that.
void SurfaceManagerBase::BeginTouchRegist() {
    for (SurfaceBase* surface : surfaceList_) surface->SetTouchRegistEnable(true);
}

void SurfaceManagerBase::EndTouchRegist(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) surface->EndTouchRegist(g);
}

// Each surface gets the key. None can keep it from the next one, as an area can with a touch.
void SurfaceManagerBase::OnKeyDown(int key) {
    for (SurfaceBase* surface : surfaceList_) surface->OnKeyDown(key);
}

void SurfaceManagerBase::OnKeyUp(int key) {
    for (SurfaceBase* surface : surfaceList_) surface->OnKeyUp(key);
}
void SurfaceManagerBase::OnKeyDown(Key keyCode, const KeyEvent& event) {
    for (SurfaceBase* surface : surfaceList_) surface->OnKeyDown(keyCode, event);
}
void SurfaceManagerBase::OnKeyUp(Key keyCode, const KeyEvent& event) {
    for (SurfaceBase* surface : surfaceList_) surface->OnKeyUp(keyCode, event);
}

Rect SurfaceManagerBase::GetBoundingRect() const {
    // Without surfaces the extreme start values would remain, and right - left would overflow.
    if (surfaceList_.empty()) return {};
    int left = INT_MAX, top = INT_MAX, right = INT_MIN, bottom = INT_MIN;
    for (const SurfaceBase* surface : surfaceList_) {
        left = std::min(left, surface->GetX()), top = std::min(top, surface->GetY());
        right = std::max(right, surface->GetX() + surface->GetWidth());
        bottom = std::max(bottom, surface->GetY() + surface->GetHeight());
    }
    return {left, top, right - left, bottom - top};
}

// Moves buttons that have moved away from under the finger back to their old positions. Returns
// these buttons.
std::vector<const TouchComponent*> SurfaceManagerBase::BringBackHeld() {
    std::vector<const TouchComponent*> moved;
    // Forgets buttons for which CheckFirstTouch no longer holds, so that a later press stores a
    // new position.
    std::erase_if(held_, [](const Held& held) {
        return !held.surface->CheckFirstTouch(held.region.id, held.region.value);
    });
    for (const Held& held : held_) {
        auto region = held.surface->GetComponent(held.region.id, held.region.value);
        auto [x, y] = held.surface->GetLastTouch();
        // Only a button that slid away by itself is moved: its new place misses the finger, but
        // its old place has it. Example: pressed at x = 10 with a width of 40, now at 60, finger
        // at 30: it goes back to 10.
        if (!region || region->Contains(x, y) || !held.region.Contains(x, y)) continue;
        region->x = held.region.x, region->y = held.region.y;
        moved.push_back(region.get());
    }
    return moved;
}

// Stores a copy of the area, so later movement does not change the remembered position. A button
// that is already known keeps its first one.
void SurfaceManagerBase::HoldTouched() {
    for (const auto& region : components_) {
        bool known = std::ranges::any_of(held_, [&](const Held& held) {
            return held.surface == region->surface_ && held.region.GetKey() == region->GetKey();
        });
        if (!known && region->surface_->CheckFirstTouch(region->id, region->value))
            held_.push_back({region->surface_, *region});
    }
}

// Touch areas are larger than their pictures. If the finger is on a picture, it does not touch the
// margin of a neighbour that was drawn later. What a bar covers is no neighbour of its buttons.
static void PreferPictures(std::vector<Ref<TouchComponent>>& regions, auto placeOn) {
    // Expects the topmost area at the end of the list. The place of the finger is asked for each
    // area, because each surface has its own coordinates.
    enum Part { kNone, kMargin, kPicture };
    auto touched = [&](const TouchComponent& region) {
        auto [x, y] = placeOn(*region.surface_);
        if (!region.Contains(x, y) || region.Check(TouchOption::FLAG_THROUGH)) return kNone;
        const TouchOption::Sides& m = region.option.margin;
        bool isInside = x >= region.x + m.left && x < region.x + region.width - m.right &&
                        y >= region.y + m.top && y < region.y + region.height - m.bottom;
        // An area without a margin is all picture. If it is found below the margin, the search
        // ends there and nothing is exchanged.
        return !region.option.hasMargin || isInside ? kPicture : kMargin;
    };
    auto top = std::find_if(regions.rbegin(), regions.rend(),
                            [&](const auto& region) { return touched(*region) != kNone; });
    if (top == regions.rend() || touched(**top) != kMargin) return;
    // Example: two buttons are 40 wide with margins of 5, one at x = 0 and a later one at x = 30.
    // A finger at 32 is in the margin of the second, but on the picture of the first (5 to 34), so
    // they change places.
    auto other = std::find_if(top, regions.rend(),
                              [&](const auto& region) { return touched(*region) == kPicture; });
    // As both priorities are equal, the exchange keeps the order of priorities.
    if (other != regions.rend() && (*other)->option.hasMargin && (*other)->id == (*top)->id &&
        (*other)->GetPriority() == (*top)->GetPriority())
        std::swap(*top, *other);
}

Ref<TouchComponent> SurfaceManagerBase::FindTouched(float x, float y) const {
    std::vector<Ref<TouchComponent>> regions;
    for (const SurfaceBase* surface : surfaceList_)
        regions.insert(regions.end(), surface->GetComponents().begin(),
                       surface->GetComponents().end());
    std::ranges::stable_sort(regions, {}, &TouchComponent::GetPriority);
    auto placeOn = [&](const SurfaceBase& surface) { return surface.ScreenTouchToLocal(x, y); };
    PreferPictures(regions, placeOn);
    // Areas with FLAG_THROUGH are skipped, so the result is null if nothing else is there.
    for (const auto& region : std::views::reverse(regions)) {
        auto [u, v] = placeOn(*region->surface_);
        if (region->Contains(u, v) && !region->Check(TouchOption::FLAG_THROUGH)) return region;
    }
    return nullptr;
}

void SurfaceManagerBase::DoEvents() {
    for (SurfaceBase* surface : surfaceList_) surface->DoBegin();
    components_.clear();
    for (SurfaceBase* surface : surfaceList_)
        components_.insert(components_.end(), surface->GetComponents().begin(),
                           surface->GetComponents().end());
    // If areas have the same priority, the one that was drawn last comes first, because it is on
    // top.
    std::vector<const TouchComponent*> moved = BringBackHeld();
    // A button that was brought back counts 1, the others 0. So it is asked first whatever its
    // priority is; otherwise an area that now lies at its old place could take the touch.
    std::ranges::stable_sort(components_, {}, [&](const auto& region) {
        return std::pair(std::ranges::count(moved, region.get()), region->GetPriority());
    });
    PreferPictures(components_, [](const SurfaceBase& surface) { return surface.GetLastTouch(); });
    for (size_t i = components_.size(); i-- > 0;)
        if (components_[i]->surface_->DoEvent(components_[i])) break;
    // Reads components_, so the list is cleared only afterwards.
    HoldTouched();
    components_.clear();
    for (size_t i = surfaceList_.size(); i-- > 0;) surfaceList_[i]->DoEnd();
}

void SurfaceManagerBase::Draw(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) {
        // The destructor ends the section even if drawing throws. The flag is copied, so that a
        // call of SetAutoGLRender while drawing cannot leave a begin without its end.
        struct Current {
            Graphics& g;
            bool section = autoGLRender_;
            ~Current() {
                currentSurface_ = nullptr;
                if (section) g.EndGLRender(false);
            }
        } current{g};
        g.ResetRender();
        if (current.section) g.BeginGLRender(autoGLRenderClipEnable_);
        currentSurface_ = surface;
        surface->OnDraw(g);
    }
    // Drawn after the last section has ended, and so above the surfaces.
    WebBox::DrawProgress(g);
}

void SurfaceManagerBase::DrawComponents(Graphics& g) {
    for (SurfaceBase* surface : surfaceList_) {
        // The scale is in percent, and fractions are cut off: at 150 percent a width of 33 becomes
        // 49.
        float ratio = surface->GetScaleRatio() / 100;
        for (const auto& region : surface->GetComponents()) {
            auto [x, y] = surface->LocalTouchToScreen(region->x, region->y);
            int w = int(float(region->width) * ratio), h = int(float(region->height) * ratio);
            g.PushRenderMode(Graphics::OP_ADD, 32, 223);
            g.FillRect(x, y, w, h, Graphics::AQUA);
            // Restored before the outline, so that OP_ADD applies only to the filling.
            g.PopRenderMode();
            g.DrawRect(x, y, w - 1, h - 1, Graphics::RED);
        }
    }
}

}  // namespace morvo
