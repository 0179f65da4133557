// Part of the kit: this game does not call it.
#pragma once
#include "game/game.h"

namespace game::AppData {

enum Direction { DIR_UP = 0, DIR_RIGHT, DIR_DOWN, DIR_LEFT, DIR_END };

}  // namespace game::AppData
