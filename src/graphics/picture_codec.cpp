/*
 * Recognises GIF, PNG and JPEG by their first bytes, reads facts straight from the headers, and
 * turns PNG and JPEG into pixels. The answer of GetFileFormat decides how a header is read.
 * Decoding checks the size first, while the header functions need no decoder. The palette
 * functions work on the encoded bytes of a GIF, so its colours can be changed in place.
 */
#include "graphics/picture_codec.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <turbojpeg.h>

#include "graphics/image.h"

namespace morvo {

namespace {

// Has to run before memory for pixels is requested: with at most 4096 in each direction, they take
// up to 4096 * 4096 * 4 bytes, or 64 MiB.
void CheckSize(AreaSize size, size_t bytes) {
    if (size.width < 1 || size.height < 1 || size.width > kLargestPicture ||
        size.height > kLargestPicture)
        throw std::runtime_error(
            fmt::format("picture of {} bytes, {} x {} pixels", bytes, size.width, size.height));
}

Pixels DecodeJpeg(std::span<const uint8_t> encoded) {
    std::unique_ptr<void, int (*)(void*)> decoder(tjInitDecompress(), tjDestroy);
    auto check = [&](int result) {  // a picture with only warnings can be shown
        if (result != 0 && tjGetErrorCode(decoder.get()) == TJERR_FATAL)
            throw std::runtime_error(tjGetErrorStr2(decoder.get()));
    };
    auto length = static_cast<unsigned long>(encoded.size());
    AreaSize size;  // from the decoder, because GetAreaSize may find another header in damaged data
    int sampling = 0, colors = 0;
    check(tjDecompressHeader3(decoder.get(), encoded.data(), length, &size.width, &size.height,
                              &sampling, &colors));
    CheckSize(size, encoded.size());
    Pixels pixels{size.width, size.height,
                  std::vector<uint32_t>(size_t(size.width) * size_t(size.height))};
    // The 0 means rows without gaps, as the vector expects. TJFLAG_LIMITSCANS lets progressive
    // data with an excessive number of scans fail instead of taking very long.
    check(tjDecompress2(decoder.get(), encoded.data(), length,
                        reinterpret_cast<uint8_t*>(pixels.data.data()), size.width, 0, size.height,
                        TJPF_RGBA, TJFLAG_LIMITSCANS));
    return pixels;
}

}  // namespace

const char* GetFileFormat(std::span<const uint8_t> data) {
    auto starts = [&](std::string_view mark) {
        return data.size() >= mark.size() && !std::memcmp(data.data(), mark.data(), mark.size());
    };
    if (starts("GIF")) return "gif";
    if (starts("\x89PNG\r\n\x1A\n")) return "png";
    if (starts("\xFF\xD8")) return "jpg";
    return nullptr;
}

Pixels DecodePicture(std::span<const uint8_t> encoded) {
    const char* format = GetFileFormat(encoded);
    if (format && format[0] == 'j') return DecodeJpeg(encoded);
    // Unknown data has the size 0 x 0, so CheckSize rejects it.
    CheckSize(GetAreaSize(encoded), encoded.size());
    auto pixels = DecodePng(encoded);
    if (!pixels) throw std::runtime_error("damaged picture");
    return std::move(*pixels);
}

AreaSize GetAreaSize(std::span<const uint8_t> data) {
    const char* format = GetFileFormat(data);
    if (!format) return {};
    auto at = [&](size_t i) {
        if (i >= data.size()) throw std::runtime_error("picture: the header ends too early");
        return int(data[i]);
    };
    // GIF stores the low byte first: 0x40 0x01 is 64 + 256 = 320.
    if (format[0] == 'g') return {at(6) | at(7) << 8, at(8) | at(9) << 8};
    if (format[0] == 'p')
        return {at(16) << 24 | at(17) << 16 | at(18) << 8 | at(19),
                at(20) << 24 | at(21) << 16 | at(22) << 8 | at(23)};
    // Goes from segment to segment. A length counts its own two bytes but not the two of the
    // marker, hence the + 2: from p = 2, a length of 16 leads to 20. If there is no frame, the
    // loop ends because at() throws behind the data.
    for (size_t p = 2;; p += size_t(at(p + 2) << 8 | at(p + 3)) + 2) {
        while (at(p) == 0xFF && at(p + 1) == 0xFF) p++;         // padding
        bool isFrame = at(p + 1) >= 0xC0 && at(p + 1) <= 0xC2;  // baseline, extended, progressive
        if (at(p) == 0xFF && isFrame)
            return {at(p + 7) << 8 | at(p + 8), at(p + 5) << 8 | at(p + 6)};
    }
}

int GetAlphaType(std::span<const uint8_t> data) {
    const char* format = GetFileFormat(data);
    if (!format) return -1;
    if (format[0] == 'g') return Image::ALPHATYPE_ALPHATEST;
    if (format[0] == 'j') return Image::ALPHATYPE_OPAQUE;
    // Before it are 8 bytes of signature, 8 of chunk length and name, 8 of width and height, and 1
    // of bit depth.
    constexpr size_t kColorType = 25;
    if (data.size() <= kColorType) throw std::runtime_error("picture: the header ends too early");
    int colors = data[kColorType];
    return colors == 3                  ? Image::ALPHATYPE_ALPHATEST
           : colors == 0 || colors == 2 ? Image::ALPHATYPE_OPAQUE
                                        : -1;
}

PaletteInfo GetPaletteInfo(std::span<const uint8_t> data) {
    const char* format = GetFileFormat(data);
    if (!format || format[0] != 'g' || data.size() < 14) return {};
    // The low bits hold an exponent: 7 gives 2 << 7 = 256 colours, 0 gives 2.
    if (data[10] & 0x80) return {13, 2 << (data[10] & 7)};
    size_t p = 13;
    // Without a shared table, the first image may have its own. An extension at 13 with 4 data
    // bytes moves p to 20, and its closing zero to 21.
    while (p + 2 < data.size() && data[p] == 0x21) {
        p += size_t(data[p + 2]) + 3;
        if (p < data.size() && data[p] == 0) p++;
    }
    if (p + 9 < data.size() && data[p] == 0x2C && data[p + 9] & 0x80)
        return {p + 10, 2 << (data[p + 9] & 7)};
    return {};
}

void OverwritePaletteData(std::span<uint8_t> encoded, std::span<const uint8_t> palette,
                          int imageOffset, int paletteOffset, int colors) {
    PaletteInfo table = GetPaletteInfo(encoded);
    // The offsets count colours, not bytes. From colour 200 of a table with 256, at most 56 are
    // written; without a table, table.colors is 0 and nothing is.
    int count =
        std::min({colors, int(palette.size() / 3) - paletteOffset, table.colors - imageOffset});
    size_t to = table.offset + size_t(imageOffset) * 3;
    if (count <= 0 || to + size_t(count) * 3 > encoded.size()) return;
    std::memcpy(&encoded[to], &palette[size_t(paletteOffset) * 3], size_t(count) * 3);
}

}  // namespace morvo
