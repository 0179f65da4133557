#include "io/storage.h"

#include <algorithm>
#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "base/config.h"
#include "base/ordered_map.h"
#include "base/safe_file.h"
#include "io/asset_reader.h"

namespace morvo::Storage {
namespace fs = std::filesystem;
namespace {

fs::path dataFolder;
OrderedMap<std::string, Bytes> heap;

// Empty for media that are no folder.
fs::path FolderOf(int media) {
    if (media == MEDIA_DATAFOLDER) return dataFolder / "files";
    if (media == MEDIA_RECORDSTORE) return dataFolder / "rs";
    return {};
}

}  // namespace

void Setup(const fs::path& folder) { dataFolder = folder; }

bool TakeFolder() {
    static int lock = -1;
    if (lock >= 0) close(lock);  // or a second call would be refused because of the first
    // O_CLOEXEC, or a browser that the game opens would keep the lock when the game has ended.
    lock = open((dataFolder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // Where the folder cannot be written or has no locks, the game starts all the same.
    return lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

std::optional<Bytes> Read(int media, std::string_view filename) {
    std::string name = Config::ConvertExtension(filename);
    if (media == MEDIA_RESOURCE) return AssetReader::GetData(name);
    if (media == MEDIA_HEAP) {
        const Bytes* data = heap.Find(name);
        return data ? std::optional(*data) : std::nullopt;
    }
    fs::path folder = FolderOf(media);
    return folder.empty() ? std::nullopt : ReadWholeFile(PathInside(folder, name));
}

void Write(int media, std::string_view filename, std::span<const uint8_t> data) {
    std::string name = Config::ConvertExtension(filename);
    if (media == MEDIA_HEAP) heap[name] = Bytes(data.begin(), data.end());
    fs::path folder = FolderOf(media);
    if (folder.empty()) return;
    fs::path path = PathInside(folder, name);
    if (path.has_filename()) return WriteFileSafely(path, data);
    std::error_code error;
    fs::create_directories(path, error);
    CheckFile(error, "cannot make", path);
}

bool Exists(int media, std::string_view filename) {
    std::string name = Config::ConvertExtension(filename);
    if (media == MEDIA_RESOURCE) return AssetReader::Exist(name);
    if (media == MEDIA_HEAP) return heap.Contains(name);
    fs::path folder = FolderOf(media);
    if (folder.empty()) return false;
    fs::path path = PathInside(folder, name);
    std::error_code error;
    bool exists = fs::exists(path, error);
    CheckFile(error, "cannot look for", path);
    return exists;
}

void Delete(int media, std::string_view filename) {
    std::string name = Config::ConvertExtension(filename);
    if (media == MEDIA_HEAP) heap.Remove(name);
    fs::path folder = FolderOf(media);
    if (folder.empty() || name.empty()) return;
    fs::path path = PathInside(folder, name);
    std::error_code error;
    if (!path.has_filename())
        fs::remove_all(path.parent_path(), error);
    else if (!fs::is_directory(path, error))
        fs::remove(path, error);
    CheckFile(error, "cannot remove", path);
}

int GetSize(int media, std::string_view filename) {
    auto data = Read(media, filename);
    return data ? int(data->size()) : -1;
}

std::vector<std::string> GetFiles(int media) {
    std::vector<std::string> names;
    if (media == MEDIA_HEAP)
        for (const auto& [name, data] : heap) names.push_back(name);
    fs::path folder = FolderOf(media);
    std::error_code error;
    if (!folder.empty())
        for (fs::recursive_directory_iterator at(folder, error), end; at != end;
             at.increment(error))
            if (std::error_code gone; at->is_regular_file(gone))
                names.push_back(at->path().lexically_relative(folder).generic_string());
    CheckFile(error, "cannot list", folder);
    if (media != MEDIA_HEAP) std::ranges::sort(names);
    return names;
}

}  // namespace morvo::Storage
