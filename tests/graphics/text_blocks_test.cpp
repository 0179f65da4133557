#include "graphics/text_blocks.h"

#include <doctest/doctest.h>

#include "graphics/graphics.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

using namespace morvo;

namespace {

// At size 12, Latin letters are 6 wide and all others 12. At other sizes the widths change in
// proportion.
float FixedWidth(const Font& font, char32_t c) {
    if (c == U'\u0301') return 0;  // an accent belongs to the letter before it
    return float((c < 0x80 ? 6 : 12) * font.GetHeight() / 12);
}

// "x,y text" of every block, one in each line.
std::string Show(const LaidOutText& text) {
    std::string result;
    for (const TextBlock& block : text.blocks)
        if (block.length)
            result += fmt::format("{},{} {}\n", block.x, block.y,
                                  block.picture.empty() ? block.text : "[picture]");
    return result;
}

constexpr int kCorner = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM;

struct Case {
    int language;
    const char* text;
    float width, height;
    int anchor;
    const char* expected;
};

const Case cases[] = {
    // English words are not divided; the blank at the line break is removed.
    {Language::ENGLISH, "hello good world", 62, -1, 17, "0,0 hello good\n0,14 world\n"},
    {Language::ENGLISH, "hello\ngood<br>world", -1, -1, 17, "0,0 hello\n0,14 good\n0,28 world\n"},
    // If the first word is wider than the box, all words are divided.
    {Language::ENGLISH, "unbreakable a", 30, -1, 17, "0,0 unbre\n0,14 akabl\n0,28 e a\n"},
    // … and there is no empty line above it, also after a tag.
    {Language::ENGLISH, "<co=ff0000>unbreakable</co> a", 30, -1, 17,
     "0,0 unbre\n0,14 akabl\n0,28 e\n6,28  a\n"},
    {Language::ENGLISH, "e\u0301te\u0301", 12, -1, 17, "0,0 e\u0301t\n0,14 e\u0301\n"},
    // A text with exactly the width of the box stays on its line.
    {Language::ENGLISH, "hello good world", 60, -1, 17, "0,0 hello good\n0,14 world\n"},
    // The blank does not move the line out of the middle.
    {Language::ENGLISH, "hello good world", 70, -1, 18, "5,0 hello good\n20,14 world\n"},
    {Language::JAPANESE, "領地へよ", 36, -1, 17, "0,0 領地へ\n0,14 よ\n"},
    // Japanese text can be divided anywhere.
    {Language::JAPANESE, "領地へようこそ", 40, -1, 17, "0,0 領地へ\n0,14 ようこ\n0,28 そ\n"},
    {Language::JAPANESE, "hello good world", 62, -1, 17, "0,0 hello good\n0,14  world\n"},
    // Positions inside and outside of a box.
    {Language::ENGLISH, "ab\nabcd", 40, 40, kMiddle, "14,7 ab\n8,21 abcd\n"},
    {Language::ENGLISH, "ab", 40, 40, kCorner, "28,28 ab\n"},
    {Language::ENGLISH, "ab", -1, -1, kMiddle, "-6,-6 ab\n"},
    {Language::ENGLISH, "<po=rb>ab", 40, 40, 17, "28,28 ab\n"},
    // Tags create blocks. Unknown tags are text. A text in brackets that is much too long for a tag
    // loses its first bracket.
    {Language::ENGLISH, "a<co=ff0000>b</co>c", -1, -1, 17, "0,0 a\n6,0 b\n12,0 c\n"},
    {Language::ENGLISH, "a<si=6>b</si>", -1, -1, 17, "0,0 a\n6,3 b\n"},
    {Language::ENGLISH, "a<si=24>b</si>\nc\nd", -1, -1, 17, "0,6 a\n6,0 b\n0,26 c\n0,40 d\n"},
    {Language::ENGLISH, "1<2, <xx=1>3>", -1, -1, 17, "0,0 1<2, <xx=1>3>\n"},
    {Language::ENGLISH, "<co=", -1, -1, 17, "0,0 <co=\n"},
    {Language::ENGLISH, "a<co=zz>b", -1, -1, 17, "0,0 a\n6,0 b\n"},
    {Language::ENGLISH, "<0123456789012345678901234567890123>", -1, -1, 17,
     "0,0 0123456789012345678901234567890123>\n"},
    // An unknown picture has no width.
    {Language::ENGLISH, "a<pic=nothing>b", -1, -1, 17, "0,0 a\n6,0 [picture]\n6,0 b\n"},
    {Language::ENGLISH, "", 40, 40, 17, ""},
};

}  // namespace

TEST_CASE("text is laid out in boxes, in all languages") {
    for (const Case& c : cases) {
        CAPTURE(c.text);
        Language::Set(c.language);
        TextBox box{.width = c.width, .height = c.height, .lineSpace = 2, .anchor = c.anchor};
        CHECK(Show(LayOutText(c.text, Font(12), Graphics::BLACK, box, FixedWidth)) == c.expected);
    }
}

TEST_CASE("a picture stays on the same line as the word that it touches") {
    constexpr uint8_t kSet[] = {0, 1, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0,
                                0, 0, 0, 8, 0, 8, 0, 0, 0, 0, 0, 0, 0, 0};  // 8 wide
    Pictograph::All()["coin"] = {.seb = std::make_shared<Seb>(kSet)};
    Language::Set(Language::ENGLISH);
    TextBox box{.width = 40, .lineSpace = 2};
    auto lines = [&](const char* text) {
        return Show(LayOutText(text, Font(12), 0, box, FixedWidth));
    };
    CHECK(lines("pay <pic=coin>10") == "0,0 pay\n0,14 [picture]\n8,14 10\n");
    CHECK(lines("pay 10<pic=coin>") == "0,0 pay\n0,14 10\n12,14 [picture]\n");
    CHECK(lines("pay <pic=coin> 10") == "0,0 pay \n24,0 [picture]\n0,14 10\n");
    Pictograph::All().erase("coin");
}

TEST_CASE("a full stop may be outside of the box, but never begins a line") {
    Language::Set(Language::JAPANESE);
    TextBox box{.width = 40, .lineSpace = 2, .hangingPunctuation = true};
    CHECK(Show(LayOutText("領地へ。よう", Font(12), 0, box, FixedWidth)) ==
          "0,0 領地へ。\n0,14 よう\n");
}

TEST_CASE("a line that is too long ends with dots") {
    Language::Set(Language::ENGLISH);
    auto cut = [](const char* text, float width, int anchor = kTopLeft) {
        TextBox box{.width = width, .anchor = anchor, .multiLine = false, .cuts = true};
        return Show(LayOutText(text, Font(12), 0, box, FixedWidth));
    };
    CHECK(cut("Fishing hut", 66) == "0,0 Fishing hut\n");
    CHECK(cut("Fishing hut", 60) == "0,0 Fishing…\n");
    CHECK(cut("Fishing hut", 35, Graphics::ANCHOR_RIGHT) == "5,0 Fis…\n");
    CHECK(cut("<co=ff0000>Fish</co>ing", 35) == "0,0 Fis…\n");
    CHECK(cut("<co=ff0000>Fi</co>shing", 35) == "0,0 Fi\n12,0 s…\n");
    CHECK(cut("Fishing", 3) == "0,0 …\n");
}

TEST_CASE("text that is made smaller to fit is never wider than its box") {
    Language::Set(Language::ENGLISH);
    auto fit = [](float width) {
        TextLayout layout(true, true);
        layout.SetSize(width, 12);
        layout.SetMultiLine(false);
        layout.SetText("Fishing hut");
        return std::pair(layout.GetTextWidth(), layout.GetLineHeight());
    };
    CHECK(fit(62) == std::pair(62, 12));
    CHECK(fit(61) == std::pair(54, 11));
    CHECK(fit(54) == std::pair(54, 11));
    for (int width = 53; width > 15; width--) CHECK(fit(float(width)).first <= width);
}

TEST_CASE(
    "after a size tag the first size is used again, also in a translation with smaller letters") {
    Language::Set(Language::ENGLISH);
    Font::SetScale(80);
    Font font(20);
    REQUIRE(font.Shrink());
    auto blocks = LayOutText("a<si=15>b</si>c", font, 0, {}, FixedWidth).blocks;
    Font::SetScale(100);
    REQUIRE(blocks.size() == 3);
    CHECK(blocks[0].font.GetHeight() == 15);
    CHECK(blocks[1].font.GetHeight() == 12);
    CHECK(blocks[2].font.GetHeight() == 15);
}

TEST_CASE("colours can be written as hexadecimal digits or as numbers") {
    auto color = [](const char* text) {
        return uint32_t(LayOutText(text, Font(12), 0, {}, FixedWidth).blocks.at(0).color);
    };
    CHECK(color("<co=3c64c8>a") == 0xFF3C64C8);
    CHECK(color("<co=60, 100,200>a") == 0xFF3C64C8);
    CHECK(color("<co=oops>a") == 0xFF000000);
}

TEST_CASE("tags with very large numbers can be laid out") {
    Language::Set(Language::ENGLISH);
    auto layOut = [](const char* text) {
        return LayOutText(text, Font(12), 0, {}, FixedWidth).blocks.at(0);
    };
    CHECK(layOut("<si=2000000000>a").font.GetHeight() < 1000);

    // One layer with one frame: a picture that is 8 wide.
    constexpr uint8_t kSet[] = {0, 1, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0,
                                0, 0, 0, 8, 0, 8, 0, 0, 0, 0, 0, 0, 0, 0};
    Pictograph::All()["coin"] = {.seb = std::make_shared<Seb>(kSet)};
    CHECK(layOut("<pic=coin>").width == 8);
    CHECK(layOut("<pic=coin,-7>").width == 8);
    CHECK(layOut("<pic=coin,2000000000>").width == 8);
    Pictograph::All().erase("coin");
}
