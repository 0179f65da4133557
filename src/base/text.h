#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace morvo {

// Texts are UTF-8. These functions work with whole characters. For ASCII characters the functions
// of std::string are enough.

// Removes the first character from a text and returns it. The text must not be empty. An invalid
// byte counts as U+FFFD.
char32_t NextCodePoint(std::string_view& text);
void AppendCodePoint(std::string& text, char32_t character);
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view characters);
int CountCodePoints(std::string_view text);
std::string_view FirstCodePoints(std::string_view text, int count);
bool IsUtf8(std::string_view bytes);
// The width of a text in columns: Latin letters and half-width katakana need one column, all other
// characters two.
bool IsHalfWidth(char32_t character);
int CountColumns(std::string_view text);

// Views bytes as a text and a text as bytes, without copying.
std::string_view AsText(std::span<const uint8_t> bytes);
std::span<const uint8_t> AsBytes(std::string_view text);

std::string ToLower(std::string text);  // only A to Z

// Removes spaces and control characters at both ends, but not full-width spaces.
std::string_view Trim(std::string_view text);

// Reads numbers as in tables and user input: with spaces around them, a sign, and always "." for
// decimals. Throws a FormatException for anything else. With radix 16 the text is a bit pattern:
// "ffffffff" is −1.
int8_t ParseByte(std::string_view text, int radix = 10);
int16_t ParseShort(std::string_view text, int radix = 10);
int32_t ParseInt(std::string_view text, int radix = 10);
int64_t ParseLong(std::string_view text, int radix = 10);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);

}  // namespace morvo
