/*
 * Runs the frames of the program and connects it with events, pictures, panels and files.
 * NextFrame polls events, sends them to the open panel or to the input state, updates and paints
 * the program, and waits. A question to the player calls NextFrame again without the program, from
 * inside a call of the program; events that only the program can handle are kept in untold_
 * meanwhile. A derived class must call SetDataDir before the preferences are used, and StartScreen
 * before the first frame.
 */
#include "host/screen_host.h"

#include <sys/utsname.h>

#include <algorithm>
#include <fstream>

#include "base/clock.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/display_metrics.h"
#include "base/log.h"
#include "base/random.h"
#include "base/safe_file.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "host/desktop/gl_gpu.h"
#include "host/mixer.h"
#include "host/panel_painter.h"
#include "host/panels.h"
#include "host/preferences.h"
#include "host/program.h"

namespace morvo {

namespace fs = std::filesystem;

ScreenHost::ScreenHost(const Options& options)
    : options_(options), mixer_(std::make_unique<Mixer>()) {
    if (options.seed) Random::Seed(*options.seed);
    // The functions ask for the host when the time is read, not now, because this object is still
    // being constructed.
    Clock::SetSource({[] { return Host::Get().WallMs(); }, [] { return Host::Get().ElapsedMs(); }});
}
// Defined here because the header only declares the types that the unique_ptr members delete.
ScreenHost::~ScreenHost() = default;

void ScreenHost::SetDataDir(fs::path dir) {
    std::error_code error;
    fs::create_directories(dir, error);
    // Tests the result instead of the error, so a folder that already exists is fine.
    if (!fs::is_directory(dir, error))
        throw OptionError("the folder for saved games, " + dir.string() + ", cannot be made");
    dataDir_ = std::move(dir);
    preferences_ = std::make_unique<Preferences>(dataDir_ / "preferences");
}

// Players copy addresses with "/" at the end. It is the same service.
static std::string WithoutSlash(std::string address) {
    while (address.ends_with('/')) address.pop_back();
    return address;
}

// The address from the command line, or else that of the last time.
std::string ScreenHost::ServiceAddress() {
    constexpr const char* kKey = "service";
    // Without an option the stored address is used, which is empty if there is none.
    if (options_.service.empty()) return WithoutSlash(preferences_->GetString(kKey));
    // "none" forgets the stored address, so later starts without the option have none either.
    if (options_.service == "none")
        preferences_->DeleteKey(kKey);
    else
        preferences_->SetString(kKey, options_.service);
    preferences_->SaveIfPossible();
    // The address is stored as it was typed. The slashes are removed each time it is read.
    return WithoutSlash(preferences_->GetString(kKey));
}

static void MeasureDisplay() {
    Host& host = Host::Get();
    DisplayMetrics::Set(host.Density(), host.ScreenSize().width, host.ScreenSize().height);
}

void ScreenHost::StartScreen(Size size) {
    DisplayMetrics::measure = MeasureDisplay;
    gpu_ = std::make_unique<GlGpu>(size.width, size.height);
    painter_ = std::make_unique<PanelPainter>(*gpu_);
    // This must be last, because it resizes the screen of gpu_.
    SetWindowSize(size);
}

// The largest integer scale at which the smallest picture of the game fits.
static int WholeSteps(Size size) {
    // For 1080 x 1920 this is min(4, 6) = 4. A window below 240 x 320 gives 0, which is raised to
    // 1.
    return std::max(1, std::min(size.width / 240, size.height / 320));
}

// The game is drawn in squares of `step` pixels. With a lower resolution these squares are smaller,
// and the window enlarges the picture again. So it looks similar, and drawing is faster.
void ScreenHost::SetWindowSize(Size size) {
    // An empty size is ignored, and the last usable one stays.
    if (size.width < 1 || size.height < 1) return;
    windowSize_ = size;
    int step = WholeSteps(size);
    // With step 4, a resolution of 50 draws 2 pixels and enlarges them by 2. The result is at
    // least 1 and never more than step, even for percentages above 100.
    int drawn = std::clamp(step * resolution_ / 100, 1, step);
    enlarged_ = float(step) / float(drawn);
    // Rounds up, so that the enlarged picture covers the whole window: 1081 pixels at 2 of 4
    // become 541, which cover 1082.
    auto reduced = [&](int pixels) { return (pixels * drawn + step - 1) / step; };
    SetScreenSize({reduced(size.width), reduced(size.height)});
}

void ScreenHost::SetScreenSize(Size size) {
    // NextFrame comes here in every frame, so an unchanged size must not cost anything.
    if (size == size_) return;
    // Must be set before the metrics are updated, because MeasureDisplay reads it through
    // ScreenSize.
    size_ = size;
    DisplayMetrics::Update();
    gpu_->ResizeScreen(size.width, size.height);
    // The overlay has the old size. ShowFrame creates a new one when it needs it.
    if (overlay_) gpu_->Destroy(overlay_);
    overlay_ = 0;
    shown_ = 0;
    float fit = std::min(float(size.width) / 240, float(size.height) / 320);
    // Replaces a scale from SetGameScale. 540 x 960 fits 2.25 times and gets 2; 120 x 160 gets
    // 0.5, since a whole step would not fit.
    gameScale_ = fit < 1 ? fit : float(WholeSteps(size));
}

// Null until StartScreen was called.
Gpu* ScreenHost::GetGpu() { return gpu_.get(); }
SoundOutput* ScreenHost::GetSound() { return mixer_.get(); }

// ---- Running

int ScreenHost::Run(Program& program) {
    CompatPlugin::Init(Locale(), TimeZone());
    program.Create();
    program.Start();
    while (!ended_) NextFrame(&program);
    program.Quit();
    return exitCode_;
}

void ScreenHost::Quit(int exitCode) {
    // The first exit code counts; later calls do not change it.
    if (!ended_) exitCode_ = exitCode;
    ended_ = true;
}

// Without a program the game stands still, while a panel waits for its answer.
void ScreenHost::NextFrame(Program* program) {
    SetWindowSize(windowSize_);  // the resolution may have changed
    // Kept events come first, then the new ones, so the order is right. The list is local, because
    // a panel that opens during Dispatch adds to untold_.
    std::vector<Event> events = program ? std::exchange(untold_, {}) : std::vector<Event>();
    Poll(events);
    for (const Event& event : events) Dispatch(event, program);
    // Finishes a panel from OpenInput. The answer and the text must be taken before the panel is
    // deleted.
    if (panelIsInput_ && panel_->IsDone()) {
        inputResult_ = {panel_->Answer() == YES, panel_->Editor()->Text()};
        SetTextInput(false, {});
        panel_.reset();
        panelIsInput_ = false;
    }
    // An event may have ended the program, so it gets no further update.
    if (program && ended_) return;
    if (program && !isPaused_) {
        input_.NextFrame(frameSeconds_);
        program->Update();
        program->LateUpdate();
        program->PreRender();
        if (input_.Changed()) program->Input();
        Paint(*program);
    } else {
        ShowFrame();
    }
    // Tested again after the update, which may have ended the program. Without a program no
    // pictures are painted in between.
    WaitForFrame(isPaused_ || ended_ ? nullptr : program);
}

bool ScreenHost::PaintBetween(Program& program) {
    // The program hears of these events only in the next frame, but HandAhead can already use
    // them.
    Poll(untold_);
    if (panel_ || !program.Moves()) return false;
    Paint(program);
    return true;
}

void ScreenHost::Paint(Program& program) {
    program.Repaint();
    ShowFrame();
}

// How far the first finger, or the mouse with its left button held, has moved since the program
// was last told. If it was told (100, 50) and the last kept event is at (108, 50), the result is
// (8, 0).
PointF ScreenHost::HandAhead() {
    bool touches = !input_.Touches().empty();
    if (!touches && !input_.GetMouse().left) return {};
    PointF told = touches ? PointF{input_.Touches()[0].x, input_.Touches()[0].y}
                          : PointF{input_.GetMouse().x, input_.GetMouse().y};
    PointF now = told;
    for (const Event& event : untold_) {
        // The comparisons depend on the order of the kinds in Event.
        bool hand =
            touches ? event.kind <= Event::FingerUp && event.finger == input_.Touches()[0].finger
                    : event.kind >= Event::MouseMove && event.kind <= Event::MouseUp;
        if (hand) now = {event.x, event.y};
    }
    return now - told;
}

void ScreenHost::Dispatch(const Event& event, Program* program) {
    switch (event.kind) {
        case Event::Close:
            if (panel_) panel_->Handle(event);
            // Without the program this makes IsEnding true, so that the loops waiting for a panel
            // stop. It is reset when the kept event reaches the program.
            isClosing_ = !program;
            if (!program) return untold_.push_back(event);  // the program waits for a panel
            program->Close();
            return;
        case Event::FocusLost:
        case Event::FocusGained: {
            if (!program) return untold_.push_back(event);
            bool gained = event.kind == Event::FocusGained;
            // If the game has opened a page and loses the focus to it, the game is paused. If it
            // loses the focus to another window, it is not.
            if (isAway_ || isPaused_) Pause(*program, !gained);
            if (!gained) input_.Clear();  // no event tells what is released over another window
            program->Focus(gained);
            return;
        }
        case Event::Minimized:
        case Event::Restored:
            if (!program) return untold_.push_back(event);
            return Pause(*program, event.kind == Event::Minimized);
        case Event::FingerDown:
        case Event::MouseDown:
            if (!program || !isAway_) break;
            // The program gets both calls, as after a normal return. If it is already paused, the
            // first does nothing.
            Pause(*program, true);  // the player has come back, but there was no focus event
            Pause(*program, false);
            break;
        default:
            break;
    }
    // While a panel is open, the game does not see fingers, mouse or keys.
    if (panel_)
        HandlePanel(event);
    else
        input_.Add(event);
}

void ScreenHost::Pause(Program& program, bool on) {
    // The program is told only of changes, but isAway_ is reset in any case when the player is
    // back.
    if (isPaused_ != on) program.Pause(on);
    isPaused_ = on;
    if (!on) isAway_ = false;
}

void ScreenHost::HandlePanel(Event event) {
    auto scale = float(std::max(1, painter_->Scale()));
    // Converts screen pixels to those of the panel: 120 at scale 3 becomes 40. Wheel events keep
    // their values.
    if (event.kind != Event::Wheel) event.x /= scale, event.y /= scale;
    if (TextEditor* editor = panel_->Editor(); editor && event.kind == Event::KeyDown) {
        if (event.control && (event.key == Key::C || event.key == Key::X)) {
            // Cutting copies the selection first, because the insertion then replaces it with
            // nothing.
            SetClipboard(editor->Selection());
            if (event.key == Key::X) editor->Insert("");
            return;
        }
        if (event.control && event.key == Key::V)
            event = {.kind = Event::Text, .text = Clipboard()};
    }
    panel_->Handle(event);
}

void ScreenHost::ShowFrame() {
    bool hasToast = !toast_.empty() && ElapsedMs() < toastEnd_;
    shown_ = 0;
    if (panel_ || hasToast) {
        if (!overlay_) overlay_ = gpu_->CreateTarget(size_.width, size_.height);
        // Panels are drawn on a copy, so the picture of the game stays unchanged and can be shown
        // again when the game does not repaint.
        gpu_->Copy(0, overlay_);
        int scale = WholeSteps(size_);
        painter_->Begin(overlay_, size_.width, size_.height, scale);
        if (panel_) {
            // The caret is visible for 500 ms and then hidden for 500 ms.
            panel_->Draw(*painter_, ElapsedMs() / 500 % 2 == 0);
            Rect caret = panel_->CaretArea();
            if (panel_->Editor())
                SetTextInput(true, {caret.x * scale, caret.y * scale, caret.width * scale,
                                    caret.height * scale});
        }
        if (hasToast) painter_->Toast(toast_);
        painter_->End();
        // The next Repaint must draw to the screen again, not to the overlay.
        gpu_->SetTarget(0);
        shown_ = overlay_;
    }
    Show(shown_);
}

// ---- Panels

std::unique_ptr<Panel> ScreenHost::Ask(std::unique_ptr<Panel> panel) {
    // The panel gets the next events, so the game would not notice that a held finger or key is
    // released.
    input_.Clear();
    std::swap(panel_, panel);  // an earlier panel is shown again afterwards
    // Otherwise NextFrame would take the answer of this panel for that of OpenInput.
    bool wasInput = std::exchange(panelIsInput_, false);
    // Closing the window also closes an open panel. A panel that is opened after that is still
    // shown.
    bool isLast = IsEnding();
    while (!panel_->IsDone() && (isLast || !IsEnding())) NextFrame(nullptr);
    if (panel_->Editor()) SetTextInput(false, {});
    // Puts the earlier panel back on top and returns the answered one. So questions can be nested.
    std::swap(panel_, panel);
    panelIsInput_ = wasInput;
    return panel;
}

int ScreenHost::Dialog(int type, const std::string& title, const std::string& text,
                       const std::vector<std::string>& captions) {
    bool ja = IsJapanese();
    // Captions decide the number of choices, at most 3; without them the type does.
    size_t count = !captions.empty()            ? std::min<size_t>(captions.size(), 3)
                   : type == DIALOG_YESNOCANCEL ? 3
                   : type == DIALOG_YESNO       ? 2
                                                : 1;
    std::vector<Panel::Choice> choices{{YES, ja ? "はい" : "Yes"},
                                       {NO, ja ? "いいえ" : "No"},
                                       {CANCEL, ja ? "キャンセル" : "Cancel"}};
    choices.resize(count);
    if (count == 1) choices = {{OK, "OK"}};
    // The captions replace the texts but not the answers: with "Copy" and "Close", the first still
    // answers YES and the second NO.
    for (size_t i = 0; i < count && i < captions.size(); i++) choices[i].caption = captions[i];
    // Two choices have no CANCEL, so NO takes its place.
    return Ask(MakeMessageBox(title, text, choices, count == 2 ? NO : CANCEL))->Answer();
}

// Returns at once. NextFrame closes the panel later and stores the result; until then InputDone is
// false.
void ScreenHost::OpenInput(const InputRequest& request) {
    bool ja = IsJapanese();
    std::string yes = request.yes.empty() ? "OK" : request.yes;
    std::string no = request.no.empty() ? (ja ? "キャンセル" : "Cancel") : request.no;
    input_.Clear();
    panel_ = MakeTextPanel(request.title, request.text, false, {{YES, yes}, {CANCEL, no}});
    panelIsInput_ = true;
}
bool ScreenHost::InputDone() { return !panelIsInput_; }
// The result can be taken once; after that it is empty.
Host::InputResult ScreenHost::TakeInput() { return std::exchange(inputResult_, {}); }

Host::InputResult ScreenHost::AskInput(const InputRequest& request) {
    OpenInput(request);
    while (panelIsInput_ && !IsEnding()) NextFrame(nullptr);
    return TakeInput();
}

std::string ScreenHost::EditText(const std::string& text, int, int) {
    auto panel = Ask(MakeTextPanel("", text, true,
                                   {{OK, "OK"}, {CANCEL, IsJapanese() ? "キャンセル" : "Cancel"}}));
    // Without OK the text stays as it was.
    return panel->Answer() == OK ? panel->Editor()->Text() : text;
}

int ScreenHost::Choose(const std::string& title, const std::string& text,
                       const std::vector<std::string>& captions) {
    std::vector<Panel::Choice> choices;
    // The answer is the index of the caption, since the size is read before the choice is added.
    // The -1 below differs from all of them.
    for (const std::string& caption : captions) choices.push_back({int(choices.size()), caption});
    return Ask(MakeMessageBox(title, text, std::move(choices), -1))->Answer();
}

void ScreenHost::Toast(const std::string& text) {
    Log::DebugLog(text);
    toast_ = text;
    constexpr int kLetter = 30;  // ms; it may be the place of a file
    // Longer texts stay longer. The size is in bytes: "Copied to the clipboard" has 23, which
    // gives 2690 ms.
    toastEnd_ = ElapsedMs() + 2000 + kLetter * int64_t(text.size());
}

// ---- Device

std::string ScreenHost::Model() {
    // Filled with zeros, so that the texts are empty if uname fails.
    utsname name{};
    uname(&name);
    return std::string(name.sysname) + " " + name.machine;
}

std::optional<std::string> ScreenHost::LaunchText() {
    std::string text;
    for (const std::string& argument : options_.all) {
        // Quotes keep arguments with blanks, and empty ones, recognizable: -a, my file and an
        // empty one become -a "my file" "".
        bool hasBlank = argument.empty() || argument.find(' ') != argument.npos;
        text += (text.empty() ? "" : " ") + (hasBlank ? '"' + argument + '"' : argument);
    }
    if (text.empty()) return std::nullopt;
    return text;
}

// ---- Files

std::optional<std::string> ScreenHost::StorePicture(const std::string& name,
                                                    std::span<const uint8_t> png, bool temporary) {
    // Only a plain file name is accepted, so the picture cannot land in another folder or be
    // hidden.
    if (name.empty() || name[0] == '.' || name.find('/') != name.npos) return std::nullopt;
    fs::path folder = temporary ? dataDir_ / "captures" : PictureDir();
    std::error_code error;
    fs::create_directories(folder, error);
    std::ofstream file(folder / name, std::ios::binary);
    file << AsText(png);
    // Some errors appear only when the last bytes are written, so the file is closed before the
    // test.
    file.close();
    if (!file) return std::nullopt;
    return (folder / name).string();
}

void ScreenHost::ClearCaptures() {
    // A folder that cannot be removed is no reason to stop. StorePicture creates it again when
    // needed.
    std::error_code error;
    fs::remove_all(dataDir_ / "captures", error);
}

// A key can be any text, so its bytes are written as hexadecimal digits.
fs::path ScreenHost::BytesFile(const std::string& key) const {
    std::string name;
    // The key "a/b" gives the file k612f62. The k marks finished files for ByteKeys and gives an
    // empty key a name too.
    for (unsigned char c : key) name += fmt::format("{:02x}", c);
    return dataDir_ / "bytes" / ("k" + name);
}

void ScreenHost::PutBytes(const std::string& key, std::span<const uint8_t> bytes) {
    WriteFileSafely(BytesFile(key), bytes);
}
std::optional<std::vector<uint8_t>> ScreenHost::GetBytes(const std::string& key) {
    return ReadFile(BytesFile(key).string());
}
bool ScreenHost::HasBytes(const std::string& key) { return FileExists(BytesFile(key).string()); }
void ScreenHost::RemoveBytes(const std::string& key) {
    std::error_code error;
    fs::remove(BytesFile(key), error);
}
std::vector<std::string> ScreenHost::ByteKeys() {
    std::vector<std::string> keys;
    std::error_code error;
    // If the folder cannot be opened, for example because nothing was stored yet, the list is
    // empty.
    for (const auto& entry : fs::directory_iterator(dataDir_ / "bytes", error)) {
        std::string name = entry.path().filename().string(), key;
        if (name[0] != 'k') continue;  // from an interrupted write
        // Reads two digits for each byte after the k, so k612f gives "a/".
        for (size_t i = 1; i + 1 < name.size(); i += 2)
            key += char(ParseByte(name.substr(i, 2), 16));
        keys.push_back(key);
    }
    // The order of files in a folder is not specified.
    std::ranges::sort(keys);
    return keys;
}

// ---- Leaving the game

bool ScreenHost::OpenUrl(const std::string& address) {
    // Links to a phone's store do not work here. Our own website offers the same.
    const std::string& url = address.starts_with("market://") ? Config::URL_SITE : address;
    // Open starts another program, so other kinds of addresses, such as local files, are refused.
    if (!url.starts_with("https://") && !url.starts_with("http://")) return false;
    // isAway_ lets Dispatch pause the game when the focus goes to the page.
    if (Open(url)) return isAway_ = true;
    // If there is no browser, the player can copy the address.
    bool ja = IsJapanese();
    // YES is the first button, which copies. The result is still false, since no page was opened.
    if (Dialog(DIALOG_INFO, ja ? "ページを開けません" : "No browser found", url,
               {ja ? "コピー" : "Copy", ja ? "閉じる" : "Close"}) == YES)
        SetClipboard(url);
    return false;
}

bool ScreenHost::OpenMail(const std::string& subject, const std::string& text) {
    auto encode = [](const std::string& plain) {
        // Line breaks in a mailto address are written as CR LF, so "a<br>b" becomes a%0D%0Ab.
        std::string lines = StringUtil::Replace(plain, "<br>", "\n");
        return PercentEncode(StringUtil::Replace(lines, "\n", "\r\n"));
    };
    if (!Open("mailto:?subject=" + encode(subject) + "&body=" + encode(text))) return false;
    return isAway_ = true;
}

void ScreenHost::Share(const std::string& text, const std::string& url,
                       const std::string& picture) {
    // The tab is added only between two parts that are both present.
    SetClipboard(text + (text.empty() || url.empty() ? "" : "\t") + url);
    bool ja = IsJapanese();
    // `picture` is only shown, as the place of a file; the text and address are copied in both
    // cases.
    Toast(picture.empty() ? (ja ? "コピーしました" : "Copied to the clipboard")
                          : (ja ? "画像を保存しました\n" : "Picture saved\n") + picture);
}

}  // namespace morvo
