/*
 * Reads and writes named files on one of several media: packed resources, a map in memory, or a
 * folder on the disk. Setup must set the data folder before TakeFolder or Open is used, since both
 * build their paths from it. The static functions with a medium open a Storage for the single call
 * and pass the work on to it. Each method then chooses by medium, and an empty folder_ means that
 * there is nothing on the disk to touch.
 */
#include "io/storage.h"

#include <algorithm>
#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/ordered_map.h"
#include "base/safe_file.h"
#include "io/asset_reader.h"

namespace morvo {
namespace fs = std::filesystem;
namespace {

fs::path dataFolder;
// Shared by all Storage objects of MEDIA_HEAP, whatever assembly name they were opened with. Its
// content is lost when the program ends.
OrderedMap<std::string, Bytes> heap;

}  // namespace

void Storage::Setup(const fs::path& folder) { dataFolder = folder; }

// Returns false only if another process holds the lock. The descriptor is deliberately left open,
// because the lock lasts as long as it does; the system releases it when the process ends, even
// after a crash.
bool Storage::TakeFolder() {
    static int lock = -1;
    if (lock >= 0) close(lock);  // otherwise a second call would fail
    // O_CLOEXEC is needed: otherwise a browser that the game opens would keep the lock after the
    // game has ended.
    lock = open((dataFolder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // If the folder cannot be written or does not support locks, the game starts anyway.
    return lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// An empty result stands for a medium without a folder, and Open relies on that.
std::string Storage::GetFolder(int media) {
    if (media == MEDIA_DATAFOLDER) return (dataFolder / "files").string();
    if (media == MEDIA_RECORDSTORE) return (dataFolder / "rs").string();
    return "";
}

std::optional<Storage> Storage::Open(int media, const std::string& assemblyName) {
    // Depends on the numeric order of the media constants. The static functions treat this result
    // as a missing file or do nothing.
    if (media <= MEDIA_MEMORY || media > MEDIA_RECORDSTORE) return std::nullopt;
    if (media == MEDIA_HEAP && !Config::USE_HEAP_STORAGE) throw MorvoException("media not found");
    fs::path folder = GetFolder(media);
    std::string inside = assemblyName.empty() ? Config::ROOT_FOLDER : assemblyName;
    // Makes the name a single folder level: "a/b" becomes "ab".
    std::erase(inside, '/');
    if (!folder.empty() && !inside.empty()) folder = PathInside(folder, inside);
    return Storage(media, folder);
}

// ---- Functions with a medium

std::optional<Bytes> Storage::Read(int media, std::string_view filename) {
    auto storage = Open(media);
    return storage ? storage->Read(filename) : std::nullopt;
}
void Storage::Write(int media, std::string_view filename, std::span<const uint8_t> data) {
    // Writing to a medium that cannot be opened is ignored without an error.
    if (auto storage = Open(media)) storage->Write(filename, data);
}
bool Storage::Exists(int media, std::string_view filename) {
    auto storage = Open(media);
    return storage && storage->Exists(filename);
}
void Storage::Delete(int media, std::string_view filename) {
    if (auto storage = Open(media)) storage->Delete(filename);
}
int Storage::GetSize(int media, std::string_view filename) {
    auto storage = Open(media);
    // The result −1 can thus mean a missing medium as well as a missing file.
    return storage ? storage->GetSize(filename) : -1;
}
std::vector<std::string> Storage::GetFiles(int media) {
    auto storage = Open(media);
    return storage ? storage->GetFiles() : std::vector<std::string>();
}

// ---- A single medium

std::optional<Bytes> Storage::Read(std::string_view filename) const {
    // Read, Write, Exists and Delete all convert the name in the same way, otherwise a file could
    // not be found again under the name it was written with.
    std::string name = Config::ConvertExtension(filename);
    if (media_ == MEDIA_RESOURCE) return AssetReader::GetData(name);
    if (media_ == MEDIA_HEAP) {
        const Bytes* data = heap.Find(name);
        // Returns a copy, so a later Write or Delete does not affect the caller's data.
        return data ? std::optional(*data) : std::nullopt;
    }
    return ReadWholeFile(PathInside(folder_, name));
}

void Storage::Write(std::string_view filename, std::span<const uint8_t> data) const {
    std::string name = Config::ConvertExtension(filename);
    if (media_ == MEDIA_HEAP) heap[name] = Bytes(data.begin(), data.end());
    // Ends here for the heap, which is done, and for resources, which are left unchanged without
    // an error.
    if (folder_.empty()) return;
    fs::path path = PathInside(folder_, name);
    // A name that ends with a slash, such as "saves/", has no file name. It creates that folder,
    // with its parents, and the data is ignored.
    if (path.has_filename()) return WriteFileSafely(path, data);
    std::error_code error;
    fs::create_directories(path, error);
    CheckFile(error, "cannot make", path);
}

bool Storage::Exists(std::string_view filename) const {
    std::string name = Config::ConvertExtension(filename);
    if (media_ == MEDIA_RESOURCE) return AssetReader::Exist(name);
    if (media_ == MEDIA_HEAP) return heap.Contains(name);
    fs::path path = PathInside(folder_, name);
    std::error_code error;
    // A missing file is no error for this function, so `error` is set only if the state could not
    // be determined.
    bool exists = fs::exists(path, error);
    CheckFile(error, "cannot look for", path);
    return exists;
}

void Storage::Delete(std::string_view filename) const {
    std::string name = Config::ConvertExtension(filename);
    if (media_ == MEDIA_HEAP) heap.Remove(name);
    // An empty name would mean the storage's own folder, so it must not reach the removal below.
    if (folder_.empty() || name.empty()) return;
    fs::path path = PathInside(folder_, name);
    bool meansFolder = !path.has_filename();
    // Strips the final slash: "saves/" is then checked and removed as "saves".
    if (meansFolder) path = path.parent_path();
    std::error_code error;
    bool isFolder = fs::is_directory(path, error);
    // Name and kind must agree: a folder is removed, with its content, only if the name ends with
    // a slash, and a file only if it does not. Otherwise nothing is removed.
    if (meansFolder && isFolder) fs::remove_all(path, error);
    if (!meansFolder && !isFolder) fs::remove(path, error);
    CheckFile(error, "cannot remove", path);
}

int Storage::GetSize(std::string_view filename) const {
    // Reads the whole file just to count its bytes, so it is costly for large ones.
    auto data = Read(filename);
    return data ? int(data->size()) : -1;
}

std::vector<std::string> Storage::GetFiles() const {
    std::vector<std::string> names;
    if (media_ == MEDIA_HEAP)
        for (const auto& [name, data] : heap) names.push_back(name);
    std::error_code error;
    // Lists files in subfolders too, as paths relative to the folder, such as "saves/a.dat", but
    // not the folders themselves. A file that vanishes meanwhile sets only `gone` and is skipped.
    // An error of the iterator ends the loop and is checked afterwards.
    if (!folder_.empty())
        for (fs::recursive_directory_iterator at(folder_, error), end; at != end;
             at.increment(error))
            if (std::error_code gone; at->is_regular_file(gone))
                names.push_back(at->path().lexically_relative(folder_).generic_string());
    CheckFile(error, "cannot list", folder_);
    // The file system returns names in no particular order; the heap keeps the order of its map.
    if (media_ != MEDIA_HEAP) std::ranges::sort(names);
    return names;
}

// Checks lengths only, not which characters are used. "save.dat" passes with 4 and 3, "savegame1"
// has 9 characters before the extension and fails, and so does ".dat" with none.
bool Storage::_filenameCheck(std::string_view filename) {
    constexpr size_t kLongest = 8, kLongestExtension = 3;
    size_t dot = filename.rfind('.');
    // Without a dot, `dot` is npos, and the whole name counts as the base.
    size_t base = std::min(dot, filename.size());
    size_t extension = dot == std::string_view::npos ? 0 : filename.size() - dot - 1;
    return base >= 1 && base <= kLongest && extension <= kLongestExtension;
}

}  // namespace morvo
