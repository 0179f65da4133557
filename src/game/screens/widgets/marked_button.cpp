/*
 * Moves a keyboard mark over buttons that the caller draws. Draw records which of them work, and
 * Update moves the mark and presses by that record.
 */
#include "game/screens/widgets/marked_button.h"

#include "app/canvas.h"
#include "game/view/chosen_frame.h"

namespace game {

void MarkedButton::Update() {
    frame_++;
    Canvas& canvas = Canvas::GetInstance();
    int buttons = int(works_.size());
    int step = int(canvas.CheckKeyRepeat(KEY_DOWN)) - int(canvas.CheckKeyRepeat(KEY_UP));
    // Without a mark, either key marks button 0. Adding the count keeps the sum from going
    // negative: up from 0 of 3 gives 2.
    if (step != 0 && buttons > 0) marked_ = marked_ ? (*marked_ + step + buttons) % buttons : 0;
    if (marked_ && *marked_ < buttons && works_[size_t(*marked_)] &&
        canvas.CheckKeyPulse(KEY_SELECT))
        Button(*marked_);
}

void MarkedButton::Draw(Graphics& g, int button, const Rect& area, bool works) {
    // Cuts the record at this button, so a new round from 0 forgets the buttons of the last one.
    works_.resize(size_t(button));  // the others follow
    works_.push_back(works);
    if (marked_ == button) DrawChosenFrame(g, area, frame_);
}

}  // namespace game
