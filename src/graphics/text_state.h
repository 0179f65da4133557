#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace morvo {

// Settings for drawing texts, in addition to font and colour. Each paint starts with the settings
// that were made outside of a paint.
struct TextState {
    static constexpr int32_t kNoEdge = 0x00FFFFFF;

    int32_t edge = kNoEdge;         // outline of letters that have none of their own
    bool pictographs = true;        // draws <pic=KEY>
    bool autoLayout = false;        // plain texts can contain tags
    std::vector<bool> autoLayouts;  // stack of earlier values
    bool hangs = true;              // texts below their anchor are moved by the offsets of Font
    // Whether letters can get smaller for languages other than Japanese. Without a value,
    // Config::LOCALIZE_FONT_SCALE decides.
    std::optional<bool> localizes;

    std::string whole;         // the whole text while a part of it is drawn
    bool wholeBegins = false;  // no part was stored yet, see Graphics::GetDrawnTexts

    static TextState& Now();  // of the current paint, or outside of paints
    static TextState outside;
};

// Restores these settings at its end, also after an exception.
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
