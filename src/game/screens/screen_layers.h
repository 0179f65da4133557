#pragma once
#include <span>

#include "game/screens/screen_traits.h"

namespace game {

// How one screen of the stack shows, given all that lie below and above it.
struct ScreenLayer {
    bool drawn = true;
    bool curtain = false;  // hides a full screen below, so that the town shows instead
    bool dimmed = false;   // darkens what was drawn before it
    bool operator==(const ScreenLayer&) const = default;
};

// `forms` lie from the bottom up: the traits of a screen, &kClosing for one that closes, and null
// for the town and its like.
inline constexpr ScreenTraits kClosing = {.window = AppData::WINDOW_NONE};
ScreenLayer LayerOf(std::span<const ScreenTraits* const> forms, int index);

}  // namespace game
