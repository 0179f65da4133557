#include "io/secure_value.h"

#include <chrono>

namespace morvo {

uint32_t DrawMask() {
    thread_local uint32_t state =
        uint32_t(std::chrono::steady_clock::now().time_since_epoch().count()) | 1;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return state | 0x10;
}

std::string SecureString::Get() const {
    std::string text = hidden_;
    for (char& c : text) c ^= mask_;
    return text;
}

void SecureString::Set(std::string_view text) {
    std::string hidden(text);
    mask_ = char(DrawMask());
    for (char& c : hidden) c ^= mask_;
    hidden_ = std::move(hidden);
}

}  // namespace morvo
