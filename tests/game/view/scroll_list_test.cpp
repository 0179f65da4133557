/*
 * Draws a scroll list on a form and checks it from three sides: the touch regions that its picture
 * leaves in the game view, the scroll position and selection after events, and the plain
 * calculations of lines, columns and indexes. The regions belong to the last picture, so a changed
 * setting shows up in them after another frame. Calculations that need no picture use a bare list
 * without a stage.
 */
#include "game/view/scroll_list.h"

#include <doctest/doctest.h>

#include "game/fixture/stage.h"
#include "game/view/game_view.h"

using namespace game;

namespace {

// A list on its own form, and the touch regions of its last picture.
struct Shown {
    // Keeps a reference to the list, so changes made by a test appear in the next picture. The
    // callback for the elements draws nothing, as the regions are what counts.
    struct Form final : MyFormBase {
        explicit Form(ScrollList& list) : MyFormBase(AppData::FORMID_SUB), list(list) {}
        void Draw(Graphics& g) override {
            list.Draw(g, 20, 30, [](int, int, int) {});
        }
        ScrollList& list;
    };
    Stage stage;
    // Two columns of 50 with a gap of 4 make the list 104 wide, and a height of 92 holds four rows
    // (4 * 20 + 3 * 4), so 8 of the 40 elements are visible.
    ScrollList list{{.cellW = 50, .cellH = 20, .gapX = 4, .gapY = 4, .columns = 2, .height = 92},
                    40};

    Shown() { FormManager::GetInstance().Push(std::make_shared<Form>(list)); }
    // Waits one frame first, so that the regions match the present settings of the list. The
    // result keeps its own references, and a test can still send a region after the list has
    // changed.
    std::vector<Ref<TouchComponent>> Regions(int kind) {
        stage.Wait(1);
        std::vector<Ref<TouchComponent>> found;
        for (const auto& region : GameView::GetInstance().GetComponents())
            if (region->id == kind) found.push_back(region);
        return found;
    }
    // The region with ID_CAMERA covers the whole list, so it tells the size of the list area.
    Rect Area() {
        const TouchComponent& area = *Regions(ID_CAMERA).at(0);
        return {area.x, area.y, area.width, area.height};
    }
};

}  // namespace

TEST_CASE("a list that was moved quickly slows down and stops") {
    Shown shown;
    std::vector<int> steps;
    int before = 0;
    shown.list.AutoScrollUpdate(12);
    for (int i = 0; i < 20; i++) {
        // Scrolling down makes the position negative, so the difference is positive. The first 12
        // comes from AutoScrollUpdate itself, and each later step from the Update at the end of
        // the previous round.
        steps.push_back(before - shown.list.GetScroll());
        before = shown.list.GetScroll();
        shown.list.Update(false);
    }
    CHECK(steps == std::vector{12, 10, 8, 7, 6, 4, 4, 4, 3, 2, 2, 1, 2, 1, 1, 1, 0, 1, 0, 0});
    shown.list.ResetScroll();
    CHECK(shown.list.GetScroll() == 0);
    // One unit is a row with its gap, 20 + 4 pixels.
    shown.list.ScrollUnit();
    CHECK(shown.list.GetScroll() == -24);
}

TEST_CASE("the settings of a list decide which elements are visible and can be touched") {
    struct {
        const char* what;
        void (*set)(ScrollList&);
        Rect area;
        // The second element stands at 20 + 50 + 4 = 74 if it is beside the first, at 20 + 25 + 4
        // = 49 with half the width, and at 20 if it is below. Partly visible elements count: with
        // a height of 40 the second row, which starts at 24, can still be touched, and with a
        // width of 60 so can the second column, which starts at 54.
        int elements, second;  // number of touchable elements, and the place of the second one
    } cases[] = {
        {"as it is", [](ScrollList&) {}, {20, 30, 104, 92}, 8, 74},
        {"lower", [](ScrollList& l) { l.SetListAreaHeightMax(40); }, {20, 30, 104, 40}, 4, 74},
        {"narrower", [](ScrollList& l) { l.SetListAreaWidthMax(60); }, {20, 30, 60, 92}, 8, 74},
        {"two rows", [](ScrollList& l) { l.SetHeight(2); }, {20, 30, 104, 44}, 4, 74},
        {"one column", [](ScrollList& l) { l.SetWidth(1); }, {20, 30, 50, 92}, 4, 20},
        {"half as wide", [](ScrollList& l) { l.SetElementSize(25, 20); }, {20, 30, 54, 92}, 8, 49},
        {"sideways",
         [](ScrollList& l) { l.SetOrientation(ScrollList::OrientationHorizontal); },
         {20, 30, 104, 92},
         8,
         20},
        {"and back",
         [](ScrollList& l) {
             // The setter returns the list, so calls can be chained. Going sideways and back must
             // restore the first layout completely.
             l.SetOrientation(ScrollList::OrientationHorizontal)
                 .SetOrientation(ScrollList::OrientationVertical);
         },
         {20, 30, 104, 92},
         8,
         74},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        // A new list for each case keeps the settings of one from reaching the next.
        Shown shown;
        c.set(shown.list);
        Rect area = shown.Area();
        CHECK(area.x == c.area.x);
        CHECK(area.y == c.area.y);
        CHECK(area.width == c.area.width);
        CHECK(area.height == c.area.height);
        auto elements = shown.Regions(ID_LIST);
        CHECK(int(elements.size()) == c.elements);
        CHECK(elements.at(1)->x == c.second);
    }
    Shown shown;
    // Setting 0 first drops the flags the list had, so the region must carry exactly the added
    // one.
    shown.list.SetTouchOptionFlag(0).AddTouchOptionFlag(TouchOption::FLAG_TOUCH_LIGHT);
    CHECK(shown.Regions(ID_LIST).at(0)->option.flag == TouchOption::FLAG_TOUCH_LIGHT);
}

TEST_CASE("after a list gets shorter, only existing elements stay selected") {
    ScrollList list{{.cellW = 50, .cellH = 20, .height = 92}, 40};
    // Index 4 is the last of 5 elements, so it survives the first cut and is lost with the second.
    list.Choose(4);
    list.SetCount(5);
    CHECK(list.chosen() == 4);
    list.SetCount(4);
    CHECK_FALSE(list.chosen());

    Shown shown;  // a touch where an element was a moment ago
    // These regions are taken before the list shrinks to elements 0 to 2. Region 3 then points
    // past the end and must be ignored, while region 2 still names the last element.
    auto drawn = shown.Regions(ID_LIST);
    shown.list.SetCount(3);
    shown.list.OnTouch({.type = TouchEvent::TYPE_CLICK, .component = drawn.at(3)});
    CHECK_FALSE(shown.list.chosen());
    shown.list.OnTouch({.type = TouchEvent::TYPE_CLICK, .component = drawn.at(2)});
    CHECK(shown.list.chosen() == 2);
}

TEST_CASE("a list knows the places of its elements, also of missing ones in the last line") {
    struct Wanted {
        int width, height, lines, columns, lastLine, column;
    };
    // A row takes 24 pixels with its gap, so 92 pixels show 4 rows; sideways a column takes 54, so
    // 104 pixels show 2 columns.
    const ScrollList::Grid upright{
        .cellW = 50, .cellH = 20, .gapX = 4, .gapY = 4, .columns = 3, .height = 92};
    const ScrollList::Grid sideways{
        .cellW = 50, .cellH = 20, .gapX = 4, .gapY = 4, .rows = 3, .width = 104};
    struct {
        const char* what;
        ScrollList::Grid grid;
        int count, room;
        Wanted wanted;
    } cases[] = {
        {"upright", upright, 8, 0, {3, 4, 3, 3, 2, 2}},
        {"with room for more", upright, 8, 12, {3, 4, 4, 3, 3, 4}},
        {"sideways", sideways, 8, 0, {2, 3, 3, 3, 2, 2}},
        {"empty", upright, 0, 0, {3, 4, 0, 3, 0, 0}},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        ScrollList list(c.grid, c.count);
        // Room for 12 makes the list count lines as if it had 12 elements. With 8 elements the
        // column of the cursor holds indexes 2 and 5; with room for 12 also 8 and 11, hence 4.
        list.SetElementsMaxNum(c.room);
        list.SetCursorIndex(2);
        CHECK(list.GetWidth() == c.wanted.width);
        CHECK(list.GetHeight() == c.wanted.height);
        CHECK(list.GetLinesNum() == c.wanted.lines);
        CHECK(list.GetColumnsNum() == c.wanted.columns);
        // The empty list has no lines, and max keeps the index from becoming -1.
        CHECK(list.GetLineElementsNum(std::max(c.wanted.lines - 1, 0)) == c.wanted.lastLine);
        CHECK(list.GetCurrentColumnElementsNum() == c.wanted.column);
    }

    ScrollList list(upright, 40);
    // Two rows of three are scrolled away, so index 6 is at the top left. From the corner (10, 10)
    // the next row starts at y 34 and the next column at x 64; x 62 falls into the gap from 60 to
    // 64.
    list.Scroll(2);  // rows of 24 pixels
    struct {
        const char* what;
        int x, y, index;
    } points[] = {
        {"the first that is seen", 10, 10, 6},
        {"right below it", 10, 34, 9},
        {"beside it", 64, 10, 7},
        {"between two", 62, 10, -1},
        {"left of the list", 9, 10, -1},
        {"below it", 10, 110, -1},
    };
    for (const auto& c : points) {
        CAPTURE(c.what);
        CHECK(list.GetTouchElementIndex(10, 10, c.x, c.y) == c.index);
    }
}

TEST_CASE("a list knows whether it was dragged, whether it moves, and which element was touched") {
    Shown shown;
    // Regions draws a new frame before each event, so the event carries a region of the current
    // picture.
    auto send = [&](int kind, size_t which, int type, int dy = 0) {
        shown.list.OnTouch({.type = type, .component = shown.Regions(kind).at(which), .dy = dy});
    };
    CHECK(shown.list.GetTouchingElementIndex() == -1);
    send(ID_LIST, 3, TouchEvent::TYPE_DOWN);
    CHECK(shown.list.GetTouchingElementIndex() == 3);
    CHECK_FALSE(shown.list.IsFirstTouched());
    send(ID_CAMERA, 0, TouchEvent::TYPE_DOWN);
    send(ID_CAMERA, 0, TouchEvent::TYPE_GRID_DRAG, -9);
    CHECK_FALSE(shown.list.IsTouchDragCamera());
    send(ID_CAMERA, 0, TouchEvent::TYPE_UP);
    // The drag is reported after the finger is lifted; the same question during the drag still
    // gave false.
    CHECK(shown.list.IsTouchDragCamera());
    CHECK(shown.list.IsFirstTouched());
}
