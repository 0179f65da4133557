/*
 * Checks with tables of cases how TextLayout strips tags from a text, and how a TextFormat, parsed
 * from a string with font, x, y and anchor, changes a given place. The rows do not depend on each
 * other, and CAPTURE names the one that fails.
 */
#include <doctest/doctest.h>

#include "graphics/graphics.h"
#include "graphics/text_format.h"
#include "graphics/text_layout.h"

using namespace morvo;

TEST_CASE("all tags can be removed, or only those for colours or places") {
    struct {
        std::string text, plain, withoutColors, withoutPlace;
    } cases[] = {
        {"<po=l><co=ff0000>Herring</co> pie", "Herring pie", "<po=l>Herring pie",
         "<co=ff0000>Herring</co> pie"},
        {"a<br>b<pic=3>", "ab", "a<br>b<pic=3>", "a<br>b<pic=3>"},
        {"1 < 2 and <b>3</b> > 2", "1 < 2 and <b>3</b> > 2", "1 < 2 and <b>3</b> > 2",
         "1 < 2 and <b>3</b> > 2"},
        {"<co=ff0000", "<co=ff0000", "<co=ff0000", "<co=ff0000"},
        {"", "", "", ""},
    };
    // Only complete tags go. <br> and <pic=3> are neither colour nor place, so just RemoveTag
    // drops them, while <b>, a lone < and an unclosed tag stay as text.
    for (const auto& c : cases) {
        CAPTURE(c.text);
        CHECK(TextLayout::RemoveTag(c.text) == c.plain);
        CHECK(TextLayout::RemoveColorTag(c.text) == c.withoutColors);
        CHECK(TextLayout::RemovePositionTag(c.text) == c.withoutPlace);
    }
}

TEST_CASE("a format changes size, place and anchor of a text") {
    struct {
        const char* format;
        int font;
        float x, y;  // for a text at 10, 20
        int anchor;  // for a text that is placed by its upper left corner
    } cases[] = {
        {"", -1, 10, 20, 17},
        {"9", 9, 10, 20, 17},
        {"9, 5 ,*2,", 9, 5, 40, 17},
        {",+3,-2.55,2", -1, 13, 17.5f, 18},  // tenths; the vertical anchor stays
        {",/4,/0,64", -1, 2.5f, 20, 65},
        {"x,,,36", -1, 10, 20, 36},
    };
    for (const auto& c : cases) {
        CAPTURE(c.format);
        TextFormat format = TextFormat::Create(c.format);
        CHECK(format.font == c.font);
        CHECK(format.x.Apply(10) == doctest::Approx(c.x));
        CHECK(format.y.Apply(20) == doctest::Approx(c.y));
        // The given 17 is 16 + 1. A 2 takes the place of the 1 and 64 that of the 16, which gives
        // 18 and 65; 36 replaces both.
        CHECK(format.GetAnchor(kTopLeft) == c.anchor);
    }
}
