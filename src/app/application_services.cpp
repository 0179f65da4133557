// The parts of IApplication that other code uses: work for the UI thread, and facts about the
// device.
#include <algorithm>
#include <thread>

#include "app/application.h"
#include "app/dialog.h"
#include "app/form_manager_base.h"
#include "base/clock.h"
#include "base/log.h"
#include "host/host.h"
#include "host/http.h"

namespace morvo {

void IApplication::RunOnUiThread(std::function<void()> work, bool wait) {
    if (CheckUiThread()) {
        try {
            work();
        } catch (const std::exception& e) {
            if (wait) throw;
            Log::Error("RunOnUiThread", e);
        }
        return;
    }
    if (!wait) return Jobs::Post(std::move(work));
    auto task = std::make_shared<std::packaged_task<void()>>(std::move(work));
    std::future<void> done = task->get_future();
    Jobs::Post([task = std::move(task)] { (*task)(); });  // if it is dropped, `done` throws
    done.get();                                           // throws what the work threw
}

bool IApplication::RunOnUpdate(std::function<void()> work) {
    if (updating_) return work(), true;
    updateTasks_.push_back(std::move(work));
    return false;
}

bool IApplication::Wait(const std::function<bool()>& condition, int intervalMs, int timeoutMs) {
    bool ui = CheckUiThread();
    struct Waiting {
        bool* flag;
        ~Waiting() {
            if (flag) *flag = false;
        }
    } waiting{ui ? &waiting_ : nullptr};
    if (ui) waiting_ = true;
    using Clock = std::chrono::steady_clock;  // the clock of the game stands still meanwhile
    auto end = Clock::now() + std::chrono::milliseconds(timeoutMs);
    while (!condition()) {
        if (timeoutMs > 0 && Clock::now() > end) return false;
        if (ui) Jobs::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(intervalMs));
    }
    return true;
}

// ---- Later

bool Handler::Post(std::function<void()> work) {
    IApplication::RunOnUiThread(std::move(work));
    return true;
}
bool Handler::PostAtTime(std::function<void()> work, int64_t wallMs) {
    return Add({std::move(work), wallMs, INT64_MAX});
}
bool Handler::PostDelayed(std::function<void()> work, int64_t delayMs) {
    return Add({std::move(work), INT64_MAX, Clock::ElapsedMs() + delayMs});
}
bool Handler::Add(Entry entry) {
    return Post([this, entry = std::move(entry)] { entries_.push_back(entry); });
}

void Handler::Update() {
    int64_t wall = Clock::WallMs(), elapsed = Clock::ElapsedMs();
    auto due = std::stable_partition(entries_.begin(), entries_.end(), [&](const Entry& e) {
        return e.wallMs > wall && e.elapsedMs > elapsed;
    });
    std::vector<Entry> now(std::make_move_iterator(due), std::make_move_iterator(entries_.end()));
    entries_.erase(due, entries_.end());
    for (const Entry& entry : now) entry.work();
}

// ---- The device

int IApplication::GetOrientation() const {
    Size screen = Host::Get().AppSize();
    return screen.width > screen.height ? LANDSCAPE_LEFT : PORTRAIT;
}
void IApplication::SetResolutionScaleRatio(int percent) { Host::Get().SetResolution(percent); }
bool IApplication::IsTablet() { return Host::Get().IsTablet(); }
int IApplication::GetSystemBarHeight() { return Host::Get().SystemBarHeight(); }
int IApplication::GetBattery() { return Host::Get().GetBattery().level; }
bool IApplication::IsBatteryCharging() { return Host::Get().GetBattery().state == 2; }
std::string IApplication::GetPackageName() { return Host::Get().PackageName(); }
std::string IApplication::GetDataPath() { return Host::Get().DataDir().string(); }

void IApplication::OnPermit(const std::string& permission) {
    if (!permissionReboot_) return;
    Dialog dialog(Dialog::DIALOG_INFO, "確認");
    dialog.SetText("アプリを再起動してください。");
    dialog.Show();
    OnNotPermit(permission);
}

void IApplication::OnNotPermit(const std::string&) {
    if (!permissionReboot_) return;
    if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->RemoveAllForms();
}

JobHandle IApplication::DoProcOnSrv(const std::string& url, const std::vector<std::string>& keys) {
    std::vector<std::pair<std::string, std::string>> fields;
    for (const std::string& key : keys)
        fields.emplace_back("keyword" + std::to_string(fields.size() + 1), key);
    ret_.clear();
    return morvo::Start(Job<std::string>{
                            .fetch =
                                [url, fields] {
                                    HttpReply reply = PostForm(url, fields);
                                    return reply.error.empty() ? reply.body : "";
                                },
                            .apply = [this](std::string reply) { ret_ = std::move(reply); },
                        },
                        Lane::Service);
}

}  // namespace morvo
