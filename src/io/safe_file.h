#pragma once

#include <filesystem>
#include <optional>
#include <span>

#include "io/stream.h"

namespace morvo {

// Whole files. A refused access is a NotPermitException.

std::optional<Bytes> ReadWholeFile(const std::filesystem::path& path);  // none: there is no file
// Either the old file or the new one is there, whatever happens meanwhile. With `previous` the old
// one is kept under that name.
void WriteFileSafely(const std::filesystem::path& path, std::span<const uint8_t> bytes,
                     const std::filesystem::path& previous = {});

// A name below the folder; one that would lead out of it is refused.
std::filesystem::path PathInside(const std::filesystem::path& folder, std::string_view name);

}  // namespace morvo
