#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "base/errors.h"
#include "base/job.h"
#include "base/point.h"
#include "host/program.h"

namespace morvo {

class FormManagerBase;

// An error of the user interface.
struct UIException : MorvoException {
    using MorvoException::MorvoException;
    int GetStatus() const { return -1; }
};

// Runs work later, on the UI thread. Work can be posted from any thread.
class Handler {
  public:
    bool Post(std::function<void()> work);
    bool PostAtTime(std::function<void()> work, int64_t wallMs);
    bool PostDelayed(std::function<void()> work, int64_t delayMs);
    void Update();  // once a frame

  private:
    struct Entry {
        std::function<void()> work;
        int64_t wallMs, elapsedMs;  // when it is due; one of them is INT64_MAX
    };
    bool Add(Entry entry);
    std::vector<Entry> entries_;  // of the UI thread
};

// The program that the host runs: turns the calls of the host into updates and pictures of the
// forms. The game derives from it and overrides the hooks.
class IApplication : public Program {
  public:
    IApplication();
    ~IApplication() override;
    static IApplication& GetCurrentApp();

    // ---- The game's hooks
    virtual void OnCreate() {}  // pushes the first form
    virtual void OnUpdate();    // the forms; a game may set the frame rate before
    virtual void OnDraw();
    virtual void OnResume() {}
    virtual void OnSuspend() {}
    virtual void OnLeave() {}  // all forms have closed: the last chance to save
    virtual void OnDestroy() {}

    // Adds a function that is called at the end of each update.
    void OnUpdated(std::function<void()> handler) { updated_.push_back(std::move(handler)); }

    // The only way to end the program. Before the next step of the frame all forms finish, OnLeave
    // saves, and the program ends.
    void Terminate();
    void Error(const std::exception& e);  // tells the player, then leaves
    bool IsTermination() const { return termination_; }
    bool IsVisible() const { return visible_; }  // not in the background
    int64_t GetTotalFrames() const { return totalFrames_; }

    // ---- The UI thread
    static bool CheckUiThread() { return Jobs::IsUiThread(); }
    // On the UI thread, runs the work at once; from other threads, between two steps of a frame.
    // With `wait` it returns when the work is done and throws what that has thrown, or a
    // std::future_error if the program has ended before.
    static void RunOnUiThread(std::function<void()> work, bool wait = false);
    // Inside an update, runs the work at once and returns true; else at the beginning of the next
    // one.
    bool RunOnUpdate(std::function<void()> work);
    // Waits until the condition holds or the time is over (0: no limit). On the UI thread posted
    // work is done meanwhile, so the stack of forms can change.
    bool Wait(const std::function<bool()>& condition, int intervalMs, int timeoutMs = 0);
    bool IsWaiting() const { return waiting_; }
    Handler& GetHandler() { return handler_; }

    // ---- The screen
    void SetViewport(int width, int height) { viewport_ = {width, height}; }
    Size GetViewport() const { return viewport_; }
    // By how much game pixels are enlarged, in percent: whole hundreds from 100 on.
    float GetScaleRatio(bool forceAuto = false) const;
    void SetScaleRatio(float percent) { fixedScaleRatio_ = percent; }  // 0: automatic
    static void SetResolutionScaleRatio(int percent);                  // of the window's pixels

    // ---- The device
    enum Orientation { PORTRAIT, LANDSCAPE_RIGHT, UPSIDE_DOWN, LANDSCAPE_LEFT };
    int GetOrientation() const;
    bool IsSide() const { return GetOrientation() != PORTRAIT; }
    void SetOrientation(int) {}  // nothing to do: a window has no orientation of its own
    static bool IsTablet();
    static int GetSystemBarHeight();
    static int GetBattery();  // percent
    static bool IsBatteryCharging();
    static std::string GetPackageName();
    static std::string GetDataPath();
    // To be called when the player has answered a request for a permission. A new permission is
    // valid after a restart.
    void OnPermit(const std::string& permission);
    void OnNotPermit(const std::string& permission);
    void PermissionChangeReboot(bool reboot) { permissionReboot_ = reboot; }
    // Posts a form with the fields keyword1, keyword2 … When the job is done, GetRetOfSrvProc
    // returns the reply, or an empty text if there was none within ten seconds.
    JobHandle DoProcOnSrv(const std::string& url, const std::vector<std::string>& keys);
    static std::string GetRetOfSrvProc() { return GetCurrentApp().ret_; }
    std::vector<std::string> GetLaunchArguments() const;
    static std::vector<std::string> ParseArguments(std::string_view text);

    // ---- Called by the host
    void Create() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Input() override;
    void Repaint() override;
    bool Moves() override;
    void Pause(bool on) override;
    void Focus(bool on) override;
    void Close() override;
    void Quit() override;

  private:
    bool TerminateCheck();
    void Leave();

    static inline IApplication* instance_ = nullptr;
    bool termination_ = false, left_ = false, visible_ = false, paused_ = false;
    int64_t totalFrames_ = 0;
    int delayQuitFrames_ = 0;
    Size viewport_{240, 320};
    float fixedScaleRatio_ = 0;
    bool permissionReboot_ = true, updating_ = false, waiting_ = false;
    std::string ret_;
    Handler handler_;
    std::vector<std::function<void()>> updateTasks_;
    std::vector<std::function<void()>> updated_;
};

}  // namespace morvo
