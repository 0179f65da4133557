#pragma once

#include <span>

#include "io/stream.h"

// Compresses bytes with Huffman codes. Their tree is stored before the data.
namespace morvo::Compressor {

Bytes Compress(std::span<const uint8_t> data);
Bytes Expand(std::span<const uint8_t> data);  // throws if the data is damaged

}  // namespace morvo::Compressor
