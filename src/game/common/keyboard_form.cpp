/*
 * Opens an input panel for one question and pops itself when the panel answers. The results are
 * stored before Pop, because the form that asked reads them in its callback.
 */
#include "game/common/keyboard_form.h"

#include "app/main_panel.h"
#include "game/common/soft_labels.h"
#include "language/language.h"

namespace game {

Ref<KeyboardForm> KeyboardForm::MakeKeyboardForm(int inputID, std::string title, std::string text,
                                                 int maxLength) {
    auto form = std::make_shared<KeyboardForm>();
    form->inputID_ = inputID;
    form->title_ = std::move(title);
    form->text_ = std::move(text);
    form->maxLength_ = maxLength;
    return form;
}

bool KeyboardForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    MainPanel::Create(Language::LT(title_), text_, maxLength_)
        ->Show([self = shared_from_this(), this](std::optional<std::string> text) {
            // Also true if the player confirms the old text unchanged.
            isChange_ = text.has_value();
            resultText_ = text.value_or(text_);
            Pop();
        });
    return true;
}

}  // namespace game
