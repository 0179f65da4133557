#pragma once

#include <algorithm>
#include <array>

#include <fmt/format.h>

#include "base/errors.h"
#include "io/stream.h"

namespace morvo {

// The latest version of a layout. Each block of data begins with the one it was written in, and
// whoever reads it finds that in `in.version`.
struct VersionCode {
    int Latest;

    OutputStream OpenWrite() const {
        OutputStream out;
        out.Put(int32_t(Latest));
        return out;
    }
    InputStream OpenRead(std::span<const uint8_t> data) const {
        InputStream in(data);
        in.version = in.Get<int32_t>();
        if (in.version > Latest)
            throw IllegalFileException(fmt::format("data of version {}", in.version));
        return in;
    }
};

// The same in the middle of a stream. What was written before there were versions has 0.
namespace StreamUtil {

inline constexpr std::array<uint8_t, 3> VersionCodeMark = {'V', 'E', 'R'};

inline void WriteVersion(OutputStream& out, int version) {
    out.Write(VersionCodeMark);
    out.Put(int32_t(version));
}

inline void ReadVersion(InputStream& in) {
    size_t start = in.Position();
    in.version = 0;
    if (in.Available() < VersionCodeMark.size() + sizeof(int32_t)) return;
    if (std::ranges::equal(in.Take(VersionCodeMark.size()), VersionCodeMark))
        in.version = std::max(in.Get<int32_t>(), 0);
    if (in.version == 0) in.Seek(start);
}

}  // namespace StreamUtil

}  // namespace morvo
