#pragma once

#include <algorithm>

#include "io/stream.h"

// Streams of single bits. The lowest bit of each byte comes first.
namespace morvo {

class BitArrayOutputStream {
  public:
    void Write(int bit) {
        if (count_ % 8 == 0) bytes_.push_back(0);
        bytes_.back() |= uint8_t((bit & 1) << count_ % 8);
        count_++;
    }
    uint64_t BitCount() const { return count_; }
    size_t Size() const { return size_t(count_ / 8); }  // complete bytes
    const Bytes& ToByteArray() const { return bytes_; }
    Bytes ToByteArray(size_t index, size_t length) const {  // less at the end of the data
        index = std::min(index, bytes_.size());
        auto from = bytes_.begin() + long(index);
        return {from, from + long(std::min(length, bytes_.size() - index))};
    }
    void Reset() { bytes_.clear(), count_ = 0; }

  private:
    Bytes bytes_;
    uint64_t count_ = 0;
};

class BitArrayInputStream {
  public:
    explicit BitArrayInputStream(std::span<const uint8_t> bytes, size_t offset = 0)
        : bytes_(bytes), at_(uint64_t(offset) * 8) {}
    int Read() {  // −1 at the end
        if (at_ / 8 >= bytes_.size()) return -1;
        int bit = bytes_[at_ / 8] >> at_ % 8 & 1;
        at_++;
        return bit;
    }
    int64_t Skip(int64_t count) {  // returns the number of skipped bits
        uint64_t end = uint64_t(bytes_.size()) * 8, left = end - std::min(at_, end);
        uint64_t skipped = std::min(uint64_t(std::max<int64_t>(count, 0)), left);
        at_ += skipped;
        return int64_t(skipped);
    }

  private:
    std::span<const uint8_t> bytes_;
    uint64_t at_ = 0;
};

}  // namespace morvo
