#include "game/common/connect_form.h"

#include "game/common/soft_labels.h"

namespace game {

bool ConnectForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    job_ = start_();
    return true;
}

bool ConnectForm::Update() {
    MyFormBase::Update();
    banner_.Update();
    return true;
}

void ConnectForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    banner_.Draw(g, label_);
}

void ConnectForm::Close(std::function<void()> then) {
    OnPop = [then](int) { then(); };
    Pop();
}

}  // namespace game
