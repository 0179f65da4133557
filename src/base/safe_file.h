#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <system_error>
#include <vector>

namespace morvo {

// Reads and writes whole files. Throws a NotPermitException where the system refuses access.

// Empty if there is no such file.
std::optional<std::vector<uint8_t>> ReadWholeFile(const std::filesystem::path& path);
// Replaces a file so that after a crash or power cut either the old one or the new one is there,
// whole. With `previous` the old one is kept under that name. Other users of the machine cannot
// read the file, since some hold the player's secret.
void WriteFileSafely(const std::filesystem::path& path, std::span<const uint8_t> bytes,
                     const std::filesystem::path& previous = {});

// Throws "cannot remove 'x': …" if there was an error, unless it is that the file is missing.
void CheckFile(std::error_code error, const char* what, const std::filesystem::path& path);

// The path of a file in a folder. Throws for a name that would lead out of it, like "../x".
std::filesystem::path PathInside(const std::filesystem::path& folder, std::string_view name);

}  // namespace morvo
