#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "base/job.h"
#include "base/point.h"
#include "host/program.h"

namespace morvo {

class FormManagerBase;

// The program as the host sees it: turns the host's calls into updates and pictures of the forms.
// The game derives from it and hangs its own start and end into the hooks.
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
    virtual void OnDestroy() {}

    // Whoever wants to do something at the end of each update.
    void OnUpdated(std::function<void()> handler) { updated_.push_back(std::move(handler)); }

    void Terminate();
    void Error(const std::exception& e);  // tells the player and ends the program
    bool IsTermination() const { return termination_; }
    bool IsVisible() const { return visible_; }
    bool HasWindowFocus() const { return visible_; }
    int64_t GetTotalFrames() const { return totalFrames_; }

    // ---- The UI thread
    static bool CheckUiThread() { return Jobs::IsUiThread(); }
    // At once on the UI thread; from elsewhere between two steps of its frame.
    static void RunOnUiThread(std::function<void()> work, bool wait = false);

    // ---- The screen
    void SetViewport(int width, int height) { viewport_ = {width, height}; }
    Size GetViewport() const { return viewport_; }
    // By how much game pixels are enlarged, in percent: whole hundreds from 100 on.
    float GetScaleRatio(bool forceAuto = false) const;
    void SetScaleRatio(float percent) { fixedScaleRatio_ = percent; }  // 0: automatic
    std::vector<std::string> GetLaunchArguments() const;
    static std::vector<std::string> ParseArguments(std::string_view text);

    // ---- Called by the host
    void Create() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Input() override;
    void Repaint() override;
    void Pause(bool on) override;
    void Focus(bool on) override;
    void Quit() override;

  private:
    bool TerminateCheck();

    static inline IApplication* instance_ = nullptr;
    bool termination_ = false, visible_ = false, paused_ = false;
    int64_t totalFrames_ = 0;
    int delayQuitFrames_ = 0;
    Size viewport_{240, 320};
    float fixedScaleRatio_ = 0;
    std::vector<std::function<void()>> updated_;
};

}  // namespace morvo
