/*
 * Turns queued events into the state of fingers, mouse and keys that holds for one frame. Add only
 * queues; NextFrame ages the old state and then applies events in order until one must wait. That
 * event and all behind it stay queued for a later frame, so a quick press and release are seen in
 * two different frames. Clear drops the queue and lets go of everything.
 */
#include "host/input.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/string_util.h"

namespace morvo {

// In the order of Key, which starts with None.
constexpr std::string_view kKeyNames =
    "- Keypad0 Keypad1 Keypad2 Keypad3 Keypad4 Keypad5 Keypad6 Keypad7 Keypad8 Keypad9 "
    "0 1 2 3 4 5 6 7 8 9 Asterisk Hash KeypadMultiply KeypadDivide KeypadEnter "
    "Up Right Down Left Home End PageUp PageDown A C D M Q S V W X Z "
    "Space Return Escape Backspace Delete Tab F11 F12 "
    "LeftShift RightShift LeftControl RightControl LeftWindows";
// This catches a missing or extra name, but not two names in the wrong order.
static_assert(std::ranges::count(kKeyNames, ' ') + 1 == int(Key::Count));

Key FindKey(const std::string& name) {
    // The index of a name is the value of its key: "Keypad0" is at 1. A negative index, for an
    // unknown name, becomes None.
    return Key(std::max(IndexOf(StringUtil::Split(kKeyNames, " "), name), int(Key::None)));
}

// Applies an event. False: it must wait for the next frame, because its finger was already pressed
// or released in this one.
bool InputState::Apply(const Event& event, float seconds) {
    auto touch =
        std::ranges::find_if(touches_, [&](const Touch& t) { return t.finger == event.finger; });
    // This relies on the three finger kinds standing first in Event::Kind. Other events carry
    // finger 0 by default, so a touch found for them means nothing.
    bool isFinger = event.kind <= Event::FingerUp;
    if (isFinger && touch != touches_.end()) {
        bool fresh = touch->phase == Touch::Phase::Began;
        bool ended = touch->phase == Touch::Phase::Ended;
        // A repeated FingerDown for a new touch need not wait; it is dropped below.
        if (ended || (fresh && event.kind != Event::FingerDown)) return false;
    }
    switch (event.kind) {
        case Event::FingerDown:
            if (touch == touches_.end())
                touches_.push_back({event.finger, event.x, event.y, 0, 0, 0, Touch::Phase::Began});
            break;
        case Event::FingerMove:
        case Event::FingerUp:
            // Moves of an unknown finger are ignored, for example after Clear has removed its
            // touch.
            if (touch == touches_.end()) break;
            // Movements add up within a frame: x from 10 to 14 and then to 20 gives dx 10.
            touch->dx += event.x - touch->x;
            touch->dy += event.y - touch->y;
            touch->dt = seconds;
            touch->x = event.x;
            touch->y = event.y;
            touch->phase =
                event.kind == Event::FingerUp ? Touch::Phase::Ended : Touch::Phase::Moved;
            break;
        case Event::MouseMove:
            mouse_.x = event.x;
            mouse_.y = event.y;
            break;
        case Event::MouseDown:
        case Event::MouseUp: {
            mouse_.x = event.x;
            mouse_.y = event.y;
            bool& button = event.button == 1 ? mouse_.left : mouse_.right;
            button = event.kind == Event::MouseDown;
            break;
        }
        case Event::Wheel:
            mouse_.wheel += event.y;
            break;
        case Event::KeyDown:
        case Event::KeyUp:
            held_[size_t(event.key)] = event.kind == Event::KeyDown;
            // Keys return early, so that they do not count for Changed.
            return true;
        default:
            return true;
    }
    changed_ = true;
    return true;
}

void InputState::NextFrame(float seconds) {
    changed_ = false;
    mouse_.wheel = 0;
    // Ended and cancelled touches have been visible for one frame. They must go before new events
    // are applied, or a new press of the same finger would have to wait.
    std::erase_if(touches_, [](const Touch& touch) { return touch.phase >= Touch::Phase::Ended; });
    for (Touch& touch : touches_) {
        touch.phase = Touch::Phase::Stationary;
        touch.dx = touch.dy = 0;
    }
    // A button or key that was pressed in this frame is released in the next one at the earliest.
    bool pressed[size_t(Key::Count)] = {}, clicked[4] = {};
    while (!waiting_.empty()) {
        const Event& event = waiting_.front();
        // Keeps the index inside `clicked` for any button number.
        auto button = size_t(std::clamp(event.button, 0, 3));
        if (event.kind == Event::KeyUp && pressed[size_t(event.key)]) break;
        if (event.kind == Event::MouseUp && clicked[button]) break;
        if (!Apply(event, seconds)) break;
        if (event.kind == Event::KeyDown) pressed[size_t(event.key)] = true;
        if (event.kind == Event::MouseDown) clicked[button] = true;
        // `event` refers to the front of the queue, so it is removed only after its last use.
        waiting_.pop_front();
    }
}

void InputState::Clear() {
    waiting_.clear();
    // The touches stay in the list as cancelled until the next NextFrame, so that readers can
    // notice it.
    for (Touch& touch : touches_) touch.phase = Touch::Phase::Cancelled;
    mouse_.left = mouse_.right = false;
    std::fill(std::begin(held_), std::end(held_), false);
}

}  // namespace morvo
