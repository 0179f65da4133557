#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace morvo {

// Text is UTF-8. These functions see whole characters; to search for ASCII or to split there, those
// of std::string will do.

// Takes the first character off a text that is not empty; a damaged byte counts as U+FFFD.
char32_t NextCodePoint(std::string_view& text);
void AppendCodePoint(std::string& text, char32_t character);
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view characters);
int CountCodePoints(std::string_view text);
std::string_view FirstCodePoints(std::string_view text, int count);
bool IsUtf8(std::string_view bytes);
// The width of a text in columns: Latin letters and half-width katakana take one, all others two.
bool IsHalfWidth(char32_t character);
int CountColumns(std::string_view text);

// Bytes as text, and text as bytes, without a copy.
std::string_view AsText(std::span<const uint8_t> bytes);
std::span<const uint8_t> AsBytes(std::string_view text);

std::string ToLower(std::string text);  // A to Z alone

// Removes blanks and control characters at both ends; wide blanks stay.
std::string_view Trim(std::string_view text);

// Numbers as people and tables write them: blanks around, a sign, always "." for the fraction.
// Anything else is a FormatException. Radix 16 reads the bit pattern: "ffffffff" is −1.
int8_t ParseByte(std::string_view text, int radix = 10);
int16_t ParseShort(std::string_view text, int radix = 10);
int32_t ParseInt(std::string_view text, int radix = 10);
int64_t ParseLong(std::string_view text, int radix = 10);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);

}  // namespace morvo
