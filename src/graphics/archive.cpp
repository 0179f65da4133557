/*
 * Serves named blocks of bytes, either from an archive held in memory or from a folder on disk.
 * The constructor copies the bytes and checks the whole table, so Read can slice them without
 * further tests. OfFolder makes an object without entries, and its non-empty folder path sends
 * Read to the disk. SetContentFolder has to run before OfFolder, which copies the shared prefix.
 */
#include "graphics/archive.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

#include <fmt/format.h>

namespace morvo {

namespace {
std::string contentFolder;
}

void Archive::SetContentFolder(std::string path) { contentFolder = std::move(path) + "/"; }

Archive::Archive(std::span<const uint8_t> data) : data_(data.begin(), data.end()) {
    size_t at = 0;
    auto number = [&] {
        if (data_.size() - at < 4) throw std::runtime_error("archive: the data ends too early");
        at += 4;
        return uint32_t(data_[at - 4]) << 24 | uint32_t(data_[at - 3]) << 16 |
               uint32_t(data_[at - 2]) << 8 | data_[at - 1];
    };
    auto check = [&](size_t size) {
        if (size > data_.size() - at)
            throw std::runtime_error(fmt::format("archive: {} bytes missing", size));
    };
    number();
    number();
    uint32_t count = number();
    // An entry takes at least 13 bytes: 4 for the length of its name, 4 for the offset, 4 for the
    // size and 1 that is skipped below. So a huge count fails before the loop.
    check(size_t(count) * 13);
    for (uint32_t i = 0; i < count; i++) {
        uint32_t length = number();
        check(length);
        entries_.push_back({{data_.begin() + long(at), data_.begin() + long(at + length)}, 0, 0});
        at += length;
    }
    for (Entry& entry : entries_) entry.offset = number();
    for (Entry& entry : entries_) entry.size = number();
    at += count;
    for (Entry& entry : entries_) {
        // Offsets count from 4 bytes behind the table. With one entry named "a" the table ends at
        // 12 + 5 + 8 + 1 = 26, so offset 0 becomes 30.
        entry.offset += at + 4;
        if (entry.offset > data_.size() || entry.size > data_.size() - entry.offset)
            throw std::runtime_error(fmt::format("archive: {} lies outside", entry.name));
    }
}

Archive Archive::OfFolder(const std::string& directory) {
    Archive archive;
    archive.folder_ = contentFolder + directory + "/";
    return archive;
}

std::optional<std::vector<uint8_t>> Archive::Read(const std::string& name) const {
    if (!folder_.empty()) {
        std::string file = name;
        // In a folder, "a.inf" is stored as "a.txt".
        if (file.ends_with(".inf")) file.replace(file.size() - 4, 4, ".txt");
        std::ifstream in(folder_ + file, std::ios::binary);
        if (!in) return {};
        return std::vector<uint8_t>(std::istreambuf_iterator<char>(in), {});
    }
    for (const Entry& entry : entries_)
        if (entry.name == name)
            return std::vector<uint8_t>(data_.begin() + long(entry.offset),
                                        data_.begin() + long(entry.offset + entry.size));
    return {};
}

}  // namespace morvo
