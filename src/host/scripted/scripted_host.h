#pragma once

#include <deque>
#include <map>
#include <random>

#include "host/png.h"
#include "host/screen_host.h"
#include "host/scripted/script.h"

namespace morvo {

// Runs a play script without a window, as fast as possible. Its clock is virtual: each frame takes
// 50 ms.
class ScriptedHost : public ScreenHost {
  public:
    ScriptedHost(const Options& options, Script script);
    ~ScriptedHost() override;

    int Run(Program& program) override;
    bool PlaysScript() override { return true; }
    void AddExpectation(const std::string& name, Fault fault, Patience patience = NOW) override;
    void AddCommand(const std::string& name, Command begin) override;
    void SetTextFinder(TextFinder find) override { findText_ = std::move(find); }
    int64_t WallMs() override { return startMs_ + frame_ * frameMs; }
    int64_t ElapsedMs() override { return frame_ * frameMs; }
    std::string RandomBytes(int count) override;

    void SavePicture(const std::filesystem::path& file);  // the picture that a window would show

  protected:
    void Poll(std::vector<Event>& events) override;
    void Show(uint32_t picture) override;
    void WaitForFrame(Program*) override;
    bool Open(const std::string& address) override;
    void SetClipboard(const std::string& text) override { clipboard_ = text; }
    std::string Clipboard() override { return clipboard_; }

  private:
    static constexpr int frameMs = 50;

    struct NotYet;
    struct Expectation {
        Fault fault;
        Patience patience;
    };

    bool Hear();
    void Execute(const ScriptLine& line);
    void Tap(const std::string& text);
    void Answer(const std::string& word);
    void Expect(const std::string& text);
    void Await(const std::string& text);
    void Meet(const std::string& name) const;
    Pixels ReadPicture();
    void TakePicture(const std::string& name);
    void Plan(std::vector<Event> frame) { plan_.push_back(std::move(frame)); }
    Event Finger(Event::Kind kind, float x, float y, int finger = 0) const;

    Script script_;
    bool quits_ = false;                   // because of a line of the script
    size_t next_ = 0;                      // index of the next line
    int tries_ = 0;                        // how often the current line was tried
    std::function<bool()> isDone_;         // function of the running command
    std::deque<std::vector<Event>> plan_;  // events for the next frames
    float pressedX_ = 0, pressedY_ = 0;
    int64_t startMs_, frame_ = 0;
    std::map<std::string, std::vector<Expectation>> expected_;
    std::map<std::string, Command> commands_;
    TextFinder findText_;
    std::string clipboard_;
    std::string opened_;  // the last page or email
    std::mt19937_64 bytes_;
    std::filesystem::path ownDataDir_;  // removed at the end
};

}  // namespace morvo
