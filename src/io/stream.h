#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <iosfwd>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Streams that write and read bytes in memory. Files are always read and written as a whole.
namespace morvo {

using Bytes = std::vector<uint8_t>;
inline Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

template <class T>
concept Scalar = std::is_arithmetic_v<T>;

// Converts a number of this machine into one whose bytes have the high byte first in memory, and
// back.
template <Scalar T>
T SwapBigEndian(T value) {
    if constexpr (sizeof(T) == 1 || std::endian::native == std::endian::big) return value;
    if constexpr (sizeof(T) == 2)
        return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<uint16_t>(value)));
    else if constexpr (sizeof(T) == 4)
        return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<uint32_t>(value)));
    else if constexpr (sizeof(T) == 8)
        return std::bit_cast<T>(__builtin_bswap64(std::bit_cast<uint64_t>(value)));
}

class WrappedSystemStream;  // data_stream.h

class OutputStream {
  public:
    OutputStream() = default;
    // Reuses the memory of `room`; its contents are lost.
    explicit OutputStream(Bytes&& room) : bytes_(std::move(room)) {}

    void Write(int byte) { *Room(1) = uint8_t(byte); }
    void Write(std::span<const uint8_t> bytes);
    void Reserve(size_t count) { bytes_.reserve(size_ + count); }  // reserves space for more bytes
    // Writes numbers with the high byte first. The free space is checked only once for all of them,
    // because a save has millions.
    template <Scalar... T>
    void Put(T... values) {
        uint8_t* at = Room((sizeof(T) + ...));
        ((values = SwapBigEndian(values), std::memcpy(at, &values, sizeof(T)), at += sizeof(T)),
         ...);
    }
    template <Scalar T, class List>
    void PutAll(const List& values) {
        uint8_t* at = Room(sizeof(T) * values.size());
        for (auto item : values) {
            T value = SwapBigEndian(T(item));
            std::memcpy(at, &value, sizeof(T));
            at += sizeof(T);
        }
    }

    size_t Size() const { return size_; }
    void Reset() { size_ = 0; }
    const Bytes& ToByteArray() const& { return bytes_.resize(size_), bytes_; }
    Bytes ToByteArray() && { return bytes_.resize(size_), std::move(bytes_); }
    Bytes ToByteArray(size_t index, size_t length) const;  // less at the end of the data
    WrappedSystemStream GetWrappedStream();                // for code that writes to std::ostream
    std::string ToString() const {
        return {bytes_.begin(), bytes_.begin() + std::ptrdiff_t(size_)};
    }

  private:
    uint8_t* Room(size_t count) {
        if (bytes_.size() - size_ < count) Grow(count);
        return bytes_.data() + std::exchange(size_, size_ + count);
    }
    void Grow(size_t count);

    mutable Bytes bytes_;  // only the first size_ bytes are used
    size_t size_ = 0;
};

class InputStream {
  public:
    // The bytes must exist longer than the stream.
    explicit InputStream(std::span<const uint8_t> bytes) : bytes_(bytes) {}
    explicit InputStream(Bytes&& bytes) : owned_(std::move(bytes)), bytes_(owned_) {}
    InputStream(InputStream&&) = default;
    InputStream& operator=(InputStream&&) = default;
    static InputStream Wrap(std::istream& from);  // reads all the rest
    WrappedSystemStream GetWrappedStream();       // for code that reads from std::istream

    size_t Available() const { return bytes_.size() - at_; }
    size_t Position() const { return at_; }
    void Seek(size_t position);
    void Mark() { mark_ = at_; }
    void Reset() { at_ = mark_; }
    size_t Skip(size_t count);  // returns the number of skipped bytes

    int Read() { return at_ < bytes_.size() ? bytes_[at_++] : -1; }  // −1 at the end
    int Read(std::span<uint8_t> into);  // returns the number of read bytes; −1 at the end
    // Reads exactly this many bytes, or throws an EOFException. The result is valid as long as the
    // bytes of the stream exist.
    std::span<const uint8_t> Take(size_t count) {
        if (count > Available()) ThrowEnd(int64_t(count));
        at_ += count;
        return bytes_.subspan(at_ - count, count);
    }
    template <Scalar T>
    T Get() {
        std::conditional_t<std::is_same_v<T, bool>, uint8_t, T> value;
        std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
        if constexpr (std::is_same_v<T, bool>)
            return value == 1;
        else
            return SwapBigEndian(value);
    }
    template <Scalar T, class List>
    void GetAll(List& values) {  // fills the whole list
        const uint8_t* at = Take(sizeof(T) * values.size()).data();
        for (auto& item : values) {
            T value;
            std::memcpy(&value, at, sizeof(T));
            item = SwapBigEndian(value);
            at += sizeof(T);
        }
    }
    // Checks the length of a list. Throws if the rest of the data is too short for it. Call it
    // before you reserve memory.
    size_t CheckCount(int64_t count, size_t bytesEach = 1) const {
        if (count < 0 || uint64_t(count) > Available() / bytesEach)
            ThrowEnd(count * int64_t(bytesEach));
        return size_t(count);
    }

    int version = 0;  // of the save that is being read; 0: unknown
    // For parts of the data with a version of their own.
    void PushVersion(int inner) { outerVersions_.push_back(std::exchange(version, inner)); }
    void PopVersion() {
        if (outerVersions_.empty()) return;
        version = outerVersions_.back();
        outerVersions_.pop_back();
    }

  private:
    [[noreturn]] void ThrowEnd(int64_t requested) const;

    Bytes owned_;
    std::span<const uint8_t> bytes_;
    size_t at_ = 0, mark_ = 0;
    std::vector<int> outerVersions_;
};

using ByteArrayOutputStream = OutputStream;
using ByteArrayInputStream = InputStream;
using ByteListOutputStream = OutputStream;

}  // namespace morvo
