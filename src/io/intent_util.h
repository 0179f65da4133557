#pragma once

#include <string>
#include <string_view>

#include "io/stream.h"

// Packs bytes into a text for our other games, and unpacks texts from them. Any program can create
// such a text, so the data must be checked.
namespace morvo::IntentUtil {

std::string PackSendData(std::span<const uint8_t> data);
Bytes UnpackReceivedData(std::string_view text);  // throws if it is damaged

// ---- Single steps of these functions
Bytes AddCrcTo(std::span<const uint8_t> data);  // adds the checksum at the beginning
Bytes RemoveCrcFrom(std::span<const uint8_t> data);
std::string EncodeSendData(Bytes data);
Bytes DecodeReceivedData(std::string_view text);

}  // namespace morvo::IntentUtil
