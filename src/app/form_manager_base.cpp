/*
 * Runs the stack of forms, whose last element is the top. Push, Pop and ChangeCurrentForm mostly
 * just set process modes and the order; ExecuteInitAndFinish later calls Init and Finish and
 * removes the finished forms. OnDraw paints the stack through the surfaces, or directly if there
 * are none, and sets the top form back to MODE_PREUPDATE. During an asynchronous change a loading
 * picture replaces the forms until all of them are alive. Methods that call forms work on copies
 * or references, because a form can change the stack at any time.
 */
#include "app/form_manager_base.h"

#include <algorithm>

#include "app/adverts.h"
#include "app/application.h"
#include "app/dialog.h"
#include "app/rodazivo.h"
#include "app/surface_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/log.h"
#include "graphics/graphics.h"
#include "graphics/hidden_parts.h"
#include "host/host.h"

namespace morvo {

FormManagerBase::FormManagerBase() { instance_ = this; }
FormManagerBase::~FormManagerBase() {
    // A newer manager may have taken the place already, and it must stay registered.
    if (instance_ == this) instance_ = nullptr;
}

int FormManagerBase::GetFormIndex(const FormBase* form) const {
    for (size_t i = 0; i < formStack_.size(); i++)
        if (formStack_[i].get() == form) return int(i);
    // Also the result for a null pointer, so callers can pass an optional form without a check.
    return -1;
}

// ---- Changes of the stack. Worker threads can call these, too. They wait until it is done between
// two updates.

static bool OnUiThread(const std::function<void()>& change) {
    // Waits for the end, so the change can refer to the caller's arguments. The result of the
    // change itself is not passed back.
    IApplication::RunOnUiThread(change, true);
    return true;
}

bool FormManagerBase::Push(const FormBase* position, const Ref<FormBase>& form, bool before) {
    if (!IApplication::CheckUiThread()) return OnUiThread([&] { Push(position, form, before); });
    // While everything is being finished the stack must not grow, so the form only gets its Init
    // and Finish.
    if (termination_) return PassBy(form), true;
    // A form that is already in the stack is moved and keeps its mode, so it is not initialised a
    // second time.
    if (int old = GetFormIndex(form.get()); old >= 0)
        formStack_.erase(formStack_.begin() + old);
    else
        form->formProcMode_ = MODE_INIT;
    // Looked up after the removal above, which may have shifted the positions. Above A in [A, B]
    // gives [A, form, B]. If the position is missing or not alive, the form goes to the top, or to
    // the bottom with `before`.
    int at = position && position->IsAlive() ? GetFormIndex(position) : -1;
    if (before)
        formStack_.insert(formStack_.begin() + std::max(at, 0), form);
    else
        formStack_.insert(at < 0 ? formStack_.end() : formStack_.begin() + at + 1, form);
    form->formManager_ = this;
    drawall_ = true;
    // The new form is not necessarily the top one, so the labels are taken from whichever form is
    // there now.
    GetTopForm()->ShowSoftLabel();
    return true;
}

void FormManagerBase::PassBy(const Ref<FormBase>& form) {
    // Put back at the end, because this can run in the middle of another form's Finish.
    FormBase* before = std::exchange(currentForm_, form.get());
    form->formManager_ = this;
    try {
        // Each method is called once and its result is ignored, so returning false does not lead
        // to another call here. If Init throws, Finish is left out.
        DoMethod(*form, CallMethodType::Init);
        DoMethod(*form, CallMethodType::Finish);
    } catch (const std::exception& e) {
        Log::Error(form->TypeName(), e);
    }
    currentForm_ = before;
}

bool FormManagerBase::Pop(FormBase* form) {
    if (!IApplication::CheckUiThread()) return OnUiThread([&] { Pop(form); });
    if (formStack_.empty()) return true;
    if (!form) form = GetTopForm();
    form->formProcMode_ = MODE_FINISH;  // removed from the stack when it has finished
    drawall_ = true;
    // Looks for the highest form that stays. It gets its labels back at once, although the closed
    // form is still in the stack, and goes from MODE_DRAW to MODE_PREUPDATE as after a picture in
    // OnDraw.
    for (size_t i = formStack_.size(); i-- > 0;) {
        FormBase& next = *formStack_[i];
        if (next.formProcMode_ == MODE_FINISH) continue;
        next.ShowSoftLabel();
        if (next.formProcMode_ == MODE_DRAW) next.formProcMode_ = MODE_PREUPDATE;
        break;
    }
    return true;
}

bool FormManagerBase::ChangeCurrentForm(const Ref<FormBase>& form, bool async) {
    if (!IApplication::CheckUiThread()) return OnUiThread([&] { ChangeCurrentForm(form, async); });
    if (termination_) return true;
    asyncChange_ = async;
    // Negative until the loading picture is painted for the first time. ExecuteInitAndFinish does
    // nothing before that.
    asyncBeginTime_ = -1;
    int old = GetFormIndex(form.get());
    // Taken out first, so that the loop below does not mark it for Finish with the others.
    if (old >= 0) formStack_.erase(formStack_.begin() + old);
    const FormBase* previous = GetCurrentForm();
    for (const auto& other : formStack_) other->formProcMode_ = MODE_FINISH;
    RememberGameState(form);
    // Push finds the form no longer in the stack and sets MODE_INIT. Another form that was in the
    // stack skips this and continues in its old mode, without a new Init.
    if (old < 0 || form.get() == previous) return Push(form);  // starts again
    formStack_.push_back(form);
    form->ShowSoftLabel();
    drawall_ = true;
    return true;
}

void FormManagerBase::RememberGameState(const Ref<FormBase>& form) {
    // The list does not keep forms alive, so entries of deleted forms are cleared out on each
    // change.
    std::erase_if(formIsGame_, [](const auto& entry) { return entry.first.expired(); });
    auto known = std::ranges::find_if(
        formIsGame_, [&](const auto& entry) { return entry.first.lock() == form; });
    // The first visit stores whether a game is being played, or false without a hook. Later visits
    // hand the stored value back.
    if (known == formIsGame_.end())
        formIsGame_.emplace_back(form, hooks_.isGamePlaying && hooks_.isGamePlaying());
    else if (hooks_.setGameState)
        hooks_.setGameState(known->second);
}

void FormManagerBase::MoveToTop(const FormBase* form) {
    int index = GetFormIndex(form);
    if (index < 0) return;
    auto at = formStack_.begin() + index;
    // Moves one form and keeps the order of the others: index 1 in [A, B, C, D] gives [A, C, D,
    // B].
    std::rotate(at, at + 1, formStack_.end());
    GetTopForm()->ShowSoftLabel();
    drawall_ = true;
    softlabel_ = false;
}

void FormManagerBase::MoveToDown(const FormBase* form) {
    int index = GetFormIndex(form);
    if (index < 0) return;
    auto at = formStack_.begin() + index;
    // The reverse of MoveToTop: index 2 in [A, B, C, D] gives [C, A, B, D].
    std::rotate(formStack_.begin(), at, at + 1);
    GetTopForm()->ShowSoftLabel();
    drawall_ = true;
    softlabel_ = false;
}

bool FormManagerBase::RemoveAllForms() {
    // Sent before the modes change, because only forms that are alive get events.
    ProcessEvent({AppEvent::Exit});
    for (const auto& form : formStack_) form->formProcMode_ = MODE_FINISH;
    return true;
}

// Forms can give goods to the player when they close. So after an error in one form the others must
// still be finished.
void FormManagerBase::FinishAllForms() {
    // From here on Push does not add to the stack and ChangeCurrentForm does nothing, so the loop
    // comes to an end.
    termination_ = true;
    while (!formStack_.empty()) {
        // Keeps the form alive until the end of this round, even after it is removed from the
        // stack. The bottom form comes last, so it can still be alive when a form above it is
        // handled.
        Ref<FormBase> form = formStack_.back();
        currentForm_ = form.get();
        // The old mode tells whether Init has succeeded. A form still in MODE_INIT has nothing to
        // finish.
        bool begun = std::exchange(form->formProcMode_, MODE_FINISH) != MODE_INIT;
        try {
            if (begun) DoMethod(*form, CallMethodType::Finish);
        } catch (const std::exception& e) {
            Log::Error(form->TypeName() + ".Finish", e);
        }
        // A form that was opened just now above a running form may have a debt to the player.
        if (!begun && formStack_.front()->IsAlive()) PassBy(form);
        // Removed whatever Finish returned or threw; there is no later frame to try again.
        RemoveFormNow(form.get());
    }
    currentForm_ = nullptr;
    termination_ = false;
}

void FormManagerBase::RemoveAllDialogs() {
    // Index 0 is never closed. In [Main, Dialog1, Screen, Dialog2] only Dialog2 is closed, because
    // the search stops at Screen. Pop only marks the forms, so the indices stay valid.
    for (size_t i = formStack_.size(); i-- > 1;) {
        Ref<FormBase> form = formStack_[i];
        if (form->CheckMainWindow()) break;
        Pop(form.get());
    }
}

bool FormManagerBase::RemoveFormNow(const FormBase* form) {
    int at = GetFormIndex(form);
    if (at < 0) return false;
    // This can drop the last reference to the form. Callers that still need it must hold their
    // own.
    formStack_.erase(formStack_.begin() + at);
    drawall_ = true;
    return true;
}

void FormManagerBase::SetPrintForm(const Ref<FormBase>& form) {
    // The print form is not in the stack, so Init and Finish are called right here, once each and
    // with their results ignored. A null form just removes the old one.
    if (printForm_) DoMethod(*printForm_, CallMethodType::Finish);
    printForm_ = form;
    if (printForm_) DoMethod(*printForm_, CallMethodType::Init);
}

bool FormManagerBase::DoMethod(FormBase& form, CallMethodType method, Graphics* g) {
    switch (method) {
        case CallMethodType::Init:
            return form.Init();
        case CallMethodType::Update:
            return form.Update();
        case CallMethodType::Draw:
            // Only this case uses g, which must not be null here. Methods without a result count
            // as successful.
            return form.Draw(*g), true;
        case CallMethodType::Resume:
            return form.Resume();
        case CallMethodType::Suspend:
            return form.Suspend(), true;
        case CallMethodType::Finish:
            return form.Finish();
    }
    return true;
}

void FormManagerBase::CallInitOrFinish(const Ref<FormBase>& form, CallMethodType method) {
    // Keys and touches for the old screen must have no effect on the new one.
    struct CleanUp {
        FormManagerBase& forms;
        // Runs on every way out, also when Init or Finish throws.
        ~CleanUp() {
            forms.currentForm_ = nullptr;
            Canvas& canvas = Canvas::GetInstance();
            if (canvas.GetSurfaceManager())
                for (const auto& surface : canvas.GetSurfaceManager()->GetSurfaceList())
                    if (surface->IsGameSurface()) surface->ClearTouchComponent();
            canvas.ClearKeyBuffer();
        }
    } cleanUp{*this};
    currentForm_ = form.get();
    bool init = method == CallMethodType::Init;
    // Remembered to find out whether the form changes its own mode during the call.
    int mode = form->formProcMode_;
    // After false the mode stays as it is, so the next pass calls the method again. This is
    // reported once, and not during an asynchronous change, where waiting is normal.
    if (!DoMethod(*form, method)) {
        if (!asyncChange_ && !std::exchange(warning_, true))
            Log::Info(form->TypeName() + (init ? " の Init() で false が返されました。"
                                               : " の Finish() で false が返されました。"));
    } else if (form->formProcMode_ == mode) {
        // Reached only if the mode is unchanged. A form that closes itself in Init is already in
        // MODE_FINISH, and overwriting that would keep it open.
        if (init)
            form->formProcMode_ = MODE_PREUPDATE;
        else
            RemoveFormNow(form.get());
    }
}

// Init and Finish can change the stack. So each step reads it again and keeps a reference to its
// form.
void FormManagerBase::ExecuteInitAndFinish() {
    // The message "loading" must be visible first.
    if (asyncChange_ && asyncBeginTime_ < 0) return;
    // Finishes from the top down, and before any Init, so that old forms are gone when the new
    // ones start.
    for (size_t i = formStack_.size(); i-- > 0;) {
        // A Finish may have removed several forms, which leaves the index behind the end.
        if (i >= formStack_.size()) continue;
        if (Ref<FormBase> form = formStack_[i]; form->formProcMode_ == MODE_FINISH)
            CallInitOrFinish(form, CallMethodType::Finish);
    }
    // The size is read again each time, so a form that Init pushes on top is initialised in the
    // same pass.
    for (size_t i = 0; i < formStack_.size(); i++)
        if (Ref<FormBase> form = formStack_[i]; form->formProcMode_ == MODE_INIT)
            CallInitOrFinish(form, CallMethodType::Init);
    // Forms whose Init or Finish returned false keep the loading picture up. An empty stack also
    // ends the change, hence the check before the labels.
    if (asyncChange_ && std::ranges::all_of(formStack_, &FormBase::IsAlive)) {
        asyncChange_ = false;
        if (!formStack_.empty()) GetTopForm()->ShowSoftLabel();
    }
}

void FormManagerBase::LockUpdate() {
    // Locks can be nested. Only the outermost one resets the time.
    if (lockUpdateCount_++ == 0) lockUpdateTime_ = -1;
}
int64_t FormManagerBase::UnlockUpdate() {
    // Zero is tested before counting down, so an extra call cannot make the count negative. After
    // two locks the first unlock returns 0, and the second returns the milliseconds if a time was
    // recorded meanwhile.
    if (lockUpdateCount_ == 0 || --lockUpdateCount_ > 0 || lockUpdateTime_ < 0) return 0;
    return Clock::ElapsedMs() - lockUpdateTime_;
}

bool FormManagerBase::WaitLateUpdate() {
    if (IApplication::CheckUiThread()) return true;
    waitLateUpdate_ = true;
    IApplication& app = IApplication::GetCurrentApp();
    // Also ends when the program itself is waiting or the job is cancelled, so a worker does not
    // hang here.
    app.Wait([&] { return !waitLateUpdate_ || app.IsWaiting() || Jobs::IsCancelled(); }, 1);
    // Withdraws the request and reads the result in one step: true if the flag was already
    // cleared, false if the wait ended for another reason.
    return !waitLateUpdate_.exchange(false);
}

void FormManagerBase::BeginSynchronize() {
    // Returns only when the lock is in effect. Each call needs a matching EndSynchronize.
    IApplication::RunOnUiThread([this] { LockUpdate(); }, true);
}
void FormManagerBase::EndSynchronize() {
    IApplication::RunOnUiThread([this] { UnlockUpdate(); }, true);
}

// ---- Events

void FormManagerBase::ProcessEvent(const AppEvent& event) {
    // A further Exit is dropped before it reaches the hook or any form.
    if (event.Type == AppEvent::Exit && std::exchange(notifiedExitEvent_, true)) return;
    OnProcessEvent(event);
    // Handlers may push or pop forms. The copy keeps the order and the forms themselves until the
    // loop ends.
    auto stack = formStack_;
    for (size_t i = stack.size(); i-- > 0;)
        if (stack[i]->IsAlive() && stack[i]->ProcessEvent(event)) break;
}

void FormManagerBase::ProcessBackKey(bool terminate) {
    // Asked from the top down. By default a dialog takes the key and a main window does not, so
    // the question about leaving appears only when no form wants it.
    auto stack = formStack_;
    for (size_t i = stack.size(); i-- > 0;)
        if (stack[i]->IsAlive() && stack[i]->ProcessBackKey()) return;
    if (terminate) ShowTerminationDialog();
}

void FormManagerBase::ShowTerminationDialog() {
    // Only leaves a request, so the caller does not wait for an answer here.
    showTerminationDialog_ = true;
    endUpdateForm_ = nullptr;
}

bool FormManagerBase::DoTerminationDialog() {
    Dialog dialog(Dialog::DIALOG_YESNO, "確認");
    dialog.SetText("ゲームを終了します");
    // Blocks until the user answers. Anything but yes means that the game goes on.
    return dialog.Show() == Dialog::BUTTON_YES;
}

void FormManagerBase::Resume() {
    // The forms are not called here; ResumeForms does that. Touches and keys from before the pause
    // are thrown away now.
    resume_ = true;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.GetSurfaceManager()) canvas.GetSurfaceManager()->ClearTouchComponent();
    canvas.ClearKeyBuffer();
}

void FormManagerBase::SuspendForms() {
    auto stack = formStack_;
    // The try block is inside the loop, so an error in one form does not keep the others from
    // being suspended.
    for (size_t i = stack.size(); i-- > 0;) try {
            DoMethod(*stack[i], CallMethodType::Suspend);
        } catch (const std::exception& e) {
            Log::Error(stack[i]->TypeName() + ".Suspend", e);
        }
}

void FormManagerBase::ResumeForms() {
    auto stack = formStack_;
    // Same order and same handling of errors as in SuspendForms.
    for (size_t i = stack.size(); i-- > 0;) try {
            DoMethod(*stack[i], CallMethodType::Resume);
        } catch (const std::exception& e) {
            Log::Error(stack[i]->TypeName() + ".Resume", e);
        }
}

// ---- Drawing

void FormManagerBase::OnDraw() {
    if (formStack_.empty()) return;
    Canvas& canvas = Canvas::GetInstance();
    SurfaceManagerBase* surfaces = canvas.GetSurfaceManager();
    PreDraw();
    if (asyncChange_) {
        canvas.SetSoftLabel("", "", {}, {});
        // Allows ExecuteInitAndFinish to begin, and is the start for the time in DrawLoading.
        if (asyncBeginTime_ < 0) asyncBeginTime_ = Clock::ElapsedMs();
    }
    if (surfaces) surfaces->ClearTouchComponent();
    if (!drawskip_) {
        if (surfaces) surfaces->AdjustSurfaceLayout();
        // There may be nothing to paint on. The steps after the picture are still done then.
        if (Graphics* g = canvas.BeginPaint()) {
            struct Painting {
                Canvas& canvas;
                // Ends the picture even if drawing throws.
                ~Painting() { canvas.EndPaint(); }
            } painting{canvas};
            if (surfaces) {
                // Touch areas are registered while the forms are drawn, so drawing has to lie
                // between the begin and the end.
                surfaces->BeginTouchRegist();
                surfaces->Draw(*g);
            } else {
                Draw(*g);
            }
            if (Ref<FormBase> form = printForm_) {  // it may remove itself
                g->SetOrigin(0, 0);
                g->ClearClip();
                DrawForm(*g, form, false);
            }
            if (surfaces) {
                surfaces->EndTouchRegist(*g);
                surfaces->DrawComponents(*g);
            }
            InterstitialAd::DrawLoading(*g);
        }
    }
    // Done for skipped pictures too, otherwise the top form would not be updated again.
    if (FormBase* top = GetTopForm(); top && top->IsAlive()) top->formProcMode_ = MODE_PREUPDATE;
    drawskip_ = false;
    Drawn();
}

void FormManagerBase::Draw(Graphics& g) {
    if (asyncChange_) return DrawLoading(g, 255, Graphics::BLACK, "Loading");
    Font font = g.GetFont();
    auto stack = formStack_;
    SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    // With four forms and the waiting one at index 1, `end` is 2 and only the lower two are drawn.
    // Without a waiting form it is the whole stack.
    int waiting = GetFormIndex(GetWaitForm());  // forms above it are shown afterwards
    size_t end = waiting < 0 ? stack.size() : size_t(waiting) + 1;
    size_t first = 0;
    if (Config::FRAMEWORK && !drawall_)  // forms below a full screen are invisible
        for (size_t i = 0; i < end; i++)
            if (stack[i]->IsAlive() && stack[i]->IsFilledScreen()) first = i;
    // In [Main, Full, Dialog] with a filled screen at index 1, drawing starts there. After a
    // change of the stack, drawall_ makes it start at 0 and include the covered forms once.
    for (size_t i = first; i < end; i++) {
        bool top = i + 1 == end;
        bool isShown = Config::FRAMEWORK ? stack[i]->IsFilledScreen() : stack[i]->CheckMainWindow();
        if (!drawall_ && !top && !isShown) continue;
        if (!stack[i]->IsAlive()) continue;
        // Each form starts with the same font, whatever the one before has set.
        g.SetFont(font);
        HiddenParts::BeginForeground();
        DrawForm(g, stack[i],
                 !IsWait() && (top || (surface && surface->CanForceRegistTouch(stack[i].get()))));
    }
    if (surface) surface->SetTouchRegistEnable(!IsWait());
    // Floating parts come after all forms, so they lie on top, and they are drawn for covered
    // forms as well.
    for (const auto& form : stack) form->DrawFloating(g);
    if (surface) surface->SetTouchRegistEnable(true);
    drawall_ = false;
}

void FormManagerBase::DrawForm(Graphics& g, const Ref<FormBase>& form, bool touch) {
    SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    // Resets all drawing settings after each form.
    struct Drawing {
        FormManagerBase& forms;
        SurfaceBase* surface;
        Graphics& g;
        float scale = g.GetScale();
        // A section that was open before belongs to the caller. Only one opened by the form is
        // closed.
        bool inSection = g.IsGLRender();
        ~Drawing() {
            if (!inSection) g.EndGLRender(true);
            g.EndState();
            g.SetOrigin(0, 0);
            g.Scale(scale);
            g.SetRenderMode();
            g.SetFlipMode(Graphics::FLIP_NONE);
            forms.currentForm_ = nullptr;
            if (surface) surface->SetTouchRegistEnable(true);
        }
    } drawing{*this, surface, g};
    g.BeginState();
    // Covered forms are drawn without registering touch areas, unless the surface asks for them.
    if (surface) surface->SetTouchRegistEnable(touch);
    currentForm_ = form.get();
    try {
        DoMethod(*form, CallMethodType::Draw, &g);
    } catch (const std::exception& e) {  // the others are still drawn
        Log::Error(form->TypeName() + ".Draw", e);
    }
}

void FormManagerBase::DrawLoading(Graphics& g, int screenAlpha, int32_t screenColor,
                                  const std::string& text) {
    int64_t elapsed = Clock::ElapsedMs() - std::max<int64_t>(asyncBeginTime_, 0);
    // A custom method replaces the whole picture, including the background.
    if (asyncMethod_) return asyncMethod_(g, elapsed);
    const SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    float w = float(surface ? surface->GetGameWidth() : g.GetTargetWidth());
    float h = float(surface ? surface->GetGameHeight() : g.GetTargetHeight());
    g.PushOrigin(0, 0, false);
    if (screenAlpha > 0) {
        // The two factors add up to 255: Draw passes 255, which gives 255 and 0, while 100 would
        // give 100 and 155.
        g.PushRenderMode(Graphics::OP_ADD, screenAlpha, 255 - screenAlpha);
        g.FillRect(0, 0, w, h, screenColor);
        g.PopRenderMode();
    }
    g.PushFont(8);
    float width = g.StringWidthF(text);
    // Centred above the text: with w = 240 and a width of 40 the text runs from 196 to 236 and the
    // animation is at 216.
    Rodazivo::DrawConnectingAnim(g, w - width / 2 - 4, h - 20, elapsed);
    g.DrawString(text, w - width - 4, h - 4, Graphics::ANCHOR_BOTTOM, Graphics::WHITE);
    g.PopFont();
    g.PopOrigin();
}

}  // namespace morvo
