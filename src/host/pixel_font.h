#pragma once

#include <cstdint>

namespace morvo {

// One drawn size and weight of the pixel font, which is part of the program.
class PixelFont {
  public:
    struct Glyph {
        uint8_t advance;        // from this character to the next
        uint8_t width, height;  // of the picture
        int8_t left, top;       // of the picture, from the pen and the top of the line
        const uint8_t* rows;    // (width + 7) / 8 bytes each, the highest bit leftmost
    };

    // The largest drawn size not above the one asked for, or else the smallest.
    static const PixelFont& Get(int size, bool bold);

    virtual ~PixelFont() = default;
    virtual int Size() const = 0;  // height of a line
    virtual bool Has(char32_t character) const = 0;
    virtual const Glyph& Find(char32_t character) const = 0;  // a small box for a missing one
};

}  // namespace morvo
