/*
 * Checks the list of drawn texts that Graphics keeps, and the words that TextLayout replaces. The
 * lambda read repaints the screen with one drawing and joins all entries with their rounded edges
 * into a single string, so each comparison covers texts, places and order at once. Keeping is a
 * static switch: while it is off the list is empty, and it is turned on before the offscreen
 * picture is rendered.
 */
#include <doctest/doctest.h>

#include "graphics/fixture/screen.h"
#include "graphics/offscreen.h"
#include "graphics/text_layout.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("GetDrawnTexts returns complete texts and their places") {
    Language::Set(Language::ENGLISH);
    Screen screen(200, 100);
    auto read = [&](const std::function<void(Graphics&)>& draw) {
        screen.Repaint(draw);
        std::string all;
        for (const auto& [text, area, isCut] : Graphics::GetDrawnTexts())
            all += fmt::format("{} {:.0f} {:.0f} {:.0f} {:.0f}|", text, area.left, area.top,
                               area.right, area.bottom);
        return all;
    };
    auto sign = [](Graphics& g) { g.DrawString("Inn", 100, 20, Graphics::ANCHOR_RIGHT); };
    CHECK(read(sign) == "");
    Graphics::KeepDrawnTexts(true);
    // Texts drawn in here are reported only when the picture's image is drawn, moved to where the
    // image is: with the image at x = 100, "Inn of" from 0 to 34 becomes 100 to 134.
    auto picture = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            g.DrawString2("<co=ff0000>Inn</co> of", 0, 0);
            g.DrawString("Inn", 0, 40);
            return true;
        },
        nullptr,
        [] {
            return Offscreen::Layout{60, 60};
        });
    picture->Render();

    CHECK(read(sign) == "Inn 84 20 100 32|");
    CHECK(read([](Graphics& g) {
              g.PushFont(10);
              TextLayout::Draw(g, "Not <co=ff0000>enough</co> wood", 10, 10, 60, 30, 0, 1, 17);
          }) == "Not enough wood 10 10 61 31|");
    CHECK(read([&](Graphics& g) { g.DrawImage(picture->GetImage(), 100, 0); }) ==
          "Inn of 100 0 134 12|Inn 100 40 116 52|");
    picture->SetDynamicsTransform(5, 2, 0, 1, 1);
    picture->Render();
    CHECK(read([&](Graphics& g) { g.DrawImage(picture->GetImage(), 100, 0); }) ==
          "Inn of 105 2 139 14|Inn 105 42 121 54|");
    // "Inn" is 16 wide and 12 high, so centring gives 100 - 8 = 92 and 20 - 6 = 14.
    CHECK(read([](Graphics& g) {
              g.DrawString("Inn", 100, 20, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
          }) == "Inn 92 14 108 26|");
    CHECK(read([](Graphics& g) { g.DrawStringBold("Inn\nof", 10, 10, 0); }) ==
          "Inn of 10 10 26 34|");
    TextLayout typed;
    typed.SetText("<co=ff0000>Inn</co> of");
    CHECK(read([&](Graphics& g) { typed.Draw(g, 0, 0); }) == "");
    // Without a call of Frame no letter is visible yet; one call shows the first.
    typed.Frame();
    CHECK(read([&](Graphics& g) { typed.Draw(g, 0, 0); }) == "I 0 0 4 12|");
    // "Inn" would reach from 5 to 21 but is reported cut at 10, and a text wholly outside the clip
    // is left out.
    CHECK(read([](Graphics& g) {
              g.ClipRect(0, 0, 10, 10, false);
              g.DrawString("Inn", 5, 0);
              g.DrawString("outside", 50, 0);
          }) == "Inn 5 0 10 10|");
    // The switch is static and would stay on for later tests.
    Graphics::KeepDrawnTexts(false);
}

TEST_CASE("a new replacement for a word is used at once") {
    Language::Set(Language::ENGLISH);
    auto width = [] { return Font().StringWidth2("$NAME"); };
    TextLayout::SetReplaceWord("$NAME", "Jo");
    CHECK(width() == Font().StringWidth("Jo"));
    // The measured string is the same as before, so a width remembered for "Jo" would fail here.
    TextLayout::SetReplaceWord("$NAME", "Josephine");
    CHECK(width() == Font().StringWidth("Josephine"));
    TextLayout::SetReplaceWord("$NAME", "$NAME");
}
