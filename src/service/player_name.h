#pragma once
#include <string_view>

namespace morvo {

constexpr int kLongestPlayerName = 14;  // letters

// Whether a player may have this name. Characters with a meaning in lists or texts and those that
// cannot be seen are forbidden. Both game and service check it.
bool IsPlayerName(std::string_view name);

}  // namespace morvo
