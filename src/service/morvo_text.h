#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "language/language.h"

// Texts of the client in the player's language. A game can add its own table for texts that its
// archives do not translate.
namespace morvo::MorvoText {

inline std::vector<std::pair<std::string, std::string>> TRANSLATE_TABLE;

std::string LT(std::string_view text);
// Replaces <0>, <1> … by the parts between tabs, each translated.
std::string LT(std::string_view text, std::string_view arg);
inline std::string LT(std::string_view text, int number) {
    return LT(text, std::to_string(number));
}

}  // namespace morvo::MorvoText
