#pragma once

#include <cstdint>
#include <span>
#include <vector>

// Scrambles bytes in place with a repeated key. The same call restores them.
namespace morvo::Encrypter {

// The default key; at first it is Config::CIPHER_KEY. Setting a key removes all pushed keys, but
// not the one of BackupKey.
void SetEncryptionKey(std::vector<uint8_t> key);
std::vector<uint8_t> GetEncryptionKey();
void PushEncryptionKey(std::vector<uint8_t> key);  // until the next Pop
void PopEncryptionKey();
void BackupKey();
void RestoreKey();

void Encode(std::span<uint8_t> bytes);
void Encode(std::span<uint8_t> bytes, std::span<const uint8_t> key);
inline void Decode(std::span<uint8_t> bytes) { Encode(bytes); }
inline void Decode(std::span<uint8_t> bytes, std::span<const uint8_t> key) { Encode(bytes, key); }

}  // namespace morvo::Encrypter
