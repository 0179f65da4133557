#pragma once
#include "game/common/soft_labels.h"
#include "game/common/window_types.h"

namespace game {

// How a screen treats those below it (screen_layers.h)
enum LayerRule {
    LAYER_WINDOW,
    LAYER_NOTICE,  // small enough to leave the screen below in sight
    LAYER_MENU,    // belongs to the window below, which stays in sight
    LAYER_CAMERA,  // shows the town as bright as it is
};

// What others need to know of a screen. Each class tells it to its base:
//     Ledger() : SubForm({.window = WINDOW_FULL}) {}
struct ScreenTraits {
    int type = -1;  // its ScreenType (screen_types.h), if others ask for it
    AppData::SoftLabel left = AppData::SOFT_NONE, right = AppData::SOFT_MODORU;
    int offsetY = 0;  // lower by so much over the town
    AppData::WindowType window = AppData::WINDOW_BASE;
    LayerRule layer = LAYER_WINDOW;
};

}  // namespace game
