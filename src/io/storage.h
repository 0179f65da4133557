#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

namespace morvo {

// Reads and writes complete files in one of several places, called media. Names can contain
// folders. A name that leads out of its medium throws.
class Storage {
  public:
    enum { MEDIA_MEMORY, MEDIA_DATAFOLDER, MEDIA_HEAP, MEDIA_RESOURCE, MEDIA_RECORDSTORE };

    // Sets the folder for saves and settings. Records are in its folder "rs", other files in
    // "files". Another application in this program has its own folder inside these, with the name
    // in Config::ROOT_FOLDER.
    static void Setup(const std::filesystem::path& dataFolder);
    // Locks that folder until the program ends. False: another running game has locked it, and
    // nothing may be written there.
    static bool TakeFolder();
    static std::string GetFolder(int media);  // empty for media without a folder

    static std::optional<Bytes> Read(int media, std::string_view filename);
    static void Write(int media, std::string_view filename, std::span<const uint8_t> data);
    static bool Exists(int media, std::string_view filename);
    static void Delete(int media, std::string_view filename);
    static int GetSize(int media, std::string_view filename);
    static std::vector<std::string> GetFiles(int media);

    // ---- The same for one medium, which can have a folder for each application. No value: there
    // is no such medium.
    static std::optional<Storage> Open(int media, const std::string& assemblyName = "");
    std::optional<Bytes> Read(std::string_view filename) const;
    void Write(std::string_view filename, std::span<const uint8_t> data) const;
    bool Exists(std::string_view filename) const;
    void Delete(std::string_view filename) const;  // a name with "/" at its end deletes a folder
    int GetSize(std::string_view filename) const;  // −1: there is none
    std::vector<std::string> GetFiles() const;

    // Whether the name is short enough for older phones: "ABCDEFGH.TXT".
    static bool _filenameCheck(std::string_view filename);

  private:
    Storage(int media, std::filesystem::path folder) : media_(media), folder_(std::move(folder)) {}

    int media_;
    std::filesystem::path folder_;  // empty for media without a folder
};

}  // namespace morvo
