#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <string>

#include "base/ref.h"

namespace morvo {

class SurfaceBase;
class UIComponent;
struct TouchEvent;

// A list of a few integers that allocates no memory, because touch areas are created in every
// frame.
class ShortList {
  public:
    ShortList() = default;
    ShortList(std::initializer_list<int> values) {
        for (int value : values) Add(value);
    }
    void Add(int value) {
        if (size_ == int(values_.size()))
            throw std::length_error("a touch region carries 12 values");
        values_[size_++] = value;
    }
    int operator[](size_t index) const {
        if (index >= size())
            throw std::out_of_range("a value that the touch region does not carry");
        return values_[index];
    }
    size_t size() const { return size_t(size_); }
    bool empty() const { return size_ == 0; }
    const int* begin() const { return values_.data(); }
    const int* end() const { return values_.data() + size_; }

  private:
    std::array<int, 12> values_{};
    int size_ = 0;
};

// The behaviour of a touch area. It is created in a chain of calls where the area is drawn:
//     TouchOption::Create().Arg({index}).Flag(TouchOption::FLAG_MAX_PRIORITY)
struct TouchOption {
    enum Flags {
        FLAG_THROUGH = 1,  // areas below get the touch, too
        FLAG_MIN_PRIORITY = 2,
        FLAG_MAX_PRIORITY = 4,
        FLAG_TOP_PRIORITY = 8,
        FLAG_MARKER = 16,  // this and most of the next ones are only for the game's surfaces
        FLAG_CANCEL_SCREEN_LIMIT = 32,
        FLAG_CANCEL_COMPONENT = 64,
        FLAG_TOUCH_RECT = 128,
        FLAG_TOUCH_F_RECT = 256,
        FLAG_SCROLL_BAR_ADD_MARGIN = 512,
        FLAG_SAME_ID = 1024,  // ignores a finger that was pressed on another id
        FLAG_TOUCH_LIGHT = 2048,
    };
    struct Sides {
        int left = 0, right = 0, top = 0, bottom = 0;
    };
    using OnTouchEventDelegate = std::function<void(const TouchEvent&)>;

    int flag = 0, denyFlag = 0;
    float dragGridW = 0, dragGridH = 0;
    ShortList dragCell;  // x, y, width, height, columns, rows; for a thumb its start and length
    ShortList args;
    Sides margin;  // replaces the default margin of such areas
    bool hasMargin = false;
    int collisionBits = 0;
    ShortList extendValues, keys;
    OnTouchEventDelegate onTouchEvent;  // gets the events of the area instead of the form

    static TouchOption Create(ShortList args = {}, int flag = 0);
    static TouchOption Create(std::initializer_list<int> args, int flag = 0) {
        return Create(ShortList(args), flag);  // without this, Create({5}) would set the flags
    }
    static TouchOption Create(int flag);
    static TouchOption Drag(int gridX, int gridY, int flag = 0);
    static TouchOption Drag(int x, int y, int w, int h, int xcells, int ycells, int flag = 0);
    TouchOption& Arg(const ShortList& values) { return args = values, *this; }
    TouchOption& Flag(int bits) { return flag = bits, *this; }
    TouchOption& DenyFlag(int bits) { return denyFlag = bits, *this; }
    TouchOption& Margin(int left, int right, int top, int bottom) {
        return margin = {left, right, top, bottom}, hasMargin = true, *this;
    }
    TouchOption& Collision(int bits) { return collisionBits |= bits, *this; }
    TouchOption& ExtendValues(const ShortList& values) { return extendValues = values, *this; }
    TouchOption& Keys(const ShortList& codes) { return keys = codes, *this; }
    TouchOption& OnTouchEvent(OnTouchEventDelegate method) {
        return onTouchEvent = std::move(method), *this;
    }
    bool Check(int bits) const { return flag & ~denyFlag & bits; }
};

// An area of the screen that reacts to touches. It is registered again each time it is drawn.
struct TouchComponent {
    SurfaceBase* surface_ = nullptr;
    int id = -1;    // type of control
    int value = 0;  // number of the control
    int x = 0, y = 0, width = 0, height = 0;
    TouchOption option;
    int paintX = INT_MAX, paintY = INT_MAX, paintFrame = 0;  // position of its picture
    int hasCount = 0;  // above 0: it belongs to a picture and gets touches last
    std::weak_ptr<UIComponent> component = {};  // the component that was being drawn

    void SetPaint(int atX, int atY, int frame = 0) {
        paintX = atX, paintY = atY, paintFrame = frame;
    }
    bool Contains(int px, int py) const {
        return px >= x && px < x + width && py >= y && py < y + height;
    }
    int64_t GetKey() const { return GetKey(id, value); }
    static int64_t GetKey(int id, int value) {
        return int64_t(id) * (int64_t(1) << 32) + uint32_t(value);
    }
    static int GetId(int64_t key) { return int(key >> 32); }
    static int GetValue(int64_t key) { return int(uint32_t(key)); }
    bool Check(int bits) const { return option.Check(bits); }
    int GetPriority() const;  // the highest one gets a touch first
};

struct TouchEvent {
    enum Type {
        TYPE_DOWN,
        TYPE_UP,
        TYPE_ENTER,
        TYPE_LEAVE,
        TYPE_MOVE,
        TYPE_CLICK,
        TYPE_LOST,
        TYPE_DRAG,
        TYPE_GRID_DRAG,
        TYPE_CELL_DRAG,
        TYPE_CANCEL,
        TYPE_PINCH_START,
        TYPE_PINCH,
        TYPE_ON
    };
    using Points = std::array<std::array<int, 2>, 2>;

    int type = TYPE_DOWN;
    Ref<TouchComponent> component;  // the touched area
    int x = 0, y = 0;               // in game pixels of its surface
    int dx = 0, dy = 0;             // pixels, grid steps or cells since the start of the touch
    float speedX = 0, speedY = 0;
    int pinch = 0;                                // how much the distance of the fingers has grown
    Points pinchPointBegin_{}, pinchPointNow_{};  // on the screen

    // Whether the finger is on the area after an event of this type.
    static bool IsPositive(int type) {
        return type >= 0 && type <= TYPE_CELL_DRAG && 917 >> type & 1;
    }
    bool IsPositive() const { return IsPositive(type); }
    std::string ToString() const;
};

// Actions of the fingers or the mouse. Only the first finger touches things. The second one is only
// used for pinching.
struct MotionEvent {
    enum Action {
        ACTION_NONE = -1,
        ACTION_DOWN,
        ACTION_UP,
        ACTION_MOVE,
        ACTION_CANCEL,
        ACTION_OUTSIDE,
        ACTION_POINTER_DOWN,  // another finger; its number is stored above the lowest 8 bits
        ACTION_POINTER_UP,
        ACTION_POINTER_1_DOWN = ACTION_POINTER_DOWN,
        ACTION_POINTER_2_DOWN = ACTION_POINTER_DOWN | 1 << 8,
        ACTION_POINTER_3_DOWN = ACTION_POINTER_DOWN | 2 << 8,
        ACTION_POINTER_1_UP = ACTION_POINTER_UP,
        ACTION_POINTER_2_UP = ACTION_POINTER_UP | 1 << 8,
        ACTION_POINTER_3_UP = ACTION_POINTER_UP | 2 << 8,
    };
    struct Pointer {
        float x = 0, y = 0;  // in screen pixels
        float dx = 0, dy = 0, dt = 0;
    };
    int action = ACTION_NONE;
    std::array<Pointer, 2> pointers{};
    int pointerCount = 0;
    bool isMousePointer = false;

    bool IsEmpty() const { return action == ACTION_NONE; }
    int GetAction() const { return action; }
    int GetPointerCount() const { return pointerCount; }
    int GetPointerId(int index) const { return index; }  // the first finger is always 0
    bool IsMousePointer() const { return isMousePointer; }
    float GetX(int index = 0) const { return pointers.at(size_t(index)).x; }
    float GetY(int index = 0) const { return pointers.at(size_t(index)).y; }
    float GetDeltaX(int index = 0) const { return pointers.at(size_t(index)).dx; }
    float GetDeltaY(int index = 0) const { return pointers.at(size_t(index)).dy; }
    float GetDeltaTime(int index = 0) const { return pointers.at(size_t(index)).dt; }
};

// A value for a control, and whether it is the current one.
struct TouchValue {
    int Value = 0;
    bool Active = false;

    TouchValue() = default;
    TouchValue(int value) : Value(value), Active(true) {}
    TouchValue(bool active) : Active(active) {}
    operator int() const { return Value; }
    explicit operator bool() const { return Active; }
    std::string ToString() const { return std::to_string(Value); }
};

// Values of a form that its sliders and buttons read and change.
class TouchValueAccessor {
  public:
    virtual ~TouchValueAccessor() = default;
    virtual int GetTouchValue(int type, int index) = 0;
    virtual void SetTouchValue(int type, int value) = 0;
};

}  // namespace morvo
