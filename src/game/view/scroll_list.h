#pragma once

#include <algorithm>
#include <array>
#include <climits>
#include <optional>

#include "app/touch.h"
#include "game/game.h"
#include "game/view/touch_kind.h"

namespace morvo {
class Graphics;
}
namespace game {

int GetMaxListHeight();  // of a list that fills its screen

// A list or a grid: where its elements stand while it is dragged, flung or walked through with
// keys, and which of them is chosen, by finger and key alike. Its owner says how one looks,
//
//     list.Draw(g, x, y, [&](int index, int ex, int ey) { … });
//
// and hands on updates and touches. On screens a ScreenList does that by itself.
class ScrollList {
  public:
    struct Grid {
        int cellW = 0, cellH = 0;  // of an element
        int gapX = 0, gapY = 0;
        int columns = 1;
        int height = 0;  // what can be seen of it; 0: as much as a full screen leaves …
        int lower = 0;   // … where it begins so much further down than most
        int rows = 0;    // instead of columns: it moves sideways, and `width` of it can be seen
        int width = 0;
        bool asksTwice = false;  // the first tap chooses an element, another one opens it
    };
    // Lists of one screen need different types of values.
    explicit ScrollList(const Grid& grid, int count = 0, int valueType = VALUE_SELECT);

    void Show(int count);      // other elements: from the top, and none is chosen
    void SetCount(int count);  // some more or fewer of the same
    int GetCount() const { return count_; }
    std::optional<int> chosen() const { return chosen_; }
    // Dragged or flung: buttons on its elements cannot be pressed now.
    bool moves() const { return !elementsTouchable_ || speed_ != 0; }
    void Choose(int index);  // and shows it
    void Scroll(int lines);

    // What a list may have besides its grid. Each answers the list, so that they stand in a row.
    enum Orientation { OrientationVertical, OrientationHorizontal };
    ScrollList& SetOrientation(Orientation orientation);  // over the same area
    ScrollList& SetElementSize(int width, int height);
    ScrollList& SetWidth(int columns);
    ScrollList& SetHeight(int rows);                               // that can be seen
    ScrollList& Margin(int left, int right, int top, int bottom);  // the scroll bar keeps off, too
    ScrollList& SetScrollBarOffset(int offset);
    ScrollList& SetDrawsScrollBar(bool draws);
    ScrollList& SetListAreaWidthMax(int max);  // never more of it can be seen …
    ScrollList& SetListAreaHeightMax(int max);
    ScrollList& SetListAreaOffsetX(int x);  // … and what is seen may begin beside it
    ScrollList& SetListAreaOffsetY(int y);
    ScrollList& SetTouchOptionFlag(int flag);  // of its elements
    ScrollList& AddTouchOptionFlag(int flag);
    void UpdateListAreaHeight(int height);
    const TouchOption::Sides& GetMargin() const { return look_.margin; }
    int GetTouchOptionFlag() const { return look_.touchFlag; }
    int scrollBarOffset() const { return look_.barOffset; }
    int GetScrollBarAlpha() const { return scrollBarAlpha_; }

    // The grid, in elements. A line is a row, or in a list that moves sideways a column.
    Orientation GetOrientation() const {
        return Sideways() ? OrientationHorizontal : OrientationVertical;
    }
    int GetWidth() const;   // columns that can be seen
    int GetHeight() const;  // rows that can be seen
    int GetLinesNum() const { return (GetMaxNumElement() + PerLine() - 1) / PerLine(); }
    int GetColumnsNum() const { return Sideways() ? GetLinesNum() : grid_.columns; }
    int GetLineElementsNum(int line) const;
    int GetCurrentLineElementsNum() const {
        return GetLineElementsNum(GetCursorIndex() / PerLine());
    }
    int GetCurrentColumnElementsNum() const;  // across the lines
    int elementsNum() const { return count_; }
    void SetElementsNum(int count) { SetCount(count); }
    void SetElementsMaxNum(int count);  // room for so many, also while there are fewer
    int GetMaxNumElement() const { return std::max(count_, maxCount_); }
    int GetCursorIndex() const { return chosen_.value_or(0); }
    void SetCursorIndex(int index) { chosen_ = index; }  // what is seen stays where it is
    // … and in pixels
    int elementWidth() const { return grid_.cellW; }
    int elementHeight() const { return grid_.cellH; }
    int GetLineHeight() const { return grid_.cellH; }
    int GetLineSpace() const { return grid_.gapY; }
    int GetColumnSpace() const { return grid_.gapX; }
    int GetElementWidth() const { return grid_.cellW + grid_.gapX; }  // to the next one
    int GetElementHeight() const { return grid_.cellH + grid_.gapY; }

    // Touches
    bool IsTouchDragCamera() const;                            // it still moves after a drag
    bool IsFirstTouched() const { return wasTouched_; }        // ever
    int GetTouchingElementIndex() const { return touching_; }  // the last one; −1 before the first
    // Which stands there while the list is drawn at `listLeft`, `listTop`; −1: none.
    int GetTouchElementIndex(int listLeft, int listTop, int tx, int ty) const;

    // Once an update; with the arrow keys. Answers which of them moved the choice.
    int Update(bool keys = true);
    int AutoScrollUpdate(float speed);  // as if it had been flung: towards its end above 0
    int ScrollUnit();                   // one line on
    void ResetScroll();
    enum class Touch { Elsewhere, Taken, Opened };
    Touch OnTouch(const TouchEvent& e);

    int GetAreaWidth() const;
    int GetAreaHeight() const;
    int GetScroll() const { return scroll_; }  // 0 at the top, then negative
    template <class DrawElement>
    void Draw(Graphics& g, int x, int y, DrawElement draw, std::optional<int> barOffset = {}) {
        BeginDraw(g, x, y, barOffset.value_or(look_.barOffset));
        int last = std::min(FirstVisible() + VisibleNum(), count_);
        for (int i = FirstVisible(); i < last; i++) {
            auto [ex, ey] = PlaceOf(i, x, y);
            draw(i, ex, ey);
            EndElement(g, i, ex, ey, x, y);
        }
        EndDraw(g);
    }
    // An element that cannot be touched, like a heading, clears this while it is drawn.
    bool addTouchEnabled = true;

  private:
    bool Sideways() const { return grid_.rows > 0; }
    int PerLine() const { return Sideways() ? grid_.rows : grid_.columns; }
    int Step() const;
    int Columns(int n) const { return n * (grid_.cellW + grid_.gapX) - grid_.gapX; }  // in pixels
    int Rows(int n) const { return n * (grid_.cellH + grid_.gapY) - grid_.gapY; }
    int AreaLength() const { return Sideways() ? GetAreaWidth() : GetAreaHeight(); }
    int ContentLength() const;
    int FirstVisible() const { return -scroll_ / Step() * PerLine(); }
    int VisibleNum() const { return ((AreaLength() - 1) / Step() + 2) * PerLine(); }
    std::array<int, 2> PlaceOf(int index, int x, int y) const;

    void BeginDraw(Graphics& g, int x, int y, int barOffset) const;
    void EndElement(Graphics& g, int index, int x, int y, int listX, int listY);
    void EndDraw(Graphics& g) const;
    int MoveChoice();
    void ShowLine(int line);
    void OnDrag(const TouchEvent& e);
    void OnWheel(const TouchEvent& e);
    void Clamp();

    struct Look {
        TouchOption::Sides margin;
        int barOffset = 3;
        bool drawsBar = true;
        int widthMax = INT_MAX, heightMax = INT_MAX;
        int offsetX = 0, offsetY = 0;
        int touchFlag = TouchOption::FLAG_THROUGH | TouchOption::FLAG_MAX_PRIORITY;
    };

    Grid grid_;
    Look look_;
    int count_, maxCount_ = 0, valueType_;
    std::optional<int> chosen_;
    int scroll_ = 0, frame_ = 0;
    float speed_ = 0, decimal_ = 0;  // pixels an update, and what is left of one
    int touching_ = -1;
    bool dragging_ = false, wasTouched_ = false;
    bool elementsTouchable_ = true;                         // not while the finger drags
    int dragDistance_ = 0, lastStep_ = 0, restingFor_ = 0;  // updates since the last step
    int scrollBarFrame_ = -10, scrollBarAlpha_ = 255;
};

}  // namespace game
