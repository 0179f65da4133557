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

// An archive of named entries. Upper and lower case letters are equal in names. If an entry has a
// variant for the current language or screen, that one is used.
class JarInflater {
  public:
    explicit JarInflater(Bytes data);
    // Uses a folder of the content as an archive. If a file is missing there, it is read from the
    // archive with the same name, if that exists.
    static JarInflater OpenDirectory(std::string_view directory);
    // Opens an archive that is part of another application. If there is none, opens the file of the
    // content. Files in the content folder "lib/NAME" replace its entries.
    using Resources = std::map<std::string, Bytes>;  // index: full name, "Game.sound.dat"
    static JarInflater OpenAssembly(const Resources& resources, std::string_view name);

    bool Exist(std::string_view name) const;
    std::optional<Bytes> GetData(std::string_view name) const;
    std::optional<InputStream> GetInputStream(std::string_view name) const;
    int64_t GetSize(std::string_view name) const;  // −1: there is none
    std::vector<std::string> GetFiles() const;     // in the archive's order, in lower case
    const std::string& GetDirectory() const { return directory_; }

    // The packed entry, without the texts of a language pack.
    std::optional<std::span<const uint8_t>> Find(std::string_view name) const;
    void Close() { *this = JarInflater(); }  // removes all entries

    // A file of the content. Its name there can also be FILE.bytes.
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
    size_t block_ = 0;  // start of the entries
    std::vector<FileInfo> files_;
    std::unordered_map<std::string, size_t> places_;
    std::string directory_, customFolder_;
};

// The lines of a text entry.
std::optional<List<std::string>> LoadStringArray(const JarInflater& jar, std::string_view name,
                                                 bool skipEmpty = false);

// Creates an archive and returns its bytes.
Bytes PackArchive(const std::vector<std::pair<std::string, Bytes>>& entries);

}  // namespace morvo
