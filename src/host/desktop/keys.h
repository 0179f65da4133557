#pragma once

#include <SDL_keycode.h>

#include "host/input.h"

namespace morvo {

inline Key KeyOf(SDL_Keycode code) {
    if (code >= SDLK_0 && code <= SDLK_9) return Key(int(Key::Digit0) + code - SDLK_0);
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Key(int(Key::Keypad1) + code - SDLK_KP_1);
    switch (code) {
        case SDLK_KP_0:
            return Key::Keypad0;
        case SDLK_ASTERISK:
            return Key::Asterisk;
        case SDLK_HASH:
            return Key::Hash;
        case SDLK_KP_MULTIPLY:
            return Key::KeypadMultiply;
        case SDLK_KP_DIVIDE:
            return Key::KeypadDivide;
        case SDLK_KP_ENTER:
            return Key::KeypadEnter;
        case SDLK_UP:
            return Key::Up;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_a:
            return Key::A;
        case SDLK_c:
            return Key::C;
        case SDLK_d:
            return Key::D;
        case SDLK_m:
            return Key::M;
        case SDLK_q:
            return Key::Q;
        case SDLK_s:
            return Key::S;
        case SDLK_v:
            return Key::V;
        case SDLK_w:
            return Key::W;
        case SDLK_x:
            return Key::X;
        case SDLK_z:
            return Key::Z;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_RETURN:
            return Key::Return;
        case SDLK_ESCAPE:
            return Key::Escape;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_F11:
            return Key::F11;
        case SDLK_F12:
            return Key::F12;
        case SDLK_LSHIFT:
            return Key::LeftShift;
        case SDLK_RSHIFT:
            return Key::RightShift;
        case SDLK_LCTRL:
            return Key::LeftControl;
        case SDLK_RCTRL:
            return Key::RightControl;
        case SDLK_LGUI:
            return Key::LeftWindows;
        default:
            return Key::None;
    }
}

}  // namespace morvo
