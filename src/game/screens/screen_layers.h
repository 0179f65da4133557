#pragma once
#include <span>

namespace game {

// How one screen of the stack shows, given all that lie below and above it.
struct ScreenLayer {
    bool drawn = true;
    bool curtain = false;  // hides a full screen below, so that the town shows instead
    bool dimmed = false;   // darkens what was drawn before it
    bool operator==(const ScreenLayer&) const = default;
};

// `types` are the screens from the bottom up: their ScreenType, or kOtherForm for the town and its
// like, or kHidden for a closing one.
inline constexpr int kOtherForm = -1, kHidden = -2;
ScreenLayer LayerOf(std::span<const int> types, int index);

}  // namespace game
