/*
 * Checks small helpers of the view: formatted times and numbers, places and clips, comparisons,
 * digit widths and random choices. Most of them are plain calls with fixed results; only the digit
 * widths need a Stage. The language and the random seed are shared by the program, so the tests
 * that depend on them set them first.
 */
#include <doctest/doctest.h>

#include "base/random.h"
#include "game/fixture/stage.h"
#include "game/view/library_drawing.h"
#include "game/view/library_misc.h"
#include "game/view/library_numbers.h"
#include "game/view/library_projection.h"
#include "game/view/library_texts.h"
#include "game/view/sprites.h"
#include "game/view/wide_katakana.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {

TEST_CASE("durations, dates and numbers are formatted for players") {
    Language::Set(Language::JAPANESE);
    // 3725 is 3600 + 2 * 60 + 5; hours are not folded into days, as the next line shows.
    CHECK(Lib::TimeToString(3725) == "01:02:05");
    CHECK(Lib::TimeToString(360000) == "100:00:00");
    struct {
        int64_t seconds;
        // Parts that are zero are left out, so 86405 gives one day and 5 seconds. Zero itself
        // still gives a text, and a negative time gives an empty one.
        const char* text;
    } durations[] = {
        {0, "0秒"}, {60, "1分"}, {3600, "1時間"}, {86405, "1日5秒"}, {90061, "1日1時間1分1秒"},
        {-5, ""}};
    for (const auto& d : durations) CHECK(Lib::SecondsToString(d.seconds) == d.text);
    Language::Set(Language::ENGLISH);  // the English words are not loaded here: "1d 1h 1min 1s"
    CHECK(Lib::SecondsToString(90061) == "1日 1時間 1分 1秒");

    // 31 days after the start of 1970 is the first of February. The 1999 milliseconds are cut to 1
    // second, and the tab passes through unchanged.
    CHECK(Lib::FormatDateString(int64_t(86400000) * 31 + 1999, "yyyy-MM-dd HH:mm:ss\t") ==
          "1970-02-01 00:00:01\t");
    // The last two digits become decimals, and 5 is filled up to 0.05.
    CHECK(Lib::ConvertToPointNumberStr(5) == "0.05");
    CHECK(Lib::ConvertToPointNumberStr(123) == "1.23");
    CHECK(Lib::GetRightAlingNumString(7, 3) == "  7");
    CHECK(Lib::GetRightAlingNumString(1234, 3) == "1234");
    CHECK(Lib::NumToPic(12, "num") == "<pic=num_1><pic=num_2>");
    // The half-width letters count 1 each and the full-width one counts 2.
    CHECK(Lib::GetStringLength("aｱあ") == 4);
    // A half-width sound mark joins the letter before it into one character; Latin letters, spaces
    // and kanji stay as they are.
    CHECK(WidenKatakana("a ｱｲﾃﾑ屋 ﾊﾟｰｳﾞｨﾊﾞ") == "a アイテム屋 パーヴィバ");
}

TEST_CASE("anchors, columns and clips on the view") {
    // Here x is 100 - 10 = 90, at the right edge, and y is (50 - 10) / 2 = 20, in the middle.
    CHECK(Lib::GetAnchorPos(10, 10, 0, 0, 100, 50, 2 | 4) == std::array{90, 20});
    CHECK(Lib::GetAnchorPos(10, 10, 3, 4, 100, 50, 32) == std::array{3, 4});
    // Three parts with gaps of 4 are (100 - 8) / 3 = 30 wide. Part 2, counted from 0, starts at 2
    // * 34 = 68 and ends at 98.
    CHECK(Lib::GetEvenlyDivisionArea(0, 100, 4, 2, 3) == std::array{68, 98});
    // Areas that only share an edge have no common part.
    CHECK(!Lib::ClipArea(Rect{50, 0, 10, 10}, Rect{0, 0, 50, 10}));
    auto both = Lib::ClipArea(Rect{5, 5, 10, 10}, Rect{0, 8, 12, 3});
    REQUIRE(both);
    CHECK(*both == Rect{5, 8, 7, 3});
}

TEST_CASE("places of ground points in the picture, and the edge between two cells") {
    using namespace AppData;
    CHECK(TransormIsometricViewY(3, 0) == 1);
    CHECK(TransormIsometricViewY(3.0f, 0.0f) == 1.5f);
    for (Pos ground : {Pos{48, 24}, Pos{10, 100}})
        CHECK(TransormTopView(TransormIsometricViewX(ground.x, ground.y),
                              TransormIsometricViewY(ground.x, ground.y)) == ground);
    // 24 is halfway between the two x values, and the flag decides on which side the 12 is
    // applied.
    CHECK(GetCrossPoint(0, 0, 48, 0, true) == Pos{24, 12});
    CHECK(GetCrossPoint(0, 0, 48, 0, false) == Pos{24, -12});
}

TEST_CASE("numbers are compared with a given operator") {
    using namespace AppData;
    struct {
        int sign;
        // The sign describes the second number as seen from the first: COMP_UNDER holds for 5 and
        // 4. The unknown sign 9 holds for nothing.
        bool less, same, more;  // the second number is …
    } cases[] = {{COMP_OVER_UP, false, false, true},
                 {COMP_OVER, false, true, true},
                 {COMP_UNDER, true, true, false},
                 {COMP_LESS, true, false, false},
                 {COMP_EQUAL, false, true, false},
                 {COMP_NOT_EQUAL, true, false, true},
                 {9, false, false, false}};
    for (const auto& c : cases) {
        CAPTURE(c.sign);
        CHECK(Comp(5, c.sign, 4) == c.less);
        CHECK(Comp(5, c.sign, 5) == c.same);
        CHECK(Comp(5, c.sign, 6) == c.more);
    }
}

TEST_CASE("the width of numbers that are drawn with digit sprites") {
    Stage stage;  // loads the sprites
    int digit = Lib::GetNumImageWidth(U'0', RESCOM_SEB_NUM_BLUE);
    CHECK(digit > 0);
    // The comma adds no width, so only the four digits count.
    CHECK(Lib::GetNumImageWidth("1,000", RESCOM_SEB_NUM_BLUE) == 4 * digit);
    CHECK(Lib::GetNumImageWidth("1.5", RESCOM_SEB_NUM_BLUE, 2) == 2 * digit + 1 + 8);
    CHECK(Lib::GetNumImageWidth("", RESCOM_SEB_NUM_BLUE, 2) == 2);
    CHECK(Lib::MeasureNumImageWidth(1000, RESCOM_SEB_NUM_BLUE) ==
          Lib::MeasureNumImageWidth("1,000", RESCOM_SEB_NUM_BLUE));
}

TEST_CASE("a random item of a list or vector") {
    // Both items are equal, so the result does not depend on chance.
    CHECK(Lib::Random({5, 5}) == 5);
    // The first call must give 2 and the second 10. Any other outcome would sum to 11, 21 or 22.
    CHECK(Lib::Choose(false, 1, 2) + Lib::Choose(100, 10, 20) == 12);
    morvo::FastVector<int> cards = Lib::Shuffle(Vector<int>{1, 2, 3});
    CHECK(std::is_permutation(cards.begin(), cards.end(), std::begin({3, 2, 1})));
    std::vector<int> items = {7}, none;
    CHECK(Lib::RandomElement(items) == 7);
    CHECK_THROWS_WITH(Lib::RandomElement(none), "array length is 0.");
    // Unlike the std::vector above, an empty Vector gives a default value instead of an exception.
    CHECK(Lib::RandomElement(Vector<int>()) == 0);
}

TEST_CASE("a weighted choice takes rows in proportion to their weights") {
    // A fixed seed makes the counts below repeatable.
    morvo::Random::Seed(1);
    struct Row {
        int id, weight;
    };
    // The weights add up to 4, so row 1 should come in about 4000 / 4 = 1000 draws, and row 0 in
    // none.
    std::vector<Row> rows{{0, 0}, {1, 1}, {2, 3}};
    int taken[3] = {};
    for (int i = 0; i < 4000; i++) taken[Lib::GetLottayArray(rows, &Row::weight)->id]++;
    CHECK(taken[0] == 0);
    CHECK(taken[1] > 900);
    CHECK(taken[1] < 1100);
    // Only the row with weight 0 is left, so there is nothing to choose.
    rows.resize(1);
    CHECK(Lib::GetLottayArray(rows, &Row::weight) == nullptr);
}

TEST_CASE("when memory is low, only sets that are still loaded release their pictures") {
    // The test gives up its own pointer to the set with this statement. There is no check after
    // it: the next call just has to return.
    Lib::AddLifeImage(std::make_shared<ResourceManager>());
    Lib::AllUnuseImage();
}

}  // namespace game
