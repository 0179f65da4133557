/*
 * Reads and writes texts with a length in front, and connects the standard streams to ours. The
 * adapter keeps no buffer of its own: each character comes from or goes to the wrapped stream,
 * whose position is therefore the only one.
 */
#include "io/data_stream.h"

#include <iterator>
#include <stdexcept>

#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {

std::string DataInputStream::ReadUTF() {
    std::string text(AsText(in_.Take(in_.Get<uint16_t>())));
    return Config::SAVEDATA_LOCALIZE ? StreamUtil::ReadTranslate(std::move(text)) : text;
}

void DataOutputStream::WriteUTF(std::string_view text) {
    // Without this check the cast would wrap, and a text of 65,536 bytes would get the length 0.
    if (text.size() > UINT16_MAX) throw std::length_error("the text is too long for its length");
    out_.Put(uint16_t(text.size()));
    out_.Write(AsBytes(text));
}

InputStream InputStream::Wrap(std::istream& from) {
    // Everything left in the source is read into memory at once.
    return InputStream(Bytes(std::istreambuf_iterator<char>(from), {}));
}

WrappedSystemStream InputStream::GetWrappedStream() { return WrappedSystemStream(*this); }
WrappedSystemStream OutputStream::GetWrappedStream() { return WrappedSystemStream(*this); }

int WrappedSystemStream::underflow() {
    if (!in_ || in_->Available() == 0) return -1;
    int byte = in_->Read();
    // underflow may only look at the next byte, so the step made by Read is undone. uflow is the
    // one that moves on.
    in_->Seek(in_->Position() - 1);
    return byte;
}

int WrappedSystemStream::overflow(int byte) {
    if (!out_ || byte == -1) return -1;
    out_->Write(byte);
    return byte;
}

// An output stream cannot move to another position, but it can tell the current one.
std::streampos WrappedSystemStream::seekoff(std::streamoff offset, std::ios_base::seekdir from,
                                            std::ios_base::openmode) {
    std::streamoff at = out_ ? std::streamoff(out_->Size()) : std::streamoff(in_->Position());
    // At position 4 with 6 bytes left the end is 10, so an offset of −2 from the end leads to 8.
    std::streamoff end = out_ ? at : at + std::streamoff(in_->Available());
    if (from == std::ios_base::cur) offset += at;
    if (from == std::ios_base::end) offset += end;
    if (offset < 0 || offset > end || (out_ && offset != at)) return std::streamoff(-1);
    if (in_) in_->Seek(size_t(offset));
    return offset;
}

}  // namespace morvo
