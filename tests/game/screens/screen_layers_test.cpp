/*
 * Checks how LayerOf decides whether one screen of a stack is drawn, dimmed or given a curtain.
 * Each case holds a stack from the bottom up, beginning with a null entry for the town, and the
 * expected layers of the screens above it. The loop passes the whole stack for each index, because
 * the answer for one screen depends on its neighbours: the same full screen is dimmed below a
 * question but hidden below a window.
 */
#include "game/screens/screen_layers.h"

#include <doctest/doctest.h>

using namespace game;

TEST_CASE("which screens are hidden, dimmed or behind a curtain") {
    constexpr ScreenLayer hidden = {.drawn = false}, plain = {}, dim = {.dimmed = true},
                          curtain = {.curtain = true, .dimmed = true};
    constexpr ScreenTraits full = {.window = AppData::WINDOW_FULL}, window = {},
                           small = {.window = AppData::WINDOW_DIALOG},
                           question = {.window = AppData::WINDOW_DIALOG, .layer = LAYER_NOTICE},
                           menu = {.window = AppData::WINDOW_NONE, .layer = LAYER_MENU},
                           camera = {.window = AppData::WINDOW_NONE, .layer = LAYER_CAMERA};
    constexpr const ScreenTraits* town = nullptr;
    struct Case {
        const char* what;
        std::vector<const ScreenTraits*> forms;
        std::vector<ScreenLayer> layers;  // of the screens above the town
    };
    const Case cases[] = {
        {"one screen alone", {town, &window}, {plain}},
        {"a question keeps the full screen below it", {town, &full, &question}, {dim, dim}},
        {"a window hides it behind the curtain", {town, &full, &window}, {hidden, curtain}},
        {"a question over a window over a full screen",
         {town, &full, &window, &question},
         {dim, curtain, dim}},
        {"of two windows the upper one shows", {town, &window, &window}, {hidden, dim}},
        {"a full screen hides all below", {town, &window, &full}, {hidden, dim}},
        {"a menu belongs to the window below it",
         {town, &full, &window, &menu},
         {hidden, curtain, dim}},
        {"the camera moves over a bright town", {town, &small, &camera}, {dim, plain}},
        {"a closing screen hides nothing", {town, &full, &kClosing}, {dim, curtain}},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        // Starts at 1 because the town has no expected layer, so forms[i] belongs to layers[i -
        // 1]. A new case therefore needs one layer fewer than it has forms.
        for (size_t i = 1; i < c.forms.size(); i++) {
            CAPTURE(i);
            CHECK(LayerOf(c.forms, i) == c.layers[i - 1]);
        }
    }
}
