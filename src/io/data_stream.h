#pragma once

#include <algorithm>
#include <istream>
#include <streambuf>

#include "io/stream_util.h"

// Streams for other formats. In numbers the high byte comes first. A text starts with its length in
// two bytes.
namespace morvo {

class DataInputStream {
  public:
    explicit DataInputStream(InputStream& in) : in_(in) {}

    bool ReadBoolean() { return ReadUnsignedByte() != 0; }  // all bytes except 0 mean true
    int8_t ReadByte() { return in_.Get<int8_t>(); }
    uint8_t ReadUnsignedByte() { return in_.Get<uint8_t>(); }
    char16_t ReadChar() { return in_.Get<uint16_t>(); }
    int16_t ReadShort() { return in_.Get<int16_t>(); }
    int ReadUnsignedShort() { return in_.Get<uint16_t>(); }
    int32_t ReadInt() { return in_.Get<int32_t>(); }
    int32_t ReadIntLE() { return StreamUtil::ReadIntLE(in_); }
    int64_t ReadLong() { return in_.Get<int64_t>(); }
    float ReadFloat() { return in_.Get<float>(); }
    double ReadDouble() { return in_.Get<double>(); }
    std::string ReadUTF();
    int SkipBytes(int count) { return int(in_.Skip(size_t(std::max(count, 0)))); }
    // Returns the number of bytes that were read; −1 at the end.
    int ReadFully(std::span<uint8_t> into) { return in_.Read(into); }
    static void Reverse(std::span<uint8_t> bytes) { std::ranges::reverse(bytes); }

  private:
    InputStream& in_;
};

class DataOutputStream {
  public:
    explicit DataOutputStream(OutputStream& out) : out_(out) {}

    void WriteBoolean(bool value) { out_.Put(value); }
    void WriteByte(int value) { out_.Write(value); }
    void WriteChar(int value) { WriteShort(value); }
    void WriteShort(int value) { out_.Put(int16_t(value)); }
    void WriteUnsignedShort(int value) { WriteShort(value); }
    void WriteInt(int32_t value) { out_.Put(value); }
    void WriteLong(int64_t value) { out_.Put(value); }
    void WriteFloat(float value) { out_.Put(value); }
    void WriteDouble(double value) { out_.Put(value); }
    void WriteUTF(std::string_view text);  // throws if it has more than 65,535 bytes
    static void Reverse(std::span<uint8_t> bytes) { DataInputStream::Reverse(bytes); }

  private:
    OutputStream& out_;
};

// Lets the standard library use one of our streams. Our stream must exist longer.
class WrappedSystemStream : private std::streambuf, public std::iostream {
  public:
    explicit WrappedSystemStream(InputStream& in) : std::iostream(this), in_(&in) {}
    explicit WrappedSystemStream(OutputStream& out) : std::iostream(this), out_(&out) {}
    WrappedSystemStream(const WrappedSystemStream&) = delete;

  private:
    int underflow() override;
    int uflow() override { return in_ ? in_->Read() : -1; }
    int overflow(int byte) override;
    std::streampos seekoff(std::streamoff offset, std::ios_base::seekdir from,
                           std::ios_base::openmode) override;
    std::streampos seekpos(std::streampos to, std::ios_base::openmode mode) override {
        return seekoff(to, std::ios_base::beg, mode);
    }

    InputStream* in_ = nullptr;
    OutputStream* out_ = nullptr;
};

}  // namespace morvo
