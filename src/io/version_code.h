#pragma once

#include <vector>

#include "io/stream.h"

namespace morvo {

// The version of a layout. While blocks are being read it is that of the innermost one, otherwise
// the latest, which is what gets written.
class VersionCode {
  public:
    explicit VersionCode(int latest) : Latest(latest) {}

    int Latest;
    operator int() const { return open_.empty() ? Latest : open_.back(); }
    VersionCode& Push(int version) { return open_.push_back(version), *this; }
    void Pop() {
        if (!open_.empty()) open_.pop_back();
    }

    OutputStream OpenWrite() const;  // with the version at its start

  private:
    std::vector<int> open_;
};

// A block of data that begins with its version; a newer one than we know is refused.
class VersionInputStream : public InputStream {
  public:
    VersionInputStream(std::span<const uint8_t> data, VersionCode& version);
    ~VersionInputStream() { version_.Pop(); }
    VersionInputStream(VersionInputStream&&) = delete;

  private:
    VersionCode& version_;
};

namespace StreamUtil {

// A version in the middle of a stream. Old data without one has version 0.
void WriteVersion(OutputStream& out, int version);

// As long as it lives, in.Version() is the version found.
class [[nodiscard]] ReadVersion {
  public:
    explicit ReadVersion(InputStream& in);
    ~ReadVersion() { in_.PopVersion(); }
    ReadVersion(const ReadVersion&) = delete;

  private:
    InputStream& in_;
};

}  // namespace StreamUtil

}  // namespace morvo
