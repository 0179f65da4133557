#pragma once

#include <algorithm>
#include <array>
#include <utility>

#include "base/errors.h"
#include "io/stream.h"

namespace morvo {

// The latest version of a layout. Each block of data begins with the version in which it was
// written; OpenRead puts that into `in.version`.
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
            throw IllegalFileException(
                "書き込まれているバージョンが新しすぎるため読み込めません。"
                "アップデートが必要です。");
        return in;
    }
};

// The same in the middle of a stream. Data from before there were versions has version 0.
namespace StreamUtil {

inline constexpr std::array<uint8_t, 3> VersionCodeMark = {'V', 'E', 'R'};

inline void WriteVersion(OutputStream& out, int version) {
    out.Write(VersionCodeMark);
    out.Put(int32_t(version));
}

// As long as this object lives, its stream has the version that was found.
class [[nodiscard]] VersionObject {
  public:
    VersionObject(InputStream& stream, int version)
        : stream_(stream), outer_(std::exchange(stream.version, version)) {}
    VersionObject(const VersionObject&) = delete;
    ~VersionObject() { stream_.version = outer_; }

  private:
    InputStream& stream_;
    int outer_;
};

inline VersionObject ReadVersion(InputStream& in) {
    size_t start = in.Position();
    int version = 0;
    if (in.Available() >= VersionCodeMark.size() + sizeof(int32_t) &&
        std::ranges::equal(in.Take(VersionCodeMark.size()), VersionCodeMark))
        version = std::max(in.Get<int32_t>(), 0);
    if (version == 0) in.Seek(start);
    return {in, version};
}

}  // namespace StreamUtil

}  // namespace morvo
