/*
 * Keeps numbered records as encrypted files with a checksum. A write puts the data into a map in
 * memory and starts a job that writes the file; until this job ends, reads get the data from the
 * map. Removing, renaming and reading previous versions run on the same lane as the writes, so
 * that they come after them. An intact file is kept as the previous version when a new one
 * replaces it. Store 1 is a special case: while resource files are set, it reads archives of the
 * content instead, and writes to it do nothing.
 */
#include "io/record_store.h"

#include <algorithm>
#include <map>
#include <mutex>

#include <fmt/format.h>

#include "base/config.h"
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

// The paths of all records are built on this folder, so Setup must come before the first use of a
// record.
fs::path folder;
// The index is the number of the archive, and an empty name marks an unused number. Without a
// value, store 1 holds ordinary records.
std::optional<std::vector<std::string>> resourceFiles;

// Records that are not on the disk yet. They are protected by the mutex, because jobs read and
// write records, too.
std::mutex mutex;
std::map<std::string, std::shared_ptr<const Bytes>> waiting;
std::map<std::string, std::weak_ptr<const Bytes>> newest;  // newest versions, written or not

std::shared_ptr<RecordStoreListener> listener;

std::shared_ptr<const Bytes> FindWaiting(const std::string& name) {
    std::lock_guard lock(mutex);
    auto found = waiting.find(name);
    // The shared pointer keeps the bytes alive after the lock is released, even if a job removes
    // the entry.
    return found == waiting.end() ? nullptr : found->second;
}

// The folder of an application, as the first part of its records' names.
std::string FolderOf(std::string application) {
    std::erase(application, '/');
    return application.empty() ? "" : application + "/";
}

fs::path PathOf(std::string_view name) { return PathInside(folder, name); }
fs::path PreviousOf(const std::string& name) {
    fs::path path = PathOf(name);
    // The prefix keeps RecordOf from taking this file for a record, because it accepts digits
    // only.
    return path.replace_filename("previous." + path.filename().string());
}

Bytes ReadFile(const fs::path& path, const Bytes& key) {
    try {
        return RecordStore::Unpack(ReadWholeFile(path).value_or(Bytes()), key);
    } catch (const IllegalFileException& error) {
        throw IllegalFileException(fmt::format("{}: {}", path.filename().string(), error.what()));
    }
}

bool IsSound(const fs::path& path, const Bytes& key) {
    try {
        // An empty record isn't sound either, so it doesn't replace a previous version that has
        // content.
        return !ReadFile(path, key).empty();
    } catch (const IllegalFileException&) {
        return false;
    }
}

// Without a key the data is written unchanged.
JobHandle WriteLater(const std::string& name, std::shared_ptr<const Bytes> data,
                     const std::optional<Bytes>& key,
                     std::function<void(const std::exception&)> fail) {
    {
        std::lock_guard lock(mutex);
        // Must be set before the job starts, so that a read right after this call gets the new
        // data.
        waiting[name] = data;
        newest[name] = data;
    }
    auto write = [=] {
        // Removes the entry even if the write throws. The pointers are compared because a newer
        // write can have taken the place: after writes A and B of one record, the end of A's job
        // leaves B waiting.
        struct Forget {
            const std::string& name;
            const std::shared_ptr<const Bytes>& data;
            ~Forget() {
                std::lock_guard lock(mutex);
                auto found = waiting.find(name);
                if (found != waiting.end() && found->second == data) waiting.erase(found);
            }
        } forget{name, data};
        fs::path path = PathOf(name);
        // A damaged record must not replace its intact previous version.
        bool isSound = IsSound(path, key ? *key : Encrypter::GetEncryptionKey());
        WriteFileSafely(path, key ? RecordStore::Pack(*data, *key) : *data,
                        isSound ? PreviousOf(name) : fs::path());
    };
    return Start(Job<void>{.fetch = std::move(write), .fail = std::move(fail)}, Lane::Records);
}

// The listener can free resources and write again. False: the record is lost.
bool Recover(const std::string& name, const std::shared_ptr<const Bytes>& data, const Bytes& key,
             const std::exception& error) {
    if (!listener || !Jobs::IsUiThread()) return false;
    // Captures by reference, so the listener may call this only before it returns and must not
    // keep it.
    auto retry = [&] {
        {
            std::lock_guard lock(mutex);
            if (newest[name].lock() != data) return;  // there is a newer version
        }
        // If this attempt fails as well, Wait throws and the error reaches the listener.
        WriteLater(name, data, key, {}).Wait();
    };
    return listener->OnWriteRecordError(retry, error);
}

// The number of a record of this store; −1 for other files.
int RecordOf(int rsId, std::string_view name) {
    bool digits = std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; });
    // "1007" is record 7 of store 1: the first digit names the store, the last three the record.
    // At most nine digits keep the number in the range of an int. The length is checked before
    // name[0], so an empty name gives −1, too.
    if (!digits || name.size() < 4 || name.size() > 9 || name[0] != '0' + rsId) return -1;
    return ParseInt(name) % 1000;
}

// A record that is waiting and already has a file appears twice, so callers must cope with
// duplicates.
std::vector<std::string> FileNames(const std::string& inside) {
    std::vector<std::string> names;
    {  // must come before the files, so that no record is missed while it is being written
        std::lock_guard lock(mutex);
        // Without a slash rfind gives npos, and npos + 1 is 0, so such names belong to the empty
        // folder.
        for (const auto& [name, data] : waiting)
            if (name.substr(0, name.rfind('/') + 1) == inside)
                names.push_back(name.substr(inside.size()));
    }
    fs::path place = PathOf(inside);
    std::error_code error;
    for (fs::directory_iterator at(place, error), end; at != end; at.increment(error))
        names.push_back(at->path().filename().string());
    CheckFile(error, "cannot list", place);
    return names;
}

// Runs the work after all waiting records were written, and waits for it.
void Do(std::function<void()> work) {
    Start(Job<void>{.fetch = std::move(work)}, Lane::Records).Wait();
}

void Remove(std::vector<std::string> names) {
    Do([names = std::move(names)] {
        // The previous version goes first, so if the work stops between the two, the current
        // record is what remains. A file that doesn't exist is no error for fs::remove.
        for (const std::string& name : names)
            for (const fs::path& path : {PreviousOf(name), PathOf(name)}) {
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
    // An empty list turns store 1 back into a store of ordinary records.
    if (files.empty())
        resourceFiles.reset();
    else
        resourceFiles = std::move(files);
}

int RecordStore::CreateResource(std::string file) {
    int id = resourceFiles ? int(resourceFiles->size()) : 0;
    RegistResource(id, std::move(file));
    return id;
}
void RecordStore::RegistResource(int id, std::string file) {
    if (id < 0) throw std::out_of_range("archives are numbered from 0");
    if (!resourceFiles) resourceFiles.emplace();
    // Numbers that are skipped get empty names: registering 5 first creates 0 to 5, of which 0 to
    // 4 count as missing.
    if (size_t(id) >= resourceFiles->size()) resourceFiles->resize(size_t(id) + 1);
    (*resourceFiles)[size_t(id)] = std::move(file);
}
std::optional<std::string> RecordStore::GetResourceFile(int id) {
    if (!resourceFiles || id < 0 || size_t(id) >= resourceFiles->size()) return std::nullopt;
    const std::string& file = (*resourceFiles)[size_t(id)];
    return file.empty() ? std::nullopt : std::optional(file);
}

std::string RecordStore::GetFileName(int rsId, int rcId) {
    return fmt::format("{}{:03}", rsId, rcId);
}

Bytes RecordStore::Pack(std::span<const uint8_t> data) {
    return Pack(data, Encrypter::GetEncryptionKey());
}
Bytes RecordStore::Pack(std::span<const uint8_t> data, std::span<const uint8_t> key) {
    OutputStream out;
    // The checksum belongs to the plain data and is encoded with it, so Unpack has to decode
    // before it can compare.
    out.Put(CRC64::GetValue(data));
    out.Write(data);
    Bytes file = std::move(out).ToByteArray();
    Encrypter::Encode(file, key);
    return file;
}

Bytes RecordStore::Unpack(Bytes file) {
    return Unpack(std::move(file), Encrypter::GetEncryptionKey());
}
Bytes RecordStore::Unpack(Bytes file, std::span<const uint8_t> key) {
    if (file.empty()) return file;
    // With fewer bytes the erase below would run past the end.
    if (file.size() < CRC64::SIZE) throw IllegalFileException("the record is cut short");
    Encrypter::Decode(file, key);
    auto checksum = InputStream(std::span<const uint8_t>(file)).Get<uint64_t>();
    file.erase(file.begin(), file.begin() + CRC64::SIZE);
    if (CRC64::GetValue(file) != checksum) throw IllegalFileException("the record is damaged");
    return file;
}

RecordStore RecordStore::OpenRecordStore(int rsId, std::string assemblyName,
                                         std::optional<Bytes> encryptionKey) {
    RecordStore store(rsId);
    store.assemblyName_ = std::move(assemblyName);
    store.encryptionKey_ = std::move(encryptionKey);
    return store;
}

std::string RecordStore::NameOf(int rcId) const {
    return FolderOf(assemblyName_.empty() ? Config::ROOT_FOLDER : assemblyName_) +
           GetFileName(rsId_, rcId);
}
Bytes RecordStore::Key() const {
    return encryptionKey_ ? *encryptionKey_ : Encrypter::GetEncryptionKey();
}

Bytes RecordStore::ReadRecord(int rsId, int rcId) { return RecordStore(rsId).ReadRecord(rcId); }
Bytes RecordStore::ReadRecord(int rcId) const {
    if (IsResource(rsId_)) {
        auto file = GetResourceFile(rcId);
        if (!file) throw std::out_of_range(fmt::format("there is no archive {}", rcId));
        if (!file->ends_with(".dat")) *file += ".dat";
        // If a registered archive has no data, the result is empty, while an unknown number throws
        // above.
        return AssetReader::GetData(*file).value_or(Bytes());
    }
    std::string name = NameOf(rcId);
    // The file still has the older version while newer data is waiting. This data is not packed
    // yet and needs no key.
    if (auto data = FindWaiting(name)) return *data;
    return ReadFile(PathOf(name), Key());
}

Bytes RecordStore::ReadPreviousRecord(int rsId, int rcId) {
    Do([] {});  // a waiting record would change which version is the previous one
    RecordStore store(rsId);
    return ReadFile(PreviousOf(store.NameOf(rcId)), store.Key());
}

JobHandle RecordStore::WriteRecordLater(int rsId, int rcId, Bytes bytes,
                                        std::function<void(const std::exception&)> fail) {
    if (IsResource(rsId)) return {};
    RecordStore store(rsId);
    std::string name = store.NameOf(rcId);
    auto data = std::make_shared<const Bytes>(std::move(bytes));
    // The handler holds the data itself, because by then the job has removed its entry from
    // waiting, and newest doesn't keep the bytes alive.
    return WriteLater(name, data, store.Key(), [=, key = store.Key()](const std::exception& error) {
        if (Recover(name, data, key, error)) return;
        if (fail)
            fail(error);
        else
            Log::Error("job", error);
    });
}

void RecordStore::WriteRecord(int rsId, int rcId, Bytes bytes) {
    RecordStore(rsId).WriteRecord(rcId, std::move(bytes));
}
void RecordStore::WriteRecord(int rcId, Bytes bytes) const {
    if (IsResource(rsId_)) return;
    std::string name = NameOf(rcId);
    auto data = std::make_shared<const Bytes>(std::move(bytes));
    try {
        WriteLater(name, data, Key(), {}).Wait();
    } catch (const std::exception& error) {
        if (!Recover(name, data, Key(), error)) throw;
    }
}

void RecordStore::Rename(const std::string& from, const std::string& to) {
    Do([=, inside = FolderOf(Config::ROOT_FOLDER)] {
        std::error_code error;
        fs::rename(PathOf(inside + from), PathOf(inside + to), error);
        CheckFile(error, "cannot rename", PathOf(inside + from));
    });
}

int RecordStore::AddRecord() const {
    if (IsResource(rsId_)) return -1;
    int rcId = GetNumRecords();
    // Without a key an empty file is written, without even a checksum, and Unpack reads it as an
    // empty record. It just takes up the number.
    WriteLater(NameOf(rcId), std::make_shared<const Bytes>(), std::nullopt, {}).Wait();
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
    std::string name = NameOf(rcId);
    // Adds the checksum, which the file will have in front of the data.
    if (auto data = FindWaiting(name)) return int(data->size() + CRC64::SIZE);
    fs::path path = PathOf(name);
    std::error_code error;
    auto size = fs::file_size(path, error);
    CheckFile(error, "cannot read", path);
    return error ? -1 : int(size);
}

std::vector<int> RecordStore::Numbers() const {
    std::vector<int> numbers;
    if (IsResource(rsId_)) return numbers;
    std::string name = NameOf(0);
    for (const std::string& file : FileNames(name.substr(0, name.rfind('/') + 1)))
        if (int number = RecordOf(rsId_, file); number >= 0) numbers.push_back(number);
    return numbers;
}

int RecordStore::GetNumRecords() const {
    int count = 0;
    // This is one more than the highest number, not the number of files: records 0 and 5 give 6,
    // and the next record is added as 6.
    for (int number : Numbers()) count = std::max(count, number + 1);
    return count;
}

void RecordStore::RemoveLastRecord() const {
    int count = GetNumRecords();
    // With records 0 and 5 this removes 5, and the count falls to 1. A store of resources counts
    // 0, so nothing is removed.
    if (count > 0) Remove({NameOf(count - 1)});
}

void RecordStore::RemoveAllRecord() const {
    std::vector<std::string> names;
    for (int number : Numbers()) names.push_back(NameOf(number));
    // Duplicates in the list do no harm, as removing a file twice isn't an error.
    if (!names.empty()) Remove(std::move(names));
}

}  // namespace morvo
