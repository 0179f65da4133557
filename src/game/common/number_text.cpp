/*
 * Builds the number texts of the screens on top of Unit, which places the commas, and adds two
 * small calculations for powers and logarithms.
 */
#include "game/common/number_text.h"

#include <cmath>

#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "language/language.h"

namespace game::AppData {

std::string Unit(int64_t value, bool commas) {
    std::string text = std::to_string(value);
    if (!commas) return text;
    size_t first = value < 0 ? 1 : 0;
    // Works from the end, so inserted commas do not shift the places still to come: 1234567
    // becomes 1234,567 and then 1,234,567. `first` skips the minus sign, otherwise −123456 would
    // get a comma right after it.
    for (size_t at = text.size(); at > first + 3;) text.insert(at -= 3, ",");
    return text;
}

std::string Comma(int64_t value) { return Unit(value, true); }

std::string YEN(int64_t value, bool comma) { return YEN("円", value, comma); }

std::string YEN(std::string_view unit, int64_t value, bool comma) {
    std::string number = Unit(value, comma);
    return unit == "\\" ? "\\" + number : number + std::string(unit);
}

std::string UNI(std::string_view unit, int64_t value, bool comma) {
    if (Language::Japanese()) return Unit(value, comma) + std::string(unit);
    // One unit of 万 is ten times 1k, so 5 becomes 50k. Other units are left out of the text.
    return unit.find("万") == unit.npos ? Unit(value, comma) : Unit(value * 10, comma) + "k";
}

// Nearly the logarithm, with the same result on every machine. The prices were balanced with it.
float Log10(double value) {
    double a = value;
    // Fifteen roots give the 32768th root, which is close to 1. There 2(a − 1)/(a + 1) is nearly
    // the natural logarithm; 32768 undoes the roots and the last divisor is ln 10. Zero gives
    // about −28462, not minus infinity.
    for (int i = 0; i < 15; i++) a = std::sqrt(a);
    return static_cast<float>((a - 1) * 2 * 32768 / (a + 1) / 2.302585092994046);
}

double Pow(int x, int y) {
    // The product is built in an int and has to fit one. If y is 0 or negative, the result is 1.
    int result = 1;
    for (; y > 0; y--) result *= x;
    return result;
}

}  // namespace game::AppData
