/*
 * Collects key events as they come and turns them, at each DecideKeyState, into a state that the
 * queries read until the next one. Press and Release keep the held keys, while a separate event
 * bit makes even a tap shorter than one update visible once. Repeats and double presses are read
 * from a ring of the last states.
 */
#include "app/keypad.h"

#include <utility>

namespace morvo {

void Keypad::DecideKeyState() {
    int now = keyStateWork_ | std::exchange(keyEventState_, 0);
    keyPulse_ = now & ~keyState_ & ~std::exchange(keyPulseInvalid_, 0);
    keyState_ = now;
    keyStateWork_ &= ~(KEY_SOFT1 | KEY_SOFT2);  // these two cannot be held
    keyBack_ = std::exchange(keyBackWork_, false);
    keyBuffer_[keyBufIndex_] = now;
    keyBufIndex_ = (keyBufIndex_ + 1) % KEYBUFFER_SIZE;
}

void Keypad::ClearKeyBuffer() {
    keyBuffer_.fill(0);
    keyBufIndex_ = keyEventState_ = keyState_ = keyPulse_ = keyStateWork_ = 0;
}

bool Keypad::GetKeyPulse(int key) {
    if (key == KEY_BACK) return std::exchange(keyBack_, false);
    return keyPulse_ & key;
}

bool Keypad::CheckKeyPulse(int key) {
    bool pressed = GetKeyPulse(key);
    // KEY_BACK contains the bit of KEY_0, so it must not serve as a mask here.
    if (key != KEY_BACK) keyPulse_ &= ~key;
    return pressed;
}

int Keypad::Before(int updates) const {
    return keyBuffer_[(keyBufIndex_ - updates % KEYBUFFER_SIZE + KEYBUFFER_SIZE) % KEYBUFFER_SIZE];
}

// With interval 3 this is true in the first update of a press and from the fourth on.
bool Keypad::CheckKeyRepeat(int key, int interval) const {
    if (!(Before(1) & key)) return false;
    if (!(Before(2) & key)) return true;
    for (int i = 1; i < interval; i++)
        if (int state = Before(2 + i); state & ~key || !(state & key)) return false;
    return true;
}

bool Keypad::CheckKeyDouble(int key, int interval) const {
    if (!(Before(1) & key) || Before(2) & key) return false;
    for (int i = 3; i <= interval + 2; i++)
        if (int state = Before(i)) return !(state & ~key);
    return false;
}

void Keypad::Press(int key, bool pulse) {
    keyEventState_ |= key;
    keyStateWork_ |= key;
    if (pulse)
        keyPulseInvalid_ &= ~key;
    else
        keyPulseInvalid_ |= key;
}

}  // namespace morvo
