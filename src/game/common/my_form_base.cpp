/*
 * Gives the screens shared access to the canvas, form manager, view and pad, and lets them open
 * another form and receive its result. A caller hands Push a form and a callback, and the callback
 * is stored in the opened form, not in the caller. When that form closes, Pop passes its result_
 * to the callback and then removes the form. Init must run before a method uses the pointers.
 */
#include "game/common/my_form_base.h"

#include <algorithm>

#include "app/application.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/settings.h"
#include "game/common/soft_labels.h"
#include "game/debug/debug_form.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"

namespace game {

MyFormBase::~MyFormBase() = default;

bool MyFormBase::Init() {
    canvas_ = &Canvas::GetInstance();
    formMan_ = &FormManager::GetInstance();
    view_ = &GameView::GetInstance();
    pad_ = &GamePad::GetInstance();
    result_ = -1;
    canvas_->DecideKeyState();
    return true;
}

bool MyFormBase::Update() {
    // The remainder turns INT32_MAX − 1 into 0 on the next update, so the addition never
    // overflows.
    update_ = (update_ + 1) % INT32_MAX;
    DebugForm::OpenIfAsked();
    return true;
}

// Before Init there is no view, and then both sizes are 240.
int MyFormBase::GetGameWidth() const { return view_ ? view_->GetGameWidth() : 240; }
int MyFormBase::GetGameHeight() const { return view_ ? view_->GetGameHeight() : 240; }

bool MyFormBase::Active() const {
    return AppData::IsTopForm(this) && IApplication::GetCurrentApp().Visibe();
}

void MyFormBase::SetSoftLabel(int left, int right, int soft3, int soft4) {
    // Only −1 is handled here. Other numbers index kSoftLabels directly, so they must lie between
    // 0 and SOFT_END − 1.
    auto label = [](int id) {
        return id == -1 ? Canvas::SoftLabel() : std::string(AppData::kSoftLabels[id]);
    };
    FormBase::SetSoftLabel(label(left), label(right), label(soft3), label(soft4));
}

bool MyFormBase::Push(std::string_view text) { return FormBase::Push(MakeDialog(text)); }

bool MyFormBase::Push(std::string_view text, std::string_view buttons, int defaultSelect) {
    // Only this form with buttons sets dialog_. A plain message leaves the earlier dialog_ in
    // place.
    dialog_ = MakeDialog(text, buttons, {}, {.defaultSelect = defaultSelect});
    return FormBase::Push(dialog_);
}

bool MyFormBase::Push(const Ref<MyFormBase>& form, OnPopMethod method) {
    // This replaces a callback that the form already had.
    form->OnPop = std::move(method);
    return FormBase::Push(form);
}

bool MyFormBase::Pop() {
    try {
        // OnPop is emptied before the call, so a callback that closes this form again does not run
        // a second time.
        if (auto onPop = std::exchange(OnPop, nullptr)) onPop(result_);
    } catch (...) {  // close it anyway, because OnPop runs only once
        FormBase::Pop();
        throw;
    }
    return FormBase::Pop();
}

bool MyFormBase::Pop(int result) {
    // The result must be stored first, because Pop() hands result_ to the callback.
    result_ = result;
    return Pop();
}

int MyFormBase::GetTouchValue(int type, int) { return Settings::Get(type); }
void MyFormBase::SetTouchValue(int type, int value) { Settings::Set(type, value); }

}  // namespace game
