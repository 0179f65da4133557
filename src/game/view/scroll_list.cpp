/*
 * A scrolling list of equal cells that runs down or sideways. The settings describe the grid;
 * scroll_ is the shared position, 0 at the start and negative further on, and Clamp keeps it
 * within the content. Update runs once per frame and moves the choice by keys or lets the list
 * glide on. For drawing, BeginDraw opens the clip and the drag region, EndElement adds the frame
 * and the touch region of an element, and EndDraw closes the clip. OnTouch receives the events of
 * these regions and turns them into scrolling, a choice or an opened element.
 */
#include "game/view/scroll_list.h"

#include <algorithm>
#include <cmath>

#include "app/canvas.h"
#include "base/numbers.h"
#include "game/view/chosen_frame.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {

int GetMaxListHeight() { return GameView::GetInstance().GetGameHeight() - 125; }

ScrollList::ScrollList(const Grid& grid, int count, int valueType)
    : grid_(grid), count_(count), valueType_(valueType) {}

// Distance from the start of one line to the next in the scrolling direction: cells of 20 with a
// gap of 4 give 24. It is at least 1, even for a grid without sizes.
int ScrollList::Step() const {
    return std::max(Sideways() ? grid_.cellW + grid_.gapX : grid_.cellH + grid_.gapY, 1);
}

int ScrollList::GetAreaWidth() const {
    int width = Sideways() ? grid_.width : Columns(grid_.columns);
    return std::min(width, look_.widthMax);
}

int ScrollList::GetAreaHeight() const {
    // A height of 0 means that the list takes the room the screen offers, less grid_.lower.
    int height = Sideways()     ? Rows(grid_.rows)
                 : grid_.height ? grid_.height
                                : GetMaxListHeight() - grid_.lower;
    return std::min(height, look_.heightMax);
}

int ScrollList::ContentLength() const {
    // No gap follows the last line: 5 lines with a step of 24 and a gap of 4 are 116 long.
    return GetLinesNum() * Step() - (Sideways() ? grid_.gapX : grid_.gapY);
}

std::array<int, 2> ScrollList::PlaceOf(int index, int x, int y) const {
    int along = index / PerLine(), across = index % PerLine();
    int column = Sideways() ? along : across, row = Sideways() ? across : along;
    return {x + column * (grid_.cellW + grid_.gapX) + (Sideways() ? scroll_ : 0),
            y + row * (grid_.cellH + grid_.gapY) + (Sideways() ? 0 : scroll_)};
}

// ---- Settings

ScrollList& ScrollList::SetOrientation(Orientation orientation) {
    if (Sideways() == (orientation == OrientationHorizontal)) return *this;
    // Both sizes must be read before the grid changes, because they are calculated from its old
    // rows and columns.
    int width = GetAreaWidth(), height = GetAreaHeight();
    auto fit = [](int length, int cell, int gap) {
        // The last cell needs no gap, so one is added to the length: 116 with cells of 20 and a
        // gap of 4 gives 120 / 24 = 5. At least one cell results, even if none fits.
        return std::max((length + gap) / std::max(cell + gap, 1), 1);
    };
    grid_.rows = Sideways() ? 0 : fit(height, grid_.cellH, grid_.gapY);
    grid_.columns = fit(width, grid_.cellW, grid_.gapX);
    // The visible size is kept in pixels, so the turned list covers the same area as before.
    grid_.width = width, grid_.height = height;
    scroll_ = 0;
    return *this;
}

ScrollList& ScrollList::SetElementSize(int width, int height) {
    return grid_.cellW = width, grid_.cellH = height, *this;
}
// The width in pixels is calculated now. A later change of the cell size does not update it.
ScrollList& ScrollList::SetWidth(int columns) {
    return grid_.columns = columns, grid_.width = Columns(columns), *this;
}
ScrollList& ScrollList::SetHeight(int rows) {
    // If the list runs down, its number of rows follows from the elements, and just the visible
    // height is set.
    if (Sideways()) grid_.rows = rows;
    return grid_.height = Rows(rows), *this;
}
ScrollList& ScrollList::Margin(int left, int right, int top, int bottom) {
    return look_.margin = {left, right, top, bottom}, *this;
}
ScrollList& ScrollList::SetScrollBarOffset(int offset) { return look_.barOffset = offset, *this; }
ScrollList& ScrollList::SetDrawsScrollBar(bool draws) { return look_.drawsBar = draws, *this; }
ScrollList& ScrollList::SetListAreaWidthMax(int max) { return look_.widthMax = max, *this; }
ScrollList& ScrollList::SetListAreaHeightMax(int max) { return look_.heightMax = max, *this; }
ScrollList& ScrollList::SetListAreaOffsetX(int x) { return look_.offsetX = x, *this; }
ScrollList& ScrollList::SetListAreaOffsetY(int y) { return look_.offsetY = y, *this; }
ScrollList& ScrollList::SetTouchOptionFlag(int flag) { return look_.touchFlag = flag, *this; }
ScrollList& ScrollList::AddTouchOptionFlag(int flag) { return look_.touchFlag |= flag, *this; }

void ScrollList::UpdateListAreaHeight(int height) {
    SetListAreaHeightMax(height);
    // One row more than fits makes the rows higher than the maximum, which then cuts the area to
    // the wanted height. For 100 and cells of 24 these are 5 rows.
    SetHeight(height / std::max(grid_.cellH, 1) + 1);  // the last row may be cut off
}

int ScrollList::GetWidth() const {
    return Sideways() ? (GetAreaWidth() + grid_.gapX) / GetElementWidth() : grid_.columns;
}
int ScrollList::GetHeight() const {
    return Sideways() ? grid_.rows : (GetAreaHeight() + grid_.gapY) / GetElementHeight();
}
int ScrollList::GetLineElementsNum(int line) const {
    return std::clamp(GetMaxNumElement() - line * PerLine(), 0, PerLine());
}
int ScrollList::GetCurrentColumnElementsNum() const {
    int inLine = GetCursorIndex() % PerLine();
    // Counts the lines that have an element at the cursor's place. With 10 elements, 4 per line,
    // place 1 occurs 3 times (1, 5, 9), but place 2 twice (2, 6).
    return (GetMaxNumElement() - inLine + PerLine() - 1) / PerLine();
}

// ---- Elements and selection

void ScrollList::Show(int count) {
    count_ = count;
    chosen_.reset();
    scroll_ = 0;
    speed_ = decimal_ = 0;
}

// Unlike Show, this keeps the position and the choice as far as they still exist.
void ScrollList::SetCount(int count) {
    count_ = count;
    if (chosen_ && *chosen_ >= count_) chosen_.reset();
    Clamp();
}

void ScrollList::SetElementsMaxNum(int count) {
    maxCount_ = count;
    Clamp();
}

// Expects an index that exists, and scrolls no further than needed to show it.
void ScrollList::Choose(int index) {
    chosen_ = index;
    ShowLine(index / PerLine());
}

void ScrollList::Scroll(int lines) {
    scroll_ -= lines * Step();
    Clamp();
}

int ScrollList::AutoScrollUpdate(float speed) {
    // Sets the speed anew, so the list keeps moving while this is called in each frame, and slows
    // down afterwards.
    speed_ = speed;
    return Update(false);
}

int ScrollList::ScrollUnit() {
    Scroll(1);
    return Update();
}

void ScrollList::ResetScroll() {
    // Show also drops the choice and stops a glide, not just the scrolling.
    Show(count_);
    Update(false);
}

// Returns the key that moved the choice, or 0. Such a key ends a glide.
int ScrollList::Update(bool keys) {
    frame_++;
    int moved = keys && count_ > 0 ? MoveChoice() : 0;
    if (moved) {
        speed_ = 0;
    } else if (speed_ != 0) {
        // Whole pixels go to scroll_ and the rest waits for the next update. From a speed of 10
        // the list moves by 10, then by 8 of 8.33, and 0.33 is left.
        decimal_ += speed_;
        speed_ /= 1.2f;
        // Division alone would leave a tiny speed for a long time, and the list would count as
        // busy.
        if (std::abs(speed_) < 0.5f) speed_ = 0;
        int pixels = ToInt(decimal_);
        scroll_ -= pixels;
        decimal_ -= float(pixels);
    }
    Clamp();
    bool busy = speed_ != 0 || dragging_ || Canvas::GetInstance().CheckKeyState(KEY_UP | KEY_DOWN);
    // After the last movement the counter needs ten updates to get from -10 to 0, where the fading
    // of the bar begins.
    scrollBarFrame_ = busy ? -10 : std::min(scrollBarFrame_ + 1, 10);
    scrollBarAlpha_ = Graph::Easing(255, 128, 10, scrollBarFrame_, -80);
    return moved;
}

// Up and down change the line, and continue at the other end. Left and right change the element.
int ScrollList::MoveChoice() {
    const Canvas& canvas = Canvas::GetInstance();
    auto pressed = [&](int key) { return canvas.CheckKeyRepeat(key); };
    int lineStep = pressed(KEY_DOWN) ? 1 : pressed(KEY_UP) ? -1 : 0;
    int step = pressed(KEY_RIGHT) ? 1 : pressed(KEY_LEFT) ? -1 : 0;
    if (!Sideways() && PerLine() == 1) step = 0;  // the screen may use these keys to turn pages
    if (lineStep == 0 && step == 0) return 0;
    if (!chosen_) {
        // The first key press just selects something in view and does not move on from it.
        Choose(std::min(FirstVisible(), count_ - 1));
    } else if (lineStep) {
        int lines = GetLinesNum(), line = (*chosen_ / PerLine() + lines + lineStep) % lines;
        // A short last line may lack this place. With 10 elements, 4 per line, down from 7 leads
        // to 11, which becomes 9.
        Choose(std::min(line * PerLine() + *chosen_ % PerLine(), count_ - 1));
    } else {
        Choose((*chosen_ + count_ + step) % count_);
    }
    return lineStep ? (lineStep > 0 ? KEY_DOWN : KEY_UP) : step > 0 ? KEY_RIGHT : KEY_LEFT;
}

void ScrollList::ShowLine(int line) {
    int top = -line * Step(), bottom = top + AreaLength() - Step();
    scroll_ = std::clamp(scroll_, std::min(top, bottom), std::max(top, bottom));
    Clamp();
}

void ScrollList::Clamp() {
    // Content of 116 in an area of 100 allows -16 to 0. Content that fits stays at 0.
    scroll_ = morvo::Clamp(scroll_, std::min(AreaLength() - ContentLength(), 0), 0);
}

// ---- Drawing

void ScrollList::BeginDraw(Graphics& g, int x, int y, int barOffset) const {
    int w = GetAreaWidth(), h = GetAreaHeight();
    if (look_.drawsBar && Sideways())
        AppData::DrawHorizontalScrollBar(g, x, y + h + look_.margin.bottom + barOffset, w, 6,
                                         ContentLength(), AreaLength(), -scroll_, scrollBarAlpha_,
                                         false);
    else if (look_.drawsBar)
        AppData::DrawScrollBar(g, x + w + look_.margin.right + barOffset, y, 6, h, ContentLength(),
                               AreaLength(), -scroll_, scrollBarAlpha_, false);

    // Both regions below have the same id and value, so OnTouch recognises a drag in either of
    // them.
    TouchOption drag = TouchOption::Drag(1, 1);
    if (GameView::GetInstance().CheckFirstTouch(ID_CAMERA, valueType_))  // it can leave the list
        GameView::AddTouch(g, ID_CAMERA, -1000, -1000, 2000, 2000, valueType_,
                           drag.Flag(TouchOption::FLAG_CANCEL_SCREEN_LIMIT));
    else
        GameView::AddTouch(g, ID_CAMERA, x, y, w, h, valueType_,
                           drag.Flag(TouchOption::FLAG_THROUGH));
    constexpr int kFrame = 1;  // of the chosen element, see EndElement
    // The offsets shift the clip alone; the touch region and the scroll bar stay in place. EndDraw
    // must follow to remove the clip.
    g.ClipRect(x + look_.offsetX - kFrame, y + look_.offsetY - kFrame, w + 2 * kFrame,
               h + 2 * kFrame, true);
    GameView::BeginList(g, x, y, w, h);
}

void ScrollList::EndElement(Graphics& g, int index, int x, int y, int listX, int listY) {
    // opens, buttonsW and addTouchEnabled hold for one element. Reading them here restores their
    // defaults for the next one.
    bool wantsTap = std::exchange(opens, true) && grid_.asksTwice;
    int fingerX = x + grid_.cellW - std::exchange(buttonsW, 0) - 16;
    if (chosen_ == index) {
        DrawChosenFrame(g, {x, y, grid_.cellW, grid_.cellH}, frame_);
        // Another tap is needed. The finger comes and goes, so that what it covers can be read.
        if (wantsTap && frame_ / 24 % 2 == 0)
            DrawSprite(g, Sprites(), RESCOM_SEB_FINGER_R, fingerX, y + grid_.cellH / 2 - 8,
                       {.frame = frame_ / 8 % 2});
    }
    // The exchange must stand first. Otherwise && would skip it during a drag, and the setting
    // would pass to the next element.
    bool touchable = std::exchange(addTouchEnabled, true) && elementsTouchable_;
    // Parts outside of the list cannot be touched, except a small border.
    constexpr int kRim = 2;
    int left = std::max(x, listX - kRim), top = std::max(y, listY - kRim);
    int right = std::min(x + grid_.cellW, listX + GetAreaWidth() + kRim);
    int bottom = std::min(y + grid_.cellH, listY + GetAreaHeight() + kRim);
    // An element fully outside has no width or height left here and gets no region. The value
    // holds the list's type and the index, which OnTouch separates again.
    if (touchable && left < right && top < bottom)
        GameView::AddTouch(g, ID_LIST, left, top, right - left, bottom - top, valueType_ | index,
                           TouchOption::Create(look_.touchFlag).Margin(0, 0, 0, 0));
}

void ScrollList::EndDraw(Graphics& g) const {
    GameView::EndList();
    g.PopClip();
}

// ---- Touches

bool ScrollList::IsTouchDragCamera() const { return !dragging_ && std::abs(speed_) > 0.1f; }

int ScrollList::GetTouchElementIndex(int listLeft, int listTop, int tx, int ty) const {
    int x = tx - listLeft, y = ty - listTop;
    // Tested before the scroll position is taken into account, because this is about the visible
    // area.
    if (x < 0 || y < 0 || x >= GetAreaWidth() || y >= GetAreaHeight()) return -1;
    (Sideways() ? x : y) -= scroll_;
    // With a step of 24 and scroll_ at -48, a touch at y = 10 becomes 58, which is row 2. The
    // remainder of 10 tells below whether it hit the cell or the gap.
    int column = x / GetElementWidth(), row = y / GetElementHeight();
    if (x % GetElementWidth() >= grid_.cellW || y % GetElementHeight() >= grid_.cellH) return -1;
    int index = Sideways() ? column * PerLine() + row : row * PerLine() + column;
    return index < count_ ? index : -1;
}

ScrollList::Touch ScrollList::OnTouch(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    if (region.id == ID_CAMERA && region.value == valueType_) {
        OnDrag(e);
        return Touch::Taken;
    }
    // The type in the value tells apart several lists on one screen.
    if (region.id != ID_LIST || TouchValueTypeOf(region.value) != valueType_)
        return Touch::Elsewhere;
    if (e.type == TouchEvent::TYPE_DOWN || e.type == TouchEvent::TYPE_ENTER)
        touching_ = TouchNumberOf(region.value);
    if (e.type == TouchEvent::TYPE_PINCH) OnWheel(e);
    if (e.type != TouchEvent::TYPE_CLICK) return Touch::Taken;
    int index = TouchNumberOf(region.value);
    if (index >= GetMaxNumElement()) return Touch::Taken;  // it was removed after the last drawing
    // exchange selects the element and gives the former choice. With asksTwice, a tap opens the
    // element if it was already chosen; a tap on another one just moves the choice.
    bool again = std::exchange(chosen_, index) == index;
    return grid_.asksTwice && !again ? Touch::Taken : Touch::Opened;
}

void ScrollList::OnDrag(const TouchEvent& e) {
    constexpr int kSlack = 3;  // smaller movements still count as a tap
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            dragging_ = wasTouched_ = true;
            // A touch stops a gliding list at once.
            speed_ = decimal_ = 0;
            lastStep_ = dragDistance_ = 0;
            break;
        case TouchEvent::TYPE_GRID_DRAG:
            if (!dragging_) break;
            lastStep_ = Sideways() ? e.dx : e.dy;
            restingFor_ = 0;
            scroll_ += lastStep_;
            dragDistance_ += lastStep_;
            Clamp();
            // The distance has a sign, so moving back reduces it, but the elements stay
            // untouchable until the finger is lifted. EndElement then adds no regions for them.
            if (std::abs(dragDistance_) > kSlack) elementsTouchable_ = false;
            break;
        case TouchEvent::TYPE_ON:
            restingFor_++;
            break;
        case TouchEvent::TYPE_UP:
        case TouchEvent::TYPE_LOST:
        case TouchEvent::TYPE_CANCEL:
            // A finger that rested before it was lifted gives no glide. The sign changes because
            // Update subtracts the speed: a last step of -12 gives 12, and the list continues in
            // the same direction.
            if (dragging_ && restingFor_ < 3) speed_ = float(-lastStep_);
            dragging_ = false;
            elementsTouchable_ = true;
            break;
        case TouchEvent::TYPE_PINCH:
            OnWheel(e);
            break;
        default:
            break;
    }
}

// A mouse wheel over a list arrives as a pinch.
void ScrollList::OnWheel(const TouchEvent& e) {
    // Without this, a glide would continue against the wheel.
    speed_ = 0;
    scroll_ += 2 * e.pinch;
    Clamp();
}

}  // namespace game
