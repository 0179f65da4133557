#pragma once

#include <string>
#include <string_view>
#include <vector>

// Functions for texts under their older names; positions count characters, not bytes. New code uses
// base/text.h and base/string_util.h.
namespace morvo {

namespace StringEx {

int Length(std::string_view s);
char32_t CharAt(std::string_view s, int index);  // throws outside of the text
std::string SubstringJ(std::string_view s, int begin, int end);
std::string SubstringJ(std::string_view s, int begin);
int IndexOf(std::string_view s, char32_t c, int from = 0);       // −1 if there is none
int LastIndexOf(std::string_view s, char32_t c, int from = -1);  // backwards; −1: from the end
bool StartsWith(std::string_view s, std::string_view prefix, int offset);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
std::string ToLowerCase(std::string_view s);
std::string ToUpperCase(std::string_view s);
// Throws for an encoding that the machine does not know.
std::vector<uint8_t> GetBytes(std::string_view s, const std::string& encoding = "UTF-8");

}  // namespace StringEx

namespace StringExtension {

std::string SeparateUpperCase(std::string_view text);  // "TownHall" as "Town Hall"
std::string HeadToLowerCase(std::string_view text);    // "TownHall" as "townHall"

}  // namespace StringExtension

}  // namespace morvo
