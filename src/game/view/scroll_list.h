#pragma once

#include <climits>
#include <deque>

#include "app/surface_base.h"
#include "game/game.h"
#include "game/view/touch_kind.h"

namespace game {

// Where the elements of a list or grid stand while it is dragged, flung or walked through with
// keys. Its screen draws them:
//
//     list.DrawScrollBar(g, x + w + 3, y, false);
//     list.AddAreaTouch(g, x, y, w);
//     list.ClipRect(g, x, y, w);
//     list.ForEachVisible(x, y, [&](int index, int ex, int ey) {
//         … draw the element …
//         list.AddElementTouch(g, ex, ey, w, y, index);
//     });
//     list.PopClip(g);
//
// and hands on the events of ID_CAMERA and ID_LIST. A tap on an element arrives as its index.
class ScrollList {
  public:
    static constexpr int DEFAULT_VALUE_TYPE = VALUE_SELECT;

    ScrollList(int columns, int visibleRows, int elements, int lineHeight, int lineSpace = 0,
               int valueType = DEFAULT_VALUE_TYPE, int columnSpace = 0);
    ScrollList& SetElementSize(int width, int height);
    ScrollList& SetListAreaHeightMax(int height);  // of the visible part, in pixels
    ScrollList& SetTouchOptionFlag(int flag);
    void SetElementsNum(int count) { elementsNum_ = count; }
    int GetElementsNum() const { return elementsNum_; }

    // ---- Once per update; answers the arrow keys that moved the cursor
    int Update(bool keyInput = true);
    void ResetScroll();
    int GetScroll() const { return touchScroll_; }       // 0 at the top, then negative
    int GetScrollValue() const { return scrollValue_; }  // first visible row
    bool IsTouchDragCamera() const;                      // glides on after a fling
    int GetCursorIndex() const { return cursorX_ + width_ * cursorY_; }
    void SetCursorIndex(int index);

    // ---- Drawing
    int GetRowStep() const { return lineHeight_ + lineSpace_; }
    int GetAreaHeight() const;
    void DrawScrollBar(Graphics& g, int x, int y, bool alwaysShow = false) const;
    void AddAreaTouch(Graphics& g, int x, int y, int w, int value = 0) const;
    void ClipRect(Graphics& g, int x, int y, int w) const;
    void PopClip(Graphics& g) const;
    template <class DrawElement>
    void ForEachVisible(int x, int y, DrawElement draw) const {
        const int bottom = y + GetAreaHeight();
        for (int i = 0; i < elementsNum_; i++) {
            const int ey = y + touchScroll_ + GetRowStep() * (i / width_);
            if (ey + lineHeight_ <= y || ey >= bottom) continue;
            draw(i, x + (elementWidth_ + columnSpace_) * (i % width_), ey);
        }
    }
    // topY: where the list begins; what lies outside of it cannot be touched.
    void AddElementTouch(Graphics& g, int x, int y, int w, int topY, int index,
                         int kind = ID_LIST) const;

    // ---- Touches
    void OnTouchCamera(const TouchEvent& event);  // of the area
    void OnTouchList(const TouchEvent& event);    // of an element
    int GetTouchingElementIndex() const { return touchingElementIndex_; }

  private:
    int GetLinesNum() const { return (elementsNum_ + width_ - 1) / width_; }
    int GetLineElementsNum(int row) const;
    int MoveCursor();
    void ShowRow(int row);
    void Clamp();

    int width_, height_, elementsNum_, lineHeight_, lineSpace_, valueType_, columnSpace_;
    int elementWidth_ = 0, elementHeight_ = 0, areaHeightMax_ = INT_MAX;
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
