#include "game/screens/widgets/marked_button.h"

#include "app/canvas.h"
#include "game/view/chosen_frame.h"

namespace game {

void MarkedButton::Update(int buttons) {
    frame_++;
    const Canvas& canvas = Canvas::GetInstance();
    int step = int(canvas.CheckKeyRepeat(KEY_DOWN)) - int(canvas.CheckKeyRepeat(KEY_UP));
    if (step != 0 && buttons > 0) marked_ = marked_ ? (*marked_ + step + buttons) % buttons : 0;
}

void MarkedButton::Draw(Graphics& g, int button, const Rect& area) const {
    if (marked_ == button) DrawChosenFrame(g, area, frame_);
}

}  // namespace game
