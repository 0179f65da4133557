/*
 * Decodes, encodes, measures and trims UTF-8 texts and reads numbers from them. What goes through
 * a text by characters rests on Decode: NextCodePoint turns its result into progress, and
 * counting, cutting and converting repeat that call. IsUtf8 uses Decode directly, because it needs
 * the length 0 that NextCodePoint hides. The Parse functions share two templates, which accept a
 * text only as a whole and throw otherwise.
 */
#include "base/text.h"

#include <charconv>

#include <fmt/format.h>
#include <utf8proc.h>

#include "base/errors.h"

namespace morvo {
namespace {

constexpr char32_t kDamaged = 0xFFFD;

// The first character of a text and its length in bytes. Length 0: the byte is invalid.
struct Decoded {
    char32_t character;
    int length;
};
Decoded Decode(std::string_view text) {
    // Without the cast, a byte from 0x80 on would be negative where char is signed and would pass
    // as ASCII. The text must not be empty.
    auto lead = uint8_t(text[0]);
    if (lead < 0x80) return {lead, 1};  // most texts; faster than a call of the library
    int32_t character;
    auto length = utf8proc_iterate(AsBytes(text).data(), utf8proc_ssize_t(text.size()), &character);
    // Length 0 tells a broken byte from a real U+FFFD in the text, which has 3 bytes.
    if (length <= 0) return {kDamaged, 0};
    return {char32_t(character), int(length)};
}

template <class T>
T ParseWhole(std::string_view text, int radix) {
    std::string_view digits = radix == 16 ? text : Trim(text);
    // from_chars accepts no plus sign, so it is removed here. "+-5" keeps it and fails; otherwise
    // it would be read as -5.
    if (radix != 16 && digits.starts_with('+') && !digits.starts_with("+-"))
        digits.remove_prefix(1);
    using Parsed = std::make_unsigned_t<T>;
    T value{};
    std::from_chars_result result;
    const char* end = digits.data() + digits.size();
    if (radix == 16) {
        // Read as unsigned, because "ffffffff" is too large for int32_t; the cast then turns its
        // bits into -1. A minus sign is refused here.
        Parsed bits{};
        result = std::from_chars(digits.data(), end, bits, 16);
        value = T(bits);
    } else {
        result = std::from_chars(digits.data(), end, value, 10);
    }
    if (result.ec == std::errc::result_out_of_range)
        throw FormatException(fmt::format("'{}' is too large a number", text));
    // The second test catches leftovers: in "12a" from_chars stops at "a" without an error.
    if (result.ec != std::errc{} || result.ptr != end)
        throw FormatException(fmt::format("'{}' is not a whole number", text));
    return value;
}

template <class T>
T ParseReal(std::string_view text) {
    std::string_view digits = Trim(text);
    if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
    T value = 0;
    const char* end = digits.data() + digits.size();
    auto result = std::from_chars(digits.data(), end, value);
    if (result.ec != std::errc{} || result.ptr != end)
        throw FormatException(fmt::format("'{}' is not a number", text));
    return value;
}

}  // namespace

char32_t NextCodePoint(std::string_view& text) {
    Decoded next = Decode(text);
    // At least one byte goes, so that loops over a text with invalid bytes come to an end.
    text.remove_prefix(size_t(std::max(next.length, 1)));
    return next.character;
}

void AppendCodePoint(std::string& text, char32_t c) {
    if (c < 0x80) {
        text += char(c);
        return;
    }
    // Surrogates and values above 0x10FFFF have no valid UTF-8 form.
    if (!utf8proc_codepoint_valid(int32_t(c))) c = kDamaged;
    uint8_t bytes[4];
    auto length = utf8proc_encode_char(int32_t(c), bytes);
    text += AsText({bytes, size_t(length)});
}

std::u32string ToCodePoints(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += NextCodePoint(text);
    return characters;
}

std::string FromCodePoints(std::u32string_view characters) {
    std::string text;
    for (char32_t character : characters) AppendCodePoint(text, character);
    return text;
}

int CountCodePoints(std::string_view text) {
    int count = 0;
    for (; !text.empty(); count++) NextCodePoint(text);
    return count;
}

std::string_view FirstCodePoints(std::string_view text, int count) {
    std::string_view rest = text;
    while (count-- > 0 && !rest.empty()) NextCodePoint(rest);
    // The part that was consumed is the result: a view into the caller's text, cut between
    // characters. A count of 0 or less gives an empty one.
    return text.substr(0, text.size() - rest.size());
}

bool IsHalfWidth(char32_t c) { return (c >= 0x20 && c <= 0x7E) || (c >= 0xFF61 && c <= 0xFF9F); }

int CountColumns(std::string_view text) {
    // For instance, "aあ" has 3 columns. Control characters and invalid bytes count 2.
    int columns = 0;
    while (!text.empty()) columns += IsHalfWidth(NextCodePoint(text)) ? 1 : 2;
    return columns;
}

bool IsUtf8(std::string_view bytes) {
    while (!bytes.empty()) {
        int length = Decode(bytes).length;
        if (length == 0) return false;
        bytes.remove_prefix(size_t(length));
    }
    return true;
}

std::string_view AsText(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
std::span<const uint8_t> AsBytes(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

std::string ToLower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}

std::string_view Trim(std::string_view text) {
    // The cast keeps bytes from 0x80 on out of the blanks; as signed values they would be
    // negative, and the ends of Japanese texts would be cut off.
    auto blank = [](char c) { return uint8_t(c) <= ' '; };
    while (!text.empty() && blank(text.front())) text.remove_prefix(1);
    while (!text.empty() && blank(text.back())) text.remove_suffix(1);
    return text;
}

int8_t ParseByte(std::string_view text, int radix) { return ParseWhole<int8_t>(text, radix); }
int16_t ParseShort(std::string_view text, int radix) { return ParseWhole<int16_t>(text, radix); }
int32_t ParseInt(std::string_view text, int radix) { return ParseWhole<int32_t>(text, radix); }
int64_t ParseLong(std::string_view text, int radix) { return ParseWhole<int64_t>(text, radix); }
float ParseFloat(std::string_view text) { return ParseReal<float>(text); }
double ParseDouble(std::string_view text) { return ParseReal<double>(text); }

}  // namespace morvo
