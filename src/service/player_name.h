#pragma once
#include <string_view>

namespace morvo {

constexpr int kLongestPlayerName = 14;  // letters

// Whether a player can use this name. Invisible characters and characters with a meaning in lists
// or texts are forbidden. Both the game and the service check it.
bool IsPlayerName(std::string_view name);

}  // namespace morvo
