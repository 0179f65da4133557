#include "base/boxed.h"

#include <clocale>
#include <cwctype>

namespace morvo {

namespace {

locale_t AllScripts() {
    static locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

// The digit 0 of each writing system with decimal digits. The digits 1 to 9 follow it.
constexpr char16_t kZeros[] = {0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6,
                               0x0B66, 0x0BE6, 0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0,
                               0x0F20, 0x1040, 0x1090, 0x17E0, 0x1810, 0x1946, 0x19D0, 0x1A80,
                               0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620, 0xA8D0, 0xA900,
                               0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};

}  // namespace

bool JCharacter::IsDigit(char32_t c) {
    for (char32_t zero : kZeros)
        if (c >= zero && c < zero + 10) return true;
    return false;
}
bool JCharacter::IsLowerCase(char32_t c) { return iswlower_l(c, AllScripts()); }
bool JCharacter::IsUpperCase(char32_t c) { return iswupper_l(c, AllScripts()); }
char32_t JCharacter::ToLowerCase(char32_t c) { return towlower_l(c, AllScripts()); }
char32_t JCharacter::ToUpperCase(char32_t c) { return towupper_l(c, AllScripts()); }

}  // namespace morvo
