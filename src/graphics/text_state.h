#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace morvo {

// How texts are drawn, besides font and colour. Each paint begins with what was set outside of any.
struct TextState {
    static constexpr int32_t kNoEdge = 0x00FFFFFF;

    int32_t edge = kNoEdge;   // of marked-up letters that have none of their own
    bool pictographs = true;  // <pic=KEY> shows
    bool autoLayout = false;  // plain strings with tags count as marked up
    bool localizes = false;   // letters may shrink for languages other than Japanese

    std::string whole;         // the text that what is drawn now is a piece of
    bool wholeBegins = false;  // none of it was noted yet, see Graphics::GetDrawnTexts

    static TextState& Now();  // of the present paint, or outside of one
    static TextState outside;
};

// What is changed through a scope is as before after it, whatever happens.
class TextScope {
  public:
    TextScope() : state_(TextState::Now()), before_(state_) {}
    ~TextScope() { state_ = std::move(before_); }
    TextScope(const TextScope&) = delete;
    TextState* operator->() { return &state_; }

  private:
    TextState& state_;
    TextState before_;
};

}  // namespace morvo
