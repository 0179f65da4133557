#include "io/stream.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/errors.h"

namespace morvo {

void OutputStream::Write(std::span<const uint8_t> bytes) {
    if (bytes.size() <= bytes_.size() - size_) {
        if (!bytes.empty()) std::memcpy(Room(bytes.size()), bytes.data(), bytes.size());
        return;
    }
    bytes_.resize(size_);
    bytes_.insert(bytes_.end(), bytes.begin(), bytes.end());
    size_ = bytes_.size();
}

void OutputStream::Grow(size_t count) {
    size_t size = bytes_.size() * 2 + count + 16;
    if (bytes_.capacity() >= size_ + count) size = std::min(size, bytes_.capacity());
    bytes_.resize(size);
}

Bytes OutputStream::ToByteArray(size_t index, size_t length) const {
    index = std::min(index, size_);
    auto from = bytes_.begin() + long(index);
    return {from, from + long(std::min(length, size_ - index))};
}

void InputStream::Seek(size_t position) {
    if (position > bytes_.size()) ThrowEnd(int64_t(position));
    at_ = position;
}

size_t InputStream::Skip(size_t count) {
    count = std::min(count, Available());
    at_ += count;
    return count;
}

int InputStream::Read(std::span<uint8_t> into) {
    size_t count = std::min(into.size(), Available());
    if (count == 0) return -1;
    std::ranges::copy(Take(count), into.begin());
    return int(count);
}

void InputStream::ThrowEnd(int64_t requested) const {
    throw EOFException(fmt::format("request[{}] read[{}]", requested, Available()));
}

}  // namespace morvo
