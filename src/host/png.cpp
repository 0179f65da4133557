/*
 * Converts between PNG files in memory and Pixels, with the simplified interface of libpng.
 */
#include "host/png.h"

#include <png.h>

namespace morvo {

std::optional<Pixels> DecodePng(std::span<const uint8_t> file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return std::nullopt;
    // libpng converts other kinds of pictures, such as grey or palette ones, to this format.
    image.format = PNG_FORMAT_RGBA;
    // The header can contain any size. A picture that is larger than this is not from this game.
    if (uint64_t(image.width) * image.height > 64u << 20) {
        // The begin call has allocated memory. png_image_finish_read would release it, but it is
        // not reached here.
        png_image_free(&image);
        return std::nullopt;
    }
    // The limit also keeps both sides within int: the longest picture that passes is 67108864 x 1.
    Pixels pixels{int(image.width), int(image.height), {}};
    pixels.data.resize(size_t(image.width) * image.height);
    if (!png_image_finish_read(&image, nullptr, pixels.data.data(), 0, nullptr))
        return std::nullopt;
    return pixels;
}

std::vector<uint8_t> EncodePng(const Pixels& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(pixels.width);
    image.height = png_uint_32(pixels.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // This is an upper bound. Writing replaces it with the real length, to which the vector is
    // then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data.data(), 0, nullptr);
    file.resize(size);
    return file;
}

}  // namespace morvo
