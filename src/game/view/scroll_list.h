#pragma once

#include <algorithm>
#include <climits>
#include <deque>

#include "app/surface_base.h"
#include "game/game.h"
#include "game/view/touch_kind.h"

namespace game {

// Where the elements of a list or grid stand while it is dragged, flung or walked through with
// keys. Its screen says how one looks,
//
//     list.Draw(g, x, y, [&](int index, int ex, int ey) { … });
//
// and hands on the events of ID_CAMERA and ID_LIST. A tap on an element arrives as its index.
class ScrollList {
  public:
    static constexpr int DEFAULT_VALUE_TYPE = VALUE_SELECT;

    ScrollList(int columns, int visibleRows, int elements, int lineHeight, int lineSpace = 0,
               int valueType = DEFAULT_VALUE_TYPE, int columnSpace = 0);
    enum { OrientationVertical, OrientationHorizontal };
    ScrollList& SetElementSize(int width, int height);
    // Sideways the rows are given and elements fill column after column.
    ScrollList& SetOrientation(int orientation);
    ScrollList& SetListAreaHeightMax(int height);  // of the visible part, in pixels
    ScrollList& SetListAreaWidthMax(int width);
    ScrollList& SetTouchOptionFlag(int flag);
    void SetElementsNum(int count) { elementsNum_ = count; }
    int GetElementsNum() const { return elementsNum_; }
    void SetElementsMaxNum(int count) { elementsMaxNum_ = count; }  // places, some of them empty
    int GetMaxNumElement() const { return std::max(elementsNum_, elementsMaxNum_); }

    // ---- Once per update; answers the arrow keys that moved the cursor
    int Update(bool keyInput = true);
    void ResetScroll();
    int GetScroll() const { return touchScroll_; }       // 0 at the top, then negative
    int GetScrollValue() const { return scrollValue_; }  // first visible row
    bool IsTouchDragCamera() const;                      // glides on after a fling
    int GetCursorIndex() const { return cursorX_ + PerLine() * cursorY_; }
    void SetCursorIndex(int index);

    // ---- Drawing
    int GetRowStep() const { return lineHeight_ + lineSpace_; }
    int GetColumnStep() const { return elementWidth_ + columnSpace_; }
    int GetAreaHeight() const;
    int GetAreaWidth() const;
    // All of it: the bar, the elements and what can be touched.
    template <class DrawElement>
    void Draw(Graphics& g, int x, int y, DrawElement draw, int barOffset = 3) const {
        int w = GetAreaWidth();
        if (sideways_)
            DrawScrollBar(g, x, y + GetAreaHeight() + barOffset);
        else
            DrawScrollBar(g, x + w + barOffset, y);
        AddAreaTouch(g, x, y, w);
        ClipRect(g, x, y, w);
        ForEachVisible(x, y, [&](int index, int ex, int ey) {
            draw(index, ex, ey);
            if (sideways_)
                AddElementTouchHorizontal(g, ex, ey, elementHeight_, x, index);
            else
                AddElementTouch(g, ex, ey, elementWidth_, y, index);
        });
        PopClip(g);
    }
    // … and its pieces, for lists that are more than that.
    void DrawScrollBar(Graphics& g, int x, int y, bool alwaysShow = false) const;
    void AddAreaTouch(Graphics& g, int x, int y, int w, int value = 0) const;
    void ClipRect(Graphics& g, int x, int y, int w) const;
    void PopClip(Graphics& g) const;
    template <class DrawElement>
    void ForEachVisible(int x, int y, DrawElement draw) const {
        int first = -touchScroll_ / Step() * PerLine();
        int last = ((-touchScroll_ + AreaLength() - 1) / Step() + 1) * PerLine();
        for (int i = first; i < std::min(last, elementsNum_); i++) {
            int along = touchScroll_ + Step() * (i / PerLine()), across = i % PerLine();
            if (sideways_)
                draw(i, x + along, y + GetRowStep() * across);
            else
                draw(i, x + GetColumnStep() * across, y + along);
        }
    }
    // topY: where the list begins; what lies outside of it cannot be touched.
    void AddElementTouch(Graphics& g, int x, int y, int w, int topY, int index,
                         int kind = ID_LIST) const;
    void AddElementTouchHorizontal(Graphics& g, int x, int y, int h, int leftX, int index) const;

    // ---- Touches
    void OnTouchCamera(const TouchEvent& event);  // of the area
    void OnTouchList(const TouchEvent& event);    // of an element
    int GetTouchingElementIndex() const { return touchingElementIndex_; }

  private:
    // A line is a row, or in a list that moves sideways a column.
    int PerLine() const { return sideways_ ? height_ : width_; }
    int VisibleLines() const { return sideways_ ? width_ : height_; }
    int Step() const { return std::max(sideways_ ? GetColumnStep() : GetRowStep(), 1); }
    int AreaLength() const { return sideways_ ? GetAreaWidth() : GetAreaHeight(); }
    int GetLinesNum() const { return (GetMaxNumElement() + PerLine() - 1) / PerLine(); }
    int GetLineElementsNum(int row) const;
    void OnWheel(const TouchEvent& event);
    int MoveCursor();
    void ShowRow(int row);
    void Clamp();

    int width_, height_, elementsNum_, lineHeight_, lineSpace_, valueType_, columnSpace_;
    int elementWidth_ = 0, elementHeight_ = 0, elementsMaxNum_ = 0;
    int areaWidthMax_ = INT_MAX, areaHeightMax_ = INT_MAX;
    bool sideways_ = false;
    int touchOptionFlag_ = TouchOption::FLAG_THROUGH | TouchOption::FLAG_MAX_PRIORITY;
    int cursorX_ = 0, cursorY_ = 0;
    int scrollValue_ = 0, touchScroll_ = 0;
    float speed_ = 0, decimal_ = 0;  // pixels an update, and what is left of one
    int dragDistance_ = 0;
    bool dragging_ = false;
    bool elementsTouchable_ = true;      // not while the finger drags
    int lastStep_ = 0, restingFor_ = 0;  // the last movement, and the updates since
    int touchingElementIndex_ = -1;
    int scrollBarFrame_ = -10, scrollBarAlpha_ = 255;
};

}  // namespace game
