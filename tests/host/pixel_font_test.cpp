/*
 * Checks widths, known characters and the choice of size in the pixel font.
 */
#include "host/pixel_font.h"

#include <doctest/doctest.h>

using namespace morvo;

TEST_CASE("letters of the pixel font") {
    const PixelFont& font = PixelFont::Get(12, false);
    CHECK(font.Find(U'i').advance < font.Find(U'W').advance);
    CHECK(font.Find(U'漢').advance == 12);
    // The literal's closing zero is part of the range and has to be skipped.
    for (char32_t character : U"ｱあ漢～①Ⅷ♥é€")
        if (character) CHECK(font.Has(character));
    CHECK(!font.Has(U'한'));
    CHECK(font.Find(U'한').width == 10);  // an empty box for an unknown letter
    CHECK(PixelFont::Get(11, true).Size() == 10);
    CHECK(PixelFont::Get(6, false).Has(U'漢'));
}
