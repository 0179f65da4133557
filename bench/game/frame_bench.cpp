#include <benchmark/benchmark.h>

#include <ctime>

#include "game/common/app_data.h"
#include "game/fixture/robot.h"
#include "game/program/game_form.h"
#include "game/program/main.h"
#include "graphics/renderer.h"
#include "language/language.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Plays its script, and then the benchmark decides how many frames follow.
class StopwatchHost : public ScriptedHost {
  public:
    StopwatchHost(const Options& options, const char* script, benchmark::State& state)
        : ScriptedHost(options, ParseScript("bench", script)), state_(state) {
        AddExpectation("start", [this](const std::string&) {
            running_ = true;
            return "";
        });
    }
    ~StopwatchHost() override { Language::Set(Language::JAPANESE); }  // as before the test
    Gpu* GetGpu() override { return &gpu_; }

  protected:
    void Poll(std::vector<Event>& events) override {
        if (!running_) return ScriptedHost::Poll(events);
        if (state_.KeepRunning()) return;
        state_.counters["draw calls"] = Renderer::Get().drawCalls;
        state_.counters["quads"] = Renderer::Get().quads;
        Quit(0);
    }

    benchmark::State& state_;
    bool running_ = false;

  private:
    BlindGpu gpu_;
};

// Saves the time when the script reaches a milestone.
class MilestoneHost final : public ScriptedHost {
  public:
    MilestoneHost(const Options& options, const char* script)
        : ScriptedHost(options, ParseScript("bench", script)) {
        AddExpectation("milestone", [this](const std::string&) {
            milestones.push_back(double(std::clock()) / CLOCKS_PER_SEC);
            return "";
        });
    }
    Gpu* GetGpu() override { return &gpu_; }

    std::vector<double> milestones;  // processor time in seconds

  private:
    BlindGpu gpu_;
};

// A plot of 4 × 4 cells is moved through a full town, from one edge of the screen to the other and
// back, so that the view moves, too.
class DraggingHost final : public StopwatchHost {
  public:
    using StopwatchHost::StopwatchHost;

  protected:
    void Poll(std::vector<Event>& events) override {
        constexpr int kTurn = 60;
        constexpr float kEdges[] = {1270, 10};
        StopwatchHost::Poll(events);
        if (!running_) return;
        Pos cursor = game::GameForm::GetCursor();
        moves_ += std::exchange(cursor_, cursor) != cursor;
        state_.counters["moves"] = moves_;
        if (frame_++ % kTurn == 0)
            events.push_back(
                {.kind = Event::FingerMove, .x = kEdges[frame_ / kTurn % 2], .y = 360});
    }

  private:
    int frame_ = 0, moves_ = 0;
    Pos cursor_;
};

constexpr const char* kToTown = R"(
wait 140
tap 120 286
wait 10
tap 118 307
wait 60
key Return
wait 50
key Return
wait 50
key Return
wait 70
key Return
wait 70
key Return
wait 70
key Return
wait 5
expect form 1
expect start
wait 1
)";

// The time for one frame of the town, without the work of the graphics processor.
void Show(benchmark::State& state, const char* script, Size window) {
    Options options;
    options.content = std::getenv("CONTENT_DIR");
    options.size = window;
    options.language = "en";
    StopwatchHost host(options, script, state);
    host.AddExpectation("square", [](const std::string&) {
        constexpr Location kSquare{142, 122};  // of the city
        game::AppData::Get().frmGame_->LookAt(kSquare);
        return "";
    });
    game::Main program;
    host.Run(program);
}
void ShowTown(benchmark::State& state) { Show(state, kToTown, {480, 854}); }
BENCHMARK(ShowTown)->Unit(benchmark::kMicrosecond);

// … of the largest possible realm, at noon, in the largest window. By then the view may have
// flown to something that was found.
void ShowCity(benchmark::State& state) {
    Show(state, "town city\nuntil 12:00\nexpect square\nexpect start\nwait 1", {1920, 1080});
}
BENCHMARK(ShowCity)->Iterations(1000)->Unit(benchmark::kMicrosecond);

// The time from the start of the program to the title, or from the title's button into that realm.
void StartAndContinue(benchmark::State& state, bool isTitle) {
    TemporaryFolder folder;
    Options options;
    options.content = std::getenv("CONTENT_DIR");
    options.data = folder.Path();
    options.size = {1280, 720};
    options.language = "en";
    auto play = [&](const char* script) {
        MilestoneHost host(options, script);
        game::Main program;
        host.Run(program);
        return host.milestones;
    };
    if (!isTitle) play("town city\nclose\nexpect end");
    for (auto _ : state) {
        double begin = double(std::clock()) / CLOCKS_PER_SEC;
        std::vector<double> at = isTitle ? play("wait 4\nexpect milestone")
                                         : play(
                                               "tap \"Start\"\nexpect milestone\n"
                                               "expect form 1\nwait 1\nexpect milestone");
        state.SetIterationTime(isTitle ? at.at(0) - begin : at.at(1) - at.at(0));
    }
}
void StartToTitle(benchmark::State& state) { StartAndContinue(state, true); }
void ContinueCity(benchmark::State& state) { StartAndContinue(state, false); }
BENCHMARK(StartToTitle)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ContinueCity)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

void DragGhost(benchmark::State& state) {
    Options options;
    options.content = std::getenv("CONTENT_DIR");
    options.size = {1280, 720};
    options.language = "en";
    DraggingHost host(options, R"(
town village
open build
tap "Small plot"
wait 5
tap "Small plot"
wait 10
press 320 180
wait 5
expect start
wait 1
)",
                      state);
    game::Main program;
    host.Run(program);
}
BENCHMARK(DragGhost)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
