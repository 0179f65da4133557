#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "base/errors.h"
#include "io/jar_inflater.h"
#include "io/stream.h"

namespace morvo {

class VersionInputStream;

// The newest version of a format. Each block of data starts with the version with which it was
// written. While a block is open, this object has that version, for all code that reads the block.
class VersionCode {
  public:
    explicit VersionCode(int latest) : Latest(latest) {}

    int Latest;
    operator int() const { return open_.empty() ? Latest : open_.back(); }
    VersionCode& Push(int version) { return open_.push_back(version), *this; }
    void Pop() {
        if (!open_.empty()) open_.pop_back();
    }

    OutputStream OpenWrite() const {
        OutputStream out;
        out.Put(int32_t(*this));
        return out;
    }
    // Blocks must be closed in reverse order. This happens when their streams are destroyed. Throws
    // if the version is newer than the newest known one.
    VersionInputStream OpenRead(std::span<const uint8_t> data) &;
    // An entry of an archive. No value: there is none.
    std::optional<VersionInputStream> OpenRead(const JarInflater& jar, std::string_view file) &;

  private:
    std::vector<int> open_;
};

class VersionInputStream : public InputStream {
  public:
    VersionInputStream(Bytes data, VersionCode& code) : InputStream(std::move(data)), code_(&code) {
        version = Get<int32_t>();
        if (version > code.Latest)
            throw IllegalFileException(
                "書き込まれているバージョンが新しすぎるため読み込めません。"
                "アップデートが必要です。");
        code.Push(version);
    }
    VersionInputStream(VersionInputStream&& other) noexcept
        : InputStream(std::move(other)), code_(std::exchange(other.code_, nullptr)) {}
    ~VersionInputStream() {
        if (code_) code_->Pop();
    }

  private:
    VersionCode* code_;
};

inline VersionInputStream VersionCode::OpenRead(std::span<const uint8_t> data) & {
    return VersionInputStream(Bytes(data.begin(), data.end()), *this);
}
inline std::optional<VersionInputStream> VersionCode::OpenRead(const JarInflater& jar,
                                                               std::string_view file) & {
    if (!jar.Exist(file)) return std::nullopt;
    return VersionInputStream(jar.GetData(file).value_or(Bytes()), *this);
}

// The same inside a stream. Data from the time before versions has the version 0.
namespace StreamUtil {

inline constexpr std::array<uint8_t, 3> VersionCodeMark = {'V', 'E', 'R'};

inline void WriteVersion(OutputStream& out, int version) {
    out.Write(VersionCodeMark);
    out.Put(int32_t(version));
}

// While this object exists, its stream has the version of the block.
class [[nodiscard]] VersionObject {
  public:
    VersionObject(InputStream& stream, int version) : stream_(stream) {
        stream_.PushVersion(version);
    }
    VersionObject(const VersionObject&) = delete;
    ~VersionObject() { stream_.PopVersion(); }

  private:
    InputStream& stream_;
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
