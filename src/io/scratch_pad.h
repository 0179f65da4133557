#pragma once

#include <optional>

#include "io/stream.h"

// The scratch pad of older phones, for code that still uses it. Here it is always empty, and
// nothing can be written.
namespace morvo::ScratchPad {

inline std::optional<InputStream> OpenDataInputStream(int, int, int) { return std::nullopt; }
inline std::optional<OutputStream> OpenDataOutputStream(int, int, int) { return std::nullopt; }
inline std::optional<InputStream> Open(int, int, int, int) { return std::nullopt; }
inline std::optional<Bytes> ReadByteArray(int, int, int) { return std::nullopt; }
inline int32_t ReadInt(int, int) { return 0; }
inline int64_t ReadLong(int, int) { return 0; }
inline int GetSPSize(int) { return 0; }
inline void WriteByteArray(int, int, std::span<const uint8_t>) {}
inline void WriteInt(int, int, int32_t) {}
inline void WriteLong(int, int, int64_t) {}

}  // namespace morvo::ScratchPad
