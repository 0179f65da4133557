#pragma once

#include "io/stream.h"

// Single bits, the lowest one of each byte first.
namespace morvo {

class BitArrayOutputStream {
  public:
    void Write(int bit) {
        if (count_ % 8 == 0) bytes_.push_back(0);
        bytes_.back() |= uint8_t((bit & 1) << count_ % 8);
        count_++;
    }
    uint64_t BitCount() const { return count_; }
    const Bytes& ToByteArray() const { return bytes_; }

  private:
    Bytes bytes_;
    uint64_t count_ = 0;
};

class BitArrayInputStream {
  public:
    explicit BitArrayInputStream(std::span<const uint8_t> bytes) : bytes_(bytes) {}
    int Read() {  // −1 at the end
        if (at_ / 8 >= bytes_.size()) return -1;
        int bit = bytes_[at_ / 8] >> at_ % 8 & 1;
        at_++;
        return bit;
    }

  private:
    std::span<const uint8_t> bytes_;
    uint64_t at_ = 0;
};

}  // namespace morvo
