#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "io/stream.h"

namespace morvo {

// The checksum of records and messages. Despite its name it is always less than 2^32. It is stored
// in 8 bytes.
namespace CRC64 {
inline constexpr size_t SIZE = 8;
uint64_t GetValue(std::span<const uint8_t> bytes);
// Adds more bytes to an unfinished checksum. It starts with 0xFFFFFFFF; at the end all bits are
// inverted.
uint64_t Update(uint64_t unfinished, std::span<const uint8_t> bytes);
}  // namespace CRC64

namespace MD5 {
std::string GetValue(std::span<const uint8_t> bytes);  // 32 hexadecimal digits
}

namespace Base64 {
std::string Encode(std::span<const uint8_t> bytes);
Bytes Decode(std::string_view text);  // throws if it is not Base64
}  // namespace Base64

}  // namespace morvo
