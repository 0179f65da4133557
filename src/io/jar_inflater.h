#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// An archive of named entries. Upper and lower case are the same in names. If an entry has a
// variant for the present language or screen, that is taken.
class JarInflater {
  public:
    explicit JarInflater(Bytes data);
    // A folder of the content. What it lacks is taken from the archive of the same name, if there
    // is one.
    static JarInflater OpenDirectory(std::string_view directory);
    // An archive that is built into another application; without it, the file of the content. Files
    // in the content's folder "lib/NAME" take the place of its entries.
    using Resources = std::map<std::string, Bytes>;  // by their full names: "Game.sound.dat"
    static JarInflater OpenAssembly(const Resources& resources, std::string_view name);

    bool Exist(std::string_view name) const;
    std::optional<Bytes> GetData(std::string_view name) const;
    std::optional<InputStream> GetInputStream(std::string_view name) const;
    int64_t GetSize(std::string_view name) const;  // −1 if there is none
    std::vector<std::string> GetFiles() const;     // in the order of the archive, in lower case
    const std::string& GetDirectory() const { return directory_; }

    // The entry as it is packed, without the texts of a language pack.
    std::optional<std::span<const uint8_t>> Find(std::string_view name) const;
    void Close() { *this = JarInflater(); }  // forgets all entries

    // A file of the content, also if it is called FILE.bytes there.
    static std::optional<InputStream> GetResourceAsStream(std::string_view file);
    static bool CheckResourceAsStream(std::string_view file);

  private:
    struct FileInfo {
        std::string name;
        size_t offset = 0;
        int32_t size = 0;
        uint8_t flag = 0;
    };
    JarInflater() = default;
    const FileInfo* Search(std::string_view name) const;
    std::optional<Bytes> Override(const FileInfo& file) const;
    std::string ConvertExtension(std::string_view name) const;

    Bytes data_;
    size_t block_ = 0;  // where the entries begin
    std::vector<FileInfo> files_;
    std::unordered_map<std::string, size_t> places_;
    std::string directory_, customFolder_;
};

// The lines of a text entry.
std::optional<List<std::string>> LoadStringArray(const JarInflater& jar, std::string_view name,
                                                 bool skipEmpty = false);

// Makes an archive; returns its bytes.
Bytes PackArchive(const std::vector<std::pair<std::string, Bytes>>& entries);

}  // namespace morvo
