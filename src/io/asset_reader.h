#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

// Reads the files that are included in the game. If a file has a variant for the current language
// and screen, that one is read. Archives (".dat") that lie directly in the content folder are
// unscrambled.
namespace morvo::AssetReader {

void SetFolder(std::filesystem::path content);

bool Exist(std::string_view file);
std::optional<Bytes> GetData(std::string_view file);
// The paths where a file is searched, in this order.
std::vector<std::string> GetAccessFilesList(std::string_view file);
std::optional<InputStream> GetInputStream(std::string_view file);
// A file of another folder. It is never unscrambled.
std::optional<Bytes> GetCustomResource(std::string_view customFolder, std::string_view file);
void SetSecurity(bool encrypt);  // whether archives are unscrambled; default: yes

// Functions that the language library sets at start.
struct LanguageHooks {
    std::vector<std::string> (*folders)() = nullptr;  // best one first, without "/"
    // Translates a file with the current language pack.
    Bytes (*convert)(std::string_view file, Bytes data) = nullptr;
};
inline LanguageHooks languageHooks;

}  // namespace morvo::AssetReader
