#pragma once

#include <cstdint>
#include <span>

// Scrambles bytes in place with a repeating key; the same call restores them.
namespace morvo::Encrypter {

void Encode(std::span<uint8_t> bytes);  // with Config::CIPHER_KEY
void Encode(std::span<uint8_t> bytes, std::span<const uint8_t> key);
inline void Decode(std::span<uint8_t> bytes) { Encode(bytes); }
inline void Decode(std::span<uint8_t> bytes, std::span<const uint8_t> key) { Encode(bytes, key); }

}  // namespace morvo::Encrypter
