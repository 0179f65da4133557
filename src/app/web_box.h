#pragma once

#include <string>

#include "app/canvas.h"

namespace morvo {

// A web page that belongs to a screen of the game. It opens in the browser, since none can be shown
// inside the game; the kinds Old and Gree, which need that, always fail.
class WebBox {
  public:
    enum WebBoxFlags { New = 0, Old = 1, Gree = 2 };
    enum class LoadingStates { None, Loading, Success, Failure };

    explicit WebBox(int flag = New) : flag_(flag) {}
    void LoadUrl(const std::string& url) {
        bool isOpen = flag_ == New && Canvas::OpenBrowser(url);
        loadingState_ = isOpen ? LoadingStates::Success : LoadingStates::Failure;
    }
    LoadingStates LoadingState() const { return loadingState_; }
    bool Visible() const { return loadingState_ == LoadingStates::Success; }

  private:
    int flag_;
    LoadingStates loadingState_ = LoadingStates::None;
};

}  // namespace morvo
