#include "graphics/picture_codec.h"

#include <png.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace morvo {

namespace {

void CheckSize(int64_t width, int64_t height) {
    if (width < 1 || height < 1 || width > largestPicture || height > largestPicture)
        throw std::runtime_error(fmt::format("picture of {} x {} pixels", width, height));
}

Pixels DecodePng(std::span<const uint8_t> encoded) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    struct Free {
        png_image& png;
        ~Free() { png_image_free(&png); }
    } free{png};
    if (!png_image_begin_read_from_memory(&png, encoded.data(), encoded.size()))
        throw std::runtime_error(fmt::format("picture: {}", png.message));
    CheckSize(png.width, png.height);
    png.format = PNG_FORMAT_BGRA;  // 0xAARRGGBB in memory order
    Pixels pixels{int(png.width), int(png.height), {}};
    pixels.argb.resize(size_t(png.width) * png.height);
    if (!png_image_finish_read(&png, nullptr, pixels.argb.data(), 0, nullptr))
        throw std::runtime_error(fmt::format("picture: {}", png.message));
    return pixels;
}

Pixels DecodeJpeg(std::span<const uint8_t> encoded) {
    int width = 0, height = 0, channels = 0, length = int(encoded.size());
    if (!stbi_info_from_memory(encoded.data(), length, &width, &height, &channels))
        throw std::runtime_error("picture: damaged JPEG");
    CheckSize(width, height);
    std::unique_ptr<stbi_uc, void (*)(void*)> rgb(
        stbi_load_from_memory(encoded.data(), length, &width, &height, &channels, 3),
        stbi_image_free);
    if (!rgb) throw std::runtime_error("picture: damaged JPEG");
    Pixels pixels{width, height, {}};
    pixels.argb.resize(size_t(width) * size_t(height));
    const stbi_uc* from = rgb.get();
    for (uint32_t& pixel : pixels.argb) {
        pixel = 0xFF000000u | uint32_t(from[0]) << 16 | uint32_t(from[1]) << 8 | from[2];
        from += 3;
    }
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
    if (format && format[0] == 'p') return DecodePng(encoded);
    if (format && format[0] == 'j') return DecodeJpeg(encoded);
    throw std::runtime_error(fmt::format("picture of {} bytes in an unknown format", encoded.size()));
}

std::vector<uint8_t> EncodePng(const Pixels& pixels) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(pixels.width);
    png.height = png_uint_32(pixels.height);
    png.format = PNG_FORMAT_BGRA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<uint8_t> encoded(size);
    if (!png_image_write_to_memory(&png, encoded.data(), &size, 0, pixels.argb.data(), 0, nullptr))
        throw std::runtime_error(fmt::format("picture: {}", png.message));
    encoded.resize(size);
    return encoded;
}

AreaSize GetAreaSize(std::span<const uint8_t> data) {
    const char* format = GetFileFormat(data);
    if (!format) return {};
    auto at = [&](size_t i) {
        if (i >= data.size()) throw std::runtime_error("picture: the header ends too early");
        return int(data[i]);
    };
    if (format[0] == 'g') return {at(6) | at(7) << 8, at(8) | at(9) << 8};
    if (format[0] == 'p')
        return {at(16) << 24 | at(17) << 16 | at(18) << 8 | at(19),
                at(20) << 24 | at(21) << 16 | at(22) << 8 | at(23)};
    for (size_t p = 2;; p += size_t(at(p + 2) << 8 | at(p + 3)) + 2)
        if (at(p) == 0xFF && at(p + 1) == 0xC0)
            return {at(p + 7) << 8 | at(p + 8), at(p + 5) << 8 | at(p + 6)};
}

PaletteInfo GetPaletteInfo(std::span<const uint8_t> data) {
    const char* format = GetFileFormat(data);
    if (!format || format[0] != 'g' || data.size() < 14) return {};
    if (data[10] & 0x80) return {13, 2 << (data[10] & 7)};
    size_t p = 13;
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
    int count = std::min({colors, int(palette.size() / 3) - paletteOffset,
                          table.colors - imageOffset});
    size_t to = table.offset + size_t(imageOffset) * 3;
    if (count <= 0 || to + size_t(count) * 3 > encoded.size()) return;
    std::memcpy(&encoded[to], &palette[size_t(paletteOffset) * 3], size_t(count) * 3);
}

}  // namespace morvo
