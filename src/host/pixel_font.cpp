/*
 * Reads the built-in font tables and selects a font by size and weight. The constructor walks
 * through a table once and fills glyphs_, while index_ leads from a character code to its entry
 * there, so Find needs no search. Entry 0 is a box, and index 0 therefore means that a character
 * is missing. Get creates its fonts on first use and keeps them until the program ends.
 */
#include "host/pixel_font.h"

#include <vector>

namespace morvo {

extern const char* const pixelFontData[5];  // created by tools/font, which describes the format

namespace {

class DrawnFont : public PixelFont {
  public:
    explicit DrawnFont(const char* data, const DrawnFont* rest = nullptr) : index_(0x10000) {
        auto* p = reinterpret_cast<const uint8_t*>(data);
        size_ = *p++;
        uint8_t edge = uint8_t(size_ - 2);
        // This glyph points into the object itself, so a font must not be copied or moved.
        glyphs_.push_back({uint8_t(size_ - 1), edge, edge, 0, 1, box_});
        for (int i = 0; i < edge; i++) {
            // The first and last rows are full, the others have only their two end pixels. Size 12
            // gives an edge of 10 with two bytes in each row, which fills the 20 bytes of box_
            // exactly.
            int bits = i == 0 || i == edge - 1 ? (1 << edge) - 1 : 1 << (edge - 1) | 1;
            bits <<= 16 - edge;
            int rowBytes = (edge + 7) / 8;
            box_[i * rowBytes] = uint8_t(bits >> 8);
            if (rowBytes == 2) box_[i * 2 + 1] = uint8_t(bits);
        }
        // A code of 0 ends the table. The pixels are not copied; glyphs point into the table.
        while (int code = p[0] | p[1] << 8) {
            Glyph glyph{p[2], p[3], p[4], int8_t(p[5]), int8_t(p[6]), p + 7};
            p += 7 + (glyph.width + 7) / 8 * glyph.height;
            index_[code] = uint16_t(glyphs_.size());
            glyphs_.push_back(glyph);
        }
        if (rest) TakeMissing(*rest);
    }

    int Size() const override { return size_; }
    bool Has(char32_t character) const override { return Index(character); }
    const Glyph& Find(char32_t character) const override { return glyphs_[Index(character)]; }

  private:
    // Larger letters are centred in the line.
    void TakeMissing(const DrawnFont& rest) {
        for (size_t code = 0; code < index_.size(); code++) {
            if (index_[code] || !rest.index_[code]) continue;
            index_[code] = uint16_t(glyphs_.size());
            glyphs_.push_back(rest.glyphs_[rest.index_[code]]);
            // Half the difference in size moves the letter up: 1 for a letter of size 10 in a line
            // of size 8.
            glyphs_.back().top -= int8_t((rest.size_ - size_) / 2);
        }
    }

    uint16_t Index(char32_t character) const {
        return character < index_.size() ? index_[character] : uint16_t(0);
    }

    int size_ = 0;
    std::vector<Glyph> glyphs_;  // the first one is the box for missing characters
    std::vector<uint16_t> index_;
    uint8_t box_[20] = {};
};

}  // namespace

const PixelFont& PixelFont::Get(int size, bool bold) {
    if (size >= 12) {
        static const DrawnFont regular(pixelFontData[3]), strong(pixelFontData[4]);
        return bold ? strong : regular;
    }
    static const DrawnFont regular(pixelFontData[1]), strong(pixelFontData[2]);
    if (size >= 10) return bold ? strong : regular;
    // This size has only capital letters and digits. All other characters come from the next size.
    static const DrawnFont small(pixelFontData[0], &regular);
    return small;
}

}  // namespace morvo
