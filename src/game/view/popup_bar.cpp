/*
 * Moves a bar through rising, waiting and sinking, one step per Update, which returns true once
 * the bar is down. `frame` counts since the start, `stateFrame` since the last change of state.
 */
#include "game/view/popup_bar.h"

#include "graphics/graph.h"

namespace game {

static constexpr int kSwing = 80;  // of the ease

void PopupBar::Popup() {
    y = Graph::Easing(bottom, bottom - kind.height, POPUP_LENGTH, stateFrame, kSwing);
    if (frame > POPUP_LENGTH) ChangeState(STATE_WAIT);
}

bool PopupBar::PopDown() {
    if (stateFrame >= POPDOWN_LENGTH) return true;
    y = Graph::Easing(bottom - kind.height, bottom, POPDOWN_LENGTH, stateFrame, kSwing);
    return false;
}

bool PopupBar::Update() {
    frame++;
    stateFrame++;
    switch (state) {
        case STATE_POPUP:
            Popup();
            break;
        case STATE_WAIT:
            y = bottom - kind.height;
            Wait();
            // Wait may change the state itself, hence the second check. With a duration of 100 the
            // bar starts to sink when `frame` reaches 109.
            if (state == STATE_WAIT && kind.duration != DURATION_INFINITE &&
                frame > kind.duration + POPUP_LENGTH)
                ChangeState(STATE_POPDOWN);
            break;
        case STATE_POPDOWN:
            return PopDown();
    }
    return false;
}

void PopupBar::Restart() {
    ChangeState(STATE_POPUP);
    frame = 0;
    y = bottom;
}

void PopupBar::Drop() {
    if (state == STATE_POPDOWN) return;
    frame = kind.duration + POPUP_LENGTH;
    ChangeState(STATE_POPDOWN);
}

}  // namespace game
