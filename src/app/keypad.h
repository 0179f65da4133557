#pragma once

#include <array>
#include <cstdint>

#include "host/input.h"

namespace morvo {

// The keys for screens, one bit each. The keyboard, the pads on the screen and the back key of a
// phone press these.
enum Keys : int32_t {
    KEY_0 = 1,
    KEY_1 = 1 << 1,
    KEY_2 = 1 << 2,
    KEY_3 = 1 << 3,
    KEY_4 = 1 << 4,
    KEY_5 = 1 << 5,
    KEY_6 = 1 << 6,
    KEY_7 = 1 << 7,
    KEY_8 = 1 << 8,
    KEY_9 = 1 << 9,
    KEY_ASTERISK = 1 << 10,
    KEY_POUND = 1 << 11,
    KEY_LEFT = 1 << 16,
    KEY_UP = 1 << 17,
    KEY_RIGHT = 1 << 18,
    KEY_DOWN = 1 << 19,
    KEY_SELECT = 1 << 20,
    KEY_SOFT1 = 1 << 21,
    KEY_SOFT2 = 1 << 22,
    KEY_SOFT3 = 1 << 23,
    KEY_SOFT4 = 1 << 24,
    KEY_USER1 = 1 << 25,
    KEY_USER2 = 1 << 26,
    KEY_USER3 = 1 << 27,
    KEY_USER4 = 1 << 28,
    KEY_USER5 = 1 << 29,
    KEY_USER6 = 1 << 30,
    KEY_B_BACK = INT32_MIN,
    KEY_USER7 = KEY_B_BACK,
    KEY_BACK = 0x8001,  // not a bit: asks whether a back or menu key was pressed
};

// The numbers of these bits, for touch areas.
enum KeyId {
    KEYID_0,
    KEYID_1,
    KEYID_2,
    KEYID_3,
    KEYID_4,
    KEYID_5,
    KEYID_6,
    KEYID_7,
    KEYID_8,
    KEYID_9,
    KEYID_ASTERISK,
    KEYID_POUND,
    KEYID_LEFT = 16,
    KEYID_UP,
    KEYID_RIGHT,
    KEYID_DOWN,
    KEYID_SELECT,
    KEYID_SOFT1,
    KEYID_SOFT2,
    KEYID_SOFT3,
    KEYID_SOFT4,
    KEYID_USER1,
    KEYID_USER2,
    KEYID_USER3,
    KEYID_USER4,
    KEYID_USER5,
    KEYID_USER6,
    KEYID_B_BACK,
    KEYID_USER7 = KEYID_B_BACK,
};

// A real key of the keyboard, for surfaces that need more than the keys above.
class KeyEvent {
  public:
    enum Action { ACTION_DOWN, ACTION_UP };

    static constexpr Key KEYCODE_HOME = Key::Home, KEYCODE_BACK = Key::Escape,
                         KEYCODE_FOCUS = Key::LeftWindows;

    KeyEvent(int action, Key keyCode) : action_(action), keyCode_(keyCode) {}
    int GetAction() const { return action_; }
    Key GetKeyCode() const { return keyCode_; }
    int GetRepeatCount() const { return 0; }  // a held key sends only one event

  private:
    int action_;
    Key keyCode_;
};

// The pressed keys. They are determined once per update and do not change during the update.
class Keypad {
  public:
    void DecideKeyState();
    void ClearKeyBuffer();

    int GetKeyState() const { return keyState_; }
    int GetKeypadState() const { return keyStateWork_; }  // held now; used in the next update
    bool CheckKeyState(int key) const { return keyState_ & key; }
    bool CheckKeyPulse(int key);                       // newly pressed; a second call returns false
    bool GetKeyPulse(int key);                         // … every call returns true
    bool CheckKeyRepeat(int key, int interval) const;  // pressed, or held for this many updates
    bool CheckKeyDouble(int key, int interval) const;  // pressed twice within that time

    void Press(int key, bool pulse);
    void Release(int key) { keyStateWork_ &= ~key; }
    void Click(int key) { keyEventState_ |= key; }      // for one update
    void ClickImmediate(int key) { keyPulse_ |= key; }  // in the current update
    void PressBack() { keyBackWork_ = true; }
    void Merge(const Keypad& inner) { keyPulse_ |= inner.keyPulse_ & ~inner.keyPulseInvalid_; }

  private:
    static constexpr int KEYBUFFER_SIZE = 60;
    int Before(int updates) const;

    std::array<int, KEYBUFFER_SIZE> keyBuffer_{};  // the last updates
    int keyBufIndex_ = 0;
    int keyStateWork_ = 0, keyState_ = 0, keyPulse_ = 0, keyPulseInvalid_ = 0, keyEventState_ = 0;
    bool keyBack_ = false, keyBackWork_ = false;
};

}  // namespace morvo
