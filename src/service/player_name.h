#pragma once
#include <string_view>

namespace morvo {

// Whether a player may be called so: nothing that a list or a picture would misread, and nothing
// that cannot be seen. Game and service both ask it.
bool IsPlayerName(std::string_view name);

}  // namespace morvo
