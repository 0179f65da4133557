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

int GetMaxListHeight();  // for a list that fills its screen

// A list or a grid. It knows the positions of its elements while the player scrolls with a finger
// or with keys, and the selected element. The owner tells how an element is drawn:
//
//     list.Draw(g, x, y, [&](int index, int ex, int ey) { … });
//
// The owner also passes updates and touches to it. On screens use a ScreenList, which does this
// itself.
class ScrollList {
  public:
    struct Grid {
        int cellW = 0, cellH = 0;  // of an element
        int gapX = 0, gapY = 0;
        int columns = 1;
        int height = 0;  // visible height; 0: all that a full screen has …
        int lower = 0;   // … if it starts lower than usual by so much
        int rows = 0;    // more than 0: it scrolls sideways, and `width` is its visible width
        int width = 0;
        bool asksTwice = false;  // the first tap selects an element, the second one opens it
    };
    // Several lists on one screen need different value types.
    explicit ScrollList(const Grid& grid, int count = 0, int valueType = VALUE_SELECT);

    void Show(int count);      // new elements; goes to the top and selects none
    void SetCount(int count);  // when elements were added or removed
    void Deselect() { chosen_.reset(); }
    int GetCount() const { return count_; }
    std::optional<int> chosen() const { return chosen_; }
    // The list is moving, so buttons on its elements cannot be pressed.
    bool moves() const { return !elementsTouchable_ || speed_ != 0; }
    void Choose(int index);  // and scrolls to it
    void Scroll(int lines);

    // More settings. Each function returns the list, so that calls can be chained.
    enum Orientation { OrientationVertical, OrientationHorizontal };
    ScrollList& SetOrientation(Orientation orientation);  // the visible area stays the same
    ScrollList& SetElementSize(int width, int height);
    ScrollList& SetWidth(int columns);
    ScrollList& SetHeight(int rows);                               // visible rows
    ScrollList& Margin(int left, int right, int top, int bottom);  // also moves the scroll bar
    ScrollList& SetScrollBarOffset(int offset);
    ScrollList& SetDrawsScrollBar(bool draws);
    ScrollList& SetListAreaWidthMax(int max);  // limits the visible area …
    ScrollList& SetListAreaHeightMax(int max);
    ScrollList& SetListAreaOffsetX(int x);  // … and moves it
    ScrollList& SetListAreaOffsetY(int y);
    ScrollList& SetTouchOptionFlag(int flag);  // for its elements
    ScrollList& AddTouchOptionFlag(int flag);
    void UpdateListAreaHeight(int height);
    const TouchOption::Sides& GetMargin() const { return look_.margin; }
    int GetTouchOptionFlag() const { return look_.touchFlag; }
    int scrollBarOffset() const { return look_.barOffset; }
    int GetScrollBarAlpha() const { return scrollBarAlpha_; }

    // The grid, in elements. A line is a row; in a list that scrolls sideways it is a column.
    Orientation GetOrientation() const {
        return Sideways() ? OrientationHorizontal : OrientationVertical;
    }
    int GetWidth() const;   // visible columns
    int GetHeight() const;  // visible rows
    int GetLinesNum() const { return (GetMaxNumElement() + PerLine() - 1) / PerLine(); }
    int GetColumnsNum() const { return Sideways() ? GetLinesNum() : grid_.columns; }
    int GetLineElementsNum(int line) const;
    int GetCurrentLineElementsNum() const {
        return GetLineElementsNum(GetCursorIndex() / PerLine());
    }
    int GetCurrentColumnElementsNum() const;  // elements in one line
    int elementsNum() const { return count_; }
    void SetElementsNum(int count) { SetCount(count); }
    void SetElementsMaxNum(int count);  // keeps space for this many, even if there are fewer
    int GetMaxNumElement() const { return std::max(count_, maxCount_); }
    int GetCursorIndex() const { return chosen_.value_or(0); }
    void SetCursorIndex(int index) { chosen_ = index; }  // does not scroll
    // … and in pixels
    int elementWidth() const { return grid_.cellW; }
    int elementHeight() const { return grid_.cellH; }
    int GetLineHeight() const { return grid_.cellH; }
    int GetLineSpace() const { return grid_.gapY; }
    int GetColumnSpace() const { return grid_.gapX; }
    int GetElementWidth() const { return grid_.cellW + grid_.gapX; }  // distance to the next one
    int GetElementHeight() const { return grid_.cellH + grid_.gapY; }

    // Touches
    bool IsTouchDragCamera() const;                            // still moving after a drag
    bool IsFirstTouched() const { return wasTouched_; }        // ever
    int GetTouchingElementIndex() const { return touching_; }  // the last one; −1: none yet
    // The element at a point if the list is drawn at `listLeft`, `listTop`; −1: none.
    int GetTouchElementIndex(int listLeft, int listTop, int tx, int ty) const;

    // Call it in each update. `keys`: the arrow keys change the selection. Returns the key that did
    // this.
    int Update(bool keys = true);
    int AutoScrollUpdate(float speed);  // like a fast swipe; above 0: towards the end
    int ScrollUnit();                   // by one line
    void ResetScroll();
    enum class Touch { Elsewhere, Taken, Opened };
    Touch OnTouch(const TouchEvent& e);

    int GetAreaWidth() const;
    int GetAreaHeight() const;
    int GetScroll() const { return scroll_; }  // 0 at the top, negative below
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
    // Set this to false while an element is drawn that cannot be touched, for instance a heading.
    bool addTouchEnabled = true;
    // … or that a second tap does not open. Then no finger points at it.
    bool opens = true;
    // … the width of buttons at its right end. The finger keeps off them.
    int buttonsW = 0;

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
    float speed_ = 0, decimal_ = 0;  // pixels per update, and the part that is not a whole pixel
    int touching_ = -1;
    bool dragging_ = false, wasTouched_ = false;
    bool elementsTouchable_ = true;                         // false while the finger drags
    int dragDistance_ = 0, lastStep_ = 0, restingFor_ = 0;  // updates since the last step
    int scrollBarFrame_ = -10, scrollBarAlpha_ = 255;
};

}  // namespace game
