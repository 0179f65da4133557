/*
 * Finds a content file by trying a list of paths, from the best match for screen and language down
 * to the plain name, and returns the first one that can be read. GetData and GetCustomResource
 * share this search, but only GetData may unscramble the result. SetFolder has to run first, since
 * the paths are built from that folder.
 */
#include "io/asset_reader.h"

#include <algorithm>
#include <atomic>

#include <fmt/format.h>

#include "base/config.h"
#include "base/display_metrics.h"
#include "base/safe_file.h"
#include "base/text.h"
#include "io/encrypter.h"

namespace morvo::AssetReader {
namespace {

std::filesystem::path folder;
// Atomic, so that it can be switched while another thread loads a file.
std::atomic<bool> isSecure = true;

constexpr const char* DPI_FOLDERS[] = {"drawable-ldpi", "drawable-mdpi", "drawable-hdpi",
                                       "drawable-xhdpi"};
constexpr int DPI_END = 4;

// Sorts the screen into an index of DPI_FOLDERS: 160 dpi gives 1, 240 gives 2, and everything from
// 250 up gives 3.
int DensityClass() {
    int dpi = DisplayMetrics::DensityDPI;
    return dpi < 140 ? 0 : dpi < 190 ? 1 : dpi < 250 ? 2 : 3;
}

std::filesystem::path PathOf(std::string_view file) {
    return PathInside(folder, Config::ROOT_FOLDER + std::string(file));
}

std::optional<Bytes> ReadVariant(std::string_view file) {
    for (const std::string& path : GetAccessFilesList(file))
        if (auto data = ReadWholeFile(PathOf(path))) return data;
    return std::nullopt;
}

}  // namespace

void SetFolder(std::filesystem::path content) { folder = std::move(content); }

std::vector<std::string> GetAccessFilesList(std::string_view file) {
    std::string name = Config::ConvertExtension(file);
    // If there is no slash, rfind returns the highest size_t and adding 1 wraps it to 0, so the
    // directory is empty and the base is the whole name.
    size_t slash = name.rfind('/') + 1;  // 0: there is none
    std::string directory = name.substr(0, slash), base = name.substr(slash);

    std::vector<std::string> languages;
    if (languageHooks.folders)
        for (const std::string& language : languageHooks.folders())
            languages.push_back(language + "/");
    // The empty entry is the file without a language. It comes last, so it is used only if no
    // language folder has the file at this density.
    languages.push_back("");

    std::vector<std::string> files;
    auto add = [&](const std::string& density) {
        for (const std::string& language : languages)
            files.push_back(directory + density + language + base);
    };
    int own = DensityClass();
    // Density counts more than language. After the own class come the sharper ones, then the
    // coarser ones from the nearest down: class 1 gives the order 1, 2, 3, 0.
    for (int dpi = own; dpi < DPI_END; dpi++) add(DPI_FOLDERS[dpi] + std::string("/"));
    for (int dpi = own - 1; dpi >= 0; dpi--) add(DPI_FOLDERS[dpi] + std::string("/"));
    add("");
    return files;
}

// Looks only at the plain path, not at the variants. With the error code, a failed lookup gives
// false and does not throw.
bool Exist(std::string_view file) {
    std::error_code error;
    return std::filesystem::is_regular_file(PathOf(Config::ConvertExtension(Trim(file))), error);
}

std::optional<Bytes> GetData(std::string_view file) {
    std::optional<Bytes> data = ReadVariant(file);
    // The name is tested as the caller gave it, before its extension is converted.
    bool scrambled = file.find('/') == std::string_view::npos &&
                     (file.ends_with(".dat") || file.ends_with(".bytes"));
    if (data && scrambled && isSecure) Encrypter::Decode(*data);
    return data;
}

std::optional<InputStream> GetInputStream(std::string_view file) {
    if (!Exist(file)) return std::nullopt;
    // A file that exists but cannot be read gives an empty stream, not nullopt.
    return InputStream(GetData(file).value_or(Bytes()));
}

std::optional<Bytes> GetCustomResource(std::string_view customFolder, std::string_view file) {
    std::string path = fmt::format("{}/{}", customFolder, file);
    // The search splits the path at the last "/", so backslashes have to be replaced before it.
    std::ranges::replace(path, '\\', '/');
    return ReadVariant(path);
}

void SetSecurity(bool encrypt) { isSecure = encrypt; }

}  // namespace morvo::AssetReader
