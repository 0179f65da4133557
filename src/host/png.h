#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace morvo {

// Pixels are bytes r g b a. Rows start at the top. The colours are not multiplied with their alpha.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint32_t> data;
};

std::optional<Pixels> DecodePng(std::span<const uint8_t> file);
std::vector<uint8_t> EncodePng(const Pixels& pixels);

}  // namespace morvo
