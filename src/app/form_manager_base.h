#pragma once

#include <atomic>
#include <functional>
#include <vector>

#include "app/form_base.h"
#include "app/screen_capture.h"

namespace morvo {

class Graphics;

// The stack of screens, and the steps of a frame:
//
//     forms that close are finished, new ones initialised · touches · the top form is updated, once
//     or as often as it asks · forms that it has pushed or uncovered are updated, too · picture
//
// All of this happens on the UI thread.
class FormManagerBase {
  public:
    enum ProcessMode { MODE_INIT, MODE_PREUPDATE, MODE_UPDATE, MODE_DRAW, MODE_FINISH };
    enum class CallMethodType { Init, Update, Draw, Resume, Suspend, Finish };

    // Functions that libraries above this one add to a frame. Each can be empty.
    struct FrameHooks {
        std::function<void()> beginPass;  // before any form is called; from here on saves wait …
        std::function<void()> endPass;    // … until here, where requested saves are made
        std::function<void()> serviceUpdate;  // once per frame
        std::function<void()> serviceSave;    // at the end of every pass, also if it has failed
        // Whether the service client thinks that a realm is open. If a screen becomes the only one
        // again, the state from its first time is restored.
        std::function<bool()> isGamePlaying;
        std::function<void(bool)> setGameState;
    };

    FormManagerBase();
    virtual ~FormManagerBase();
    FormManagerBase(const FormManagerBase&) = delete;
    static FormManagerBase* GetInstance() { return instance_; }
    void SetFrameHooks(FrameHooks hooks) { hooks_ = std::move(hooks); }

    // ---- The stack; 0 is the lowest form
    FormBase* GetTopForm() const { return formStack_.empty() ? nullptr : formStack_.back().get(); }
    FormBase* GetDownForm() const {
        return formStack_.empty() ? nullptr : formStack_.front().get();
    }
    FormBase* GetForm(int index) const { return formStack_.at(index).get(); }
    int GetFormsNum() const { return int(formStack_.size()); }
    int GetFormIndex(const FormBase* form) const;
    FormBase* GetCurrentForm() const { return currentForm_ ? currentForm_ : GetTopForm(); }
    static bool CheckUsable(const FormBase* form) { return form->GetProcessMode() != MODE_FINISH; }

    bool Push(const Ref<FormBase>& form) { return Push(nullptr, form, false); }
    bool Push(const FormBase* position, const Ref<FormBase>& form, bool before = false);
    bool Pop(FormBase* form = nullptr);
    // Closes all other forms. With `async` the player is told that the new form is loading, because
    // its Init takes long or several updates.
    bool ChangeCurrentForm(const Ref<FormBase>& form, bool async = false);
    bool IsFormChanging() const { return asyncChange_; }
    void MoveToTop(const FormBase* form);
    void MoveToDown(const FormBase* form);
    // Removes them in the next update. If no form was pushed until then, the program ends.
    bool RemoveAllForms();
    void FinishAllForms();                         // immediately, at the end of the program
    void RemoveAllDialogs();                       // down to the highest main window
    void SetPrintForm(const Ref<FormBase>& form);  // drawn above everything; not on the stack

    // ---- A frame
    bool Execute();  // form_manager_update.cpp
    void OnDraw();
    void Draw(Graphics& g);  // draws the forms; called by their surface
    void DrawAllForms() { drawall_ = true; }
    void SurfaceChanged() { drawall_ = true; }
    void DrawSkip() { drawskip_ = true; }
    bool IsDrawSkip() const { return drawskip_; }
    void DrawLoading(Graphics& g, int screenAlpha, int32_t screenColor, const std::string& text);
    // Draws instead of DrawLoading. `deltaTime` tells how long the player has waited, in
    // milliseconds.
    using AsyncMethod = std::function<void(Graphics&, int64_t deltaTime)>;
    void SetAsyncMethod(AsyncMethod method) { asyncMethod_ = std::move(method); }

    int GetTargetFps() const;
    void SetTargetFps(int fps) { tagFps_ = fps; }
    int GetFps() const { return fps_; }
    bool IsFrameSkipped() const { return frameSkipped_; }  // in the second update of a frame
    void SetPause(bool on);
    bool IsPause() const { return pause_; }
    void SetSlow(bool on) { slow_ = on, slowCount_ = 0; }
    bool IsSlow() const { return slow_; }
    virtual void SetWait(int updates);  // no form is updated for so long
    bool IsWait() const { return wait_ > 0; }
    FormBase* GetWaitForm() const { return wait_ > 0 ? waitForm_ : nullptr; }
    void StartVibrator(int) { vibrate_ = true; }  // short vibration at the end of the update
    void StopVibrator() { vibrate_ = false; }
    void Deactivate() { endUpdateForm_ = nullptr; }  // no additional updates for this time

    // While there is a lock, no form is updated.
    void LockUpdate();
    int64_t UnlockUpdate();  // the last one returns the time without updates in ms
    // The same for worker threads. They return when the lock was set or released.
    void BeginSynchronize();
    void EndSynchronize();
    // Waits for the end of the current update. False: the UI thread itself is waiting, or the
    // program ends.
    bool WaitLateUpdate();
    int64_t GetUpdateStartTime() const { return updateStartTime_; }  // a new value for each pass

    // Takes pictures during the next frames. Meanwhile no form is updated (screen_capture.h).
    void Capture(std::vector<std::string> tables = {},
                 ScreenCapture::OnCaptureCompleted method = {}, bool temporary = false);
    bool IsCapturing() const { return capture_ != nullptr; }

    // ---- Events. They go from the top form downwards until a form uses them
    void ProcessEvent(const AppEvent& event);
    void ProcessBackKey(bool terminate = true);
    void ShowTerminationDialog();
    bool CheckShowTerminationDialog() const { return showTerminationDialog_; }
    virtual void Resume();
    void SuspendForms();
    void ResumeForms();

  protected:
    virtual void PreUpdate();
    virtual void Updated() {}
    virtual void PreDraw() {}
    virtual void Drawn() {}
    virtual void OnWaitFinished() {}
    virtual void OnProcessEvent(const AppEvent& event) { (void)event; }
    virtual bool DoTerminationDialog();
    // All functions of forms are called through this one.
    virtual bool DoMethod(FormBase& form, CallMethodType method, Graphics* g = nullptr);
    bool RemoveFormNow(const FormBase* form);

    std::vector<Ref<FormBase>> formStack_;

  private:
    enum class Pass { Done, Again };
    Pass UpdatePass();
    Pass UpdateForms();
    Pass UpdateTopForm();
    void EndPass();
    int CountUpdates(const FormBase& top);
    void ExecuteInitAndFinish();
    void CallInitOrFinish(const Ref<FormBase>& form, CallMethodType method);
    void DrawForm(Graphics& g, const Ref<FormBase>& form, bool touch);
    void RememberGameState(const Ref<FormBase>& form);
    void PassBy(const Ref<FormBase>& form);  // calls Init and Finish of a form that is never shown
    void Pace();

    static inline FormManagerBase* instance_ = nullptr;
    FrameHooks hooks_;
    std::vector<std::pair<std::weak_ptr<FormBase>, bool>> formIsGame_;
    std::atomic<bool> waitLateUpdate_ = false;
    int64_t lockUpdateTime_ = -1;  // the first update that had to wait
    bool serviceUpdate_ = false;   // was called in this frame
    FormBase* currentForm_ = nullptr;
    Ref<FormBase> printForm_;
    std::unique_ptr<ScreenCapture> capture_;
    AsyncMethod asyncMethod_;
    bool resume_ = false, drawall_ = true, drawskip_ = false, softlabel_ = true;
    bool showTerminationDialog_ = false, termination_ = false, notifiedExitEvent_ = false;
    bool pause_ = false, slow_ = false, surfaceInitialized_ = false, asyncChange_ = false;
    bool frameSkipped_ = false, warning_ = false, vibrate_ = false;
    int slowCount_ = 0, wait_ = 0, lockUpdateCount_ = 0;
    FormBase* waitForm_ = nullptr;
    const FormBase* endUpdateForm_ = nullptr;
    int64_t updateStartTime_ = 0, endUpdateTime_ = 0, fpsTime_ = 0;
    int64_t asyncBeginTime_ = -1;  // start of the message "loading"
    int frameRateBuf_ = 0, tagFps_ = 20, fps_ = 1, frameCount_ = 0;
};

}  // namespace morvo
