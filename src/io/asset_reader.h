#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

// Reads the files that come with the game: of each the variant for the present language and screen,
// if there is one. Archives (".dat") in the content folder itself are unscrambled.
namespace morvo::AssetReader {

void SetFolder(std::filesystem::path content);

bool Exist(std::string_view file);
std::optional<Bytes> GetData(std::string_view file);
// The paths at which a file is looked for, in this order.
std::vector<std::string> GetAccessFilesList(std::string_view file);
std::optional<InputStream> GetInputStream(std::string_view file);
// A file of another folder, which is never unscrambled.
std::optional<Bytes> GetCustomResource(std::string_view customFolder, std::string_view file);
void SetSecurity(bool encrypt);  // whether archives are unscrambled; at first they are

// Functions that the language library sets at start.
struct LanguageHooks {
    std::vector<std::string> (*folders)() = nullptr;  // best first, without "/"
    // Applies the present language pack.
    Bytes (*convert)(std::string_view file, Bytes data) = nullptr;
};
inline LanguageHooks languageHooks;

}  // namespace morvo::AssetReader
