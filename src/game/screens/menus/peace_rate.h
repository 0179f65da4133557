#pragma once
#include <string>

#include "game/game.h"

namespace game {

inline constexpr int kPeaceEverywhere = 10000;  // hundredths of a percent

std::string PeaceText(int rate);  // "12.34%"

}  // namespace game
