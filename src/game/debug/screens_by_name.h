#pragma once
#include <string_view>
#include <vector>
#include "game/screens/screen_ref.h"

namespace game {

// Creates the screen for `open NAME` in a play script. Null: unknown name.
SubFormRef CreateByName(std::string_view name);
SubFormRef CreateByNumber(int type);  // a ScreenType; null: it has no screen
std::vector<std::string_view> ScreenNames();

}  // namespace game
