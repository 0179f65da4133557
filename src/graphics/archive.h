#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace morvo {

// The named entries of a resource archive, or the files of a folder of the content.
class Archive {
  public:
    explicit Archive(std::span<const uint8_t> data);
    static Archive OfFolder(const std::string& directory);
    static void SetContentFolder(std::string path);

    std::optional<std::vector<uint8_t>> Read(const std::string& name) const;
    std::string PathOf(const std::string& name) const { return folder_ + name; }

  private:
    Archive() = default;
    struct Entry {
        std::string name;
        size_t offset, size;
    };
    std::vector<uint8_t> data_;
    std::vector<Entry> entries_;
    std::string folder_;
};

}  // namespace morvo
