#include "io/record_store.h"

#include <algorithm>
#include <map>
#include <mutex>

#include <fmt/format.h>

#include "base/errors.h"
#include "base/log.h"
#include "base/safe_file.h"
#include "base/text.h"
#include "io/asset_reader.h"
#include "io/checksum.h"
#include "io/encrypter.h"

namespace morvo {
namespace fs = std::filesystem;
namespace {

fs::path folder;
std::optional<std::vector<std::string>> resourceFiles;

// Records that are not on the disk yet. The mutex guards them, since jobs read and write records,
// too.
std::mutex mutex;
std::map<std::string, std::shared_ptr<const Bytes>> waiting;
std::map<std::string, std::weak_ptr<const Bytes>> newest;  // of each record, written or not

std::shared_ptr<RecordStoreListener> listener;

std::shared_ptr<const Bytes> FindWaiting(const std::string& name) {
    std::lock_guard lock(mutex);
    auto found = waiting.find(name);
    return found == waiting.end() ? nullptr : found->second;
}

fs::path PreviousOf(const std::string& name) { return folder / ("previous." + name); }

Bytes ReadFile(const fs::path& path) {
    try {
        return RecordStore::Unpack(ReadWholeFile(path).value_or(Bytes()));
    } catch (const IllegalFileException& error) {
        throw IllegalFileException(fmt::format("{}: {}", path.filename().string(), error.what()));
    }
}

bool IsSound(const fs::path& path) {
    try {
        return !ReadFile(path).empty();
    } catch (const IllegalFileException&) {
        return false;
    }
}

JobHandle WriteLater(const std::string& name, std::shared_ptr<const Bytes> data, bool packed,
                     std::function<void(const std::exception&)> fail) {
    {
        std::lock_guard lock(mutex);
        waiting[name] = data;
        newest[name] = data;
    }
    auto write = [=] {
        struct Forget {
            const std::string& name;
            const std::shared_ptr<const Bytes>& data;
            ~Forget() {
                std::lock_guard lock(mutex);
                auto found = waiting.find(name);
                if (found != waiting.end() && found->second == data) waiting.erase(found);
            }
        } forget{name, data};
        fs::path path = folder / name;
        // A damaged record must not replace the sound one before it.
        WriteFileSafely(path, packed ? RecordStore::Pack(*data) : *data,
                        IsSound(path) ? PreviousOf(name) : fs::path());
    };
    return Start(Job<void>{.fetch = std::move(write), .fail = std::move(fail)}, Lane::Records);
}

// Lets the listener free something and write once more; false if the record is lost.
bool Recover(const std::string& name, const std::shared_ptr<const Bytes>& data,
             const std::exception& error) {
    if (!listener || !Jobs::IsUiThread()) return false;
    auto retry = [&] {
        {
            std::lock_guard lock(mutex);
            if (newest[name].lock() != data) return;  // a later version has taken its place
        }
        WriteLater(name, data, true, {}).Wait();
    };
    return listener->OnWriteRecordError(retry, error);
}

// The number of a file that is a record of this store, −1 for any other.
int RecordOf(int rsId, std::string_view name) {
    bool digits = std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; });
    if (!digits || name.size() < 4 || name.size() > 9 || name[0] != '0' + rsId) return -1;
    return ParseInt(name) % 1000;
}

std::vector<std::string> FileNames() {
    std::vector<std::string> names;
    {  // before the files, or one that is written in between would be missing in both
        std::lock_guard lock(mutex);
        for (const auto& [name, data] : waiting) names.push_back(name);
    }
    std::error_code error;
    for (fs::directory_iterator at(folder, error), end; at != end; at.increment(error))
        names.push_back(at->path().filename().string());
    CheckFile(error, "cannot list", folder);
    return names;
}

// Runs the work when everything that waits has been written, and waits for it.
void Do(std::function<void()> work) {
    Start(Job<void>{.fetch = std::move(work)}, Lane::Records).Wait();
}

void Remove(std::vector<std::string> names) {
    Do([names = std::move(names)] {
        for (const std::string& name : names)
            for (const fs::path& path : {PreviousOf(name), folder / name}) {
                std::error_code error;
                fs::remove(path, error);
                CheckFile(error, "cannot remove", path);
            }
    });
}

bool IsResource(int rsId) { return rsId == 1 && resourceFiles; }

}  // namespace

void RecordStore::Setup(fs::path newFolder) { folder = std::move(newFolder); }
void RecordStore::SetListener(std::shared_ptr<RecordStoreListener> newListener) {
    listener = std::move(newListener);
}
void RecordStore::SetResourceFiles(std::vector<std::string> files) {
    resourceFiles = std::move(files);
}

std::string RecordStore::GetFileName(int rsId, int rcId) {
    return fmt::format("{}{:03}", rsId, rcId);
}

Bytes RecordStore::Pack(std::span<const uint8_t> data) {
    OutputStream out;
    out.Put(CRC64::GetValue(data));
    out.Write(data);
    Bytes file = std::move(out).ToByteArray();
    Encrypter::Encode(file);
    return file;
}

Bytes RecordStore::Unpack(Bytes file) {
    if (file.empty()) return file;
    if (file.size() < CRC64::SIZE) throw IllegalFileException("the record is cut short");
    Encrypter::Decode(file);
    auto checksum = InputStream(std::span<const uint8_t>(file)).Get<uint64_t>();
    file.erase(file.begin(), file.begin() + CRC64::SIZE);
    if (CRC64::GetValue(file) != checksum) throw IllegalFileException("the record is damaged");
    return file;
}

Bytes RecordStore::ReadRecord(int rsId, int rcId) {
    if (IsResource(rsId)) {
        if (rcId < 0 || size_t(rcId) >= resourceFiles->size())
            throw std::out_of_range(fmt::format("there is no archive {}", rcId));
        std::string file = (*resourceFiles)[rcId];
        if (!file.ends_with(".dat")) file += ".dat";
        return AssetReader::GetData(file).value_or(Bytes());
    }
    std::string name = GetFileName(rsId, rcId);
    if (auto data = FindWaiting(name)) return *data;
    return ReadFile(folder / name);
}

Bytes RecordStore::ReadPreviousRecord(int rsId, int rcId) {
    Do([] {});  // writing what still waits changes which one is the previous record
    return ReadFile(PreviousOf(GetFileName(rsId, rcId)));
}

JobHandle RecordStore::WriteRecordLater(int rsId, int rcId, Bytes bytes,
                                        std::function<void(const std::exception&)> fail) {
    if (IsResource(rsId)) return {};
    std::string name = GetFileName(rsId, rcId);
    auto data = std::make_shared<const Bytes>(std::move(bytes));
    return WriteLater(name, data, true, [=](const std::exception& error) {
        if (Recover(name, data, error)) return;
        if (fail)
            fail(error);
        else
            Log::Error("job", error);
    });
}

void RecordStore::WriteRecord(int rsId, int rcId, Bytes bytes) {
    if (IsResource(rsId)) return;
    std::string name = GetFileName(rsId, rcId);
    auto data = std::make_shared<const Bytes>(std::move(bytes));
    try {
        WriteLater(name, data, true, {}).Wait();
    } catch (const std::exception& error) {
        if (!Recover(name, data, error)) throw;
    }
}

void RecordStore::Rename(const std::string& from, const std::string& to) {
    Do([=] {
        std::error_code error;
        fs::rename(folder / from, folder / to, error);
        CheckFile(error, "cannot rename", folder / from);
    });
}

int RecordStore::AddRecord() const {
    if (IsResource(rsId_)) return -1;
    int rcId = GetNumRecords();
    WriteLater(GetFileName(rsId_, rcId), std::make_shared<const Bytes>(), false, {}).Wait();
    return rcId;
}

int RecordStore::AddRecord(Bytes data) const {
    if (IsResource(rsId_)) return -1;
    int rcId = GetNumRecords();
    WriteRecord(rcId, std::move(data));
    return rcId;
}

int RecordStore::GetRecordSize(int rcId) const {
    if (IsResource(rsId_)) return 0;
    std::string name = GetFileName(rsId_, rcId);
    if (auto data = FindWaiting(name)) return int(data->size() + CRC64::SIZE);
    std::error_code error;
    auto size = fs::file_size(folder / name, error);
    CheckFile(error, "cannot read", folder / name);
    return error ? -1 : int(size);
}

int RecordStore::GetNumRecords() const {
    int count = 0;
    if (!IsResource(rsId_))
        for (const std::string& name : FileNames())
            count = std::max(count, RecordOf(rsId_, name) + 1);
    return count;
}

void RecordStore::RemoveLastRecord() const {
    int count = GetNumRecords();
    if (count > 0) Remove({GetFileName(rsId_, count - 1)});
}

void RecordStore::RemoveAllRecord() const {
    if (IsResource(rsId_)) return;
    std::vector<std::string> names = FileNames();
    std::erase_if(names, [&](const std::string& name) { return RecordOf(rsId_, name) < 0; });
    Remove(std::move(names));
}

}  // namespace morvo
