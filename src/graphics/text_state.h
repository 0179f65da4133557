#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace morvo {

// Settings for drawing texts, besides font and colour. Each paint begins with those that were made
// outside of a paint.
struct TextState {
    static constexpr int32_t kNoEdge = 0x00FFFFFF;

    int32_t edge = kNoEdge;         // of marked-up letters that have none of their own
    bool pictographs = true;        // <pic=KEY> shows
    bool autoLayout = false;        // plain strings with tags count as marked up
    std::vector<bool> autoLayouts;  // to come back to
    // Whether letters may shrink for languages other than Japanese; if nothing is said, as
    // Config::LOCALIZE_FONT_SCALE has it.
    std::optional<bool> localizes;

    std::string whole;         // the whole text, while a piece of it is drawn
    bool wholeBegins = false;  // no piece was noted yet, see Graphics::GetDrawnTexts

    static TextState& Now();  // of the present paint, or outside of one
    static TextState outside;
};

// Resets all changes of these settings when it ends, after an exception as well.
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
