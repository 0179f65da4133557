#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/gpu.h"

namespace morvo {

// Converts a pixel r g b a. In textures and targets the colours are multiplied with their alpha.
uint32_t MultiplyAlpha(uint32_t pixel);

// The place of a picture in the textures. It is reserved as long as this object exists.
struct TextureRegion {
    Gpu::Texture texture = 0;
    int layer = 0, x = 0, y = 0, width = 0, height = 0;
    bool smooth = false;
};

// A few large textures for all pictures and letters. So these can be drawn together.
class TexturePages {
  public:
    static constexpr int kPageSize = 2048, kPagesInTexture = 4;

    explicit TexturePages(Gpu& gpu);
    ~TexturePages();

    // Pixels are bytes r g b a, not multiplied. A picture that is larger than a page gets its own
    // texture.
    std::shared_ptr<TextureRegion> Place(int width, int height, const uint32_t* pixels);
    void Update(const TextureRegion& region, int x, int y, int width, int height,
                const uint32_t* pixels);
    std::shared_ptr<TextureRegion> CreateTarget(int width, int height);
    // Makes places available that were released since the last call. Call it when no waiting
    // drawing uses them.
    void Recycle();

    const TextureRegion& White() const { return *white_; }

    // For developers: the contents of a page, and how much of it is used.
    int GetPageCount() const { return int(pages_.size()); }
    TextureRegion GetPage(int index) const;
    int GetUsedPixels(int index) const;
    int GetGapPixels(const TextureRegion& page) const;  // unused pixels between pictures

  private:
    struct Span {
        int x, width;
    };
    struct Shelf {
        int texture, layer, y, height;
        std::vector<Span> free;
    };
    struct Page {
        int texture, layer, bottom;  // end of the lowest shelf
    };
    struct Freed {
        int shelf;
        Span span;
    };
    struct State;

    int FindShelf(int width, int height);
    void Upload(const TextureRegion& region, int x, int y, int width, int height,
                const uint32_t* pixels, bool border);

    Gpu& gpu_;
    std::shared_ptr<State> state_;
    std::vector<Gpu::Texture> textures_;
    std::vector<Page> pages_;
    std::vector<Shelf> shelves_;
    std::vector<uint32_t> buffer_;
    std::shared_ptr<TextureRegion> white_;
};

}  // namespace morvo
