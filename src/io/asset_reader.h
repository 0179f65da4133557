#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

// The files that come with the game. Of each the variant for the language and the screen in use is
// taken; archives (".dat") in the content folder itself are unscrambled.
namespace morvo::AssetReader {

void SetFolder(std::filesystem::path content);

bool Exist(std::string_view file);
std::optional<Bytes> GetData(std::string_view file);
// Where a file is looked for, in this order.
std::vector<std::string> GetAccessFilesList(std::string_view file);

// What the language library knows.
struct LanguageHooks {
    std::vector<std::string> (*folders)() = nullptr;                // best first, without "/"
    Bytes (*convert)(std::string_view file, Bytes data) = nullptr;  // applies the pack in use
};
inline LanguageHooks languageHooks;

}  // namespace morvo::AssetReader
