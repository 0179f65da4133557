#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/gpu.h"

namespace morvo {

// For a pixel r g b a: textures and targets hold colours multiplied with their alpha.
uint32_t MultiplyAlpha(uint32_t pixel);

// Where a picture lies among the textures. The place is taken as long as this object exists.
struct TextureRegion {
    Gpu::Texture texture = 0;
    int layer = 0, x = 0, y = 0, width = 0, height = 0;
    bool smooth = false;
};

// The few large textures that all pictures and letters share, so that they can be drawn together.
class TexturePages {
  public:
    static constexpr int kPageSize = 2048, kPagesInTexture = 4;

    explicit TexturePages(Gpu& gpu);
    ~TexturePages();

    // Pixels are bytes r g b a, not multiplied. A picture larger than a page gets a texture of its
    // own.
    std::shared_ptr<TextureRegion> Place(int width, int height, const uint32_t* pixels);
    void Update(const TextureRegion& region, int x, int y, int width, int height,
                const uint32_t* pixels);
    std::shared_ptr<TextureRegion> CreateTarget(int width, int height);
    // Makes places free that were given back since the last call. To be called when nothing that is
    // still to be drawn shows them.
    void Recycle();

    const TextureRegion& White() const { return *white_; }

    // For developers: a page as it is, and how much of it pictures take.
    int GetPageCount() const { return int(pages_.size()); }
    TextureRegion GetPage(int index) const;
    int GetUsedPixels(int index) const;
    int GetGapPixels(const TextureRegion& page) const;  // free ones between pictures

  private:
    struct Span {
        int x, width;
    };
    struct Shelf {
        int texture, layer, y, height;
        std::vector<Span> free;
    };
    struct Page {
        int texture, layer, bottom;  // of the lowest shelf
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
