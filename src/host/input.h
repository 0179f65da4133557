#pragma once

#include <cstdint>

namespace morvo {

// Fingers, mouse and keys as they stand at the start of a frame. Positions are pixels of the
// screen from its top left corner.

struct Touch {
    enum class Phase : uint8_t { Began, Moved, Stationary, Ended, Cancelled };

    int finger = 0;  // the lowest number that is free when it touches
    float x = 0, y = 0;
    float dx = 0, dy = 0;  // since the last frame
    float dt = 0;          // seconds the movement took
    Phase phase = Phase::Began;
};

struct Mouse {
    float x = 0, y = 0;
    bool left = false, right = false;
    float wheel = 0;  // steps since the last frame, away from the player is positive
};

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
    A,
    D,
    M,
    S,
    W,
    Z,
    Space,
    Return,
    Escape,
    Home,
    Backspace,
    F11,
    F12,
    LeftShift,
    RightShift,
    LeftControl,
    RightControl,
    LeftWindows,
    Count
};

}  // namespace morvo
