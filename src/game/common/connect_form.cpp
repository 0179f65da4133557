/*
 * Runs the job behind the form and, after a long wait, lets the player give up. Giving up calls
 * the same failure function as a failed request, so both end in Close.
 */
#include "game/common/connect_form.h"

#include "game/common/soft_labels.h"

namespace game {

bool ConnectForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    // start_ also sets fail_, so Update may call fail_ only after this.
    job_ = start_();
    return true;
}

bool ConnectForm::Update() {
    constexpr int kPatience = 200;  // in updates
    MyFormBase::Update();
    banner_.Update();
    if (update_ == kPatience) SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_CANCEL);
    if (update_ > kPatience && AppData::IsPushSoftLabel(AppData::SOFT_CANCEL)) {
        job_.Cancel();
        Http::Interrupt();  // or the next request would wait for one that gets no answer
        fail_(Http::ConnectionException(Http::HTTP_NG, "the player has given up"));
    }
    return true;
}

void ConnectForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    banner_.Draw(g, label_);
}

void ConnectForm::Close(std::function<void()> then) {
    // Set before Pop, which triggers it.
    OnPop = [then](int) { then(); };
    Pop();
}

}  // namespace game
