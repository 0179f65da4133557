#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/rect.h"

namespace morvo {

// A web page that the machine shows over a part of the window. Desktops have none: pages open in
// the browser there.
class WebView {
  public:
    struct Events {
        std::function<void(const std::string&url)> loaded, failed;
        std::function<void(const std::string& text)> message;  // from a script of the page
        std::function<void()> closed;                          // by the player
    };

    virtual ~WebView() = default;
    virtual void Load(const std::string& url) = 0;
    virtual void Place(const Rect& area) = 0;  // pixels of the window
    virtual void Show(bool on) = 0;
    virtual bool IsShown() const = 0;

    // Set by a host that can show pages. Events come on the UI thread, while the view lives.
    static inline std::function<std::unique_ptr<WebView>(Events events)> create;
};

}  // namespace morvo
