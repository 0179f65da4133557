#pragma once

#include <span>

#include "io/stream.h"

// Huffman codes, with their tree before them.
namespace morvo::Compressor {

Bytes Compress(std::span<const uint8_t> data);
Bytes Expand(std::span<const uint8_t> data);  // an IllegalFileException if it is damaged

}  // namespace morvo::Compressor
