#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "game/game.h"
#include "language/language.h"

// Translated texts, and numbers in a readable form.
namespace game::AppData {

using Language::LT;

std::string Unit(int64_t value, bool commas);
std::string Comma(int64_t value);
// An amount with its unit, after a backslash. Screens use Lib::YEN for money.
std::string YEN(std::string_view unit, int64_t value, bool comma = true);
std::string YEN(int64_t value, bool comma = true);
// A number with its unit. Languages other than Japanese write units of ten thousand as 10k.
std::string UNI(std::string_view unit, int64_t value, bool comma = true);

float Log10(double value);
double Pow(int x, int y);

}  // namespace game::AppData
