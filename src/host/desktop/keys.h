/*
 * Translates SDL key codes into the game's own keys. KeyOf computes the digits from their position
 * in a run and searches kDesktopKeys for the rest.
 */
#pragma once

#include <SDL_keycode.h>

#include "host/input.h"

namespace morvo {

// The digits and keypad 1 to 9 are missing because KeyOf handles them. Keypad 0 needs an entry,
// since SDL places it after keypad 9.
inline constexpr std::pair<SDL_KeyCode, Key> kDesktopKeys[] = {
    {SDLK_KP_0, Key::Keypad0},
    {SDLK_ASTERISK, Key::Asterisk},
    {SDLK_HASH, Key::Hash},
    {SDLK_KP_MULTIPLY, Key::KeypadMultiply},
    {SDLK_KP_DIVIDE, Key::KeypadDivide},
    {SDLK_KP_ENTER, Key::KeypadEnter},
    {SDLK_UP, Key::Up},
    {SDLK_RIGHT, Key::Right},
    {SDLK_DOWN, Key::Down},
    {SDLK_LEFT, Key::Left},
    {SDLK_HOME, Key::Home},
    {SDLK_END, Key::End},
    {SDLK_PAGEUP, Key::PageUp},
    {SDLK_PAGEDOWN, Key::PageDown},
    {SDLK_a, Key::A},
    {SDLK_c, Key::C},
    {SDLK_d, Key::D},
    {SDLK_m, Key::M},
    {SDLK_q, Key::Q},
    {SDLK_s, Key::S},
    {SDLK_v, Key::V},
    {SDLK_w, Key::W},
    {SDLK_x, Key::X},
    {SDLK_z, Key::Z},
    {SDLK_SPACE, Key::Space},
    {SDLK_RETURN, Key::Return},
    {SDLK_ESCAPE, Key::Escape},
    {SDLK_BACKSPACE, Key::Backspace},
    {SDLK_DELETE, Key::Delete},
    {SDLK_TAB, Key::Tab},
    {SDLK_F11, Key::F11},
    {SDLK_F12, Key::F12},
    {SDLK_LSHIFT, Key::LeftShift},
    {SDLK_RSHIFT, Key::RightShift},
    {SDLK_LCTRL, Key::LeftControl},
    {SDLK_RCTRL, Key::RightControl},
    {SDLK_LGUI, Key::LeftWindows},
};

inline Key KeyOf(SDL_Keycode code) {
    // SDLK_7 gives Digit0 + 7. This needs the digits in Key to be consecutive and ascending, and
    // likewise Keypad1 to Keypad9.
    if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Key(int(Key::Keypad1) + code - SDLK_KP_1);
    for (auto [desktop, key] : kDesktopKeys)
        if (desktop == code) return key;
    // Codes without an entry, such as SDLK_b, end here.
    return Key::None;
}

}  // namespace morvo
