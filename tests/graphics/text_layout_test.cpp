/*
 * Draws texts on small screens and compares the pixels, so the tests need no stored pictures:
 * Measure() reduces a drawing to its bounds and its number of pixels, and most expectations are
 * relative to a plain text or a single letter drawn in the same test. Font scale, outline,
 * replaced words, pictographs and the localize settings are global. A test that changes one of
 * them sets it back before it ends, because the following tests rely on the normal values.
 */
#include "graphics/text_layout.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "graphics/fixture/look.h"
#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_contents.h"
#include "graphics/text_format.h"
#include "host/host.h"
#include "language/language.h"

using namespace morvo;

namespace {

// A clock that stands still until a test adds to now, so the time between two calls of Frame() is
// exact.
struct Watch : Host {
    int64_t ElapsedMs() override { return now; }
    int64_t now = 1000;
};

// The number of pixels that are not black, and their bounds.
struct Ink {
    // If nothing is drawn, these values remain. The start value of left is larger than the width
    // of the screens used here, so the first pixel always replaces it.
    int top = -1, bottom = -1, left = 1000, right = -1, pixels = 0;
};
// The picture is one string, row after row, with '.' for black. The width must be that of the
// screen, or the rows are split at the wrong place: with width 80, index 165 is x 5, y 2.
Ink Measure(Screen& screen, int width, const std::function<void(Graphics&)>& draw) {
    Ink ink;
    std::string picture = screen.Draw(draw);
    for (int i = 0; i < int(picture.size()); i++) {
        if (picture[size_t(i)] == '.') continue;
        int x = i % width, y = i / width;
        // Rows come from top to bottom, so the first pixel found decides the top, and the last one
        // the bottom.
        if (ink.top < 0) ink.top = y;
        ink.bottom = y, ink.left = std::min(ink.left, x), ink.right = std::max(ink.right, x);
        ink.pixels++;
    }
    return ink;
}

}  // namespace

// One letter is measured after the first Frame() and serves as the unit for all later counts, so
// the test does not depend on the shape of the letters. Only Frame(), Flush() and Reset() change
// how much is visible; drawing does not.
TEST_CASE("a text appears letter by letter, and faster in English") {
    Watch watch;
    Screen screen(80, 24);
    // The last value is the number of characters, blanks included, that are visible after 120 ms.
    for (auto [language, speed, after120] :
         {std::tuple(Language::JAPANESE, 1000, 3), {Language::ENGLISH, 1500, 5}}) {
        Language::Set(language);
        TextLayout layout;
        layout.SetColor(Graphics::WHITE);
        layout.SetSpeed(1000);
        // The speed that is returned already contains the factor of the language: 1000 becomes
        // 1500 in English.
        CHECK(layout.GetSpeed() == speed);
        layout.SetText("H H H H H H");
        auto shown = [&] {
            return Measure(screen, 80, [&](Graphics& g) { layout.Draw(g, 0, 0); }).pixels;
        };
        int letter = 0, all = 0;
        // Before the first Frame() no letter is visible and the text has no height yet.
        CHECK(shown() == 0);
        CHECK(layout.GetNextHeight() == 0);
        layout.Frame();
        letter = shown();
        CHECK(letter > 0);
        watch.now += 120;
        layout.Frame();
        // In English, 5 characters are "H H H", so (5 + 1) / 2 = 3 letters have pixels; in
        // Japanese, 3 characters give 2 letters.
        CHECK(shown() == letter * ((after120 + 1) / 2));  // every second letter is a blank
        CHECK(layout.GetNextHeight() == 12);
        CHECK_FALSE(layout.IsEnd());
        layout.Flush();
        all = shown();
        CHECK(all == letter * 6);
        CHECK(layout.IsEnd());
        // A further step after the end must neither hide nor add letters.
        layout.Frame();
        CHECK(shown() == all);
        layout.Reset();
        CHECK(shown() == 0);
    }
}

// The number in the tag is a number of Frame() calls: three drawings with the letter, three
// without, and so on. Each round draws before it calls Frame(), so the first drawing shows the
// state at the start.
TEST_CASE("blinking letters appear and disappear") {
    Screen screen(80, 24);
    TextLayout layout;
    layout.SetColor(Graphics::WHITE);
    layout.SetText("<bl=3>H</bl>");
    std::string seen;
    for (int i = 0; i < 8; i++) {
        // Without this the letter would still be waiting to appear, and its absence could not be
        // told from blinking.
        layout.Flush();
        bool shows = Measure(screen, 80, [&](Graphics& g) { layout.Draw(g, 0, 0); }).pixels > 0;
        seen += shows ? 'H' : '.';
        layout.Frame();
    }
    CHECK(seen == "HHH...HH");
}

TEST_CASE("a layout returns information about itself") {
    Language::Set(Language::ENGLISH);
    TextLayout layout(false, false);
    layout.SetFont(Font(24));
    layout.SetSize(100, 60);
    layout.SetLineSpace(3);
    layout.SetAnchor(Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    // There is no font size for rendering until a text is set, while the line height already
    // follows the font.
    CHECK(layout.GetRenderingFontSize() == -1);
    CHECK(layout.GetLineHeight() == 24);
    layout.SetFontSize(12);
    layout.SetText("hello<br>you");
    CHECK(layout.GetText() == "hello<br>you");
    CHECK(layout.GetRenderingFontSize() == 12);
    // The distance between lines is the letter height plus the line space: 12 + 3 = 15.
    CHECK(layout.GetLineStep() == 15);
    // The two lines need only 12 + 3 + 12 = 27, but they are anchored at the bottom, so the height
    // reaches down to 60.
    CHECK(layout.GetHeight() == 60);  // to the lower edge of the box
    // The width is that of the widest line, here "hello", and tags add nothing to it.
    CHECK(layout.GetTextWidth() == TextLayout::StringWidth(Font(12), "<co=ff0000>hello</co>"));
    CHECK(layout.GetTextWidthF() == float(layout.GetTextWidth()));
    CHECK(layout.GetRenderingWidth() == 100);
    CHECK(layout.GetRenderingHeight() == 60);
    CHECK(layout.GetRenderingWidthF() == 100);
    CHECK(layout.GetRenderingHeightF() == 60);
    layout.Dispose();
    CHECK(layout.GetText().empty());
}

// Three lines do not fit into a box of height 20. The box is drawn at y 10 and the scroll value
// moves the text up, so 30 pushes the first two lines out and 60 the whole text.
TEST_CASE("a text can scroll in its box and is cut at the edge") {
    Screen screen(60, 40);
    TextLayout layout(false, false);
    layout.SetColor(Graphics::WHITE);
    layout.SetSize(60, 20);
    layout.SetText("H\nH\nH");
    layout.Flush();
    auto ink = [&](int scroll) {
        return Measure(screen, 60, [&](Graphics& g) {
            g.SetClipEnable(true);
            layout.Draw(g, 0, 10, scroll);
        });
    };
    CHECK(ink(0).top >= 10);
    CHECK(ink(0).bottom < 32);
    CHECK(ink(0).pixels > ink(30).pixels);  // only the last line is visible
    CHECK(ink(60).pixels == 0);
    // The setting applies to all layouts, so it is switched off again below.
    TextLayout::SetRenderRectVisible(true);
    CHECK(TextLayout::GetRenderRectVisible());
    CHECK(ink(60).pixels > 0);  // the frame of the box
    TextLayout::SetRenderRectVisible(false);
}

TEST_CASE("pictures in a text can be chosen, scaled and animated") {
    Screen screen(40, 30);
    Language::Set(Language::ENGLISH);
    // Two frames of 6 x 6: white, then red from the area below it in the picture.
    ResourceManager set;
    // The frames lie one above the other in an image 6 wide, so the colour of the pixels tells
    // which frame was drawn.
    set.img = {Letters(6, std::string(36, 'w') + std::string(36, 'r'))};
    constexpr uint8_t kFrames[] = {0xFF, 0, 1, 0, 2, 0, 2,                                   //
                                   0,    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 6, 0, 6, 0,  //
                                   0,    1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 6, 0, 6, 0, 6, 0};
    auto coin = std::make_shared<Seb>(kFrames);
    // The Seb gets only a pointer to the local manager, so the pictographs must be cleared before
    // this test ends.
    coin->SetManager(&set);
    TextLayout::AddPictograph("coin", coin, 0, 1, 2, 3, 4);
    REQUIRE(TextLayout::GetPictograph("coin"));
    CHECK(TextLayout::GetPictograph("coin")->margin == 4);
    // Pictures grow with the font, and their place in the line grows in the same proportion.
    CHECK(Font(12).StringWidth2("<pic=coin>") == 12);
    CHECK(Font(24).StringWidth2("<pic=coin>") == 24);
    // Returns the numbers of white and red pixels.
    auto shown = [&](const char* text, int size = 12) {
        std::string picture = screen.Draw([&](Graphics& g) {
            g.PushFont(size);
            g.DrawString2(text, 0, 0);
            g.PopFont();
        });
        auto red = std::ranges::count(picture, 'r'), white = std::ranges::count(picture, 'w');
        return std::pair(int(white), int(red));
    };
    CHECK(shown("<pic=coin>") == std::pair(36, 0));
    // At size 24 both sides are doubled, so 36 pixels become 36 * 2 * 2 = 144.
    CHECK(shown("<pic=coin>", 24) == std::pair(144, 0));
    // The number after the name chooses the frame, counted from 0.
    CHECK(shown("<pic=coin,1>") == std::pair(0, 36));
    // An animated picture continues with the updates, however often it is drawn.
    for (auto colors : {std::pair(36, 0), std::pair(36, 0), std::pair(0, 36)}) {
        // Each frame lasts for two updates, so white is seen twice before red. The second drawing
        // in the same round must give the same result, because only ThisFrameRenderAnimation()
        // moves the animation on.
        CHECK(shown("<pic=coin,∞,2>") == colors);
        CHECK(shown("<pic=coin,∞,2>") == colors);
        Seb::ThisFrameRenderAnimation();
    }
    TextLayout::ClearPictographs();
    CHECK_FALSE(TextLayout::GetPictograph("coin"));
    // A name that is no longer known draws nothing and is not shown as text either.
    CHECK(shown("<pic=coin>") == std::pair(0, 0));
}

TEST_CASE("words can be replaced in all texts, and tags removed") {
    TextLayout::SetReplaceWord("KING", "Ada");
    CHECK(TextLayout::Replace("Hail KING, KING!") == "Hail Ada, Ada!");
    // Replacing the word by itself ends the effect for the tests that follow.
    TextLayout::SetReplaceWord("KING", "KING");
    constexpr const char* kText = "<po=c><co=60,1,2>a</co><pic=coin,1>b</po>1<2";
    // All tags go, the picture included, but "1<2" remains because it is not a tag. The two
    // functions below remove only their own kind, with its closing tag.
    CHECK(TextLayout::RemoveTag(kText) == "ab1<2");
    CHECK(TextLayout::RemoveColorTag(kText) == "<po=c>a<pic=coin,1>b</po>1<2");
    CHECK(TextLayout::RemovePositionTag(kText) == "<co=60,1,2>a</co><pic=coin,1>b1<2");
}

TEST_CASE("letters: sizes, styles and widths") {
    Language::Set(Language::ENGLISH);
    Font font;
    CHECK(font.GetHeight() == 12);
    font.SetSize(Font::SIZE_MEDIUM, true);
    CHECK(font.GetSize() == Font::SIZE_MEDIUM);
    CHECK(font.GetHeight() == 24);
    CHECK(font.GetWidth() == 12);
    CHECK(font.StringWidth("Hut") == 2 * Font(12).StringWidth("Hut"));
    CHECK(font.StringWidthF("Hut") == font.PlainWidth("Hut"));
    CHECK(font.PlainWidth("Hut") ==
          font.CharWidth('H') + font.CharWidth('u') + font.CharWidth('t'));
    // With several lines, the width is that of the widest line and not the sum.
    CHECK(font.PlainWidth("H\nHut\nH") == font.PlainWidth("Hut"));
    Font bold = font;
    bold.SetStyle(Font::STYLE_BOLD);
    CHECK(bold.GetStyle() == Font::STYLE_BOLD);
    // Style is part of the comparison, so two fonts of the same size can differ.
    CHECK_FALSE(bold == font);
    bold.SetStyle(font.GetStyle());
    CHECK(bold == font);
    bold.SetFace(Font::FACE_MONOSPACE);
    CHECK(bold.GetFace() == Font::FACE_MONOSPACE);

    // A language pack can use smaller letters and move them down.
    Font::SetScale(50);
    // The offset is scaled like the letters: 4 * 50 / 100 = 2.
    Font::SetOffset(4);
    CHECK(Font(24).GetHeight() == 12);
    CHECK(Font(24).GetOffset() == 2);
    CHECK(Font(9).GetLetters().Height() == 10);  // not only capitals
    // With a scale of 50, a single line at size 24 gets letters of 12, but text with several lines
    // keeps 24.
    for (bool lines : {false, true}) {           // text with several lines may have larger letters
        TextLayout layout(true, true);
        layout.SetFontSize(24);
        layout.SetMultiLine(lines);
        layout.SetText("Hut");
        CHECK(layout.GetLineHeight() == (lines ? 24 : 12));
    }
    Font::SetScale(100);
    Font::SetOffset(0);

    Font small(11);
    CHECK(small.Shrink());
    // Height 10 is the lower limit. Shrink() returns false there and leaves the font as it is, so
    // a loop that makes text smaller comes to an end.
    CHECK_FALSE(small.Shrink());
    CHECK(small.GetHeight() == 10);
}

// Each tag makes a block of its own. If the blocks were scaled separately, without moving apart,
// the pixels could still be four times as many, but the distance from the left to the right edge
// would not double.
TEST_CASE("a matrix turns and scales a text as a whole") {
    Language::Set(Language::ENGLISH);
    Screen screen(80, 40);
    auto ink = [&](float scale) {
        return Measure(screen, 80, [&](Graphics& g) {
            g.PushMatrix(Matrix::Scale(scale, scale, 0, 0));
            g.DrawString2("<co=ffffff>H</co><co=ff0000>H</co>", 40, 20, kMiddle);
        });
    };
    Ink plain = ink(1), large = ink(2);
    CHECK(large.pixels == 4 * plain.pixels);
    // Both edges are pixels that belong to the text, hence the + 1.
    CHECK(large.right - large.left + 1 == 2 * (plain.right - plain.left + 1));
}

TEST_CASE("tags in plain strings can be switched on for some time") {
    Screen screen(8, 8);
    screen.Repaint([](Graphics&) {
        CHECK_FALSE(Graphics::PeekAutoTextLayout());
        Graphics::PushAutoTextLayout(true);
        CHECK(Graphics::PeekAutoTextLayout());
        CHECK_FALSE(Graphics::IsAutoTextLayout());  // the general setting is unchanged
        // Measuring follows the pushed setting as well, so width and drawing agree.
        CHECK(Font(12).StringWidth("<co=ff0000>ab</co>") == Font(12).StringWidth("ab"));
        // The value that is taken off the stack is returned, here true.
        CHECK(Graphics::PopAutoTextLayout());
        CHECK_FALSE(Graphics::PeekAutoTextLayout());
    });
}

// Walks through the settings by priority. The lock and the last pushed value both win over
// Config::LOCALIZE_FONT_SCALE, and in Japanese nothing is made smaller, even if true was pushed.
TEST_CASE("texts may be smaller in other languages if this is allowed") {
    Screen screen(8, 8);
    screen.Repaint([](Graphics&) {
        Language::Set(Language::ENGLISH);
        Font font(24);
        CHECK_FALSE(font.IsNeedLocalizeScale());
        Config::LOCALIZE_FONT_SCALE = true;
        CHECK(font.IsNeedLocalizeScale());
        Font::LockLocalizeSetting();
        CHECK_FALSE(font.IsNeedLocalizeScale());
        Font::UnlockLocalizeSetting();
        Font::PushLocalizeSetting(false);
        CHECK_FALSE(font.IsNeedLocalizeScale());
        Font::PopLocalizeSetting();
        CHECK(font.IsNeedLocalizeScale());
        Config::LOCALIZE_FONT_SCALE = false;
        Font::PushLocalizeSetting(true);
        CHECK(font.IsNeedLocalizeScale());
        // This is a font size and not a percentage: size 24 is drawn and measured as size 20.
        CHECK(font.GetLocalizeScale() == 20);
        CHECK(font.StringWidth("Hut") == Font(20).PlainWidth("Hut"));
        Font::PushLocalizeSetting(false);
        CHECK_FALSE(font.IsNeedLocalizeScale());
        // Taking off the inner false makes the outer true valid again.
        Font::PopLocalizeSetting();
        Language::Set(Language::JAPANESE);
        CHECK_FALSE(font.IsNeedLocalizeScale());
        Language::Set(Language::ENGLISH);
        Font::PopLocalizeSetting();
        // One more pop than there were pushes must do no harm; the general setting, false by now,
        // decides again.
        Font::PopLocalizeSetting();  // the stack is empty
        CHECK_FALSE(font.IsNeedLocalizeScale());
        Font::PushLocalizeSetting(true);
        Font::ClearLocalizeSettings();
        Font::PopLocalizeSetting();
        // Clearing empties the stack but does not change the value in force, and the pop then
        // finds nothing to go back to. So true is still valid here.
        CHECK(font.IsNeedLocalizeScale());
        // Leaves smaller letters switched off for the tests that follow.
        Font::PushLocalizeSetting(false);
    });
}

// "HHH" at (10, 10) in size 12 is the model. The other ways to draw must give the same pixels,
// moved by a distance that follows from the anchor, or the same bounds with an outline around
// them.
TEST_CASE("strings are placed by their anchor, also with outlines and tags") {
    constexpr int kWidth = 80;
    Screen screen(kWidth, 40);
    Language::Set(Language::ENGLISH);
    auto ink = [&](auto draw) {
        return Measure(screen, kWidth, [&](Graphics& g) {
            // White is needed because black pixels are not counted.
            g.SetColor(Graphics::WHITE);
            draw(g);
        });
    };
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE,
                  kCorner = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM;
    int width = Font(12).StringWidth("HHH");
    Ink plain = ink([](Graphics& g) { g.DrawString("HHH", 10, 10); });
    CHECK(plain.left >= 10);
    CHECK(plain.top >= 10);
    CHECK(plain.right < 10 + width);
    CHECK(plain.bottom < 22);
    auto isMoved = [&](const Ink& other, int x, int y) {
        return other.left == plain.left + x && other.top == plain.top + y &&
               other.pixels == plain.pixels;
    };
    // The right edge is at 40 and the lower one at 30, so the text begins at 40 - width and 30 -
    // 12 = 18, which is 8 below the model.
    CHECK(isMoved(ink([](Graphics& g) { g.DrawString("HHH", 40, 30, kCorner); }), 30 - width, 8));
    // The middle is at y 20, so the line begins at 20 - 6 = 14, which is 4 below the model.
    CHECK(
        isMoved(ink([](Graphics& g) { g.DrawString("HHH", 40, 20, kMiddle); }), 30 - width / 2, 4));
    CHECK(isMoved(ink([](Graphics& g) { g.DrawString2("H<co=ffffff>H</co>H", 10, 10); }), 0, 0));
    // Takes 3 letters from index 1, so neither "a" is drawn.
    CHECK(isMoved(ink([](Graphics& g) { g.DrawChars(U"aHHHa", 10, 10, 1, 3); }), 0, 0));
    CHECK(isMoved(ink([](Graphics& g) { g.DrawText("HHH", 10, 10, 70, 17); }), 0, 0));
    CHECK(ink([](Graphics& g) { g.DrawText("HHHHHHHHHHHHHHHHHHHH", 0, 10, 70, 17); }).right < 70);

    // Letters that a language pack makes smaller stay in the middle of their line.
    Font::SetScale(50);
    constexpr int kHere = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;
    // The scale makes the letters 12 high in a line of 24, which leaves 6 above them. A line that
    // begins at 4, or has its middle at 16, therefore puts them at y 10 like the model. The plus
    // signs turn both lambdas into function pointers, so that they have one type in the list.
    for (auto draw : {+[](Graphics&g, int y, int at) { g.DrawString("HHH", 10, float(y), at); },
                      +[](Graphics&g, int y, int at) { g.DrawString2("HHH", 10, float(y), at); }})
        for (auto [y, anchor] : {std::pair(4, kTopLeft), {16, kHere}})
            CHECK(isMoved(ink([&](Graphics& g) { g.PushFont(24), draw(g, y, anchor); }), 0, 0));
    Font::SetScale(100);

    // An outline is one pixel wide on all sides.
    Ink bold = ink([](Graphics& g) { g.DrawStringBold("HHH", 10, 10, Graphics::RED); });
    CHECK(bold.left == plain.left - 1);
    CHECK(bold.right == plain.right + 1);
    CHECK(bold.top == plain.top - 1);
    CHECK(bold.bottom == plain.bottom + 1);
    Graphics::SetOutlineWidth(3);
    Ink far = ink([](Graphics& g) { g.DrawStringBold("HHH", 10, 10, Graphics::RED); });
    CHECK(far.left == plain.left - 3);
    CHECK(far.bottom == plain.bottom + 3);
    Graphics::SetOutlineQuality(2);  // without gaps
    CHECK(ink([](Graphics& g) { g.DrawStringBold("HHH", 10, 10, Graphics::RED); }).pixels >
          far.pixels);
    // Width and quality must be back to normal here, because the next checks compare with an
    // outline that was drawn before they were changed.
    Graphics::SetOutlineWidth(1);
    Graphics::SetOutlineQuality(0);
    CHECK(ink([](Graphics& g) { g.DrawStringBold2("HHH", 10, 10, Graphics::RED); }).pixels ==
          bold.pixels);
    CHECK(ink([](Graphics& g) { g.DrawTextBold("HHH", 10, 10, 70, Graphics::RED, 17); }).pixels ==
          bold.pixels);
    TextContents contents("HHH", Graphics::WHITE, TextContents::Bold, Graphics::RED);
    CHECK(ink([&](Graphics& g) { contents.Draw(g, 10, 10, 17); }).pixels == bold.pixels);
    contents = TextContents("HHH", Graphics::WHITE, 24);
    // Size 24 would be twice as wide as this limit, so the text has to be made smaller.
    contents.WidthMax = width;
    Ink small = ink([&](Graphics& g) { contents.Draw(g, 10, 10, 17); });
    CHECK(small.right <= 10 + width);
    // The line reaches from 10 to 34 with its middle at 22. Top plus bottom is twice the middle of
    // the letters, so 44 with a tolerance of 3 allows one and a half pixels.
    CHECK(small.top + small.bottom >= 2 * (10 + 24 / 2) - 3);  // vertically centred in the line
    CHECK(small.top + small.bottom <= 2 * (10 + 24 / 2) + 3);

    // Tags in plain strings only have an effect if this is switched on.
    auto tagged = [&] { return ink([](Graphics& g) { g.DrawString("<co=ffffff>HHH", 10, 10); }); };
    // While the setting is off, the tag itself is drawn as letters.
    CHECK_FALSE(isMoved(tagged(), 0, 0));
    Graphics::SetAutoTextLayout(true);
    CHECK(Graphics::IsAutoTextLayout());
    CHECK(isMoved(tagged(), 0, 0));
    CHECK(Font(12).StringWidth("<co=ffffff>HHH") == width);
    Graphics::SetAutoTextLayout(false);

    // A special format for other languages.
    TextFormat format("24,+10,5,4");
    Ink large = ink([&](Graphics& g) { g.DrawString(&format, "HHH", 50, 10); });
    CHECK(large.top >= 5);
    CHECK(large.right < 60);
    // No font is set here, so the size comes from the format: both sides are doubled, which gives
    // four times the pixels.
    CHECK(large.pixels == 4 * plain.pixels);
    Ink largeBold =
        ink([&](Graphics& g) { g.DrawStringBold(&format, "HHH", 50, 10, Graphics::RED); });
    CHECK(largeBold.right > large.right);
    auto isSame = [&](const Ink& a, const Ink& b) {
        return a.right == b.right && a.top == b.top && a.pixels == b.pixels;
    };
    CHECK(isSame(ink([&](Graphics& g) { g.DrawString2(&format, "HHH", 50, 10); }), large));
    for (bool tags : {false, true})
        CHECK(isSame(ink([&](Graphics& g) {
                         CHECK(g.StringWidth(&format, "HHH") == 2 * width);
                         CHECK(g.GetFont().StringWidth2(&format, "<co=1>HHH") == 2 * width);
                         // The colour in the arguments must win. If the black set here were used,
                         // no pixel would be counted.
                         g.SetColor(Graphics::BLACK);
                         if (tags)
                             g.DrawString2(&format, "HHH", 50, 10, kTopLeft, Graphics::WHITE);
                         else
                             g.DrawString(&format, "HHH", 50, 10, kTopLeft, Graphics::WHITE);
                     }),
                     large));
    // The box reaches from -10 to 50, so its right edge is at the x that the other calls are
    // given.
    CHECK(isSame(ink([&](Graphics& g) { g.DrawText(&format, "HHH", -10, 10, 60, 17); }), large));
    CHECK(
        isSame(ink([&](Graphics& g) { g.DrawStringBold2(&format, "HHH", 50, 10, Graphics::RED); }),
               largeBold));
    CHECK(isSame(
        ink([&](Graphics& g) { g.DrawTextBold(&format, "HHH", -10, 10, 60, Graphics::RED, 17); }),
        largeBold));
}
