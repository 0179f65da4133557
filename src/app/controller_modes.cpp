/*
 * Keeps the current mode of a controller with its stick, button marks and cursor. The setters
 * store what the host reports, and the getters answer according to the mode or the dead zone. New
 * cursor positions go through SetScreenCursor, which limits them to the canvas, and
 * DrawScreenCursor moves the animation on by one step per call.
 */
#include "app/controller_modes.h"

#include <algorithm>

#include "app/canvas.h"
#include "app/rodazivo.h"

namespace morvo {

namespace {
constexpr int kMarkLife = 4, kJumpFrames = 12, kAnimationFrames = 192;
}

void ControllerModes::ChangeControllerType() {
    type_ = IsJoystick() ? CONTROLLER_TYPE_SCREENCURSOR : CONTROLLER_TYPE_JOYSTICK;
    // A stick held during the change must not be reported in the new mode.
    stick_ = {};
}

void ControllerModes::InitJoystick() {
    deadZone_ = 0.1f;
    stick_ = {};
    buttons_.clear();
}

std::optional<ControllerModes::Stick> ControllerModes::GetJoystickPointer() const {
    // The limit itself counts as movement: with 0.1 a strength of 0.1 is reported and 0.09 is not.
    return stick_.strength >= deadZone_ ? std::optional(stick_) : std::nullopt;
}

Key ControllerModes::GetJoystick2Keycode(int index) {
    return index == JOYSTICK_INDEX_ZL   ? Key::Keypad0
           : index == JOYSTICK_INDEX_ZR ? Key::Keypad4
                                        : Key::None;
}

void ControllerModes::SetJoystickButtonDraw(int button, int x, int y, int registerID) {
    // Button and registerID together identify a mark. A known mark is shown at its new place but
    // keeps its life.
    auto mark = std::ranges::find_if(buttons_, [&](const ButtonDraw& b) {
        return b.button == button && b.registerID == registerID;
    });
    if (mark == buttons_.end())
        buttons_.push_back({button, registerID, true, x, y, kMarkLife});
    else
        mark->disp = true, mark->x = x, mark->y = y;
}
void ControllerModes::ResetJoystickButtonDraw() {
    for (ButtonDraw& mark : buttons_) mark.disp = false;
}
void ControllerModes::RaiseJoystickButtonDraw() {
    for (ButtonDraw& mark : buttons_) mark.life = kMarkLife;
}

void ControllerModes::InitScreenCursor() {
    pointer_ = cursor_ = {};
    resumptionFrame_ = drawFrame_ = 0;
}
void ControllerModes::SetScreenPointer(float x, float y) {
    pointer_ = {x, y};
    SetScreenCursor(x, y);
}
void ControllerModes::SetScreenCursor(float x, float y) {
    const Canvas& canvas = Canvas::GetInstance();
    auto inside = [](float at, int size) {
        // With a width of 240, x stays between 8 and 232. The lower limit is applied last, so it
        // wins on a canvas narrower than 16.
        return std::max(std::min(at, float(size - SIDE_LIMIT)), float(SIDE_LIMIT));
    };
    cursor_ = {inside(x, canvas.GetWidth()), inside(y, canvas.GetHeight())};
}
void ControllerModes::JumpScreenCursor(float x, float y) {
    SetScreenCursor(x, y);
    resumptionFrame_ = kJumpFrames;
}
std::optional<ControllerModes::Place> ControllerModes::GetScreenCursor() const {
    return IsJoystick() ? std::nullopt : std::optional(cursor_);
}

void ControllerModes::DrawScreenCursor(Graphics& g) {
    if (IsJoystick()) return;
    // Each picture lasts four frames, so 192 frames give the numbers 0 to 47.
    Rodazivo::DrawCursor(g, cursor_[0], cursor_[1], drawFrame_ / kMarkLife);
    drawFrame_ = (drawFrame_ + 1) % kAnimationFrames;
}

}  // namespace morvo
