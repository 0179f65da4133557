/*
 * Runs the game in a desktop window through SDL: it opens window and sound, turns SDL events into
 * those of the game and shows the finished pictures. WaitForFrame sets the pace and fits extra
 * pictures between two updates, relying on the times that Paint measures. MeasureWindow keeps the
 * ratio of pixels to window points, which mouse and caret positions need. Notifications wait in
 * memory until Poll finds them due and starts another program for them.
 */
#include "host/desktop/desktop_host.h"

#include <SDL.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>

#include "base/log.h"
#include "host/desktop/context_settings.h"
#include "host/desktop/gl_gpu.h"
#include "host/desktop/keys.h"
#include "host/mixer.h"
#include "host/preferences.h"

namespace morvo {

namespace fs = std::filesystem;

namespace {

// Turns standard error off while this object exists. If something is missing, libraries write many
// lines; the game reports it in one line.
class Hush {
  public:
    // The copy keeps the real standard error reachable, so the destructor can put it back. Until
    // then the whole process is silent, including its other threads.
    Hush() : kept_(dup(STDERR_FILENO)) {
        int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~Hush() {
        dup2(kept_, STDERR_FILENO);
        close(kept_);
    }

  private:
    int kept_;
};

// Starts it without a shell, because the words may come from outside.
bool StartProgram(std::vector<std::string> words) {
    // The words were taken by value, so their memory can be changed and lives until the start is
    // over. The list must end with a null pointer.
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    // Other programs rely on the signals that the game ignores.
    sigset_t all;
    // An ignored signal stays ignored in a started program, unless it is reset like this. The
    // reset takes effect only with the flag set below.
    sigfillset(&all);
    posix_spawnattr_t traits;
    posix_spawnattr_init(&traits);
    posix_spawnattr_setsigdefault(&traits, &all);
    posix_spawnattr_setflags(&traits, POSIX_SPAWN_SETSIGDEF);
    pid_t process = 0;
    bool started =
        posix_spawnp(&process, arguments[0], nullptr, &traits, arguments.data(), environ) == 0;
    posix_spawnattr_destroy(&traits);
    // True means only that the process began. Nobody waits for its result here; Poll collects it
    // after its end.
    return started;
}

// Counts from an arbitrary moment, so only differences mean something. Changes of the wall clock
// do not disturb it.
double Seconds() {
    return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency());
}
void WaitUntil(double seconds) {
    // Fractions of a millisecond are cut off: 0.0165 seconds become a delay of 16 ms. A time that
    // has passed returns at once.
    if (double left = seconds - Seconds(); left > 0) SDL_Delay(uint32_t(left * 1000));
}

// Converts "de_AT.UTF-8" to "de-AT". Without a language it is English.
std::string LocaleOf(std::string name) {
    // "de_DE@euro" becomes "de-DE". "C.UTF-8" leaves only "C", which is too short for a language
    // and gives English.
    name = name.substr(0, name.find_first_of(".@"));
    if (name.size() < 2 || name == "POSIX") return "en-US";
    std::replace(name.begin(), name.end(), '_', '-');
    return name;
}

}  // namespace

DesktopHost::DesktopHost(const Options& options) : ScreenHost(options) {
    OpenWindow(options.size);
    fs::path data = options.data;
    if (data.empty()) {
        // SDL creates this folder if necessary and returns memory that must be freed with
        // SDL_free.
        char* folder = SDL_GetPrefPath("", "brindle-court");
        if (!folder)
            throw OptionError("no folder for saved games: set HOME, or name one with --data DIR");
        data = folder;
        SDL_free(folder);
    }
    SetDataDir(data);
    OpenSound();
}

DesktopHost::~DesktopHost() {
    // The sound thread calls mixer_, so the device has to be closed before the members are
    // destroyed.
    CloseSound();
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void DesktopHost::OpenWindow(Size size) {
    // Without these two hints SDL could report one touch twice, as a finger and as a mouse, or a
    // click as a touch.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, "Brindle Court");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // The unnamed Hush lives until the end of this statement, so it covers SDL_Init and nothing
    // after it.
    bool works = (Hush(), SDL_Init(SDL_INIT_VIDEO) == 0);
    // Without a display SDL uses a driver that shows nothing, and reports no error.
    std::string driver = works ? SDL_GetCurrentVideoDriver() : "";
    if (!works || driver == "offscreen" || driver == "dummy") {
        // The message is fetched before SDL is shut down. It stays empty if SDL started with a
        // driver that shows nothing.
        std::string reason = works ? "" : SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw NoDisplay("there is no display" + (reason.empty() ? "" : " (" + reason + ")"));
    }
    // These values remain if SDL cannot tell the usable area.
    SDL_Rect screen{0, 0, 1280, 800};
    SDL_GetDisplayUsableBounds(0, &screen);
    // A width of 0 means that no size was asked for, and it stays 0 here.
    size = {std::min(size.width, screen.w), std::min(size.height, screen.h)};
    if (!size.width) {  // the largest integer scale, and the full width of the screen
        // A usable area of 1920 × 1080 gives min(8, 3) = 3 steps, so the window gets 1728 × 960.
        int steps = std::clamp(std::min(screen.w / 240, (screen.h - 40) / 320), 1, 6);
        size = {std::max(240 * steps, screen.w * 9 / 10), 320 * steps};
    }
    // SDL reads these attributes when it creates the window and the context, so they must be set
    // first.
    SetContextAttributes();
    window_ = SDL_CreateWindow("Brindle Court", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               size.width, size.height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window_ || !SDL_GL_CreateContext(window_))
        throw std::runtime_error(std::string("this display has no OpenGL ES 3: ") + SDL_GetError());
    SDL_SetWindowMinimumSize(window_, 240, 320);
    SDL_GL_SetSwapInterval(0);  // the game controls its own speed
    // SDL 2 starts with text input on where there is no screen keyboard. SetTextInput turns it on
    // when it is needed.
    SDL_StopTextInput();
    SDL_DisplayMode mode;
    // An unknown rate is reported as 0. Like other rates below 30, it leaves the default in place.
    if (SDL_GetWindowDisplayMode(window_, &mode) == 0 && mode.refresh_rate >= 30)
        pictureSeconds_ = 1.0 / mode.refresh_rate;
    StartScreen(MeasureWindow());
}

// With 3456 pixels for 1728 points the scale is 2. It must be measured again after each change of
// size, since the window may have moved to another screen.
Size DesktopHost::MeasureWindow() {
    Size pixels, points;
    SDL_GL_GetDrawableSize(window_, &pixels.width, &pixels.height);
    SDL_GetWindowSize(window_, &points.width, &points.height);
    pointScale_ = float(pixels.width) / float(std::max(1, points.width));
    return pixels;
}

// Also called when the window returns from being minimized. mixer_ must exist by then and outlive
// the device.
void DesktopHost::OpenSound() {
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.userdata = mixer_.get();
    // SDL calls this on its own thread. A frame has two channels of two bytes, so 4096 bytes are
    // 1024 frames.
    wanted.callback = [](void* mixer, uint8_t* buffer, int bytes) {
        static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<int16_t*>(buffer), bytes / 4);
    };
    {
        Hush hush;
        // Since no other format is accepted as a result, SDL converts where necessary and the
        // division by 4 stays right.
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
            soundDevice_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }
    // A device is paused when it has just been opened.
    if (soundDevice_)
        SDL_PauseAudioDevice(soundDevice_, 0);
    else
        Log::DebugLog("no sound device: the game stays silent");
}

void DesktopHost::CloseSound() {
    // Setting the number to 0 prevents closing twice, for instance when the game ends while
    // minimized. It also makes WaitForFrame move the mixer on.
    if (soundDevice_) SDL_CloseAudioDevice(std::exchange(soundDevice_, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// ---- Place and time

std::string DesktopHost::Locale() {
    // A language from the options comes first, then the one from the preferences, then the
    // environment. An empty value counts as not set.
    if (!options_.language.empty()) return ScreenHost::Locale();
    if (std::string tried = GetPreferences()->GetString("LANGUAGE_EMULATION"); !tried.empty())
        return tried;
    for (const char* setting : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* name = std::getenv(setting); name && *name) return LocaleOf(name);
    return LocaleOf("");
}

// This clock can jump when the system time is set. The times of notifications are compared with
// it.
int64_t DesktopHost::WallMs() {
    namespace chrono = std::chrono;
    return chrono::duration_cast<chrono::milliseconds>(
               chrono::system_clock::now().time_since_epoch())
        .count();
}

int64_t DesktopHost::ElapsedMs() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);  // the only clock that also counts while a laptop sleeps
    return int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1000000;
}

std::string DesktopHost::TimeZone() {
    // The variable may start with a colon, which is not part of the name.
    if (const char* zone = std::getenv("TZ"); zone && *zone) return *zone == ':' ? zone + 1 : zone;
    std::error_code error;
    std::string link = fs::read_symlink("/etc/localtime", error).string();
    // A link to "/usr/share/zoneinfo/Europe/Vienna" gives "Europe/Vienna"; "zoneinfo/" has 9
    // letters. If the link cannot be read, the text is empty and the search goes on.
    if (size_t found = link.find("zoneinfo/"); found != link.npos) return link.substr(found + 9);
    std::string name;  // some systems copy the file and write its name into the list
    std::getline(std::ifstream("/etc/timezone"), name);
    return name;
}

// The lower limit prevents a division by zero.
void DesktopHost::SetFrameRate(int fps) { frameSeconds_ = 1 / float(std::clamp(fps, 1, 1000)); }

// Without a program there are no extra pictures, only the wait. During a pause the event that ends
// the sleep stays in the queue for Poll.
void DesktopHost::WaitForFrame(Program* program) {
    // A paused game sleeps until the next event. Notifications can be up to a second late.
    if (isPaused_ && !ended_) return void(SDL_WaitEventTimeout(nullptr, 1000));
    // After a long frame the next one starts immediately. The game does not run faster to catch up.
    nextFrame_ = std::max(nextFrame_ + double(frameSeconds_), Seconds());
    // Paints more pictures only if this does not delay the next update.
    bool quick = paintSeconds_ < pictureSeconds_ * 0.8;
    // With updates every 0.05 s and pictures every 0.0167 s, two extra pictures fit. The third
    // would end at the update itself and is left out by the margin of 1 ms.
    while (program && quick && painted_ + pictureSeconds_ < nextFrame_ - 0.001) {
        double shown = painted_ + pictureSeconds_;
        // Painting starts earlier by the time it is expected to take, so that the picture is ready
        // at `shown`.
        WaitUntil(shown - paintSeconds_);
        stepPart_ = PartAt(shown);
        if (!PaintBetween(*program)) break;
    }
    WaitUntil(nextFrame_);
    // The first picture after an update shows the start of the movement to the new places.
    stepPart_ = quick ? PartAt(nextFrame_ - double(frameSeconds_)) : 1;
    // Without a device nothing calls Mix, so the sounds are moved on here by the length of one
    // step. Otherwise they would never end.
    if (!soundDevice_) mixer_->Skip(int(float(Mixer::rate) * frameSeconds_));
}

// The part of the step that has passed at the end of a picture shown now. So the last picture of a
// step shows the end of all movements.
float DesktopHost::PartAt(double seconds) const {
    // With steps of 0.05 s, pictures of 0.01 s and the next update at 1.0, a picture at 0.96
    // leaves 0.03 and gives 0.4. One at 0.99 gives 1.
    double left = nextFrame_ - seconds - pictureSeconds_;
    return std::clamp(float(1 - left / double(frameSeconds_)), 0.0f, 1.0f);
}

// A slow picture raises the estimate at once, and quick ones lower it by at most a tenth each:
// after 10 ms, pictures of 2 ms give 9, then 8.1. So one quick picture does not bring the extra
// ones back too early.
void DesktopHost::Paint(Program& program) {
    double begin = Seconds();
    ScreenHost::Paint(program);
    painted_ = Seconds();
    paintSeconds_ = std::max(painted_ - begin, paintSeconds_ * 0.9);
}

// ---- Events

void DesktopHost::Poll(std::vector<Event>& events) {
    while (waitpid(-1, nullptr, WNOHANG) > 0) {  // programs that were started from here
    }
    // The notes are sorted by time, so the loop can stop at the first one that is not due.
    while (!notes_.empty() && notes_.begin()->first <= WallMs()) {
        // After "--" a text that begins with a dash is not taken for an option.
        StartProgram({"notify-send", "--", "Brindle Court", notes_.begin()->second});
        notes_.erase(notes_.begin());
    }
    SDL_Event event;
    while (SDL_PollEvent(&event)) Translate(event, events);
}

// SDL's ids can be any large numbers, while the game gets small ones. If ids 7 and 9 are 0 and 1,
// and 7 lifts, the next finger becomes 0. The entry is freed only after its number was read, so
// the lifting event still carries it.
int DesktopHost::FingerNumber(int64_t id, bool lifts) {
    auto place = std::ranges::find(fingers_, id);
    if (place == fingers_.end()) {
        place = std::ranges::find(fingers_, -1);
        if (place == fingers_.end()) place = fingers_.insert(place, -1);
        *place = id;
    }
    int number = int(place - fingers_.begin());
    if (lifts) *place = -1;
    return number;
}

void DesktopHost::Translate(const SDL_Event& e, std::vector<Event>& events) {
    // SDL reports the mouse in window points: with a pointScale_ of 2 and an enlarged_ of 4, 100
    // becomes 50.
    auto mouse = [&](Event::Kind kind, int x, int y, int button) {
        bool shift = SDL_GetModState() & KMOD_SHIFT;
        events.push_back({.kind = kind,
                          .x = float(x) * pointScale_ / enlarged_,
                          .y = float(y) * pointScale_ / enlarged_,
                          .button = button,
                          .shift = shift});
    };
    // Finger positions come as parts of the window from 0 to 1, so they need no pointScale_.
    auto finger = [&](Event::Kind kind) {
        Size size = ScreenSize();
        int number = FingerNumber(e.tfinger.fingerId, kind == Event::FingerUp);
        events.push_back({.kind = kind,
                          .x = e.tfinger.x * float(size.width),
                          .y = e.tfinger.y * float(size.height),
                          .finger = number});
    };
    switch (e.type) {
        case SDL_QUIT:
            events.push_back({Event::Close});
            break;
        case SDL_FINGERDOWN:
            finger(Event::FingerDown);
            break;
        case SDL_FINGERMOTION:
            finger(Event::FingerMove);
            break;
        case SDL_FINGERUP:
            finger(Event::FingerUp);
            break;
        case SDL_MOUSEMOTION:
            mouse(Event::MouseMove, e.motion.x, e.motion.y, 0);
            break;
        case SDL_MOUSEBUTTONDOWN:
            mouse(Event::MouseDown, e.button.x, e.button.y, e.button.button);
            break;
        case SDL_MOUSEBUTTONUP:
            mouse(Event::MouseUp, e.button.x, e.button.y, e.button.button);
            break;
        case SDL_MOUSEWHEEL:
            events.push_back({.kind = Event::Wheel, .y = e.wheel.preciseY});
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            uint16_t with = e.key.keysym.mod;
            bool isDown = e.type == SDL_KEYDOWN;
            // Alt and Enter switch the screen, and the game does not get this key press. Repeats
            // are left out, or holding the keys would switch back and forth.
            if (isDown && !e.key.repeat && e.key.keysym.sym == SDLK_RETURN && (with & KMOD_ALT))
                return ToggleFullscreen();
            events.push_back({.kind = isDown ? Event::KeyDown : Event::KeyUp,
                              .key = KeyOf(e.key.keysym.sym),
                              .shift = (with & KMOD_SHIFT) != 0,
                              .control = (with & KMOD_CTRL) != 0});
            break;
        }
        case SDL_TEXTINPUT:
            events.push_back({.kind = Event::Text, .text = e.text.text});
            break;
        // Text that an input method is still composing; the finished text arrives as
        // SDL_TEXTINPUT.
        case SDL_TEXTEDITING:
            events.push_back({.kind = Event::Composition, .text = e.edit.text});
            break;
        case SDL_WINDOWEVENT:
            inWindow_ = {};  // it may have been covered
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
                events.push_back({Event::FocusGained});
            if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) events.push_back({Event::FocusLost});
            if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) {
                CloseSound();  // even silence would wake the machine forty times per second
                events.push_back({Event::Minimized});
            }
            if (e.window.event == SDL_WINDOWEVENT_RESTORED) {
                // This event also comes when a maximized window gets its normal size back, and
                // then the sound is still open.
                if (!soundDevice_) OpenSound();
                events.push_back({Event::Restored});
            }
            if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                SetWindowSize(MeasureWindow());
                events.push_back({Event::Resized});
            }
            break;
        default:
            break;
    }
}

void DesktopHost::ToggleFullscreen() {
    // Any bit of the flag counts as full screen. This mode keeps the resolution of the desktop.
    bool isFull = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void DesktopHost::Show(uint32_t picture) {
    std::pair shown(picture, gpu_->changes);
    // Stores the new pair and compares the old one. The same picture number is shown again if
    // gpu_->changes differs.
    if (std::exchange(inWindow_, shown) == shown) return;  // the window already shows it
    Size window;
    SDL_GL_GetDrawableSize(window_, &window.width, &window.height);
    gpu_->ShowInWindow(picture, window.height, enlarged_);
    SDL_GL_SwapWindow(window_);
}

// ---- Functions outside of the game

void DesktopHost::SetTextInput(bool on, const Rect& caret) {
    if (on) {
        // The reverse of the conversion for the mouse, because SDL expects window points. The area
        // is passed on even if input is already on, so the window of the input method can follow
        // the caret.
        auto unit = [&](int pixels) { return int(float(pixels) * enlarged_ / pointScale_); };
        SDL_Rect area{unit(caret.x), unit(caret.y), std::max(1, unit(caret.width)),
                      unit(caret.height)};
        SDL_SetTextInputRect(&area);
    }
    if (on == takesText_) return;
    takesText_ = on;
    on ? SDL_StartTextInput() : SDL_StopTextInput();
}

void DesktopHost::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

std::string DesktopHost::Clipboard() {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    // SDL owns the format of this memory, so it is copied first and freed with SDL_free.
    SDL_free(text);
    return copy;
}

bool DesktopHost::Open(const std::string& address) { return StartProgram({"xdg-open", address}); }

// Only stored here; Poll shows it once its time has come, so the game must still be running then.
void DesktopHost::Notify(int64_t time, const std::string& text, const std::string&) {
    notes_.emplace(time, text);
}
void DesktopHost::CancelNotes(bool, bool planned) {
    // Only notes that were not shown yet can be withdrawn here.
    if (planned) notes_.clear();
}

// The folder for pictures of the desktop. Its name depends on the player's language.
fs::path DesktopHost::PictureDir() {
    const char* home = std::getenv("HOME");
    if (!home || !*home) return ScreenHost::PictureDir();
    const char* config = std::getenv("XDG_CONFIG_HOME");
    // If the file is missing, the loop below has no lines and "Pictures" in the home folder
    // remains.
    std::ifstream in((config && *config ? fs::path(config) : fs::path(home) / ".config") /
                     "user-dirs.dirs");
    fs::path pictures = fs::path(home) / "Pictures";
    std::string key = "XDG_PICTURES_DIR=\"";
    for (std::string line; std::getline(in, line);) {
        if (!line.starts_with(key)) continue;
        // The line XDG_PICTURES_DIR="$HOME/Bilder" gives $HOME/Bilder, where $HOME is then
        // replaced. Paths that do not start at the root are ignored.
        std::string folder = line.substr(key.size(), line.rfind('"') - key.size());
        if (folder.starts_with("$HOME")) folder.replace(0, 5, home);
        if (folder.starts_with("/")) pictures = folder;
    }
    return pictures / "Brindle Court";
}

Host::Battery DesktopHost::GetBattery() {
    Battery battery;
    std::error_code error;
    // With the error code a missing folder means no entries instead of an exception, and the
    // default battery is returned.
    for (const auto& supply : fs::directory_iterator("/sys/class/power_supply", error)) {
        std::string status, scope;
        int level = 0;
        std::getline(std::ifstream(supply.path() / "scope"), scope);
        if (scope == "Device") continue;  // of a mouse or a pen
        // A supply without a readable capacity, such as a mains adapter, is skipped. If several
        // remain, the last one counts.
        if (!(std::ifstream(supply.path() / "capacity") >> level)) continue;
        std::getline(std::ifstream(supply.path() / "status"), status);
        battery = {status == "Charging" ? 2 : 3, level};
    }
    return battery;
}

}  // namespace morvo
