#pragma once

#include <map>

#include "host/screen_host.h"

struct SDL_Window;
union SDL_Event;

namespace morvo {

// The machine has no display for a window.
class NoDisplay : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The game in a window.
class DesktopHost : public ScreenHost {
  public:
    explicit DesktopHost(const Options& options);  // throws NoDisplay
    ~DesktopHost() override;

    void SetFrameRate(int fps) override;
    float StepPart() override { return stepPart_; }
    std::string Locale() override;
    std::string TimeZone() override;
    int64_t WallMs() override;
    int64_t ElapsedMs() override;
    Battery GetBattery() override;
    void Notify(int64_t time, const std::string& text, const std::string& option) override;
    void CancelNotes(bool shown, bool planned) override;

  protected:
    void Poll(std::vector<Event>& events) override;
    void Show(uint32_t picture) override;
    void WaitForFrame(Program* program) override;
    void Paint(Program& program) override;
    bool Open(const std::string& address) override;
    void SetTextInput(bool on, const Rect& caretArea) override;
    void SetClipboard(const std::string& text) override;
    std::string Clipboard() override;
    std::filesystem::path PictureDir() override;

  private:
    void OpenWindow(Size size);
    Size MeasureWindow();  // in pixels
    void OpenSound();
    void CloseSound();
    float PartAt(double seconds) const;
    void Translate(const SDL_Event& event, std::vector<Event>& events);
    int FingerNumber(int64_t id, bool lifts);
    void ToggleFullscreen();

    SDL_Window* window_ = nullptr;
    uint32_t soundDevice_ = 0;
    std::pair<uint32_t, uint64_t> inWindow_;  // the visible picture, and its state
    float pointScale_ = 1;                    // pixels for one unit of the window system
    std::vector<int64_t> fingers_;
    double nextFrame_ = 0;
    double pictureSeconds_ = 1.0 / 60;       // time between two pictures of the display
    double paintSeconds_ = 1, painted_ = 0;  // duration of a paint, and the time of the last one
    float stepPart_ = 1;                     // see StepPart()
    std::multimap<int64_t, std::string> notes_;  // planned; lost when the game ends
    bool takesText_ = false;
};

}  // namespace morvo
