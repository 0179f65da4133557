/*
 * Hides texts and byte arrays by combining each byte with a one-byte mask by XOR, and reveals them
 * by doing the same again. Each Set draws a new mask from DrawMask, and Get returns a plain copy
 * while the stored bytes stay hidden.
 */
#include "io/secure_value.h"

#include <chrono>

#include "base/system.h"

namespace morvo {

uint32_t DrawMask() {
    thread_local uint32_t state =
        uint32_t(std::chrono::steady_clock::now().time_since_epoch().count()) | 1;
    // This xorshift generator would stay at 0 forever, hence the 1 bit in the initial state.
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    // Sets a bit in the result only, so that the lowest byte, which texts and byte arrays use
    // alone, changes the data.
    return state | 0x10;
}

std::string SecureString::Get() const {
    std::string text = hidden_;
    for (char& c : text) c ^= mask_;
    return text;
}

void SecureString::Set(std::string_view text) {
    std::string hidden(text);
    // The copy above comes first: if it throws, the old mask and the old bytes still belong
    // together.
    mask_ = char(DrawMask());
    for (char& c : hidden) c ^= mask_;
    hidden_ = std::move(hidden);
}

SecureByteArray& SecureByteArray::Set(std::span<const uint8_t> bytes) {
    std::vector<uint8_t> hidden(bytes.begin(), bytes.end());
    mask_ = uint8_t(DrawMask());
    for (uint8_t& byte : hidden) byte ^= mask_;
    hidden_ = std::move(hidden);
    return *this;
}

std::vector<uint8_t> SecureByteArray::Get() const {
    std::vector<uint8_t> bytes = hidden_;
    for (uint8_t& byte : bytes) byte ^= mask_;
    return bytes;
}

void SecureByteArray::Arraycopy(const SecureByteArray& from, int fromAt, SecureByteArray& to,
                                int toAt, int length) {
    // Works on plain copies, so `from` and `to` may be the same object, and `to` is replaced only
    // at the end.
    std::vector<uint8_t> bytes = to.Get();
    JSystem::Arraycopy(from.Get(), fromAt, bytes, toAt, length);
    to.Set(bytes);
}

}  // namespace morvo
