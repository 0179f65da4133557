/*
 * Runs each text through the four Unicode normalization forms and compares the results with a
 * table. The rows cover joining and splitting of accents, the order of several marks, and
 * characters that only the K forms replace.
 */
#include "base/normalization.h"

#include <doctest/doctest.h>

using namespace morvo;

TEST_CASE("the same text always has the same characters in a Unicode form") {
    const struct {
        const char *text, *c, *d, *kc, *kd;
    } cases[] = {
        {"e\u0301", "\u00E9", "e\u0301", "\u00E9", "e\u0301"},
        {"a\u0301\u0323", "\u1EA1\u0301", "a\u0323\u0301", "\u1EA1\u0301", "a\u0323\u0301"},
        {"\u2126", "\u03A9", "\u03A9", "\u03A9", "\u03A9"},  // the sign for ohm is a Greek letter
        {"①", "①", "①", "1", "1"},
        {"ｶﾞ", "ｶﾞ", "ｶﾞ", "\u30AC", "\u30AB\u3099"},
        {"\uAC01", "\uAC01", "\u1100\u1161\u11A8", "\uAC01", "\u1100\u1161\u11A8"},
    };
    for (const auto& each : cases) {
        CAPTURE(each.text);
        CHECK(Normalize(each.text) == each.c);
        CHECK(Normalize(each.text, NormalizationForm::D) == each.d);
        CHECK(Normalize(each.text, NormalizationForm::KC) == each.kc);
        CHECK(Normalize(each.text, NormalizationForm::KD) == each.kd);
        // Composing the split text must lead to the same C form as the original.
        CHECK(Normalize(each.d) == each.c);
    }
}
