/*
 * Plays a script against the program and feeds it made-up input instead of that of a user. Poll
 * executes lines until one of them puts events into plan_, and then hands out one entry of plan_
 * per call, so an entry is what happens in one frame. A line that throws NotYet is tried again a
 * frame later, while another exception ends a script from a file and skips a typed line.
 * WaitForFrame moves the clock on by counting frames and does not sleep, so the same script and
 * seed give the same times.
 */
#include "host/scripted/scripted_host.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <thread>

#include "base/errors.h"
#include "base/job.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "host/desktop/gl_gpu.h"
#include "host/desktop/offscreen_context.h"
#include "host/mixer.h"
#include "host/panels.h"
#include "host/png.h"
#include "host/scripted/looks.h"

namespace morvo {

namespace fs = std::filesystem;

namespace {

// For how many frames a line is tried: for one that waits for the game, and for a command of the
// program
constexpr int kPatience = 200, kCommandPatience = 10000;

// Scripts can write quotes around a text, to keep spaces at its ends
std::string WithoutQuotes(const std::string& text) {
    // A single quote character is not a pair, hence the check of the size.
    bool quoted = text.size() > 1 && text.front() == '"' && text.back() == '"';
    return quoted ? text.substr(1, text.size() - 2) : text;
}

}  // namespace

// Thrown by a line that cannot be done yet. The line is tried again in the next frame.
struct ScriptedHost::NotYet : MorvoException {
    // With frames of 50 ms, the default of 200 tries is ten seconds of the game.
    explicit NotYet(const std::string& what, int frames = kPatience)
        : MorvoException(what), patience(frames) {}
    int patience;
};

ScriptedHost::ScriptedHost(const Options& options, Script script)
    : ScreenHost(options),
      script_(std::move(script)),
      startMs_(options.timeMs.value_or(1901264400000)),  // 1 April 2030, 9 o'clock
      bytes_(options.seed.value_or(1)) {
    // Without a seed both generators start from 1, so that runs can be repeated.
    if (!options.seed) Random::Seed(1);
    fs::path data = options.data;
    if (data.empty()) {
        std::string name = (fs::temp_directory_path() / "brindle-court-XXXXXX").string();
        // mkdtemp writes the real name over the six X, so name is valid as a path only after this
        // call.
        if (!mkdtemp(name.data())) throw OptionError("cannot make a folder like " + name);
        // Set only for a folder made here. The destructor deletes what this names, so it must stay
        // empty when the folder comes from the options.
        ownDataDir_ = data = name;
    }
    SetDataDir(data);
    OpenOffscreenContext();
    StartScreen(options.size.width ? options.size : Size{480, 640});
    AddExpectation("opened", [this](const std::string& address) {
        return opened_ == address ? "" : "the last page is '" + opened_ + "'";
    });
    // Without a text, any error is a fault. With one, every error must contain it and at least one
    // must have occurred.
    AddExpectation("clean", [](const std::string& wanted) -> std::string {
        std::vector<std::string> errors = Log::FirstErrors();
        for (const std::string& error : errors)
            if (wanted.empty() || error.find(wanted) == error.npos)
                return "an error was caught: " + error;
        return wanted.empty() || !errors.empty() ? "" : "that error never came";
    });
    // This fails as long as the game runs, so the line is tried again until the game ends. Run
    // then counts it as done.
    AddExpectation(
        "end", [](const std::string&) { return "the game goes on"; }, SOON);
}

ScriptedHost::~ScriptedHost() {
    std::error_code error;
    // The overload with an error code does not throw for a file that cannot be removed, which
    // matters in a destructor.
    if (!ownDataDir_.empty()) fs::remove_all(ownDataDir_, error);
}

int ScriptedHost::Run(Program& program) {
    Jobs::SetImmediate(true);
    int result = ScreenHost::Run(program);
    // The game ended while "expect end" was still waiting, which is what the line wanted. This
    // works only for the last line of a script.
    if (next_ + 1 == script_.lines.size() && script_.lines[next_].text == "end") next_++;
    // Lines left over are a failure, unless the script itself quit or the program already reports
    // a failure of its own.
    if (result || quits_ || next_ == script_.lines.size()) return result;
    std::fprintf(stderr, "%s:%d: the game has ended before this line\n", script_.name.c_str(),
                 script_.lines[next_].number);
    return 1;
}

void ScriptedHost::AddExpectation(const std::string& name, Fault fault, Patience patience) {
    // Several checks can share a name, and Expect then wants all of them to pass. A command, in
    // contrast, replaces an earlier one of the same name.
    expected_[name].push_back({std::move(fault), patience});
}
void ScriptedHost::AddCommand(const std::string& name, Command begin) {
    commands_[name] = std::move(begin);
}

std::string ScriptedHost::RandomBytes(int count) {
    std::string bytes;
    while (int(bytes.size()) < count) bytes += char(bytes_());
    return bytes;
}

void ScriptedHost::Show(uint32_t) {
    if (gpu_) gpu_->Flush();
}

void ScriptedHost::WaitForFrame(Program*) {
    frame_++;
    // The sound moves on by the same 50 ms as the clock, a twentieth of the rate, so that both
    // stay in step.
    mixer_->Skip(Mixer::rate * frameMs / 1000);
}

bool ScriptedHost::Open(const std::string& address) {
    // Nothing is really opened. The address is kept for the expectation "opened".
    opened_ = address;
    return true;
}

// Reads the next typed line. False: the input has ended.
bool ScriptedHost::Hear() {
    std::string row;
    // "ready" tells whoever types that a row can be sent. It must be flushed, because output to a
    // pipe is buffered and both sides would wait for each other. An empty row, a comment or a
    // faulty row leads to another "ready". For a script from a file the loop ends at once.
    while (script_.isTyped() && std::puts("ready") >= 0 && std::fflush(stdout) == 0 &&
           std::getline(std::cin, row))
        try {
            script_.lines = ParseScript(script_.name, row).lines;
            next_ = 0;
            if (!script_.lines.empty()) return true;
        } catch (const OptionError& fault) {
            std::fprintf(stderr, "%s\n", fault.what());
        }
    if (script_.isTyped()) std::fputs("-: the input has ended, so the game ends\n", stderr);
    return false;
}

// Lines that need no time are done in the same frame.
void ScriptedHost::Poll(std::vector<Event>& events) {
    if (ended_) events.push_back({Event::Close});  // an open panel gets no answer any more
    // A line that plans no events leaves plan_ empty, so the next line follows in the same call. A
    // tap plans three entries, so the next line has to wait until these are handed out.
    while (plan_.empty() && !ended_) {
        if (next_ == script_.lines.size() && !Hear()) return Quit(exitCode_);
        // Hear replaces the vector of lines, so this reference must be taken after it.
        const ScriptLine& line = script_.lines[next_];
        try {
            Execute(line);
            tries_ = 0;
            next_++;
        } catch (const std::exception& fault) {
            auto* notYet = dynamic_cast<const NotYet*>(&fault);
            if (notYet && ++tries_ < notYet->patience) {
                // The empty entry ends the loop and lets one frame pass before the line is tried
                // again. isDone_ is kept, so a command of the program is not begun twice.
                Plan({});
                continue;
            }
            std::fprintf(stderr, "%s:%d: %s %s: %s\n", script_.name.c_str(), line.number,
                         line.command.c_str(), line.text.c_str(), fault.what());
            if (!script_.isTyped()) return Quit(1);
            // A typed script goes on after a fault. The function of a failed command must be
            // dropped, or the next such command would poll it instead of beginning its own.
            isDone_ = nullptr, tries_ = 0, next_++;
        }
    }
    if (plan_.empty()) return;
    events.insert(events.end(), plan_.front().begin(), plan_.front().end());
    plan_.pop_front();
}

Event ScriptedHost::Finger(Event::Kind kind, float x, float y, int finger) const {
    // Scripts give places in game pixels, while events use the scaled pixels of the screen.
    return {.kind = kind, .x = x * gameScale_, .y = y * gameScale_, .finger = finger};
}

void ScriptedHost::Execute(const ScriptLine& line) {
    const std::string& command = line.command;
    const std::vector<float>& n = line.numbers;
    // Commands of the program are looked up first, so they can replace the ones below. The first
    // try begins the command, and later tries ask whether it is done.
    if (auto own = commands_.find(command); own != commands_.end()) {
        if (!isDone_) isDone_ = own->second(line.text);
        if (!isDone_()) throw NotYet("it takes too long", kCommandPatience);
        isDone_ = nullptr;
    } else if (command == "wait") {
        for (int i = 0; i < int(n[0]); i++) Plan({});
    } else if (command == "tap" && n.empty()) {
        Tap(WithoutQuotes(line.text));
    } else if (command == "tap") {
        Plan({Finger(Event::FingerDown, n[0], n[1])});
        Plan({Finger(Event::FingerUp, n[0], n[1])});
        Plan({});
    } else if (command == "press") {
        // A release has no numbers of its own, so it lifts the finger where the last press put it.
        pressedX_ = n[0], pressedY_ = n[1];
        Plan({Finger(Event::FingerDown, n[0], n[1])});
    } else if (command == "release") {
        Plan({Finger(Event::FingerUp, pressedX_, pressedY_)});
        Plan({});
    } else if (command == "drag") {
        Plan({Finger(Event::FingerDown, n[0], n[1])});
        // Starts at 1 and includes the last step, so the finger reaches the target before it is
        // lifted: from 100 to 200 in 4 steps it moves to 125, 150, 175 and 200. With N = 0 the
        // loop is skipped, and so is the division.
        for (float i = 1; i <= n[4]; i++)
            Plan({Finger(Event::FingerMove, n[0] + (n[2] - n[0]) * i / n[4],
                         n[1] + (n[3] - n[1]) * i / n[4])});
        Plan({Finger(Event::FingerUp, n[2], n[3])});
        Plan({});
    } else if (command == "wheel") {
        Event move = Finger(Event::MouseMove, n[0], n[1]);
        // Both events are in one entry, with the move first, so that the wheel turns at the wanted
        // place.
        Plan({move, {.kind = Event::Wheel, .y = n[2]}});
    } else if (command == "pinch") {
        // The numbers are distances between two fingers on one level, with X in the middle. For X
        // = 240 and a distance of 100 they are at 190 and 290.
        auto both = [&](Event::Kind kind, float distance) {
            Plan({Finger(kind, n[0] - distance / 2, n[1], 0),
                  Finger(kind, n[0] + distance / 2, n[1], 1)});
        };
        both(Event::FingerDown, n[2]);
        for (float i = 1; i <= n[4]; i++) both(Event::FingerMove, n[2] + (n[3] - n[2]) * i / n[4]);
        both(Event::FingerUp, n[3]);
        Plan({});
    } else if (command == "key") {
        Key key = FindKey(line.text);
        for (int i = 0; i < int(n[0]); i++) {
            Plan({{.kind = Event::KeyDown, .key = key}});
            Plan({{.kind = Event::KeyUp, .key = key}});
            Plan({});
        }
    } else if (command == "type") {
        // Fails at once instead of waiting, so an earlier line must have opened the panel.
        if (!panel_ || !panel_->Editor()) throw MorvoException("no text panel is open");
        Plan({{.kind = Event::Text, .text = line.text}});
    } else if (command == "answer") {
        Answer(line.text);
    } else if (command == "resize") {
        SetWindowSize(ParseSize(line.text));
        Plan({{.kind = Event::Resized}});
    } else if (command == "focus") {
        Plan({{.kind = line.text == "on" ? Event::FocusGained : Event::FocusLost}});
    } else if (command == "minimize") {
        Plan({{.kind = line.text == "on" ? Event::Minimized : Event::Restored}});
    } else if (command == "picture") {
        TakePicture(line.text);
    } else if (command == "expect") {
        Expect(line.text);
    } else if (command == "await") {
        Await(line.text);
    } else if (command == "meet") {
        Meet(line.text);
    } else if (command == "workers") {
        // Immediate jobs are the default from Run, so "on" has to switch them off.
        Jobs::SetImmediate(line.text == "off");
    } else if (command == "close") {
        Plan({{.kind = Event::Close}});
    } else if (command == "quit") {
        // Tells Run that the lines after this one were left out on purpose.
        quits_ = true;
        Quit(exitCode_);
    } else {
        // Reached by names that are in the table of script.cpp but that the program has not added,
        // such as "town" without an AddCommand for it.
        throw MorvoException("there is no such command");
    }
}

void ScriptedHost::Tap(const std::string& text) {
    // An open panel comes before the game, so the text must then be one of its answers.
    if (panel_) {
        if (!panel_->Press(text)) throw NotYet("the question has no such answer");
        return Plan({});
    }
    auto place = findText_ ? findText_(text) : std::nullopt;
    if (!place) {
        // If the text is not shown, this throws with the more exact reason. The line below is for
        // a text that is shown but has no place to touch.
        Expect("shows " + text);
        throw NotYet("it cannot be touched");
    }
    // The finder's place is used as it is. Finger would multiply it by the scale.
    Plan({{.kind = Event::FingerDown, .x = place->x, .y = place->y}});
    Plan({{.kind = Event::FingerUp, .x = place->x, .y = place->y}});
    Plan({});
}

void ScriptedHost::Answer(const std::string& word) {
    if (!panel_) throw MorvoException("no question is open");
    // The second number is tried if the panel lacks the first, so "yes" also works on a panel that
    // has just OK. Other words are taken as captions.
    static const std::map<std::string, std::vector<int>> meanings = {
        {"yes", {YES, OK}}, {"ok", {OK, YES}}, {"no", {NO, CANCEL}}, {"cancel", {CANCEL, NO}}};
    auto meaning = meanings.find(word);
    bool pressed = meaning == meanings.end()
                       ? panel_->Press(word)
                       : panel_->Press(meaning->second[0]) || panel_->Press(meaning->second[1]);
    if (!pressed) throw MorvoException("the question has no such answer");
    Plan({});
}

void ScriptedHost::Expect(const std::string& text) {
    size_t blank = std::min(text.find(' '), text.size());
    auto found = expected_.find(text.substr(0, blank));
    if (found == expected_.end()) throw MorvoException("there is no such expectation");
    // The first fault decides. A check with SOON is tried again in later frames, and one with NOW
    // fails the line.
    for (const auto& [fault, patience] : found->second) {
        std::string what = fault(WithoutQuotes(std::string(Trim(text.substr(blank)))));
        if (what.empty()) continue;
        if (patience == SOON) throw NotYet(what);
        throw MorvoException(what);
    }
}

void ScriptedHost::Await(const std::string& text) try {
    Expect(text);
} catch (const NotYet& fault) {
    constexpr auto kFrame = std::chrono::milliseconds(5);
    std::this_thread::sleep_for(kFrame);
    // 10 s / 5 ms allows 2000 tries. A frame passes between tries, so the clock of the game can
    // move on by about 100 seconds meanwhile.
    throw NotYet(fault.what(), std::chrono::seconds(10) / kFrame);
}

// Each of the two games creates a file in the same folder and waits for the file of the other one.
// Meanwhile their clocks stand still, so they always run in the same way.
void ScriptedHost::Meet(const std::string& name) const {
    constexpr auto kStep = std::chrono::milliseconds(5);
    if (options_.meet.empty()) throw MorvoException("--meet must name a folder");
    fs::path place = options_.meet / name;
    fs::create_directories(place);
    // The process id keeps the two files apart. They are not removed, so a name used again would
    // be met at once.
    std::ofstream(place / std::to_string(getpid())).close();
    // One minute in steps of 5 ms makes 12000 tries.
    for (int left = std::chrono::minutes(1) / kStep; left > 0; left--) {
        if (std::distance(fs::directory_iterator(place), {}) > 1) return;
        std::this_thread::sleep_for(kStep);
    }
    throw MorvoException("no other game has come to this line");
}

Pixels ScriptedHost::ReadPicture() {
    Size size = ScreenSize();
    Pixels picture{size.width, size.height,
                   std::vector<uint32_t>(size_t(size.width * size.height))};
    gpu_->ReadPixels(shown_, 0, 0, size.width, size.height, picture.data.data());
    for (uint32_t& pixel : picture.data) pixel |= 0xFF000000;  // a window ignores alpha
    return picture;
}

void ScriptedHost::TakePicture(const std::string& name) {
    // Saved before it is compared, so that the picture can be looked at even if Check throws.
    SavePicture(options_.data / name);
    fs::path script = script_.name;
    // A typed script is named "-", which has no extension, so its pictures are saved but not
    // compared.
    if (script.has_extension() && options_.language == "en")
        Looks(script.replace_extension(".look")).Check(name, ReadPicture());
}

void ScriptedHost::SavePicture(const fs::path& file) {
    std::vector<uint8_t> png = EncodePng(ReadPicture());
    std::error_code error;
    // The error is ignored here, because the file then cannot be written and the check at the end
    // throws.
    if (file.has_parent_path()) fs::create_directories(file.parent_path(), error);
    std::ofstream out(file, std::ios::binary);
    out << AsText(png);
    // Closing writes what is still buffered, so a failure of that is also seen by the check below.
    out.close();
    if (!out) throw MorvoException("cannot write " + file.string());
}

}  // namespace morvo
