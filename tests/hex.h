/*
 * Turns hex digits into bytes and back, so that tests can write and compare binary data as text.
 */
#pragma once

#include <string>
#include <string_view>

#include <fmt/format.h>

#include "io/stream.h"

inline morvo::Bytes FromHex(std::string_view text) {
    morvo::Bytes bytes;
    for (size_t i = 0; i < text.size(); i++)
        if (text[i] != ' ') {
            /* A last digit without a partner becomes a byte of its own: "abc" gives ab and 0c. */
            bytes.push_back(uint8_t(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
            i++;
        }
    return bytes;
}

inline std::string ToHex(std::span<const uint8_t> bytes) {
    std::string text;
    for (uint8_t byte : bytes) text += fmt::format("{:02x}", byte);
    return text;
}

inline std::string NoBlanks(std::string_view hex) { return ToHex(FromHex(hex)); }
