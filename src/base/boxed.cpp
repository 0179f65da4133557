/*
 * Classifies characters and changes their case, with utf8proc for digits and a fixed locale for
 * letters.
 */
#include "base/boxed.h"

#include <clocale>
#include <cwctype>

#include <utf8proc.h>

namespace morvo {

namespace {

locale_t AllScripts() {
    // Created at the first call and then shared by all later ones.
    static locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

}  // namespace

bool JCharacter::IsDigit(char32_t c) {
    // ND is the class of decimal digits, so Roman numerals and fractions do not count.
    return utf8proc_category(int32_t(c)) == UTF8PROC_CATEGORY_ND;
}
bool JCharacter::IsLowerCase(char32_t c) { return iswlower_l(c, AllScripts()); }
bool JCharacter::IsUpperCase(char32_t c) { return iswupper_l(c, AllScripts()); }
char32_t JCharacter::ToLowerCase(char32_t c) { return towlower_l(c, AllScripts()); }
char32_t JCharacter::ToUpperCase(char32_t c) { return towupper_l(c, AllScripts()); }

}  // namespace morvo
