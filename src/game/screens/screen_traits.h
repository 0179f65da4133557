#pragma once
#include "game/common/soft_labels.h"
#include "game/common/window_types.h"

namespace game {

// How a screen affects the screens below it (screen_layers.h)
enum LayerRule {
    LAYER_WINDOW,
    LAYER_NOTICE,  // small, so the screen below stays visible
    LAYER_MENU,    // belongs to the window below, which stays visible
    LAYER_CAMERA,  // shows the town without darkening it
};

// Facts about a screen that other code needs. Each class passes them to its base:
//     Ledger() : SubForm({.window = WINDOW_FULL}) {}
struct ScreenTraits {
    int type = -1;  // its ScreenType (screen_types.h), if other code needs it
    AppData::SoftLabel left = AppData::SOFT_NONE, right = AppData::SOFT_MODORU;
    int offsetY = 0;  // moves it down by so much above the town
    AppData::WindowType window = AppData::WINDOW_BASE;
    LayerRule layer = LAYER_WINDOW;
};

}  // namespace game
