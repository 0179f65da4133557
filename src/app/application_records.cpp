// Access to the records and plug-ins of other applications.
#include <algorithm>

#include <fmt/format.h>

#include "app/application.h"
#include "app/application_manager.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/text.h"
#include "io/encrypter.h"
#include "io/record_store.h"
#include "io/stream_util.h"

namespace morvo::ApplicationManager {
namespace {

// In the order of their registration.
std::vector<std::pair<std::string, SecureByteArray>>& Keys() {
    // A vector keeps the order in which ReadWithAnyKey tries the keys.
    static std::vector<std::pair<std::string, SecureByteArray>> keys;
    return keys;
}

// Each successful call makes a new plug-in that the caller owns. An unknown name and an
// application without a plug-in both give null and a log entry.
std::unique_ptr<IContainerPlugin> GetContainerPlugin(const std::string& name) {
    constexpr const char* kWho = "[ApplicationManager.GetContainerPlugin]";
    const Assembly* assembly = Find(name);
    if (!assembly)
        Log::Info(fmt::format("{} アセンブリ {} の読み込みに失敗しました。", kWho, name));
    else if (!assembly->createContainerPlugin)
        Log::Info(fmt::format("{} {} に IContainerPlugin を実装したクラスが見つかりません。", kWho,
                              name));
    else
        return assembly->createContainerPlugin();
    return nullptr;
}

// The root's plug-in is made once and kept until the program ends. While there is none, each call
// looks again, so a later registration is still found.
IRootPlugin* GetRootPlugin() {
    static std::unique_ptr<IRootPlugin> plugin;
    const Assembly* root = Find(kRootAssembly);
    if (!plugin && root && root->createRootPlugin) plugin = root->createRootPlugin();
    if (!plugin)
        Log::Info(
            fmt::format("[ApplicationManager.GetRootPlugin] {} に IRootPlugin を"
                        "実装したクラスが見つかりません。",
                        kRootAssembly));
    return plugin.get();
}

// While this object exists, the folders and keys are those of another application.
class Visit {
  public:
    explicit Visit(const std::string& name) {
        // A blank name counts as the root, whose folder is the empty prefix. \"Game2\" gives
        // \"Game2/\".
        bool isRoot = Trim(name).empty() || name == kRootAssembly;
        Config::ROOT_FOLDER = isRoot ? "" : name + "/";
    }
    // The delegated constructor completes the object first. If pushing the key throws, the
    // destructor therefore still restores the folder, and it pops nothing because changesKey_ is
    // false.
    Visit(const std::string& name, const SecureByteArray& key) : Visit(name) {
        Encrypter::PushEncryptionKey(key.Get());
        changesKey_ = true;
    }
    Visit(const Visit&) = delete;
    ~Visit() {
        Config::ROOT_FOLDER = folder_;
        if (changesKey_) Encrypter::PopEncryptionKey();
    }

  private:
    // Initialised before the constructor body sets the new folder, so it holds the previous one.
    // Nested visits each return to the folder they found.
    std::string folder_ = Config::ROOT_FOLDER;
    bool changesKey_ = false;
};

// A registered key has priority over the plug-in's own answer.
SecureByteArray KeyOf(const std::string& name, IContainerPlugin& plugin) {
    auto key = GetEncryptionKey(name);
    return key ? *key : plugin.GetEncryptionKey();
}

// Runs `method` with the folder and key of that application, and waits for it. If the application
// does not exist, it does not run.
void Inside(const std::string& name, const std::function<void(IContainerPlugin&)>& method) {
    IApplication::RunOnUiThread(
        [&] {
            auto plugin = GetContainerPlugin(name);
            if (!plugin) return;
            // KeyOf is evaluated before the folder changes. The visit is declared after the
            // plug-in, so the folder and key are restored before the plug-in is destroyed, also
            // when the method throws.
            Visit visit(name, KeyOf(name, *plugin));
            method(*plugin);
        },
        true);
}

// Without a registered key the store is opened with no key of its own, although Inside has pushed
// the one from the plug-in.
RecordStore OpenSystemStore(const std::string& name) {
    auto key = GetEncryptionKey(name);
    return RecordStore::OpenRecordStore(0, name, key ? std::optional(key->Get()) : std::nullopt);
}

// A record may be scrambled with the key of the application that it comes from. The key that fits
// is used first for the next records.
Bytes ReadWithAnyKey(const std::string& name, const RecordStore& store, int rcId) {
    try {
        return store.ReadRecord(rcId);
    } catch (const IllegalFileException&) {
        // Tries the registered keys in order. With keys A, B and C and a record that fits B, the
        // attempt with A throws, B succeeds and stays on top, and the next record is read with B
        // at once.
        for (const auto& [owner, key] : Keys()) try {
                // Replaces the top key instead of adding one. The depth of the stack stays the
                // same, so the single pop at the end of the Visit still matches.
                Encrypter::PopEncryptionKey();
                Encrypter::PushEncryptionKey(key.Get());
                Bytes data = store.ReadRecord(rcId);
                Log::Info(
                    fmt::format("[ApplicationManager.ReadSystemRecord] {}「{}」の"
                                "暗号化キーが適用されていました。",
                                name, owner));
                return data;
            } catch (const MorvoException&) {
            }
        // The inner handlers have ended, so this throws the first IllegalFileException again, not
        // the error of the last key.
        throw;
    }
}

}  // namespace

void RegisterEncryptionKey(const std::string& assemblyName) {
    // Checked before the plug-in is made, so an application with a known key is not asked again.
    if (Trim(assemblyName).empty() || GetEncryptionKey(assemblyName)) return;
    if (auto plugin = GetContainerPlugin(assemblyName))
        RegisterEncryptionKey(assemblyName, plugin->GetEncryptionKey());
}
void RegisterEncryptionKey(const std::string& assemblyName, SecureByteArray key) {
    if (Trim(assemblyName).empty() || GetEncryptionKey(assemblyName)) return;
    Keys().emplace_back(assemblyName, std::move(key));
}
std::optional<SecureByteArray> GetEncryptionKey(const std::string& assemblyName) {
    for (const auto& [name, key] : Keys())
        if (name == assemblyName) return key;
    return std::nullopt;
}
std::optional<std::string> SearchKeyAssembly(const SecureByteArray& key) {
    // If two applications have the same key, the one registered first is returned.
    for (const auto& [name, known] : Keys())
        if (known == key) return name;
    return std::nullopt;
}

std::optional<std::map<std::string, std::any>> GetGamePlayData(
    const std::string& assemblyName, const std::vector<std::string>& args) {
    std::optional<std::map<std::string, std::any>> data;
    // The result stays without a value if Inside finds no plug-in and skips the function.
    Inside(assemblyName, [&](IContainerPlugin& plugin) { data = plugin.GetGamePlayData(args); });
    return data;
}

std::optional<Bytes> ReadSystemRecord(const std::string& assemblyName) {
    std::optional<Bytes> bundle;
    Inside(assemblyName, [&](IContainerPlugin&) {
        RecordStore store = OpenSystemStore(assemblyName);
        OutputStream out;
        int count = store.GetNumRecords();
        StreamUtil::WriteInt(out, count);
        for (int i = 0; i < count; i++)
            StreamUtil::WriteBytes(out, ReadWithAnyKey(assemblyName, store, i));
        // Set only after every record has been read. If one fails, the exception leaves through
        // Inside and no partial bundle is returned.
        bundle = std::move(out).ToByteArray();
    });
    return bundle;
}

void WriteSystemRecord(const std::string& assemblyName, std::span<const uint8_t> data) {
    Inside(assemblyName, [&](IContainerPlugin&) {
        RecordStore store = OpenSystemStore(assemblyName);
        // The format is that of ReadSystemRecord: the count, then the records. The count comes
        // from the data, so it goes through CheckCount with the size of a length field, the least
        // that a record takes, before it sizes the vector.
        InputStream in(data);
        // All records are read before the first one is written. So incomplete data changes nothing.
        std::vector<Bytes> records(in.CheckCount(StreamUtil::ReadInt(in), sizeof(int32_t)));
        for (Bytes& record : records) record = StreamUtil::ReadBytes(in);
        // The position in the bundle is the record number, starting at 0 as in ReadSystemRecord.
        for (size_t i = 0; i < records.size(); i++)
            store.WriteRecord(int(i), std::move(records[i]));
    });
}

void InvokeRootPlugin(const std::function<void(IRootPlugin*)>& function) {
    // Checked before the change of thread, so an empty function fails without touching the folder.
    if (!function) throw std::invalid_argument("func");
    IApplication::RunOnUiThread(
        [&] {
            // Must come before GetRootPlugin, so that a plug-in made by this call is also
            // constructed with the root's folder.
            Visit visit(kRootAssembly);
            function(GetRootPlugin());
        },
        true);
}

}  // namespace morvo::ApplicationManager
