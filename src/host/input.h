#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <vector>

namespace morvo {

// Positions are screen pixels from the upper left corner.

enum class Key : uint8_t {
    None,
    Keypad0,
    Keypad1,
    Keypad2,
    Keypad3,
    Keypad4,
    Keypad5,
    Keypad6,
    Keypad7,
    Keypad8,
    Keypad9,
    Digit0,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    Asterisk,
    Hash,
    KeypadMultiply,
    KeypadDivide,
    KeypadEnter,
    Up,
    Right,
    Down,
    Left,
    Home,
    End,
    PageUp,
    PageDown,
    A,
    C,
    D,
    M,
    Q,
    S,
    V,
    W,
    X,
    Z,
    Space,
    Return,
    Escape,
    Backspace,
    Delete,
    Tab,
    F11,
    F12,
    LeftShift,
    RightShift,
    LeftControl,
    RightControl,
    LeftWindows,
    Count
};
Key FindKey(const std::string& name);  // "Return"; None: unknown

// Actions of the player, in their order.
struct Event {
    enum Kind : uint8_t {
        FingerDown,
        FingerMove,
        FingerUp,  // finger, x, y
        MouseMove,
        MouseDown,
        MouseUp,  // button 1 left, 3 right; x, y
        Wheel,    // y: steps; positive means away from the player
        KeyDown,
        KeyUp,  // KeyDown is repeated while a key is held
        Text,
        Composition,  // unfinished text of an input method
        Resized,
        FocusGained,
        FocusLost,
        Minimized,
        Restored,
        Close,
    };
    Kind kind;
    float x = 0, y = 0;
    int finger = 0, button = 0;
    Key key = Key::None;
    bool shift = false, control = false;
    std::string text = {};
};

struct Touch {
    enum class Phase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

    int finger = 0;
    float x = 0, y = 0;
    float dx = 0, dy = 0;  // since the last frame
    float dt = 0;          // seconds of the movement
    Phase phase = Phase::Began;
};

struct Mouse {
    float x = 0, y = 0;
    bool left = false, right = false;
    float wheel = 0;  // steps since the last frame
};

// Fingers, mouse and keys during a frame. Short actions are not lost: something that was pressed
// and released between two frames counts as pressed for one frame.
class InputState {
  public:
    void Add(const Event& event) { waiting_.push_back(event); }
    void NextFrame(float seconds);
    void Clear();  // releases everything

    const std::vector<Touch>& Touches() const { return touches_; }
    const Mouse& GetMouse() const { return mouse_; }
    bool IsHeld(Key key) const { return held_[size_t(key)]; }
    bool Changed() const { return changed_; }  // a finger or the mouse was used

  private:
    bool Apply(const Event& event, float seconds);

    std::deque<Event> waiting_;
    std::vector<Touch> touches_;
    Mouse mouse_;
    bool held_[size_t(Key::Count)] = {};
    bool changed_ = false;
};

}  // namespace morvo
