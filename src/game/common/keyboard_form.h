#pragma once
#include <string>

#include "game/common/my_form_base.h"

namespace game {

// Asks for one line of text and keeps it for whoever opened it.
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

    int inputID_ = -1;  // which text it is, for somebody who asks for several
    std::string title_, text_;
    int maxLength_ = 0;
    std::string resultText_;  // as it was, if the player backed out
    bool isChange_ = false;
};

}  // namespace game
