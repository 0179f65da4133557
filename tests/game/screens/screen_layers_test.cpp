#include "game/screens/screen_layers.h"

#include <doctest/doctest.h>

#include "game/screens/screen_table.h"

using namespace game;

TEST_CASE("screens hide, curtain and dim each other") {
    constexpr ScreenLayer hidden = {.drawn = false}, plain = {}, dim = {.dimmed = true},
                          curtain = {.curtain = true, .dimmed = true};
    struct Case {
        const char* what;
        std::vector<int> types;
        std::vector<ScreenLayer> layers;  // of the screens above the town
    };
    const Case cases[] = {
        {"one screen alone", {kOtherForm, TYPE_SAVE}, {plain}},
        {"a question over the menu keeps the menu",
         {kOtherForm, TYPE_MENU, TYPE_DIALOG},
         {dim, dim}},
        {"settings over the menu hide it behind the curtain",
         {kOtherForm, TYPE_MENU, TYPE_CONFIG},
         {hidden, curtain}},
        {"a question over the settings over the menu",
         {kOtherForm, TYPE_MENU, TYPE_CONFIG, TYPE_DIALOG},
         {dim, curtain, dim}},
        {"of two large windows the upper one shows",
         {kOtherForm, TYPE_RESIDENT_PROFILE, TYPE_SKILL_SLOT},
         {hidden, dim}},
        {"a full screen hides all below",
         {kOtherForm, TYPE_RESIDENT_PROFILE, TYPE_ITEM_BOX},
         {hidden, dim}},
        {"the resident's menu belongs to the profile below it",
         {kOtherForm, TYPE_RESIDENT_LIST, TYPE_RESIDENT_PROFILE, TYPE_RESIDENT_MENU},
         {hidden, curtain, dim}},
        {"the camera moves over a bright town",
         {kOtherForm, TYPE_SAVE, TYPE_CAMERA_MOVE},
         {dim, plain}},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        for (size_t i = 1; i < c.types.size(); i++) {
            CAPTURE(i);
            CHECK(LayerOf(c.types, i) == c.layers[i - 1]);
        }
    }
}
