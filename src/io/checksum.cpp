#include "io/checksum.h"

#include <array>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/evp.h>
#include <zlib.h>

#include "base/errors.h"
#include "base/text.h"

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

std::string MD5::GetValue(std::span<const uint8_t> bytes) {
    std::array<uint8_t, 16> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("this machine cannot compute MD5");
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::string Base64::Encode(std::span<const uint8_t> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library adds a 0
    auto* to = reinterpret_cast<uint8_t*>(text.data());
    text.resize(size_t(EVP_EncodeBlock(to, bytes.data(), int(bytes.size()))));
    return text;
}

Bytes Base64::Decode(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    size_t padding = digits.ends_with("==") ? 2 : digits.ends_with('=') ? 1 : 0;
    Bytes bytes(digits.size() / 4 * 3);
    int length = EVP_DecodeBlock(bytes.data(), AsBytes(digits).data(), int(digits.size()));
    // The library reads "=" as 0 anywhere, and leaves out some characters at the end.
    if (digits.size() % 4 != 0 || length != int(bytes.size()) ||
        digits.find('=') < digits.size() - padding)
        throw FormatException("this is no Base64 text");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace morvo
