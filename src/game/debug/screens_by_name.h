#pragma once
#include <string_view>
#include <vector>
#include "game/screens/screen_ref.h"

namespace game {

// The screen that `open NAME` of a played script shows; null for an unknown one.
SubFormRef CreateByName(std::string_view name);
SubFormRef CreateByNumber(int type);  // a ScreenType; null for one without a screen
std::vector<std::string_view> ScreenNames();

}  // namespace game
