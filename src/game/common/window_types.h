/*
 * Defines the kinds of windows and their measures; the two arrays have five entries, one per
 * WindowType in the order of the enum.
 */
#pragma once
#include "game/game.h"

namespace game::AppData {

enum WindowType { WINDOW_NONE = 0, WINDOW_BASE, WINDOW_DIALOG, WINDOW_TALK, WINDOW_FULL };
enum { WINDOW_FLAG_CANCEL_BUTTON = 1, WINDOW_FLAG_NO_EFFECT = 2 };
inline constexpr int WINDOW_SIZES[5][2] = {
    {240, 240}, {236, 216}, {230, 146}, {228, 131}, {240, 540}};
inline constexpr int WINDOW_SEBS[5] = {16, 16, 20, 19, 149};  // sprites of the set com_2
inline constexpr int FILL_MARGIN_W = 4, FILL_MARGIN_H = 1;

}  // namespace game::AppData
