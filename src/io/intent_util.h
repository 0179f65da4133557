#pragma once

#include <string>
#include <string_view>

#include "io/stream.h"

// Bytes as a text that other games of the house can read. Anybody can make such a text: check what
// it says.
namespace morvo::IntentUtil {

std::string PackSendData(std::span<const uint8_t> data);
Bytes UnpackReceivedData(std::string_view text);  // an exception of errors.h if it is damaged

}  // namespace morvo::IntentUtil
