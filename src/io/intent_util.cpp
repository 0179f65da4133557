/*
 * Turns bytes into a text and back. Packing compresses, puts a checksum in front, encrypts and
 * writes Base64, and unpacking undoes these steps in the reverse order, so a change to one
 * direction needs its counterpart in the other.
 */
#include "io/intent_util.h"

#include "base/config.h"
#include "base/errors.h"
#include "io/checksum.h"
#include "io/compressor.h"
#include "io/encrypter.h"

namespace morvo::IntentUtil {

std::string PackSendData(std::span<const uint8_t> data) {
    return EncodeSendData(AddCrcTo(Compressor::Compress(data)));
}

Bytes UnpackReceivedData(std::string_view text) {
    return Compressor::Expand(RemoveCrcFrom(DecodeReceivedData(text)));
}

Bytes AddCrcTo(std::span<const uint8_t> data) {
    OutputStream out;
    out.Put(CRC64::GetValue(data));
    out.Write(data);
    return std::move(out).ToByteArray();
}

Bytes RemoveCrcFrom(std::span<const uint8_t> data) {
    InputStream in(data);
    auto checksum = in.Get<uint64_t>();
    auto rest = in.Take(in.Available());
    // The checksum covers the compressed bytes, so damage is noticed here before Expand gets them.
    if (CRC64::GetValue(rest) != checksum)
        throw IllegalFileException("the data of the other game is damaged");
    return {rest.begin(), rest.end()};
}

std::string EncodeSendData(Bytes data) {
    Encrypter::Encode(data, Config::EXCHANGE_KEY);
    return Base64::Encode(data);
}

Bytes DecodeReceivedData(std::string_view text) {
    Bytes data = Base64::Decode(text);
    Encrypter::Decode(data, Config::EXCHANGE_KEY);
    return data;
}

}  // namespace morvo::IntentUtil
