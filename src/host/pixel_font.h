#pragma once

#include <cstdint>

namespace morvo {

// The pixel font in one size and weight. It is part of the program.
class PixelFont {
  public:
    struct Glyph {
        uint8_t advance;        // distance to the next character
        uint8_t width, height;  // of the picture
        int8_t left, top;  // position of the picture, relative to the pen and the top of the line
        const uint8_t* rows;  // (width + 7) / 8 bytes each, the highest bit leftmost
    };

    // The largest available size that is not larger than `size`, or else the smallest one.
    static const PixelFont& Get(int size, bool bold);

    virtual ~PixelFont() = default;
    virtual int Size() const = 0;  // height of a line
    virtual bool Has(char32_t character) const = 0;
    virtual const Glyph& Find(char32_t character) const = 0;  // a small box if it is missing
};

}  // namespace morvo
