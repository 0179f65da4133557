#pragma once

#include <atomic>
#include <functional>
#include <vector>

#include "app/form_base.h"
#include "app/screen_capture.h"

namespace morvo {

class Graphics;
class SurfaceManagerBase;

// The stack of screens, and the one frame that all of them share:
//
//     forms that close are finished, new ones initialised · touches · the form on top is updated,
//     once or as often as it asks · what it pushed or uncovered is updated too · picture
//
// Everything happens on the UI thread.
class FormManagerBase {
  public:
    enum ProcessMode { MODE_INIT, MODE_PREUPDATE, MODE_UPDATE, MODE_DRAW, MODE_FINISH };
    enum class CallMethodType { Init, Update, Draw, Resume, Suspend, Finish };

    // What libraries above add to a frame. Each may be empty.
    struct FrameHooks {
        std::function<void()> beginPass;  // before any form is called: saves wait from here …
        std::function<void()> endPass;    // … to here, where those that were asked for are made
        std::function<void()> serviceUpdate;  // once a frame
        std::function<void()> serviceSave;    // at the end of every pass, also of one that failed
        // Whether the service client counts a game as being played. A screen that becomes the only
        // one again gets back the state that it had the first time.
        std::function<bool()> isGamePlaying;
        std::function<void(bool)> setGameState;
    };

    FormManagerBase();
    virtual ~FormManagerBase();
    FormManagerBase(const FormManagerBase&) = delete;
    static FormManagerBase* GetInstance() { return instance_; }
    void SetFrameHooks(FrameHooks hooks) { hooks_ = std::move(hooks); }

    // ---- The stack, 0 is the bottom
    FormBase* GetTopForm() const { return formStack_.empty() ? nullptr : formStack_.back().get(); }
    FormBase* GetDownForm() const {
        return formStack_.empty() ? nullptr : formStack_.front().get();
    }
    FormBase* GetForm(int index) const { return formStack_.at(index).get(); }
    int GetFormsNum() const { return int(formStack_.size()); }
    int GetFormIndex(const FormBase* form) const;
    FormBase* GetCurrentForm() const { return currentForm_ ? currentForm_ : GetTopForm(); }

    bool Push(const Ref<FormBase>& form) { return Push(nullptr, form, false); }
    bool Push(const FormBase* position, const Ref<FormBase>& form, bool before = false);
    bool Pop(FormBase* form = nullptr);
    // Closes all other forms. With `async` the player is told that the new one is loading, since
    // its Init takes long, or several updates.
    bool ChangeCurrentForm(const Ref<FormBase>& form, bool async = false);
    bool IsFormChanging() const { return asyncChange_; }
    void MoveToTop(const FormBase* form);
    void MoveToDown(const FormBase* form);
    // With the next update; if no form is pushed until then, the program ends.
    bool RemoveAllForms();
    void FinishAllForms();                         // at once, at the end of the program
    void RemoveAllDialogs();                       // down to the first main window
    void SetPrintForm(const Ref<FormBase>& form);  // drawn above everything, not on the stack

    // ---- A frame (form_manager_update.cpp)
    bool Execute();
    void OnDraw();
    void Draw(Graphics& g);  // the forms; called by the surface that shows them
    void DrawAllForms() { drawall_ = true; }
    void SurfaceChanged() { drawall_ = true; }
    void DrawSkip() { drawskip_ = true; }
    bool IsDrawSkip() const { return drawskip_; }
    void DrawLoading(Graphics& g, int screenAlpha, int32_t screenColor, const std::string& text);
    // Draws instead of DrawLoading; deltaTime is how long the player has waited, in milliseconds.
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
    void StartVibrator(int) { vibrate_ = true; }  // one short buzz at the end of the update
    void StopVibrator() { vibrate_ = false; }
    void Deactivate() { endUpdateForm_ = nullptr; }  // time that passes now is not made up for

    // While a lock is held no form is updated.
    void LockUpdate();
    int64_t UnlockUpdate();  // the last one returns for how many milliseconds updates have waited
    // The same for workers. They return when the lock is set or released.
    void BeginSynchronize();
    void EndSynchronize();
    // Waits for the end of the present update. False: the UI thread is waiting itself, or the
    // program ends.
    bool WaitLateUpdate();
    int64_t GetUpdateStartTime() const { return updateStartTime_; }  // a new one for each pass

    // Takes pictures over the next frames, in which no form is updated (screen_capture.h).
    void Capture(std::vector<std::string> tables = {},
                 ScreenCapture::OnCaptureCompleted method = {}, bool temporary = false);
    bool IsCapturing() const { return capture_ != nullptr; }

    // ---- Events, from the top down until a form takes them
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
    // Every call of a form goes through here.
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
    int64_t lockUpdateTime_ = -1;  // when the first update had to wait
    bool serviceUpdate_ = false;   // it was called in this frame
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
    int64_t asyncBeginTime_ = -1;  // when the player was first told so
    int frameRateBuf_ = 0, tagFps_ = 20, fps_ = 1, frameCount_ = 0;
};

}  // namespace morvo
