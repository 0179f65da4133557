#pragma once
#include <string>

#include "game/common/my_form_base.h"

namespace game {

// Asks for one line of text. The form that opened it reads the result.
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

    int inputID_ = -1;  // for forms that ask several questions
    std::string title_, text_;
    int maxLength_ = 0;
    std::string resultText_;  // the old text, if the player cancelled
    bool isChange_ = false;
};

}  // namespace game
