#include "io/intent_util.h"

#include "base/config.h"
#include "base/errors.h"
#include "io/checksum.h"
#include "io/compressor.h"
#include "io/encrypter.h"

namespace morvo::IntentUtil {

std::string PackSendData(std::span<const uint8_t> data) {
    Bytes compressed = Compressor::Compress(data);
    OutputStream out;
    out.Put(CRC64::GetValue(compressed));
    out.Write(compressed);
    Bytes bytes = std::move(out).ToByteArray();
    Encrypter::Encode(bytes, Config::EXCHANGE_KEY);
    return Base64::Encode(bytes);
}

Bytes UnpackReceivedData(std::string_view text) {
    Bytes bytes = Base64::Decode(text);
    Encrypter::Decode(bytes, Config::EXCHANGE_KEY);
    InputStream in{std::span<const uint8_t>(bytes)};
    auto checksum = in.Get<uint64_t>();
    auto compressed = in.Take(in.Available());
    if (CRC64::GetValue(compressed) != checksum)
        throw IllegalFileException("the data of the other game is damaged");
    return Compressor::Expand(compressed);
}

}  // namespace morvo::IntentUtil
