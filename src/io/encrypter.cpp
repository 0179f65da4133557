#include "io/encrypter.h"

#include <algorithm>
#include <stdexcept>

#include "base/config.h"

namespace morvo::Encrypter {

void Encode(std::span<uint8_t> bytes) { Encode(bytes, Config::CIPHER_KEY); }

void Encode(std::span<uint8_t> bytes, std::span<const uint8_t> key) {
    if (key.empty()) throw std::logic_error("a cipher key is empty");
    while (!bytes.empty()) {
        size_t count = std::min(bytes.size(), key.size());
        for (size_t i = 0; i < count; i++) bytes[i] ^= key[i];
        bytes = bytes.subspan(count);
    }
}

}  // namespace morvo::Encrypter
