#pragma once
#include <string>

#include "game/common/my_form_base.h"

namespace game {

// Asks for one line of text and keeps it until the form that opened it has read it.
//
//     auto ask = KeyboardForm::MakeKeyboardForm(0, "名前", name_, 14);
//     Push(ask, [this, form = ask.get()](int) { name_ = form->resultText_; });
class KeyboardForm final : public MyFormBase {
  public:
    static constexpr int FORMID_KEYBOARD = 910;
    static Ref<KeyboardForm> MakeKeyboardForm(int inputID, std::string title, std::string text,
                                              int maxLength);

    KeyboardForm() : MyFormBase(FORMID_KEYBOARD) {}
    bool Init() override;
    std::string TypeName() const override { return "KeyboardForm"; }

    int inputID_ = -1;  // tells several questions of one form apart
    std::string title_, text_;
    int maxLength_ = 0;
    std::string resultText_;  // as it was, if the player backed out
    bool isChange_ = false;
};

}  // namespace game
