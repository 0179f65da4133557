/*
 * Writes and reads the version number in front of a block of data, either plain or after a mark by
 * which versioned data is recognized.
 */
#include "io/version_code.h"

#include <algorithm>

#include "base/errors.h"
#include "base/hooks.h"

namespace morvo {
namespace {

constexpr uint8_t kMark[] = {'V', 'E', 'R'};

}  // namespace

OutputStream VersionCode::OpenWrite() const {
    OutputStream out;
    out.Put(int32_t(*this));
    return out;
}

VersionInputStream::VersionInputStream(std::span<const uint8_t> data, VersionCode& version)
    : InputStream(data), version_(version) {
    auto found = Get<int32_t>();
    if (found > version.Latest)
        throw IllegalFileException(Hooks::translate(
            "書き込まれているバージョンが新しすぎるため読み込めません。アップデートが必要です。"));
    // Pushed after the check, so a version that is too new leaves the object unchanged.
    version.Push(found);
}

void StreamUtil::WriteVersion(OutputStream& out, int version) {
    out.Write(kMark);
    out.Put(int32_t(version));
}

StreamUtil::ReadVersion::ReadVersion(InputStream& in) : in_(in) {
    int version = 0;
    size_t start = in.Position();
    if (in.Available() >= std::size(kMark) + 4) {
        if (std::ranges::equal(in.Take(std::size(kMark)), kMark)) version = in.Get<int32_t>();
        // Without the mark, or with a number below 1, these bytes count as data and are read again
        // from the start.
        if (version <= 0) in.Seek(start), version = 0;
    }
    in.PushVersion(version);
}

}  // namespace morvo
