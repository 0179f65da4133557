#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/list.h"
#include "base/ref.h"

namespace morvo {

class Image;

// The file beside a picture with the list of its parts: "a/hero.opt" for "a/hero.png,bin"
std::string GetOptionFile(std::string_view file);

// The parts of a picture, taken from itself or from other pictures. They form a grid of equal
// blocks, or they are the areas that its sprites use.
class ImagePieces {
  public:
    struct Piece {
        int picture, x, y, srcX, srcY, w, h;  // picture −1: itself
    };
    struct Block {
        int x, y, w, h;
        std::vector<Piece> pieces;
    };

    ImagePieces(std::span<const uint8_t> data, const List<Ref<Image>>& pictures);

    // The blocks for an area: the one that contains its corner, or the one that is equal to it.
    std::span<const Block> Find(float x, float y, float w, float h) const;
    std::span<const Block> Grid() const {
        return {blocks_.data(), blockWidth_ ? blocks_.size() : 0};
    }
    Image* Source(int picture) const;
    int Width() const { return columns_ * blockWidth_; }
    int Height() const { return rows_ * blockHeight_; }

  private:
    std::vector<Block> blocks_;
    std::vector<std::weak_ptr<Image>> pictures_;
    int blockWidth_ = 0, blockHeight_ = 0, columns_ = 0, rows_ = 0;
};

}  // namespace morvo
