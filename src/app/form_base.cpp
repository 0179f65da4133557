/*
 * Connects a form with the manager of the stack. Changes of the stack are passed on to the
 * manager, while soft labels and frame rates are kept here for the time when the form is on top.
 * The process mode, which the manager sets, decides whether the form counts as alive.
 */
#include "app/form_base.h"

#include <algorithm>

#include "app/form_manager_base.h"

namespace morvo {

bool FormBase::Push(const Ref<FormBase>& form) {
    // A form without a manager is in no stack, and the request counts as done.
    return !formManager_ || formManager_->Push(this, form, false);
}

bool FormBase::Pop() { return !formManager_ || formManager_->Pop(this); }

void FormBase::SetSoftLabel(Canvas::SoftLabel left, Canvas::SoftLabel right,
                            Canvas::SoftLabel soft3, Canvas::SoftLabel soft4) {
    // Labels of a form that is not usable are dropped, not stored for later.
    if (!formManager_ || !CheckUsable()) return;
    softLabels_ = {std::move(left), std::move(right), std::move(soft3), std::move(soft4)};
    ShowSoftLabel();
}

void FormBase::Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) {
    component->form_ = this;
    IComponentContainer::Attach(component, mode, layer);
}

std::vector<Ref<UIComponent>> FormBase::Reachable() const {
    std::vector<Ref<UIComponent>> all = GetComponents();
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // Other forms contribute only their floating components, which are drawn even when their form
    // is covered.
    for (int i = 0; forms && i < forms->GetFormsNum(); i++)
        if (const FormBase* other = forms->GetForm(i); other != this)
            std::ranges::copy_if(other->GetComponents(), std::back_inserter(all),
                                 [](const Ref<UIComponent>& component) {
                                     return component->DisplayMode == DisplayModes::Float;
                                 });
    return all;
}

void FormBase::ShowSoftLabel() const {
    Canvas::GetInstance().SetSoftLabel(softLabels_[0], softLabels_[1], softLabels_[2],
                                       softLabels_[3]);
}

void FormBase::SetFrameRate(int frameRate, int updateFrameRate, bool frameSkip) {
    frameRate_ = frameRate;
    // SetFrameRate(60) gives 60 pictures and 60 updates, SetFrameRate(30, 60) keeps both numbers.
    updateFrameRate_ = updateFrameRate == -1 ? frameRate : updateFrameRate;
    frameSkip_ = frameSkip;
}

bool FormBase::CheckUsable() const { return formManager_ && FormManagerBase::CheckUsable(this); }

bool FormBase::IsAlive() const {
    // Both limits are excluded: a form that still waits for Init or is already marked for Finish
    // is not alive.
    return formProcMode_ > FormManagerBase::MODE_INIT &&
           formProcMode_ < FormManagerBase::MODE_FINISH;
}

}  // namespace morvo
