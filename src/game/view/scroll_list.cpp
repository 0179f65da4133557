#include "game/view/scroll_list.h"

#include <algorithm>
#include <cmath>

#include "app/canvas.h"
#include "base/numbers.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {

ScrollList::ScrollList(int columns, int visibleRows, int elements, int lineHeight, int lineSpace,
                       int valueType, int columnSpace)
    : width_(std::max(columns, 1)),
      height_(std::max(visibleRows, 1)),
      elementsNum_(elements),
      lineHeight_(lineHeight),
      lineSpace_(lineSpace),
      valueType_(valueType),
      columnSpace_(columnSpace) {}

ScrollList& ScrollList::SetElementSize(int width, int height) {
    return elementWidth_ = width, elementHeight_ = height, *this;
}
ScrollList& ScrollList::SetOrientation(int orientation) {
    return sideways_ = orientation == OrientationHorizontal, *this;
}
ScrollList& ScrollList::SetListAreaWidthMax(int width) { return areaWidthMax_ = width, *this; }
ScrollList& ScrollList::SetListAreaHeightMax(int height) { return areaHeightMax_ = height, *this; }
ScrollList& ScrollList::SetTouchOptionFlag(int flag) { return touchOptionFlag_ = flag, *this; }

int ScrollList::GetAreaHeight() const {
    return std::min(height_ * GetRowStep() - lineSpace_, areaHeightMax_);
}

int ScrollList::GetAreaWidth() const {
    return std::min(width_ * GetColumnStep() - columnSpace_, areaWidthMax_);
}

int ScrollList::GetLineElementsNum(int line) const {
    return std::max(std::min(PerLine(), GetMaxNumElement() - line * PerLine()), 1);
}

void ScrollList::SetCursorIndex(int index) {
    cursorX_ = index % PerLine(), cursorY_ = index / PerLine();
}

void ScrollList::ResetScroll() {
    scrollValue_ = touchScroll_ = cursorX_ = cursorY_ = 0;
    speed_ = decimal_ = 0;
    Update(false);
}

bool ScrollList::IsTouchDragCamera() const { return !dragging_ && std::abs(speed_) > 0.1f; }

int ScrollList::Update(bool keyInput) {
    int moved = keyInput && elementsNum_ > 0 ? MoveCursor() : 0;
    if (moved & (KEY_UP | KEY_DOWN)) {
        speed_ = 0;
    } else if (speed_ != 0) {
        decimal_ += speed_;
        speed_ /= 1.2f;
        if (std::abs(speed_) < 0.5f) speed_ = 0;
        int pixels = ToInt(decimal_);
        touchScroll_ -= pixels;
        decimal_ -= float(pixels);
    }
    Clamp();
    const bool busy =
        speed_ != 0 || dragging_ || Canvas::GetInstance().CheckKeyState(KEY_UP | KEY_DOWN);
    scrollBarFrame_ = busy ? -10 : std::min(scrollBarFrame_ + 1, 10);
    scrollBarAlpha_ = Graph::Easing(255, 128, 10, scrollBarFrame_, -80);
    return moved;
}

int ScrollList::MoveCursor() {
    const Canvas& canvas = Canvas::GetInstance();
    auto pressed = [&](int key) { return canvas.CheckKeyRepeat(key); };
    int lines = GetLinesNum();
    int moved = 0;
    if (bool down = pressed(KEY_DOWN); down || pressed(KEY_UP)) {
        cursorY_ = (cursorY_ + (down ? 1 : lines - 1)) % lines;
        cursorX_ = std::min(cursorX_, GetLineElementsNum(cursorY_) - 1);
        ShowRow(cursorY_);
        moved |= down ? KEY_DOWN : KEY_UP;
    }
    if (pressed(KEY_RIGHT)) {
        if (++cursorX_ >= GetLineElementsNum(cursorY_))
            cursorX_ = 0, cursorY_ = (cursorY_ + 1) % lines;
        moved |= KEY_RIGHT;
    } else if (pressed(KEY_LEFT)) {
        if (--cursorX_ < 0) {
            cursorY_ = (cursorY_ + lines - 1) % lines;
            cursorX_ = GetLineElementsNum(cursorY_) - 1;
        }
        moved |= KEY_LEFT;
    }
    return moved;
}

void ScrollList::ShowRow(int row) {
    int first = -touchScroll_ / Step();
    if (row < first || row == 0)
        touchScroll_ = -row * Step();
    else if (row > first + VisibleLines() - 1 || row == GetLinesNum() - 1)
        touchScroll_ = -(row - VisibleLines() + 1) * Step();
}

void ScrollList::Clamp() {
    int content = GetLinesNum() * Step() - (sideways_ ? columnSpace_ : lineSpace_);
    touchScroll_ = morvo::Clamp(touchScroll_, std::min(AreaLength() - content, 0), 0);
    scrollValue_ =
        morvo::Clamp(-touchScroll_ / Step(), 0, std::max(GetLinesNum() - VisibleLines(), 0));
}

// ---- Drawing

void ScrollList::DrawScrollBar(Graphics& g, int x, int y, bool alwaysShow) const {
    auto draw = sideways_ ? AppData::DrawHorizontalScrollBar : AppData::DrawScrollBar;
    draw(g, x, y, sideways_ ? GetAreaWidth() : 6, sideways_ ? 6 : GetAreaHeight(), GetLinesNum(),
         VisibleLines(), scrollValue_, scrollBarAlpha_, alwaysShow);
}

void ScrollList::AddAreaTouch(Graphics& g, int x, int y, int w, int value) const {
    TouchOption option = TouchOption::Drag(1, 1);
    if (GameView::GetInstance().CheckFirstTouch(ID_CAMERA, value))  // wherever the finger goes now
        GameView::AddTouch(g, ID_CAMERA, -1000, -1000, 2000, 2000, value,
                           option.Flag(TouchOption::FLAG_CANCEL_SCREEN_LIMIT));
    else
        GameView::AddTouch(g, ID_CAMERA, x, y, w, GetAreaHeight(), value,
                           option.Flag(TouchOption::FLAG_THROUGH));
}

void ScrollList::ClipRect(Graphics& g, int x, int y, int w) const {
    g.ClipRect(float(x), float(y), float(w), float(GetAreaHeight() + 1), true);
}

void ScrollList::PopClip(Graphics& g) const { g.PopClip(); }

void ScrollList::AddElementTouch(Graphics& g, int x, int y, int w, int topY, int index,
                                 int kind) const {
    if (!elementsTouchable_) return;
    int top = std::max(y, topY - 2);
    const int bottom =
        std::min(y + (elementHeight_ ? elementHeight_ : lineHeight_), topY + GetAreaHeight() + 2);
    if (bottom <= top) return;
    GameView::AddTouch(g, kind, x, top, w, bottom - top, valueType_ | index,
                       TouchOption::Create(touchOptionFlag_).Margin(0, 0, 0, 0));
}

void ScrollList::AddElementTouchHorizontal(Graphics& g, int x, int y, int h, int leftX,
                                           int index) const {
    if (!elementsTouchable_) return;
    int left = std::max(x, leftX - 2);
    int right = std::min(x + elementWidth_, leftX + GetAreaWidth() + 2);
    if (right > left)
        GameView::AddTouch(g, ID_LIST, left, y, right - left, h, valueType_ | index,
                           TouchOption::Create(touchOptionFlag_).Margin(0, 0, 0, 0));
}

// ---- Touches

void ScrollList::OnTouchCamera(const TouchEvent& e) {
    constexpr int SLACK = 3;  // a finger that moves less than this still taps
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            dragging_ = elementsTouchable_ = true;
            speed_ = decimal_ = 0;
            lastStep_ = dragDistance_ = 0;
            break;
        case TouchEvent::TYPE_GRID_DRAG:
            if (!dragging_) break;
            lastStep_ = sideways_ ? e.dx : e.dy;
            restingFor_ = 0;
            touchScroll_ += lastStep_;
            dragDistance_ += lastStep_;
            Clamp();
            if (std::abs(dragDistance_) > SLACK) elementsTouchable_ = false;
            break;
        case TouchEvent::TYPE_ON:
            restingFor_++;
            break;
        case TouchEvent::TYPE_UP:
        case TouchEvent::TYPE_LOST:
        case TouchEvent::TYPE_CANCEL:
            if (dragging_ && restingFor_ < 3) speed_ = float(-lastStep_);
            dragging_ = false;
            break;
        case TouchEvent::TYPE_PINCH:
            OnWheel(e);
            break;
        default:
            break;
    }
}

// A wheel that turns over a list comes as a pinch.
void ScrollList::OnWheel(const TouchEvent& e) {
    speed_ = 0;
    touchScroll_ += 2 * e.pinch;
    Clamp();
}

void ScrollList::OnTouchList(const TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_PINCH) OnWheel(e);
    if (e.type == TouchEvent::TYPE_DOWN || e.type == TouchEvent::TYPE_ENTER)
        touchingElementIndex_ = TouchNumberOf(e.component->value);
}

}  // namespace game
