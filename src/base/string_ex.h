#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include <fmt/format.h>

// Functions for texts with their older names. Positions count characters, not bytes. New code uses
// base/text.h and base/string_util.h.
namespace morvo {

namespace StringEx {

int Length(std::string_view s);
template <class Secret>  // a type of io/secure_value.h
int Length(const Secret& s) requires requires {
    s.Get();
}
{ return Length(std::string_view(s.Get())); }
char32_t CharAt(std::string_view s, int index);  // throws if the index is not in the text
std::string SubstringJ(std::string_view s, int begin, int end);
std::string SubstringJ(std::string_view s, int begin);
int IndexOf(std::string_view s, char32_t c, int from = 0);              // −1 if there is none
int LastIndexOf(std::string_view s, char32_t c, int from = INT32_MAX);  // backwards
bool StartsWith(std::string_view s, std::string_view prefix, int offset);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
std::string ToLowerCase(std::string_view s);
std::string ToUpperCase(std::string_view s);
// Throws if the machine does not know the encoding.
std::vector<uint8_t> GetBytes(std::string_view s, const std::string& encoding = "UTF-8");

}  // namespace StringEx

// Creates texts from bytes or from any value.
namespace JString {

// Throws if the machine does not know the encoding. Invalid bytes become U+FFFD; in Shift_JIS they
// become NUL.
std::string New(std::string_view bytes = "", const std::string& encoding = "UTF-8");
std::string New(std::string_view bytes, int offset, int length,
                const std::string& encoding = "UTF-8");
std::string GetSJIS(std::string_view bytes, int offset, int length);
char32_t GetUnicode(int sjis);  // for one code, for instance 0x82A0; 0: there is none

template <class T>
std::string ValueOf(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return value ? "True" : "False";
    else if constexpr (std::is_pointer_v<T>)
        return value ? ValueOf(*value) : "null";
    else if constexpr (requires { value.ToString(); })
        return value.ToString();
    else
        return fmt::format("{}", value);
}
std::string ValueOf(char32_t character);
std::string ValueOf(const std::u32string& characters);
std::string ValueOf(const std::u32string& characters, int offset, int count);
inline std::string ValueOf(const char* text) { return text ? text : "null"; }

}  // namespace JString

namespace StringExtension {

std::string SeparateUpperCase(std::string_view text);  // "TownHall" as "Town Hall"
std::string HeadToLowerCase(std::string_view text);    // "TownHall" as "townHall"

}  // namespace StringExtension

}  // namespace morvo
