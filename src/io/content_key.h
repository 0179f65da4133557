/*
 * Gives Config::CIPHER_KEY a second name, without copying it.
 */
#pragma once

#include "base/config.h"

namespace morvo {

inline constexpr auto& ContentKey = Config::CIPHER_KEY;

}  // namespace morvo
