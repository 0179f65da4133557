#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/boot_flags.h"
#include "host/program.h"
#include "io/jar_inflater.h"
#include "io/secure_value.h"

namespace morvo {

class IApplication;

// Functions of an application for the other applications in its program.
class IContainerPlugin {
  public:
    virtual ~IContainerPlugin() = default;
    virtual std::map<std::string, std::any> GetGamePlayData(
        const std::vector<std::string>& args) = 0;
    virtual SecureByteArray GetEncryptionKey() = 0;  // for its records
};
class IRootPlugin {  // provided by the first application
  public:
    virtual ~IRootPlugin() = default;
    virtual int GetCoin() = 0;
    virtual bool CheckCoin(int num) = 0;
    virtual bool UseCoin(int num) = 0;
};

// A variable that exists until the program ends. It must have its first value again when its
// application starts again. Objects that it points to are not copied.
struct StaticField {
    std::string type, name;
    std::function<std::any()> get;
    std::function<void(const std::any&)> set;  // throws if the type is wrong

    template <class T>
    static StaticField Of(std::string type, std::string name, T& variable) {
        return {std::move(type), std::move(name), [&] { return std::any(variable); },
                [&](const std::any& value) { variable = std::any_cast<const T&>(value); }};
    }
};

// An application that was registered with its name.
struct Assembly {
    std::string Name;
    std::function<std::unique_ptr<IApplication>()> createMain = {};
    std::function<std::unique_ptr<IContainerPlugin>()> createContainerPlugin = {};
    std::function<std::unique_ptr<IRootPlugin>()> createRootPlugin = {};
    std::vector<StaticField> fields = {};
    JarInflater::Resources resources = {};
};

// Runs several applications in one program, one after the other. The first one is the root. When
// another application ends, the root starts again.
//
//     ApplicationManager::Register({.Name = "Game2", .createMain = …});
//     MainObject main([] { return std::make_unique<Game>(); });
//     host.Run(main);
//
// All of this runs on the UI thread. Calls from other threads wait for it.
namespace ApplicationManager {

inline constexpr const char* kRootAssembly = "root";  // the name for registering the first one

void Register(Assembly assembly);
const Assembly* Find(const std::string& name);

// Ends the current application and starts another one. Without a name it starts the root.
void Boot(const std::string& assemblyName, int arg, BootFlags bootFlags);
inline void Boot(const std::string& assemblyName, BootFlags bootFlags) {
    Boot(assemblyName, 0, bootFlags);
}
bool IsRootApplication();
const Assembly* Current();  // null: the root
std::string CurrentAssemblyName();
int BootArg();  // from the last Boot
BootFlags BootFlag();
void ResetBootFlag();

// Stores the static fields of an application, and restores them. Null means the root.
bool CheckBackupedStaticFields(const Assembly* assembly);
void BackupStaticFields(const Assembly* assembly);
void RestoreStaticFields(const Assembly* assembly);

// ---- Records of another application (application_records.cpp)

// The first key of a name is kept. If no key is given, the application's plug-in is asked for it.
void RegisterEncryptionKey(const std::string& assemblyName);
void RegisterEncryptionKey(const std::string& assemblyName, SecureByteArray key);
std::optional<SecureByteArray> GetEncryptionKey(const std::string& assemblyName);
std::optional<std::string> SearchKeyAssembly(const SecureByteArray& key);  // its application

// No value: the application has no plug-in.
std::optional<std::map<std::string, std::any>> GetGamePlayData(
    const std::string& assemblyName, const std::vector<std::string>& args);
// All records of its store 0: their number, and each record after its length.
std::optional<Bytes> ReadSystemRecord(const std::string& assemblyName);
void WriteSystemRecord(const std::string& assemblyName, std::span<const uint8_t> data);

// Calls the function with the plug-in of the root, or with null if it has none. During the call the
// folders and keys are those of the root.
void InvokeRootPlugin(const std::function<void(IRootPlugin*)>& function);

}  // namespace ApplicationManager

// The program that the host runs if there are several applications. It passes all calls to the
// current one.
class MainObject final : public Program {
  public:
    using CreateMain = std::function<std::unique_ptr<IApplication>()>;
    explicit MainObject(CreateMain root);
    ~MainObject() override;
    static MainObject* Get() { return instance_; }  // null: there is only one application

    IApplication& Application() const { return *application_; }
    void Replace(CreateMain next);  // without a function, the root

    void Create() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void PreRender() override;
    void Input() override;
    void Repaint() override;
    bool Moves() override;
    void Pause(bool on) override;
    void Focus(bool on) override;
    void Close() override;
    void Quit() override;

  private:
    void Exchange();

    static inline MainObject* instance_ = nullptr;
    CreateMain root_, next_;
    std::unique_ptr<IApplication> application_;
};

}  // namespace morvo
