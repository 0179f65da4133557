#pragma once

#include <cstdint>
#include <span>

#include "host/png.h"

namespace morvo {

constexpr int kLargestPicture = 4096;  // in both directions

// Converts 0xAARRGGBB to the byte order of the host's pixels, and back
constexpr uint32_t SwapRedAndBlue(uint32_t color) {
    return (color & 0xFF00FF00) | (color >> 16 & 0xFF) | (color & 0xFF) << 16;
}

// Decodes PNG or JPEG. Throws if the data is damaged, unknown or too large.
Pixels DecodePicture(std::span<const uint8_t> encoded);

// Information from the header of a picture, without decoding it
const char* GetFileFormat(std::span<const uint8_t> encoded);  // "gif", "png", "jpg" or null
struct AreaSize {
    int width = 0, height = 0;
};
AreaSize GetAreaSize(std::span<const uint8_t> encoded);  // 0 x 0: unknown
int GetAlphaType(std::span<const uint8_t> encoded);      // for Image; −1: depends on its pixels

// The colour table of a GIF: its position and its number of colours. 0 colours: there is none.
struct PaletteInfo {
    size_t offset = 0;
    int colors = 0;
};
PaletteInfo GetPaletteInfo(std::span<const uint8_t> encoded);
void OverwritePaletteData(std::span<uint8_t> encoded, std::span<const uint8_t> palette,
                          int imageOffset = 0, int paletteOffset = 0, int colors = 256);

}  // namespace morvo
