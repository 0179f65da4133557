/*
 * Reads the binary list that describes how a picture is put together from parts, and finds the
 * parts for an area. The constructor reads the whole list at once into blocks_ and throws if it is
 * damaged. Its first byte selects a grid or a list of areas; afterwards blockWidth_ tells the two
 * apart, with 0 for areas, and Find and Grid depend on that.
 */
#include "graphics/image_pieces.h"

#include <stdexcept>

#include "graphics/image.h"

namespace morvo {

std::string GetOptionFile(std::string_view file) {
    // The part from the comma on goes first, so that a dot in it is not taken for that of the
    // extension. Without a comma or dot the whole text is kept.
    file = file.substr(0, file.find(','));
    return std::string(file.substr(0, file.find_last_of('.'))) + ".opt";
}

ImagePieces::ImagePieces(std::span<const uint8_t> data, const List<Ref<Image>>& pictures)
    : pictures_(pictures.begin(), pictures.end()) {
    size_t at = 0;
    auto byte = [&] {
        if (at >= data.size()) throw std::runtime_error("picture pieces: the file ends too early");
        return int(data[at++]);
    };
    auto count = [&] {
        int value = byte();
        if (value > 127) throw std::runtime_error(fmt::format("picture pieces: {} entries", value));
        return value;
    };
    auto number = [&] {
        // Read in a statement of its own, because the order of two calls in one expression is not
        // fixed. The high byte comes first and the value is signed: 255, 255 gives −1.
        int high = byte();
        return int(int16_t(high << 8 | byte()));
    };
    auto readPieces = [&](Block& block, int pieces) {
        while (pieces-- > 0) {
            Piece& piece = block.pieces.emplace_back();
            piece.picture = number(), piece.x = number(), piece.y = number();
            piece.srcX = number(), piece.srcY = number(), piece.w = number(), piece.h = number();
        }
    };
    blockWidth_ = byte();
    // 255 is not a width but the mark for a list of areas, so blocks of a grid are at most 254
    // wide.
    if (blockWidth_ == 255) {
        blockWidth_ = 0;
        for (int frames = count(); frames > 0; frames--) {
            int pieces = count();
            int u = byte(), v = byte(), w = byte(), h = byte();
            blocks_.push_back({u, v, w, h, {}});
            readPieces(blocks_.back(), pieces);
        }
        return;
    }
    blockHeight_ = byte();
    columns_ = count();
    rows_ = count();
    for (int row = 0; row < rows_; row++)
        for (int column = 0; column < columns_; column++) {
            blocks_.push_back(
                {column * blockWidth_, row * blockHeight_, blockWidth_, blockHeight_, {}});
            readPieces(blocks_.back(), count());
        }
}

std::span<const ImagePieces::Block> ImagePieces::Find(float x, float y, float w, float h) const {
    for (const Block& block : blocks_) {
        // The right and lower edges are excluded: with blocks of width 16, x = 16 belongs to the
        // second column. A grid ignores w and h.
        bool inside = x >= float(block.x) && x < float(block.x + block.w) && y >= float(block.y) &&
                      y < float(block.y + block.h);
        bool equal = x == float(block.x) && y == float(block.y) && w == float(block.w) &&
                     h == float(block.h);
        if (blockWidth_ ? inside : equal) return {&block, 1};
    }
    return {};
}

// Null for −1, for an index outside the list and for a picture that is gone. The pointer does not
// keep the picture alive.
Image* ImagePieces::Source(int picture) const {
    return picture >= 0 && size_t(picture) < pictures_.size() ? pictures_[picture].lock().get()
                                                              : nullptr;
}

}  // namespace morvo
