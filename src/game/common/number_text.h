#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "game/game.h"
#include "language/language.h"

// Texts of the player's language, and numbers written for people.
namespace game::AppData {

using Language::LT;

std::string Unit(int64_t value, bool commas);
std::string Comma(int64_t value);
// An amount and its unit; a backslash stands before it. Screens write money with Lib::YEN.
std::string YEN(std::string_view unit, int64_t value, bool comma = true);
std::string YEN(int64_t value, bool comma = true);
// A number with its unit; other languages than Japanese count ten thousands as 10k.
std::string UNI(std::string_view unit, int64_t value, bool comma = true);

float Log10(double value);
double Pow(int x, int y);

}  // namespace game::AppData
