/*
 * Checks how amounts are written for each pair of language and currency. Both are global settings,
 * so every case sets them before asking for the two texts, and the language is set back to
 * Japanese afterwards.
 */
#include <doctest/doctest.h>

#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/fixture/realm.h"
#include "game/view/library_texts.h"
#include "language/language.h"

namespace game {

TEST_CASE("money in every language and currency") {
    Realm realm;
    constexpr struct {
        int language, currency;
        const char *unit, *yen, *uni;
    } cases[] = {
        {Language::JAPANESE, 0, "円", "123,456円", "123,456円"},
        {Language::JAPANESE, 1, "円", "$1,234", "123,456円"},
        {Language::JAPANESE, 0, "万", "123,456G", "123,456万"},
        {Language::ENGLISH, 0, "円", "¥123,456", "123,456"},
        {Language::ENGLISH, 1, "円", "$1,234", "123,456"},
        {Language::ENGLISH, 1, "万円", "123,456G", "1,234,560k"},
        {Language::ENGLISH, 1, "人", "1,234人", "123,456"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.unit);
        Language::Set(c.language);
        AppData::Saved(AppData::SYSSAVEI_CURRENCY) = c.currency;
        // In dollars 123456 becomes 1,234: it is divided by 100 and the rest is dropped.
        CHECK(Lib::YEN(c.unit, 123456) == c.yen);
        CHECK(AppData::UNI(c.unit, 123456) == c.uni);
    }
    Language::Set(Language::JAPANESE);
    // The last case left the currency at 1, yet this text must still be in yen.
    CHECK(AppData::YEN(1500) == "1,500円");  // always the currency of this realm
    CHECK(AppData::YEN("\\", 1500, false) == "\\1500");
}

}  // namespace game
