/*
 * Decides whether a text can be a player's name by testing its code points for blankness, length
 * and characters that are forbidden or unseen.
 */
#include "service/player_name.h"

#include <algorithm>

#include "base/text.h"

namespace morvo {
namespace {

constexpr std::u32string_view kForbidden = U"<>,|%\"";
// Invisible characters, and characters that change the direction of the following text
constexpr std::pair<char32_t, char32_t> kUnseen[] = {
    {0x00, 0x1F},     {0x7F, 0x9F},     {0xAD, 0xAD},       {0x034F, 0x034F},   {0x061C, 0x061C},
    {0x115F, 0x1160}, {0x17B4, 0x17B5}, {0x180B, 0x180F},   {0x2000, 0x200F},   {0x2028, 0x202E},
    {0x2060, 0x206F}, {0x2800, 0x2800}, {0x3164, 0x3164},   {0xFEFF, 0xFEFF},   {0xFFA0, 0xFFA0},
    {0xFFF0, 0xFFFB}, {0xE000, 0xF8FF}, {0xE0000, 0xE0FFF}, {0xF0000, 0x10FFFF}};

}  // namespace

bool IsPlayerName(std::string_view name) {
    if (!IsUtf8(name)) return false;
    std::u32string letters = ToCodePoints(name);
    // An empty name is blank too, since the search then returns npos.
    bool isBlank = letters.find_first_not_of(U" \u00A0\u3000") == letters.npos;
    // The length counts code points, not bytes: "あい" counts as 2, although it has 6 bytes.
    return !isBlank && letters.size() <= kLongestPlayerName &&
           std::ranges::none_of(letters, [](char32_t letter) {
               return kForbidden.find(letter) != kForbidden.npos ||
                      std::ranges::any_of(kUnseen, [=](auto range) {
                          // Both ends belong to the range, so {0x2000, 0x200F} refuses U+200B as
                          // well as U+200F.
                          return letter >= range.first && letter <= range.second;
                      });
           });
}

}  // namespace morvo
