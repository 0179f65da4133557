#pragma once

#include <string>

#include "app/canvas.h"

namespace morvo {

// A page that belongs to a screen of the game. No machine of ours can place one over the game: the
// browser shows it, and the older kinds, which cannot do without a place, do not exist.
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
