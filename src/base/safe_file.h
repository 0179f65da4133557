#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <system_error>
#include <vector>

namespace morvo {

// Reads and writes complete files. Throws a NotPermitException if the system does not allow it.

// No value: there is no such file.
std::optional<std::vector<uint8_t>> ReadWholeFile(const std::filesystem::path& path);
// Replaces a file. After a crash or a power failure the complete old file or the complete new one
// exists. With `previous` the old file is kept under that name. Other users of the machine cannot
// read the file, because some files contain a secret of the player.
void WriteFileSafely(const std::filesystem::path& path, std::span<const uint8_t> bytes,
                     const std::filesystem::path& previous = {});

// Throws "cannot remove 'x': …" if there was an error. A missing file is no error.
void CheckFile(std::error_code error, const char* what, const std::filesystem::path& path);

// The path of a file in a folder. Throws if the name leads out of the folder, for instance "../x".
std::filesystem::path PathInside(const std::filesystem::path& folder, std::string_view name);

}  // namespace morvo
