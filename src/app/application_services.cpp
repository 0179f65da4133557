// Parts of IApplication for other code: running functions on the UI thread, and information about
// the device.
#include <algorithm>
#include <thread>

#include "app/application.h"
#include "app/dialog.h"
#include "app/form_manager_base.h"
#include "app/rodazivo.h"
#include "app/surface_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/log.h"
#include "base/numbers.h"
#include "base/system.h"
#include "graphics/offscreen.h"
#include "host/host.h"
#include "host/http.h"

namespace morvo {

void IApplication::RunOnUiThread(std::function<void()> work, bool wait) {
    if (CheckUiThread()) {
        // Here the work has ended when the function returns, with or without `wait`. The flag only
        // decides whether an exception goes to the caller or into the log.
        try {
            work();
        } catch (const std::exception& e) {
            if (wait) throw;
            Log::Error("RunOnUiThread", e);
        }
        return;
    }
    if (!wait) return Jobs::Post(std::move(work));
    // A packaged_task cannot be copied, but a std::function needs a copyable target, so the job
    // holds it through a shared pointer.
    auto task = std::make_shared<std::packaged_task<void()>>(std::move(work));
    std::future<void> done = task->get_future();
    Jobs::Post([task = std::move(task)] { (*task)(); });  // if it never runs, `done` throws
    done.get();                                           // throws the exception of the work
}

bool IApplication::RunOnUpdate(std::function<void()> work) {
    // The result tells the caller whether the work has already run.
    if (updating_) return work(), true;
    updateTasks_.push_back(std::move(work));
    return false;
}

bool IApplication::Wait(const std::function<bool()>& condition, int intervalMs, int timeoutMs) {
    bool ui = CheckUiThread();
    // Clears the flag on every way out, also when the condition or a posted job throws. On other
    // threads the pointer is null, so IsWaiting reports only waits of the UI thread.
    struct Waiting {
        std::atomic<bool>* flag;
        ~Waiting() {
            if (flag) *flag = false;
        }
    } waiting{ui ? &waiting_ : nullptr};
    if (ui) waiting_ = true;
    using Clock = std::chrono::steady_clock;  // the clock of the game stands still in the meantime
    auto end = Clock::now() + std::chrono::milliseconds(timeoutMs);
    // The condition is checked before the time, so a condition that has become true during the
    // last sleep still counts. With an interval of 100 and a limit of 250, the checks come at
    // about 0, 100, 200 and 300 ms, and only the last one can give up.
    while (!condition()) {
        if (timeoutMs > 0 && Clock::now() > end) return false;
        if (ui) {
            // This thread is the one that runs posted jobs. Without this call, a condition that
            // depends on such a job would never become true.
            Jobs::Update();
            if (SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager())
                surfaces->AdjustSurfaceLayout();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(intervalMs));
    }
    return true;
}

void IApplication::Sleep(int ms) {
    using Clock = std::chrono::steady_clock;
    constexpr auto kStep = std::chrono::milliseconds(50);
    auto end = Clock::now() + std::chrono::milliseconds(ms);
    // The body runs once even for 0 ms, so the layout is still adjusted. A sleep of 120 ms is
    // split into about 50, 50 and 20.
    do {
        SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
        if (surfaces && CheckUiThread()) surfaces->AdjustSurfaceLayout();
        std::this_thread::sleep_until(std::min(Clock::now() + kStep, end));
    } while (Clock::now() < end);
}

// ---- Delayed calls

bool Handler::Post(std::function<void()> work) {
    // On the UI thread the work runs before Post returns. Its exceptions are logged and not passed
    // on.
    IApplication::RunOnUiThread(std::move(work));
    return true;
}
bool Handler::PostAtTime(std::function<void()> work, int64_t wallMs) {
    // INT64_MAX in the other field means that this clock does not make the entry due.
    return Add({std::move(work), wallMs, INT64_MAX});
}
bool Handler::PostDelayed(std::function<void()> work, int64_t delayMs) {
    // The time is fixed in the calling thread, so a wait in the job queue does not lengthen the
    // delay. At 10000 ms, a delay of 500 gives 10500.
    return Add({std::move(work), INT64_MAX, Clock::ElapsedMs() + delayMs});
}
bool Handler::Add(Entry entry) {
    // The list is changed only on the UI thread, so it needs no lock. The job holds a pointer to
    // this Handler, which must still exist when it runs.
    return Post([this, entry = std::move(entry)] { entries_.push_back(entry); });
}

void Handler::Update() {
    int64_t wall = Clock::WallMs(), elapsed = Clock::ElapsedMs();
    // Moves the due entries to the back and keeps the order in both groups. With times 500, 900
    // and 700 and a clock at 700, the second entry stays, and the first and third run in the order
    // they were added, not by their times.
    auto due = std::stable_partition(entries_.begin(), entries_.end(), [&](const Entry& e) {
        return e.wallMs > wall && e.elapsedMs > elapsed;
    });
    // The due entries leave the list before any of them runs. Their work may call PostDelayed,
    // which appends to entries_ at once and would make iterators into it invalid. Such a new entry
    // waits at least until the next Update.
    std::vector<Entry> now(std::make_move_iterator(due), std::make_move_iterator(entries_.end()));
    entries_.erase(due, entries_.end());
    // Post logs an exception of the work, so the remaining entries still run.
    for (Entry& entry : now) Post(std::move(entry.work));
}

// ---- The device

int IApplication::GetOrientation() const {
    Size screen = Host::Get().AppSize();
    // A square screen counts as PORTRAIT.
    return screen.width > screen.height ? LANDSCAPE_LEFT : PORTRAIT;
}
void IApplication::SetResolutionScaleRatio(int percent) { Host::Get().SetResolution(percent); }
float IApplication::GetResolutionScaleRatio() { return float(Host::Get().Resolution()); }
int IApplication::GetWidth() { return Host::Get().AppSize().width; }
int IApplication::GetHeight() { return Host::Get().AppSize().height; }
int IApplication::GetWidth2() {
    // Reverses the scaling of the picture: 360 pixels at 75 percent give 480. The 0.01 lifts a
    // quotient that float rounding has left just below a whole number.
    return ToInt(float(GetWidth()) * 100 / GetResolutionScaleRatio() + 0.01f);
}
int IApplication::GetHeight2() {
    return ToInt(float(GetHeight()) * 100 / GetResolutionScaleRatio() + 0.01f);
}
float IApplication::GetHalfResolutionScaleRatio() {
    constexpr int kSide = 240;
    // At least 1, because the last line divides by it.
    int side = std::max(std::min(GetWidth2(), GetHeight2()), 1);
    // Rounds side / 480 up, so the picture keeps at least about half of the window's pixels. A
    // side of 1080 gives 225, then 324 / 100 = 3 steps, or 720 pixels, which is 66.7 percent. A
    // side of 200 gives one step and 120 percent, which is limited to 100.
    int steps = (side * 100 / (2 * kSide) + 99) / 100;
    return std::min(float(steps * kSide * 100) / float(side), 100.0f);
}
bool IApplication::IsRendering() {
    return Offscreen::IsRendering() || Canvas::GetInstance().GetGraphicsInstance() != nullptr;
}
bool IApplication::IsTablet() { return Host::Get().IsTablet(); }
int IApplication::GetSystemBarHeight() { return Host::Get().SystemBarHeight(); }
int IApplication::GetBattery() { return Host::Get().GetBattery().level; }
bool IApplication::IsBatteryCharging() { return Host::Get().GetBattery().state == 2; }
ResourceManager* IApplication::GetResource() { return Rodazivo::resource.get(); }
std::string IApplication::GetPackageName() { return Host::Get().PackageName(); }
std::string IApplication::GetDataPath() { return Host::Get().DataDir().string(); }

std::string IApplication::GetAdvertisingId() { return Host::Get().AdvertId(); }
std::string IApplication::GetSourceURL() { return Config::URL_PACKAGE; }
std::optional<std::string> IApplication::GetProperty(std::string_view key) {
    return JSystem::GetProperty(key);
}

void IApplication::CopyDirectory(const std::filesystem::path& from,
                                 const std::filesystem::path& to) {
    using std::filesystem::copy_options;
    if (!std::filesystem::exists(from)) return;
    std::filesystem::create_directories(to);
    // Files with the same name are replaced; others in the destination stay. Errors are thrown as
    // std::filesystem::filesystem_error.
    std::filesystem::copy(from, to, copy_options::recursive | copy_options::overwrite_existing);
}

void IApplication::OnPermit(const std::string& permission) {
    // Stored before the check, so the name can be queried even if no restart is wanted.
    permitted_ = permission;
    if (!permissionReboot_) return;
    Dialog dialog(Dialog::DIALOG_INFO, "確認");
    dialog.SetText("アプリを再起動してください。");
    dialog.Show();
    Restart();
}

void IApplication::OnNotPermit(const std::string& permission) {
    refused_ = permission;
    if (permissionReboot_) Restart();
}

void IApplication::Restart() {
    // Without a form manager there is nothing to close, and the call has no effect.
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->RemoveAllForms();
}

JobHandle IApplication::DoProcOnSrv(const std::string& url, const std::vector<std::string>& keys) {
    std::vector<std::pair<std::string, std::string>> fields;
    for (const std::string& key : keys)
        fields.emplace_back("keyword" + std::to_string(fields.size() + 1), key);
    // Cleared at once, so that an earlier answer is not taken for the new one while the job runs.
    ret_.clear();
    // The namespace is needed because the member function Start hides the free one. The fetch
    // function has its own copies of the address and fields, since it can run after this function
    // has returned.
    return morvo::Start(Job<std::string>{
                            .fetch =
                                [url, fields] {
                                    HttpReply reply = PostForm(url, fields);
                                    return reply.error.empty() ? reply.body : "";
                                },
                            .apply =
                                [this](std::string reply) {
                                    // Another application may run by now.
                                    if (instance_ == this) ret_ = std::move(reply);
                                },
                        },
                        Lane::Service);
}

}  // namespace morvo
