#pragma once

#include <cstdint>
#include <span>

#include "host/png.h"

namespace morvo {

constexpr int kLargestPicture = 4096;  // on each side

// 0xAARRGGBB to the byte order of the host's pixels, or back
constexpr uint32_t SwapRedAndBlue(uint32_t color) {
    return (color & 0xFF00FF00) | (color >> 16 & 0xFF) | (color & 0xFF) << 16;
}

// PNG or JPEG; throws for anything damaged, unknown or too large.
Pixels DecodePicture(std::span<const uint8_t> encoded);

// What the header of a picture tells without decoding it
const char* GetFileFormat(std::span<const uint8_t> encoded);  // "gif", "png", "jpg" or null
struct AreaSize {
    int width = 0, height = 0;
};
AreaSize GetAreaSize(std::span<const uint8_t> encoded);  // 0 x 0 when unknown
int GetAlphaType(std::span<const uint8_t> encoded);      // of Image; -1: only its pixels tell

// The colour table of a GIF: where it starts and how many colours it has; no colours without one.
struct PaletteInfo {
    size_t offset = 0;
    int colors = 0;
};
PaletteInfo GetPaletteInfo(std::span<const uint8_t> encoded);
void OverwritePaletteData(std::span<uint8_t> encoded, std::span<const uint8_t> palette,
                          int imageOffset = 0, int paletteOffset = 0, int colors = 256);

}  // namespace morvo
