/*
 * Shows a web page over the game or hands its address to the browser. The constructor fixes the
 * path: a box with the flag New never gets a view_, while other boxes drive a WebView if the host
 * can create one, and its events come back through lambdas that hold `this`. For Gree pages
 * LoadUrl sets Loading, and OnLoaded or OnError ends that state. The boxes share the list
 * `loading` of plain pointers: LoadUrl adds to it, DrawProgress reads it, and Dispose must take a
 * box out before it is destroyed.
 */
#include "app/web_box.h"

#include <algorithm>
#include <vector>

#include "app/canvas.h"
#include "app/rodazivo.h"
#include "app/surface_manager_base.h"
#include "base/clock.h"
#include "base/text.h"
#include "graphics/graphics.h"

namespace morvo {

// A box stays here after success or failure until Dispose, so DrawProgress can still mark a failed
// page.
static std::vector<WebBox*> loading;  // of the type Gree

WebBox::WebBox(OnWebViewClosed closed, int flag) : flag_(flag) {
    const SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    if (surfaces && !surfaces->GetSurfaceList().empty()) {
        const SurfaceBase& first = *surfaces->GetSurfaceList()[0];
        displayRect_ = {first.GetX(), first.GetY(), first.GetWidth(), first.GetHeight()};
    }
    if (flag_ == New || !WebView::create) return;
    WebView::Events events;
    if (IsGree(flag_)) {
        events.loaded = [this](const std::string& url) { OnLoaded(url); };
        events.failed = [this](const std::string& url) { OnError(url); };
        events.message = [this](const std::string& text) { OnJS(text); };
    } else {
        events.closed = [this, closed = std::move(closed)] {
            SetVisible(false);
            // The function is copied before the call, so it can finish even if it deletes this
            // box.
            if (auto report = closed) report();
        };
    }
    view_ = WebView::create(std::move(events));
    if (view_) view_->Place(displayRect_);
}

std::unique_ptr<WebBox> WebBox::Create(OnWebViewClosed closed, int flag) {
    auto box = std::make_unique<WebBox>(std::move(closed), flag);
    return box->view_ || flag == New ? std::move(box) : nullptr;
}

void WebBox::SetViewRect(const Graphics* g, const SurfaceBase* surface, int x, int y, int width,
                         int height) {
    if (g) x += g->GetOriginX(), y += g->GetOriginY();
    displayRect_ = {x, y, width, height};
    displaySurface_ = surface;
    if (surface) {
        auto scaled = [ratio = surface->GetScaleRatio()](int length) {
            // The ratio is in percent: 10 at 150 gives 15.01, which is cut to 15. The 0.01 keeps a
            // product that float rounding left just below a whole number from losing a pixel.
            return int(float(length) * ratio / 100 + 0.01f);
        };
        displayRect_ = {surface->GetX() + scaled(x), surface->GetY() + scaled(y), scaled(width),
                        scaled(height)};
    }
    if (view_) view_->Place(displayRect_);
}

void WebBox::LoadUrl(const std::string& url) {
    url_ = url;
    if (flag_ == New || !view_) {
        bool isOpen = flag_ == New && Canvas::OpenBrowser(url);
        loadingState_ = isOpen ? LoadingStates::Success : LoadingStates::Failure;
        return;
    }
    if (IsGree(flag_)) {
        loadingState_ = LoadingStates::Loading;
        if (std::ranges::find(loading, this) == loading.end()) loading.push_back(this);
        // With ShowProgress the page stays hidden as well, since it would cover the progress drawn
        // in its area. OnLoaded shows it later.
        SetVisible(!InvisibleLoading && !ShowProgress);
    } else {
        loadingState_ = LoadingStates::Success;  // this type does not report it
    }
    view_->Load(url);
}

// The callbacks are copied first, because they can delete the page.
void WebBox::OnLoaded(const std::string& url) {
    // Only the first result of a load counts. An event after success or failure is ignored until
    // LoadUrl sets Loading again.
    if (loadingState_ != LoadingStates::Loading) return;
    loadingState_ = LoadingStates::Success;
    SetVisible(true);
    if (auto report = OnLoadSuccess) report(url);
}
void WebBox::OnError(const std::string& url) {
    if (loadingState_ != LoadingStates::Loading) return;
    loadingState_ = LoadingStates::Failure;
    if (auto report = OnLoadFailure) report(url);
}
// "jump@ADDRESS" opens the address in the browser.
void WebBox::OnJS(const std::string& text) {
    size_t at = text.find('@');
    if (at != std::string::npos && ToLower(text.substr(0, at)) == "jump")
        Canvas::OpenBrowser(text.substr(at + 1));
    else if (auto report = OnMessage)
        report(text);
}

void WebBox::SetVisible(bool visible) {
    if (view_) view_->Show(visible);
}
bool WebBox::Visible() const { return flag_ == New || (view_ && view_->IsShown()); }

void WebBox::Dispose() {
    std::erase(loading, this);
    view_.reset();
}

void WebBox::DrawProgress(Graphics& g) {
    if (loading.empty()) return;
    g.ResetRender();
    for (const WebBox* box : loading) {
        if (!box->ShowProgress) continue;
        auto [x, y, w, h] = box->displayRect_;
        if (box->loadingState_ == LoadingStates::Loading) {
            g.FillRect(x, y, w, h, Graphics::WHITE);
            Rodazivo::DrawConnectingAnim(g, float(x + w / 2), float(y + h / 2), Clock::ElapsedMs());
        } else if (box->loadingState_ == LoadingStates::Failure) {
            g.FillRect(x, y, w, h, Graphics::RED);
            // The white area is one pixel smaller on each side, which leaves a red frame. At width
            // 100 the cross ends at x + 99, the last column inside.
            g.FillRect(x + 1, y + 1, w - 2, h - 2, Graphics::WHITE);
            g.DrawLine(x, y, x + w - 1, y + h - 1, 1, Graphics::RED);
            g.DrawLine(x + w - 1, y, x, y + h - 1, 1, Graphics::RED);
        }
    }
}

}  // namespace morvo
