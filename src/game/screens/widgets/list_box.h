/*
 * Declares the rows of lists, with a struct that describes one human row for a single draw call.
 */
#pragma once
#include <functional>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Rows of lists
void DrawMenuListBox(morvo::Graphics& g, std::string_view label, int x, int y);

inline constexpr int HUMAN_LIST_BOX_CHIP_W = 208, HUMAN_LIST_BOX_CHIP_H = 42;
struct HumanListBox {
    // This is only a view, so the text must stay alive until the row has been drawn.
    std::string_view name;
    int rank = -1;                                                        // −1: not shown
    bool empty = false;                                                   // a free place
    std::function<void(morvo::Graphics&, int x, int y)> drawFigure = {};  // x, y: its feet
};
void DrawHumanListBox(morvo::Graphics& g, int x, int y, const HumanListBox& box);
// Rank and figure keep their defaults, so neither is drawn in the grey field.
inline void DrawHumanListBoxEmpty(morvo::Graphics& g, int x, int y, std::string_view name) {
    DrawHumanListBox(g, x, y, {.name = name, .empty = true});
}

}  // namespace game
