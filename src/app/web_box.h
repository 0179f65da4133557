#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/rect.h"
#include "host/web_view.h"

namespace morvo {

class Graphics;
class SurfaceBase;

// A web page that belongs to a screen of the game. New pages open in the browser, and the game gets
// no more events from them. Pages of the types Old and Gree are shown over the game, if the host
// supports it. Gree also reports the state of the page.
class WebBox {
  public:
    enum WebBoxFlags { New = 0, Old = 1, Gree = 2 };
    enum class LoadingStates { None, Loading, Success, Failure };
    using OnWebViewClosed = std::function<void()>;

    explicit WebBox(OnWebViewClosed closed = nullptr, int flag = New);
    ~WebBox() { Dispose(); }
    WebBox(const WebBox&) = delete;
    // Null if this machine cannot show such a page.
    static std::unique_ptr<WebBox> Create(OnWebViewClosed closed, int flag);
    static bool IsOld(int flag) { return flag & Old; }
    static bool IsGree(int flag) { return flag & Gree; }

    // The area of the page in game pixels of a surface; with `g` relative to its origin.
    void SetViewRect(const SurfaceBase* surface, int x, int y, int width, int height) {
        SetViewRect(nullptr, surface, x, y, width, height);
    }
    void SetViewRect(const Graphics* g, const SurfaceBase* surface, int x, int y, int width,
                     int height);
    void LoadUrl(const std::string& url);
    void SetVisible(bool visible);
    bool Visible() const;
    void Dispose();

    bool InvisibleLoading = false;  // the page is hidden until it has loaded …
    bool ShowProgress = false;      // … and its area shows the progress
    std::function<void(const std::string&url)> OnLoadSuccess, OnLoadFailure;
    std::function<void(const std::string& message)> OnMessage;

    const Rect& DisplayRect() const { return displayRect_; }  // in window pixels
    const SurfaceBase* DisplaySurface() const { return displaySurface_; }
    const std::string& Url() const { return url_; }
    bool Fullscreen() const { return flag_ == New; }
    LoadingStates LoadingState() const { return loadingState_; }

    static void DrawProgress(Graphics& g);  // for all pages, above the surfaces

  private:
    void OnLoaded(const std::string& url);
    void OnError(const std::string& url);
    void OnJS(const std::string& text);

    int flag_;
    std::unique_ptr<WebView> view_;
    Rect displayRect_;
    const SurfaceBase* displaySurface_ = nullptr;
    std::string url_;
    LoadingStates loadingState_ = LoadingStates::None;
};

}  // namespace morvo
