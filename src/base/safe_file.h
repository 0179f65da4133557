#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <system_error>
#include <vector>

namespace morvo {

// Whole files. A refused access is a NotPermitException.

// None: there is no file.
std::optional<std::vector<uint8_t>> ReadWholeFile(const std::filesystem::path& path);
// Either the old file or the new one is there, whatever happens meanwhile. With `previous` the old
// one is kept under that name. Only the player can read it: some files hold a secret of his.
void WriteFileSafely(const std::filesystem::path& path, std::span<const uint8_t> bytes,
                     const std::filesystem::path& previous = {});

// Throws if there is an error other than that the file is missing: "cannot remove 'x': …".
void CheckFile(std::error_code error, const char* what, const std::filesystem::path& path);

// A name below the folder; one that would lead out of it is refused.
std::filesystem::path PathInside(const std::filesystem::path& folder, std::string_view name);

}  // namespace morvo
