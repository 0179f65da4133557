/*
 * Leads the program from Create to Quit and hands each frame to the jobs, the sound, the forms and
 * the renderer. Update, LateUpdate, Input and Repaint work only while TerminateCheck finds no
 * reason to end. An exception while starting, updating or drawing goes to Error, which shows a
 * dialog and ends the game. The end has two steps: Terminate marks it and informs the forms, then
 * Leave runs once, finishes the forms and quits the host or boots through ApplicationManager.
 */
#include "app/application.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "app/application_manager.h"
#include "app/canvas.h"
#include "app/dialog.h"
#include "app/form_manager_base.h"
#include "base/config.h"
#include "base/hooks.h"
#include "base/interface_base.h"
#include "base/log.h"
#include "base/log_details.h"
#include "base/profiler.h"
#include "base/text.h"
#include "graphics/offscreen.h"
#include "graphics/renderer.h"
#include "graphics/seb.h"
#include "graphics/sound.h"
#include "host/host.h"
#include "host/morvo_plugin.h"
#include "host/player_prefs.h"
#include "io/asset_reader.h"
#include "language/language.h"

namespace morvo {

// The base constructor registers the program, so the constructor of a derived class can already
// use GetCurrentApp.
IApplication::IApplication() { instance_ = this; }
IApplication::~IApplication() {
    // Sound and renderer shut down while the instance is still registered, so their code can still
    // reach it.
    SoundPlayer::Shutdown();
    Renderer::Shutdown();
    instance_ = nullptr;
}

IApplication& IApplication::GetCurrentApp() {
    if (!instance_) throw std::logic_error("the program does not exist yet");
    return *instance_;
}

// ---- The frame

void IApplication::Create() {
    // An exception in one step skips all later ones, including OnCreate. Language::Init has to
    // come before MorvoPlugin::Init, which receives the language.
    try {
        Jobs::Init();
        OnAwake();
        Hooks::model = [] { return Host::Get().Model(); };
        Hooks::preference = [](const std::string& key) { return PlayerPrefs::GetString(key); };
        InterfaceObject::readText = [](const std::string& path) -> std::optional<std::string> {
            std::optional<Bytes> data = AssetReader::GetData(path);
            // A missing file gives no value, which differs from an empty text.
            if (!data) return std::nullopt;
            return std::string(AsText(*data));
        };
        AssetReader::SetFolder(Host::Get().ContentDir());
        Language::Init();
        MorvoPlugin::Init(Language::Get(), Config::PRINT);
        MorvoPlugin::CancelNotifications(true, false);
        MorvoPlugin::SetNotificationBackground(false);
        // A host can lack graphics or sound. Then the renderer is not initialized here, and
        // Repaint asks IsReady before it uses it.
        if (Gpu* gpu = Host::Get().GetGpu()) Renderer::Init(*gpu);
        if (SoundOutput* sound = Host::Get().GetSound()) SoundPlayer::Init(*sound);
        if (Config::MULTIPLE_PACKAGE) {
            const Assembly* assembly = ApplicationManager::Current();
            // The first start keeps a copy of the static fields. Later starts put them back, so
            // OnCreate finds the same values each time.
            if (ApplicationManager::CheckBackupedStaticFields(assembly))
                ApplicationManager::RestoreStaticFields(assembly);
            else
                ApplicationManager::BackupStaticFields(assembly);
        }
        OnCreate();
    } catch (const std::exception& e) {
        Error(e);
    }
}

void IApplication::Start() {
    try {
        OnStart();
    } catch (const std::exception& e) {
        Error(e);
    }
    // Also reached when OnStart has failed.
    visible_ = true;
}

namespace {

// Measures real time, because the clock of a play script stands still during a frame.
class Stopwatch {
  public:
    explicit Stopwatch(int64_t& ms) : ms_(ms) {}
    // The time is written when the scope ends, so an early return or an exception is measured,
    // too. The referenced number must live longer than the stopwatch.
    ~Stopwatch() {
        ms_ = std::chrono::duration_cast<std::chrono::milliseconds>(Now() - begin_).count();
    }

  private:
    static std::chrono::steady_clock::time_point Now() { return std::chrono::steady_clock::now(); }
    int64_t& ms_;
    std::chrono::steady_clock::time_point begin_ = Now();
};

}  // namespace

void IApplication::Update() {
    // While the end is delayed, nothing else runs. From 3, the third update quits the host.
    if (delayQuitFrames_ > 0) {
        if (--delayQuitFrames_ == 0) Host::Get().Quit();
        return;
    }
    if (TerminateCheck()) return;
    totalFrames_++;
    Profiler::FrameUpdate();
    Stopwatch stopwatch(updateTime_);
    updating_ = true;
    try {
        auto sample = Profiler::BeginSample("Update");
        SoundPlayer::GetInstance().UpdateJingle();
        Jobs::Update();
        handler_.Update();
        // The list is emptied before the first task runs. A task can therefore add another one,
        // which waits for the next frame.
        for (auto& task : std::exchange(updateTasks_, {})) task();
        Seb::ThisFrameRenderAnimation();
        OnUpdate();
        // The size is read again in each round, so a handler that is added here still runs in this
        // frame.
        for (size_t i = 0; i < updated_.size(); i++) {
            std::function<void()> handler = updated_[i];  // a copy, because it can add others
            handler();
        }
        Language::Update();
    } catch (const std::exception& e) {
        Error(e);
    }
    // Stands after the catch, so an error does not leave the flag set.
    updating_ = false;
    // If this update closed the last form or failed, the program leaves now and not one frame
    // later.
    TerminateCheck();
}

void IApplication::LateUpdate() {
    // The jobs get a turn here and in Repaint, too, not only in Update.
    if (!TerminateCheck()) Jobs::Update();
}

void IApplication::Input() {
    if (!TerminateCheck()) Canvas::GetInstance().OnInputUpdate();
}

// Logs how often each picture was drawn in this frame.
static void LogDrawCalls() {
    int sum = 0;
    std::string lines;
    for (const auto& [name, calls] : Log::EndLogDrawCall()) {
        sum += calls;
        lines += fmt::format("\n[{:2}] {}", calls, name.empty() ? "unknown" : name);
    }
    Log::Info(fmt::format("========== DrawCallLog ==========\ncalls [{}]{}", sum, lines));
}

// Logs the position of each drawn picture in this frame, sorted by depth.
static void LogMeshes() {
    auto meshes = Log::EndLogMesh();
    // The greatest Z comes first. Pictures of equal depth keep the order in which they were
    // logged.
    std::ranges::stable_sort(meshes, std::greater(), &Log::MeshLog::Z);
    std::string lines;
    const Log::MeshLog* last = nullptr;
    for (const Log::MeshLog& mesh : meshes) {
        // A new line starts when the picture or the depth changes. Two pictures of the same name
        // and depth in a row share one line with two positions.
        if (!last || last->Image != mesh.Image || last->Z != mesh.Z)
            lines += fmt::format("\n[{}] {} ", mesh.Z, mesh.Image);
        lines += fmt::format("({},{})", mesh.X, mesh.Y);
        last = &mesh;
    }
    Log::Info("========== Mesh ==========" + lines);
}

void IApplication::Repaint() {
    if (TerminateCheck()) return;
    // Runs before the stopwatch starts, so the jobs do not count as drawing time.
    Jobs::Update();
    Stopwatch stopwatch(renderTime_);
    try {
        auto sample = Profiler::BeginSample("OnDraw");
        Config::BeginCounts();
        // While forms change, the pictures of offscreens are not updated.
        FormManagerBase* forms = FormManagerBase::GetInstance();
        // The offscreens are drawn before OnDraw, so the screen can use their new pictures in the
        // same frame.
        if (Renderer::IsReady() && !(forms && forms->IsFormChanging())) Offscreen::RenderAll();
        OnDraw();
        if (Renderer::IsReady()) Renderer::Get().EndFrame();
        if (Log::IsLoggingDrawCall) LogDrawCalls();
        if (Log::IsLoggingMesh) LogMeshes();
    } catch (const std::exception& e) {
        // When the game is already ending, an error while drawing is dropped without another
        // dialog.
        if (!termination_) Error(e);
    }
}

bool IApplication::Moves() {
    FormManagerBase* forms = FormManagerBase::GetInstance();
    // Only the top form counts. Without one, or while the game ends, the answer is false.
    FormBase* top = forms && !termination_ ? forms->GetTopForm() : nullptr;
    return top && top->IsAlive() && top->Moves();
}

void IApplication::OnUpdate() {
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->Execute();
}

void IApplication::OnDraw() {
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->OnDraw();
}

// ---- Pause and resume

void IApplication::Deactivate() {
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->Deactivate();
}

void IApplication::Pause(bool on) {
    // Repeated calls with the same value do nothing, so the forms get one event for each change.
    if (paused_ == on) return;
    paused_ = on;
    visible_ = !on;
    MorvoPlugin::SetNotificationBackground(on);
    if (on) SoundPlayer::GetInstance().Suspend();
    FormManagerBase* forms = FormManagerBase::GetInstance();
    // Without a form manager only the flags, the notifications and the sound change. OnSuspend and
    // OnResume are not called.
    if (!forms) return;
    if (on) {
        // The forms get the event while they are still active. Only then are they suspended.
        forms->ProcessEvent({AppEvent::Hidden});
        forms->SuspendForms();
        Deactivate();
        OnSuspend();
    } else {
        forms->ProcessEvent({AppEvent::Resume});
        forms->ResumeForms();
        OnResume();
    }
}

// Without the focus the game continues. But keys and fingers can be released without an event, so
// all of them count as released.
void IApplication::Focus(bool on) {
    focus_ = on;
    if (on) return OnRestart();
    Canvas::GetInstance().ClearKeyBuffer();
    OnStop();
}

// ---- The end

bool IApplication::TerminateCheck() {
    // True means that the program is ending and the caller must stop. This is the case after
    // Terminate, and also when there is no form or no form manager.
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!termination_ && forms && forms->GetFormsNum() > 0) return false;
    // The flag is set before Leave runs, so Leave runs once, even if something inside it checks
    // again.
    if (!std::exchange(left_, true)) Leave();
    return true;
}

void IApplication::Leave() {
    // Needed when the last form closed by itself: termination_ is not set yet, and the event for
    // the end has to go out before the forms are finished.
    Terminate();
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->FinishAllForms();
    try {
        OnLeave();
    } catch (const std::exception& e) {
        // Only logged, because a failure here must not keep the program from ending.
        Log::Error("OnLeave", e);
    }
    // A program that is not the root gives control to the application manager, and the host keeps
    // running.
    if (!ApplicationManager::IsRootApplication())
        return ApplicationManager::Boot("", BootFlags::Default);
    // If a web page was opened in this frame, the program waits a moment before it ends, so that
    // the page can appear.
    if (Canvas::GetLastOpenBrowserFrame() == totalFrames_)
        delayQuitFrames_ = 3;
    else
        Host::Get().Quit();
}

void IApplication::Terminate() {
    // Only the first call sends the event. The flag is set before that, so a form that calls
    // Terminate while it handles the event returns immediately.
    if (std::exchange(termination_, true)) return;
    if (FormManagerBase* forms = FormManagerBase::GetInstance())
        forms->ProcessEvent({AppEvent::Exit});
}

void IApplication::Error(const std::exception& e) {
    Log::Error("", e);
    Dialog dialog(Dialog::DIALOG_ERROR, "ｴﾗｰ");
    dialog.SetText(e.what());
    dialog.Show();
    // Only marks the end. The next TerminateCheck leaves, which after a failed update is the one
    // at the end of Update.
    Terminate();
}

// This is also called while the game is paused. Then there are no updates that could end the
// program.
void IApplication::Close() {
    Terminate();
    TerminateCheck();
    // Leave may have just begun the wait for a web page. Here it is cut short.
    if (delayQuitFrames_ > 0) Host::Get().Quit();
}

void IApplication::Quit() {
    // Unlike Terminate, this sends the event even if termination_ is already set.
    if (FormManagerBase* forms = FormManagerBase::GetInstance())
        forms->ProcessEvent({AppEvent::Exit});
    // Runs before the jobs and the plugin finish, so the game can still use them here.
    OnDestroy();
    Jobs::Finish();
    MorvoPlugin::SetNotificationBackground(true);
    MorvoPlugin::Finish();
}

// ---- Screen and arguments

float IApplication::GetScaleRatio(bool forceAuto) const {
    // A fixed ratio wins unless the caller asks for the automatic one.
    if (fixedScaleRatio_ > 0 && !forceAuto) return fixedScaleRatio_;
    float ratio = MorvoPlugin::GetScaleRatio(viewport_.width, viewport_.height);
    // From 100 percent up, the ratio is rounded down to whole hundreds: 250 becomes 200. A smaller
    // one stays as it is, because rounding would make it 0.
    return ratio < 100 ? ratio : std::floor(ratio / 100) * 100;
}

std::vector<std::string> IApplication::GetLaunchArguments() const {
    return ParseArguments(Host::Get().LaunchText().value_or(""));
}

// Splits at normal and full-width spaces outside quotes. The text a "b c" "" d gives four
// arguments: a, b c, an empty one and d. A quote also ends the word before it, so x"y" gives x and
// y.
std::vector<std::string> IApplication::ParseArguments(std::string_view text) {
    std::vector<std::string> arguments;
    std::string current;
    bool quoted = false;
    auto add = [&] {
        // Outside quotes, several spaces in a row give no empty arguments.
        if (!Trim(current).empty()) arguments.push_back(current);
        current.clear();
    };
    while (!text.empty()) {
        char32_t c = NextCodePoint(text);
        if (c == '"') {
            if (quoted)
                arguments.push_back(std::exchange(current, ""));  // an empty one, too
            else
                add();
            quoted = !quoted;
        } else if (!quoted && (c == ' ' || c == U'\u3000')) {
            add();
        } else {
            AppendCodePoint(current, c);
        }
    }
    // Adds the last word, which no space ends. After an open quote without an end, this is all the
    // remaining text.
    add();
    return arguments;
}

}  // namespace morvo
