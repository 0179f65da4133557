#include "io/checksum.h"

#include <array>
#include <bit>
#include <cmath>

#include <fmt/format.h>
#include <zlib.h>

#include "base/errors.h"

namespace morvo {

// The usual CRC-32, but of the inverted bytes.
uint64_t CRC64::GetValue(std::span<const uint8_t> bytes) {
    return uint32_t(~Update(UINT32_MAX, bytes));
}

// The bytes do not have to be inverted. Instead, each state is changed by the constant that does
// not change when a byte of ones is added.
uint64_t CRC64::Update(uint64_t unfinished, std::span<const uint8_t> bytes) {
    constexpr uint32_t kShift = 0xB6D0FDC0;
    if (bytes.empty()) return uint32_t(unfinished);
    uLong crc = crc32_z(uint32_t(~unfinished ^ kShift), bytes.data(), bytes.size());
    return uint32_t(~crc ^ kShift);
}

namespace {

void AddBlock(std::array<uint32_t, 4>& digest, const uint8_t* block) {
    constexpr int shifts[4][4] = {
        {7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    static const auto sines = [] {
        std::array<uint32_t, 64> table;
        for (int i = 0; i < 64; i++) table[i] = uint32_t(std::fabs(std::sin(i + 1)) * 0x1p32);
        return table;
    }();
    auto word = [&](int i) {
        const uint8_t* p = block + 4 * i;
        return uint32_t(p[0]) | uint32_t(p[1]) << 8 | uint32_t(p[2]) << 16 | uint32_t(p[3]) << 24;
    };
    auto [a, b, c, d] = digest;
    for (int i = 0; i < 64; i++) {
        uint32_t mix = 0;
        int from = 0;
        switch (i / 16) {
            case 0:
                mix = (b & c) | (~b & d), from = i;
                break;
            case 1:
                mix = (d & b) | (~d & c), from = 5 * i + 1;
                break;
            case 2:
                mix = b ^ c ^ d, from = 3 * i + 5;
                break;
            case 3:
                mix = c ^ (b | ~d), from = 7 * i;
                break;
        }
        mix += a + sines[i] + word(from % 16);
        a = d, d = c, c = b;
        b += std::rotl(mix, shifts[i / 16][i % 4]);
    }
    digest[0] += a, digest[1] += b, digest[2] += c, digest[3] += d;
}

}  // namespace

std::string MD5::GetValue(std::span<const uint8_t> bytes) {
    Bytes padded(bytes.begin(), bytes.end());
    padded.push_back(0x80);
    while (padded.size() % 64 != 56) padded.push_back(0);
    for (int i = 0; i < 8; i++) padded.push_back(uint8_t(uint64_t(bytes.size()) * 8 >> 8 * i));
    std::array<uint32_t, 4> digest = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t at = 0; at < padded.size(); at += 64) AddBlock(digest, &padded[at]);
    std::string text;
    for (uint32_t part : digest)
        for (int i = 0; i < 4; i++) text += fmt::format("{:02x}", part >> 8 * i & 0xFF);
    return text;
}

namespace {
constexpr std::string_view kAlphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string Base64::Encode(std::span<const uint8_t> bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t at = 0; at < bytes.size(); at += 3) {
        size_t count = std::min<size_t>(3, bytes.size() - at);
        uint32_t group = 0;
        for (size_t i = 0; i < 3; i++) group = group << 8 | (i < count ? bytes[at + i] : 0);
        for (size_t i = 0; i < 4; i++)
            text += i <= count ? kAlphabet[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

Bytes Base64::Decode(std::string_view text) {
    auto refuse = [] { throw FormatException("this is no Base64 text"); };
    std::string digits;
    for (char c : text)
        if (c != ' ' && c != '\t' && c != '\r' && c != '\n') digits += c;
    if (digits.size() % 4 != 0) refuse();
    size_t padding = digits.ends_with("==") ? 2 : digits.ends_with("=") ? 1 : 0;
    Bytes bytes;
    bytes.reserve(digits.size() / 4 * 3);
    for (size_t at = 0; at < digits.size(); at += 4) {
        uint32_t group = 0;
        for (size_t i = at; i < at + 4; i++) {
            size_t value = i >= digits.size() - padding ? 0 : kAlphabet.find(digits[i]);
            if (value == std::string_view::npos) refuse();
            group = group << 6 | uint32_t(value);
        }
        for (int shift : {16, 8, 0}) bytes.push_back(uint8_t(group >> shift));
    }
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace morvo
