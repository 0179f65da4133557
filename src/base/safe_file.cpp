/*
 * Reads complete files and replaces files without a moment in which the old content is lost. A
 * save writes and flushes a second file in the same folder, gives the old file its other name if
 * that is wanted, and then renames the new file over the old one. The order matters, because an
 * interruption between two steps must leave a complete file. Errors of the system become
 * exceptions in Fail, which sorts them by their number.
 */
#include "base/safe_file.h"

#include <cerrno>
#include <cstring>

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include "base/errors.h"

namespace morvo {
namespace fs = std::filesystem;
namespace {

// The default argument reads errno at the call, before the formatting here can change it. The
// message names the file without its folder.
[[noreturn]] void Fail(const char* what, const fs::path& path, int error = errno) {
    std::string message = fmt::format("{} '{}': {}", what, path.filename().string(),
                                      std::generic_category().message(error));
    if (error == EACCES || error == EPERM || error == EROFS)
        throw NotPermitException(NotPermitException::PermissionType::Storage, message);
    // The disk is full, the quota is used up or the file is too large. The second text asks to
    // check the free space.
    if (error == ENOSPC || error == EDQUOT || error == EFBIG)
        throw MorvoException(message, "保存できませんでした。<br>空き容量を確認してください。");
    throw MorvoException(message);
}

struct File {
    int id;
    const fs::path& path;

    // The mode matters when O_CREAT makes a new file: its owner can read and write it, others
    // cannot. O_CLOEXEC closes the file in programs that are started with exec.
    File(const fs::path& path, int flags)
        : id(open(path.c_str(), flags | O_CLOEXEC, 0600)), path(path) {}
    ~File() {
        if (id >= 0) close(id);
    }
};

void Flush(const File& file) {
    // EINVAL means that this kind of file cannot be flushed, which is accepted.
    if (fsync(file.id) != 0 && errno != EINVAL) Fail("cannot write", file.path);
}

void WriteFlushed(const fs::path& path, std::span<const uint8_t> bytes) {
    // O_TRUNC empties what an interrupted save may have left under this name.
    File file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (file.id < 0) Fail("cannot write", path);
    while (!bytes.empty()) {
        ssize_t count = write(file.id, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) Fail("cannot write", path);
        // write may take fewer bytes than it was given. After 4096 of 10000 the next round writes
        // the other 5904.
        bytes = bytes.subspan(size_t(count));
    }
    // Must come before the rename, or a power failure could leave the new name with incomplete
    // data.
    Flush(file);
}

void Rename(const fs::path& from, const fs::path& to) {
    if (rename(from.c_str(), to.c_str()) != 0) Fail("cannot write", to);
}

fs::path Beside(const fs::path& path) {
    // In the same folder, and so normally on the same file system, rename can replace the target
    // in one step. "town.dat" gets "saving.town.dat".
    return path.parent_path() / ("saving." + path.filename().string());
}

// Gives the file a second name. Both names exist at every moment.
void Keep(const fs::path& path, const fs::path& previous) {
    fs::path link = Beside(previous);
    std::error_code error;
    // create_hard_link fails if the name exists, for instance after an interrupted save.
    fs::remove(link, error);
    fs::create_hard_link(path, link, error);
    // For file systems without hard links. A successful copy clears the error.
    if (error) fs::copy_file(path, link, fs::copy_options::overwrite_existing, error);
    CheckFile(error, "cannot keep", path);
    Rename(link, previous);
    // If an earlier save was interrupted here, both names already mean the same file. Then Rename
    // has kept both.
    fs::remove(link, error);
}

}  // namespace

std::optional<std::vector<uint8_t>> ReadWholeFile(const fs::path& path) {
    File file(path, O_RDONLY);
    if (file.id < 0) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("cannot read", path);
    }
    struct stat info;
    if (fstat(file.id, &info) != 0) Fail("cannot read", path);
    // A folder can be opened for reading, too, but counts as no file.
    if (!S_ISREG(info.st_mode)) return std::nullopt;
    std::vector<uint8_t> bytes(size_t(info.st_size));
    size_t at = 0;
    while (at < bytes.size()) {
        ssize_t count = read(file.id, bytes.data() + at, bytes.size() - at);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("cannot read", path);
        if (count == 0) break;  // the file has become shorter in the meantime
        at += size_t(count);
    }
    bytes.resize(at);
    return bytes;
}

void WriteFileSafely(const fs::path& path, std::span<const uint8_t> bytes,
                     const fs::path& previous) {
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    CheckFile(error, "cannot make the folder of", path);
    fs::path beside = Beside(path);
    try {
        WriteFlushed(beside, bytes);
        // Comes after the new data is complete, so a failed write leaves the previous file as it
        // was. At the first save there is nothing to keep.
        if (!previous.empty() && fs::exists(path, error)) Keep(path, previous);
        Rename(beside, path);
    } catch (...) {
        fs::remove(beside, error);  // the space may be needed if the disk is full
        throw;
    }
    File folder(path.parent_path(), O_RDONLY | O_DIRECTORY);
    if (folder.id >= 0) Flush(folder);
}

void CheckFile(std::error_code error, const char* what, const fs::path& path) {
    if (error && error != std::errc::no_such_file_or_directory) Fail(what, path, error.value());
}

fs::path PathInside(const fs::path& folder, std::string_view name) {
    fs::path relative(name);
    // An absolute name would replace the folder: folder / "/x" is "/x".
    bool leaves = relative.is_absolute() || name.find(':') != std::string_view::npos;
    // Compares whole parts: "a..b" is accepted, but "a/../b" is refused, although it stays inside.
    for (const fs::path& part : relative) leaves |= part == "..";
    if (leaves) throw IllegalFileException(fmt::format("'{}' leads out of its folder", name));
    return folder / relative;
}

}  // namespace morvo
