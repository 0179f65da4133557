#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// An archive of named entries. Names count without regard to case, and a variant for the language
// or the screen in use goes before the plain entry.
class JarInflater {
  public:
    explicit JarInflater(Bytes data);
    // A folder of the content: its files first, then the archive of its name, if there is one.
    static JarInflater OpenDirectory(std::string_view directory);

    bool Exist(std::string_view name) const;
    std::optional<Bytes> GetData(std::string_view name) const;
    int64_t GetSize(std::string_view name) const;  // −1 if there is none
    std::vector<std::string> GetFiles() const;     // in the order of the archive, in lower case
    const std::string& GetDirectory() const { return directory_; }

    // What GetData(name) reads before the language pack in use is applied.
    std::optional<std::span<const uint8_t>> Find(std::string_view name) const;

  private:
    struct FileInfo {
        std::string name;
        size_t offset = 0;
        int32_t size = 0;
        uint8_t flag = 0;
    };
    JarInflater() = default;
    const FileInfo* Search(std::string_view name) const;
    std::string ConvertExtension(std::string_view name) const;

    Bytes data_;
    size_t block_ = 0;  // where the entries begin
    std::vector<FileInfo> files_;
    std::unordered_map<std::string, size_t> places_;
    std::string directory_;
};

// The lines of a text entry.
std::optional<List<std::string>> LoadStringArray(const JarInflater& jar, std::string_view name,
                                                 bool skipEmpty = false);

// The bytes of an archive.
Bytes PackArchive(const std::vector<std::pair<std::string, Bytes>>& entries);

}  // namespace morvo
