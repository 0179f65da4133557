#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/rect.h"

namespace morvo {

// A web page in a part of the window. Desktops do not support this; they open pages in the browser.
class WebView {
  public:
    struct Events {
        std::function<void(const std::string&url)> loaded, failed;
        std::function<void(const std::string& text)> message;  // sent by a script of the page
        std::function<void()> closed;                          // by the player
    };

    virtual ~WebView() = default;
    virtual void Load(const std::string& url) = 0;
    virtual void Place(const Rect& area) = 0;  // in window pixels
    virtual void Show(bool on) = 0;
    virtual bool IsShown() const = 0;

    // Set by a host that can show pages. Events arrive on the UI thread while the view exists.
    static inline std::function<std::unique_ptr<WebView>(Events events)> create;
};

}  // namespace morvo
