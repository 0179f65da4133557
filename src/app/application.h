#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/errors.h"
#include "base/job.h"
#include "base/point.h"
#include "host/program.h"

namespace morvo {

class ResourceManager;

// An error in the user interface.
struct UIException : MorvoException {
    using MorvoException::MorvoException;
    enum { UNDEFINED, ILLEGAL_STATE, NO_RESOURCES, BUSY_RESOURCE, UNSUPPORTED_FORMAT };
    int GetStatus() const { return -1; }
};

// Runs functions later on the UI thread. They can be added from any thread.
class Handler {
  public:
    bool Post(std::function<void()> work);
    bool PostAtTime(std::function<void()> work, int64_t wallMs);
    bool PostDelayed(std::function<void()> work, int64_t delayMs);
    void Update();  // once per frame

  private:
    struct Entry {
        std::function<void()> work;
        int64_t wallMs, elapsedMs;  // time for the call; one of them is INT64_MAX
    };
    bool Add(Entry entry);
    std::vector<Entry> entries_;  // for the UI thread
};

// The program that the host runs. It converts the calls of the host into updates and pictures of
// the forms. The game derives a class from it and overrides the hooks.
class IApplication : public Program {
  public:
    IApplication();
    ~IApplication() override;
    static IApplication& GetCurrentApp();

    // ---- Hooks for the game
    virtual void OnAwake() {}   // before anything else
    virtual void OnCreate() {}  // pushes the first form
    virtual void OnStart() {}
    virtual void OnUpdate();  // updates the forms; a game can set the frame rate before
    virtual void OnDraw();
    virtual void OnResume() {}
    virtual void OnSuspend() {}
    virtual void OnRestart() {}  // the window has the focus …
    virtual void OnStop() {}     // … and has lost it
    virtual void OnLeave() {}    // all forms have closed; last chance to save
    virtual void OnDestroy() {}

    // Adds a function that is called at the end of each update.
    void OnUpdated(std::function<void()> handler) { updated_.push_back(std::move(handler)); }

    // Call only this to end the program. Before the next step of the frame all forms are finished,
    // OnLeave saves, and the program ends.
    void Terminate();
    void Error(const std::exception& e);  // tells the player, then ends the program
    bool IsTermination() const { return termination_; }
    bool Visibe() const { return visible_; }  // false in the background
    bool HasWindowFocus() const { return focus_; }
    bool Focus() const { return visible_ && focus_; }
    void Deactivate();  // after a break, so that the forms make no updates for it
    int64_t GetTotalFrames() const { return totalFrames_; }
    int64_t GetUpdateTime() const { return updateTime_; }  // of the last update, in milliseconds
    int64_t GetRenderTime() const { return renderTime_; }
    static bool IsRendering();  // whether a picture is being drawn

    // ---- The UI thread
    static bool CheckUiThread() { return Jobs::IsUiThread(); }
    // Runs the work on the UI thread: immediately if this is the UI thread, else between two steps
    // of a frame. With `wait` it returns after the work has ended, and throws its exception. If the
    // program ends first, it throws a std::future_error.
    static void RunOnUiThread(std::function<void()> work, bool wait = false);
    // During an update, runs the work immediately and returns true. Otherwise the work runs at the
    // start of the next update.
    bool RunOnUpdate(std::function<void()> work);
    // Waits until the condition is true or the time is over (0: no limit). On the UI thread, posted
    // work runs in the meantime, so the stack of forms can change.
    bool Wait(const std::function<bool()>& condition, int intervalMs, int timeoutMs = 0);
    bool IsWaiting() const { return waiting_; }
    // Sleeps. On the UI thread the surfaces still follow the size of the window.
    static void Sleep(int ms);
    Handler& GetHandler() { return handler_; }

    // ---- The screen
    void SetViewport(int width, int height) { viewport_ = {width, height}; }
    Size GetViewport() const { return viewport_; }
    // The scale of game pixels in percent; a multiple of 100.
    float GetScaleRatio(bool forceAuto = false) const;
    void SetScaleRatio(float percent) { fixedScaleRatio_ = percent; }  // 0: automatic
    static void SetResolutionScaleRatio(int percent);  // percent of the window's pixels
    static float GetResolutionScaleRatio();
    // The scale at which the shorter side is a multiple of 240 pixels.
    static float GetHalfResolutionScaleRatio();
    static int GetWidth();  // pixels of the picture …
    static int GetHeight();
    static int GetWidth2();  // … and of the window
    static int GetHeight2();

    // ---- The device
    enum Orientation { PORTRAIT, LANDSCAPE_RIGHT, UPSIDE_DOWN, LANDSCAPE_LEFT };
    int GetOrientation() const;
    bool IsSide() const { return GetOrientation() != PORTRAIT; }
    void SetOrientation(int) {}  // not needed: windows have no orientation
    static bool IsTablet();
    static int GetSystemBarHeight();
    static int GetBattery();  // in percent
    static bool IsBatteryCharging();
    static std::string GetPackageName();
    static std::string GetDataPath();
    static ResourceManager* GetResource();  // the pictures of Rodazivo; null until they are loaded
    static void SetReadyAd(bool ready) { readyAd_ = ready; }  // whether adverts are allowed now
    static bool GetReadyAd() { return readyAd_; }
    static std::string GetAdvertisingId();  // empty until the machine has returned it
    static std::string GetSourceURL();
    static std::optional<std::string> GetProperty(std::string_view key);  // "Platform": the model
    // Copies a folder with all its contents. If the folder does not exist, nothing happens.
    static void CopyDirectory(const std::filesystem::path& from, const std::filesystem::path& to);
    // Call these when the player has answered a request for a permission. A new permission is valid
    // after a restart.
    void OnPermit(const std::string& permission);
    void OnNotPermit(const std::string& permission);
    void PermissionChangeReboot(bool reboot) { permissionReboot_ = reboot; }
    const std::string& GetLastPermitPermissionName() const { return permitted_; }
    const std::string& GetLastNotPermitPermissionName() const { return refused_; }
    // Sends a form with the fields keyword1, keyword2 … After the job has ended, GetRetOfSrvProc
    // returns the answer, or an empty text if there was none within ten seconds.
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
    void Restart();  // closes all forms; this ends the program

    static inline IApplication* instance_ = nullptr;
    static inline bool readyAd_ = true;
    bool termination_ = false, left_ = false, visible_ = false, paused_ = false;
    int64_t totalFrames_ = 0;
    int delayQuitFrames_ = 0;
    Size viewport_{240, 320};
    float fixedScaleRatio_ = 0;
    bool permissionReboot_ = true, updating_ = false, focus_ = true;
    std::atomic<bool> waiting_ = false;
    std::string permitted_, refused_;
    int64_t updateTime_ = 0, renderTime_ = 0;
    std::string ret_;
    Handler handler_;
    std::vector<std::function<void()>> updateTasks_;
    std::vector<std::function<void()>> updated_;
};

}  // namespace morvo
