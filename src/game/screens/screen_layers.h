#pragma once
#include <span>

#include "game/screens/screen_traits.h"

namespace game {

// How a screen of the stack is drawn. That depends on all screens below and above it.
struct ScreenLayer {
    bool drawn = true;
    bool curtain = false;  // covers a full screen below with the town
    bool dimmed = false;   // darkens everything that was drawn before it
    bool operator==(const ScreenLayer&) const = default;
};

// `forms` contains the traits of the screens from bottom to top. &kClosing stands for a screen that
// is closing, null for the town and similar forms.
inline constexpr ScreenTraits kClosing = {.window = AppData::WINDOW_NONE};
ScreenLayer LayerOf(std::span<const ScreenTraits* const> forms, int index);

}  // namespace game
