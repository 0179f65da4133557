/*
 * Keeps a registry of applications by name and switches the running program between them. Boot
 * checks a request on the UI thread, records its argument, flags and folder, and leaves the
 * factory of the next application with MainObject. MainObject makes the exchange at its next
 * Update, so the code that asked for it can return first. The registry, the boot values and the
 * snapshots of static fields share one State, and a restore has an effect only after a backup
 * under the same name.
 */
#include "app/application_manager.h"

#include <fmt/format.h>

#include "app/application.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "graphics/image.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/sound.h"

namespace morvo {

namespace ApplicationManager {
namespace {

// The values of an application's fields at its first start, by type and name.
using Values = std::map<std::pair<std::string, std::string>, std::any>;

struct State {
    std::map<std::string, Assembly> assemblies;
    std::map<std::string, Values> firstValues;
    // BootStep changes this before the exchange, so the next application already finds its own
    // name here while it is constructed.
    std::string name = kRootAssembly;  // of the current application
    int bootArg = 0;
    BootFlags bootFlag = BootFlags(0);
};
State& Get() {
    // Constructed at the first call, so applications can also be registered during static
    // initialisation.
    static State state;
    return state;
}

// The result is still null if nothing was registered under the root's name.
const Assembly* OrRoot(const Assembly* assembly) {
    return assembly ? assembly : Find(kRootAssembly);
}

// All checks that throw come before the first change, so a failed boot leaves the current
// application and its settings as they were.
void BootStep(const std::string& name, int arg, BootFlags flags) {
    MainObject* main = MainObject::Get();
    if (!main)
        throw MorvoException("main または Main という名前のオブジェクトが見つかりませんでした。");
    const Assembly* next = nullptr;
    if (name.empty()) {
        flags = flags | BootFlags::BackToRoot;
    } else {
        next = Find(name);
        if (!next) throw MorvoException(fmt::format("「{}」のDLLが見つかりません。", name));
        if (!next->createMain)
            throw MorvoException(fmt::format("「{}」の Main クラスが見つかりません。", name));
    }
    State& state = Get();
    state.bootArg = arg;
    state.bootFlag = flags;
    Offscreen::DisposeAll();
    // From root to root, the argument and flags are new, but the running application stays.
    if (!next && IsRootApplication()) return;
    state.name = next ? name : kRootAssembly;
    Config::ROOT_FOLDER = next ? name + "/" : "";
    if (next) Config::ADMOB_ENABLE = BootFlagsExtension::HasFlag(flags, BootFlags::AdMob);
    main->Replace(next ? next->createMain : nullptr);
}

}  // namespace

void Register(Assembly assembly) {
    std::string name = assembly.Name;
    Get().assemblies[name] = std::move(assembly);
}
// The pointer stays valid when more applications are registered, because a std::map does not move
// its elements.
const Assembly* Find(const std::string& name) {
    auto found = Get().assemblies.find(name);
    return found == Get().assemblies.end() ? nullptr : &found->second;
}

// The captures by reference are valid because the call waits. Exceptions from BootStep reach the
// caller on any thread.
void Boot(const std::string& assemblyName, int arg, BootFlags bootFlags) {
    IApplication::RunOnUiThread([&] { BootStep(assemblyName, arg, bootFlags); }, true);
}
bool IsRootApplication() { return Get().name == kRootAssembly; }
const Assembly* Current() { return IsRootApplication() ? nullptr : Find(Get().name); }
std::string CurrentAssemblyName() { return Get().name; }
int BootArg() { return Get().bootArg; }
BootFlags BootFlag() { return Get().bootFlag; }
void ResetBootFlag() { Get().bootFlag = BootFlags::Default; }

// ---- Static fields

bool CheckBackupedStaticFields(const Assembly* assembly) {
    assembly = OrRoot(assembly);
    return assembly && Get().firstValues.contains(assembly->Name);
}

void BackupStaticFields(const Assembly* assembly) {
    assembly = OrRoot(assembly);
    if (!assembly) return;
    Values values;
    // The try block belongs to one pass of the loop, so a getter that throws loses only its own
    // field.
    for (const StaticField& field : assembly->fields) try {
            values[{field.type, field.name}] = field.get();
        } catch (const std::exception& error) {
            Log::Info(field.type + "." + field.name, error);
        }
    Get().firstValues[assembly->Name] = std::move(values);
}

void RestoreStaticFields(const Assembly* assembly) {
    if (!CheckBackupedStaticFields(assembly)) return;
    assembly = OrRoot(assembly);
    const Values& values = Get().firstValues[assembly->Name];
    for (const StaticField& field : assembly->fields) try {
            auto value = values.find({field.type, field.name});
            // A field that has no stored value keeps its present one.
            if (value != values.end()) field.set(value->second);
        } catch (const std::exception& error) {
            Log::Info(field.type + "." + field.name, error);
        }
}

}  // namespace ApplicationManager

// ---- The program for all applications

MainObject::MainObject(CreateMain root) : root_(std::move(root)), application_(root_()) {
    // The root application is constructed before this, so its constructor does not find this
    // object through Get().
    instance_ = this;
}
MainObject::~MainObject() { instance_ = nullptr; }

// Only stores the request; a later call before the next Update replaces it. The root's factory is
// copied, so that it can be used again.
void MainObject::Replace(CreateMain next) { next_ = next ? std::move(next) : root_; }

// Runs between two steps of a frame, because the current application may have requested the change
// itself.
void MainObject::Exchange() {
    // Cleared before the new application runs, so a Boot from its Create or Start is kept for the
    // next Update.
    CreateMain next = std::exchange(next_, nullptr);
    if (!next) return;
    SoundPlayer::GetInstance().StopAll();
    // Disposed objects are removed from their list, and can remove others, too.
    while (!ResourceManager::All().empty()) ResourceManager::All().back()->Dispose();
    while (!Image::All().empty()) Image::All().back()->Dispose();
    // Assigning next() directly would construct the new application while the old one still
    // exists.
    application_ = nullptr;
    application_ = next();
    application_->Create();
    application_->Start();
}

void MainObject::Create() { application_->Create(); }
void MainObject::Start() { application_->Start(); }
void MainObject::Update() { Exchange(), application_->Update(); }
void MainObject::LateUpdate() { application_->LateUpdate(); }
void MainObject::PreRender() { application_->PreRender(); }
void MainObject::Input() { application_->Input(); }
void MainObject::Repaint() { application_->Repaint(); }
bool MainObject::Moves() { return application_->Moves(); }
void MainObject::Pause(bool on) { application_->Pause(on); }
void MainObject::Focus(bool on) { application_->Focus(on); }
void MainObject::Close() { application_->Close(); }
void MainObject::Quit() { application_->Quit(); }

}  // namespace morvo
