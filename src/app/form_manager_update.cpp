// One update of the stack of screens.
#include <algorithm>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "app/main_panel.h"
#include "app/surface_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/numbers.h"
#include "graphics/sound.h"

namespace morvo {

namespace {
constexpr int MAX_PASSES = 100;  // for a form that never ends its update
constexpr int SLOW_STEP = 20;
}  // namespace

// Repeats UpdatePass until it reports Done. A pass that has updated the top form reports Again, so
// the next one usually finds that form in MODE_DRAW and closes with EndPass.
bool FormManagerBase::Execute() {
    for (int i = 0; i < MAX_PASSES; i++) {
        struct ServiceSave {
            const FrameHooks& hooks;
            ~ServiceSave() {
                if (hooks.serviceSave) hooks.serviceSave();
            }
        } save{hooks_};
        if (UpdatePass() == Pass::Done) break;
    }
    // CountUpdates measures lost time from this moment, and only for the form that is on top now;
    // another form has nothing to make up for.
    endUpdateTime_ = Clock::ElapsedMs();
    const FormBase* top = GetTopForm();
    endUpdateForm_ = top && top->IsAlive() ? top : nullptr;
    // With this key developers slow the game down, so no additional updates must follow.
    if (Config::DEBUG_SLOW && Canvas::GetInstance().CheckKeyState(KEY_ASTERISK)) Deactivate();
    return true;
}

FormManagerBase::Pass FormManagerBase::UpdatePass() {
    IApplication& app = IApplication::GetCurrentApp();
    if (formStack_.empty() || app.IsTermination()) return Pass::Done;
    if (!app.Visibe()) {
        endUpdateForm_ = nullptr;
        SoundPlayer::GetInstance().Suspend();
        return Pass::Done;
    }
    SoundPlayer::GetInstance().Resume();
    SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    if (surfaces && !std::exchange(surfaceInitialized_, true)) surfaces->AdjustSurfaceLayout();
    if (lockUpdateCount_ > 0) {
        if (lockUpdateTime_ < 0) lockUpdateTime_ = Clock::ElapsedMs();
        return Pass::Done;
    }
    // Each pass gets a higher value, even within one millisecond: two passes at 500 ms are
    // numbered 500 and 501.
    updateStartTime_ = std::max(Clock::ElapsedMs(), updateStartTime_ + 1);
    if (hooks_.beginPass) hooks_.beginPass();

    if (Ref<FormBase> top = formStack_.back(); resume_ && top->IsAlive()) {
        struct Resuming {
            FormManagerBase& forms;
            ~Resuming() { forms.currentForm_ = nullptr; }
        } resuming{*this};
        currentForm_ = top.get();
        // A Resume that returns false is repeated in the next pass, because resume_ stays set.
        resume_ = !DoMethod(*top, CallMethodType::Resume);
    }
    ExecuteInitAndFinish();
    if (app.IsTermination()) return Pass::Done;
    if (std::exchange(showTerminationDialog_, false)) {
        if (DoTerminationDialog()) app.Terminate();
        return Pass::Done;
    }
    // Touches are processed once for each picture, with the areas that the player saw in it.
    if (surfaces && (formStack_.empty() || GetTopForm()->formProcMode_ == MODE_PREUPDATE))
        surfaces->DoEvents();
    // Event handlers may have pushed or closed forms; these must be initialised or finished before
    // the updates.
    ExecuteInitAndFinish();

    if ((!slow_ || ++slowCount_ % SLOW_STEP == 0) && UpdateForms() == Pass::Again)
        return Pass::Again;
    EndPass();
    return Pass::Done;
}

FormManagerBase::Pass FormManagerBase::UpdateForms() {
    // capture_ is already empty when Finish runs, so a capture that is started from there is kept,
    // and the next line holds the forms back for it.
    if (capture_ && capture_->Update()) std::exchange(capture_, nullptr)->Finish();
    if (pause_ || capture_ || asyncChange_) return PreUpdate(), Pass::Done;
    // The flag lasts over all passes of the frame until EndPass. If the hook changes the top form,
    // a new pass initialises that one before it is updated.
    if (!std::exchange(serviceUpdate_, true) && hooks_.serviceUpdate) {
        const FormBase* top = GetTopForm();
        hooks_.serviceUpdate();
        if (top != GetTopForm()) return Pass::Again;
    }
    if (auto panel = FepPanel::Current(); panel && panel->Update()) ExecuteInitAndFinish();
    if (wait_ > 0) {
        // The count is in passes that get here. After SetWait(3) two of them stop, and the third
        // reaches 0 and updates the forms at once.
        if (--wait_ > 0) return Pass::Done;
        OnWaitFinished();
        ExecuteInitAndFinish();
    }
    return formStack_.empty() ? Pass::Done : UpdateTopForm();
}

FormManagerBase::Pass FormManagerBase::UpdateTopForm() {
    while (!formStack_.empty()) {
        Ref<FormBase> top = formStack_.back();
        if (top->formProcMode_ == MODE_PREUPDATE) {
            PreUpdate();  // the back key may have closed the form
            if (top->formProcMode_ == MODE_PREUPDATE) top->formProcMode_ = MODE_UPDATE;
        }
        if (top->formProcMode_ != MODE_UPDATE) return Pass::Done;

        struct Updating {
            FormManagerBase& forms;
            ~Updating() { forms.currentForm_ = nullptr, forms.frameSkipped_ = false; }
        } updating{*this};
        currentForm_ = top.get();
        bool finishing = false;
        for (int i = 0, count = CountUpdates(*top); i < count; i++) {
            frameSkipped_ = i > 0;
            // While a FepPanel is open, the form is not called but counts as updated, so the frame
            // can still end.
            bool done = FepPanel::Current() || DoMethod(*top, CallMethodType::Update);
            if (done && top->formProcMode_ == MODE_UPDATE) top->formProcMode_ = MODE_DRAW;
            if (GetTopForm() != top.get()) break;
            finishing = finishing || top->formProcMode_ == MODE_FINISH;
            // Sets the mode back for the next update of the batch, so the last one alone decides
            // whether the form is done or needs another pass.
            if (i + 1 < count && top->formProcMode_ == MODE_DRAW) top->formProcMode_ = MODE_UPDATE;
        }
        if (!finishing) return Pass::Again;  // updates a new form, or ends the pass
        // Needed before ExecuteInitAndFinish, as the guard above clears it only afterwards. The
        // loop then goes on with the uncovered form in the same pass.
        currentForm_ = nullptr;
        ExecuteInitAndFinish();
    }
    return Pass::Done;
}

int FormManagerBase::CountUpdates(const FormBase& top) {
    int target = std::max(GetTargetFps(), 1), rate = top.updateFrameRate_;
    int count = 1;
    if (endUpdateForm_ != &top) frameRateBuf_ = 0;
    if (rate > 0) {
        int step = std::max(1000 / rate, 1);
        // The rest of the time is carried over. With rate 30 and target 20 the step is 33 ms: the
        // first call adds 17 and gives one update, the second reaches 34, gives two and leaves 1.
        frameRateBuf_ += 1000 / target - step;
        int extra = frameRateBuf_ / step;
        count = std::max(rate / target, 1) + extra;
        frameRateBuf_ -= extra * step;
    }
    if (endUpdateForm_ == &top && top.frameSkip_) {
        int64_t elapsed = Clock::ElapsedMs() - endUpdateTime_;
        int step = std::max(1000 / (rate > 0 ? rate : target), 1);
        if (elapsed < 1000) {
            // At most two frames are made up for. With target 20 and no own rate, 130 ms count as
            // 100, which is two steps of 50. A gap of a second or more adds nothing.
            auto lost = float(std::min<int64_t>(elapsed, 2000 / target));
            count = std::max(count, ToInt(lost / float(step) + 0.1f));
        }
    }
    return count;
}

void FormManagerBase::EndPass() {
    if (hooks_.endPass) hooks_.endPass();
    waitLateUpdate_ = false;
    serviceUpdate_ = false;
    if (std::exchange(softlabel_, true)) Canvas::GetInstance().UpdateSoftLabel();
    Pace();
    Updated();
}

// Only counts and does not wait. fps_ changes about once a second and is at least 1.
void FormManagerBase::Pace() {
    int64_t now = Clock::ElapsedMs();
    if (now - fpsTime_ < 1000) {
        frameCount_++;
    } else {
        fps_ = std::max(frameCount_, 1);
        frameCount_ = 0;
        fpsTime_ = now;
    }
    if (std::exchange(vibrate_, false)) Canvas::Vibrator(50);
}

void FormManagerBase::PreUpdate() { Canvas::GetInstance().DecideKeyState(); }

int FormManagerBase::GetTargetFps() const {
    constexpr int kLoading = 120;
    if (asyncChange_) return kLoading;
    const FormBase* top = GetTopForm();
    return top && top->frameRate_ != -1 ? top->frameRate_ : tagFps_;
}

void FormManagerBase::SetPause(bool on) {
    pause_ = on;
    if (on) endUpdateForm_ = nullptr;
}

void FormManagerBase::Capture(std::vector<std::string> tables,
                              ScreenCapture::OnCaptureCompleted method, bool temporary) {
    capture_ = std::make_unique<ScreenCapture>(std::move(tables), std::move(method), temporary);
    endUpdateForm_ = nullptr;
}

void FormManagerBase::SetWait(int updates) {
    wait_ = updates;
    // Called from an Update, this is the form being updated, which may no longer be on top.
    waitForm_ = GetCurrentForm();
}

}  // namespace morvo
