/*
 * Pictures are packed side by side onto shelves, which are rows stacked from top to bottom on the
 * layers of shared textures. Place picks a shelf through FindShelf, cuts a span from its free list
 * and hands out an object whose deleter only notes the release in State. The space returns to the
 * free lists in Recycle, so drawings still waiting can go on reading it. Pixels reach the GPU
 * through Upload, which multiplies the alpha and repeats the edge.
 */
#include "graphics/texture_pages.h"

#include <algorithm>

namespace morvo {

namespace {

// Each picture has a border of one pixel, a copy of its edge. So soft edges never show a
// neighbouring picture.
constexpr int kBorder = 1;

}  // namespace

// Adding 127 before the division rounds to the nearest value: a channel of 200 with alpha 128
// gives (25600 + 127) / 255 = 100. An opaque pixel comes back unchanged.
uint32_t MultiplyAlpha(uint32_t pixel) {
    uint32_t a = pixel >> 24;
    if (a == 255) return pixel;
    auto channel = [&](int shift) { return ((pixel >> shift & 255) * a + 127) / 255 << shift; };
    return a << 24 | channel(16) | channel(8) | channel(0);
}

// Shared with the pictures, because they may release their places after the pages were destroyed.
struct TexturePages::State {
    // Spans with their borders, noted by the deleters until Recycle merges them.
    std::vector<Freed> freed;
    // Textures that belong to one picture or target; Recycle destroys them.
    std::vector<Gpu::Texture> freedTextures;
};

TexturePages::TexturePages(Gpu& gpu) : gpu_(gpu), state_(std::make_shared<State>()) {
    const uint32_t white[4] = {~0u, ~0u, ~0u, ~0u};
    white_ = Place(2, 2, white);
}

TexturePages::~TexturePages() {
    for (Gpu::Texture texture : textures_) gpu_.Destroy(texture);
}

// Width and height must be at least 1, and the pixels must follow row by row without padding. With
// its border, the largest picture that fits on a page is 2046 × 2046.
std::shared_ptr<TextureRegion> TexturePages::Place(int width, int height, const uint32_t* pixels) {
    int w = width + 2 * kBorder, h = height + 2 * kBorder;
    TextureRegion region{.width = width, .height = height};
    std::shared_ptr<TextureRegion> result;
    if (w > kPageSize || h > kPageSize) {
        region.texture = gpu_.CreateTexture(w, h, 1);
        region.x = region.y = kBorder;
        result = {new TextureRegion(region), [state = state_](TextureRegion* r) {
                      state->freedTextures.push_back(r->texture);
                      delete r;
                  }};
    } else {
        // FindShelf promises a span of at least w on this shelf, so the search below needs no
        // check for failure.
        int index = FindShelf(w, h);
        Shelf& shelf = shelves_[index];
        auto span = std::ranges::find_if(shelf.free, [&](const Span& s) { return s.width >= w; });
        region.texture = textures_[shelf.texture];
        region.layer = shelf.layer;
        region.x = span->x + kBorder;
        region.y = shelf.y + kBorder;
        // The span is copied before it shrinks and includes the border, so exactly the same width
        // comes back later.
        Span taken{span->x, w};
        span->x += w;
        span->width -= w;
        if (!span->width) shelf.free.erase(span);
        // The deleter keeps the index and not a reference, because shelves_ may move in memory
        // when it grows.
        result = {new TextureRegion(region), [state = state_, index, taken](TextureRegion* r) {
                      state->freed.push_back({index, taken});
                      delete r;
                  }};
    }
    Upload(*result, 0, 0, width, height, pixels, true);
    return result;
}

// Finds a shelf for a picture, or creates one. The height of a shelf is a multiple of 8. A used
// shelf may be at most one eighth higher than necessary, an empty one can be higher.
int TexturePages::FindShelf(int width, int height) {
    // A height of 30 gives step 32 and a limit of 36, so only shelves of 32 fit. A height of 60
    // gives 64 and a limit of 72, so shelves of 72 are allowed too.
    int step = (height + 7) / 8 * 8, best = -1;
    for (int i = 0; i < int(shelves_.size()); i++) {
        const Shelf& shelf = shelves_[i];
        if (shelf.height < height || shelf.height > step + step / 8) continue;
        // The lowest suitable shelf wins, and the earliest among equal ones.
        if (best >= 0 && shelf.height >= shelves_[best].height) continue;
        if (std::ranges::any_of(shelf.free, [&](const Span& s) { return s.width >= width; }))
            best = i;
    }
    if (best >= 0) return best;
    step = std::min(step, kPageSize);
    auto page =
        std::ranges::find_if(pages_, [&](const Page& p) { return p.bottom + step <= kPageSize; });
    // An empty shelf is recognised by a single free span across the page, which exists again only
    // after Recycle has merged its neighbours.
    if (page == pages_.end()) {
        // Before a new page is created, any empty shelf that is high enough is used.
        for (int i = 0; i < int(shelves_.size()); i++)
            if (shelves_[i].height >= height && shelves_[i].free.size() == 1 &&
                shelves_[i].free[0].width == kPageSize)
                return i;
        textures_.push_back(gpu_.CreateTexture(kPageSize, kPageSize, kPagesInTexture));
        for (int layer = 0; layer < kPagesInTexture; layer++)
            pages_.push_back({int(textures_.size()) - 1, layer, 0});
        // Adding pages invalidated the old iterator. This is the first layer of the new texture.
        page = pages_.end() - kPagesInTexture;
    }
    // Shelves are only ever added, so the returned index stays valid for the pictures that keep
    // it.
    shelves_.push_back({page->texture, page->layer, page->bottom, step, {{0, kPageSize}}});
    page->bottom += step;
    return int(shelves_.size()) - 1;
}

// x and y count from the corner of the picture, without the border. A part is written without a
// border, which would overwrite the pixels around it.
void TexturePages::Update(const TextureRegion& region, int x, int y, int width, int height,
                          const uint32_t* pixels) {
    bool whole = width == region.width && height == region.height;
    Upload(region, x, y, width, height, pixels, whole);
}

void TexturePages::Upload(const TextureRegion& region, int x, int y, int width, int height,
                          const uint32_t* pixels, bool withBorder) {
    int edge = withBorder ? kBorder : 0, w = width + 2 * edge, h = height + 2 * edge;
    buffer_.resize(size_t(w) * h);
    for (int row = 0; row < h; row++) {
        // Clamping repeats the outer pixels: with a border and a width of 2, the four columns read
        // from 0, 0, 1 and 1.
        const uint32_t* from = pixels + size_t(std::clamp(row - edge, 0, height - 1)) * width;
        uint32_t* to = &buffer_[size_t(row) * w];
        for (int column = 0; column < w; column++)
            to[column] = MultiplyAlpha(from[std::clamp(column - edge, 0, width - 1)]);
    }
    gpu_.Upload(region.texture, region.layer, region.x + x - edge, region.y + y - edge, w, h,
                buffer_.data());
}

// A target has a texture of its own and no border, so its region starts at 0, 0.
std::shared_ptr<TextureRegion> TexturePages::CreateTarget(int width, int height) {
    auto* region = new TextureRegion{
        .texture = gpu_.CreateTarget(width, height), .width = width, .height = height};
    return {region, [state = state_](TextureRegion* r) {
                state->freedTextures.push_back(r->texture);
                delete r;
            }};
}

TextureRegion TexturePages::GetPage(int index) const {
    const Page& page = pages_.at(size_t(index));
    return {.texture = textures_[page.texture],
            .layer = page.layer,
            .width = kPageSize,
            .height = kPageSize};
}

// Borders and the rest of the height above or below a lower picture count as used: 100 occupied
// columns on a shelf of 32 give 3200.
int TexturePages::GetUsedPixels(int index) const {
    const Page& page = pages_.at(size_t(index));
    int used = 0;
    for (const Shelf& shelf : shelves_) {
        if (shelf.texture != page.texture || shelf.layer != page.layer) continue;
        int width = kPageSize;
        for (const Span& span : shelf.free) width -= span.width;
        used += width * shelf.height;
    }
    return used;
}

// A free span that reaches the right end of the page is no gap, because nothing follows it.
int TexturePages::GetGapPixels(const TextureRegion& page) const {
    int gaps = 0;
    for (const Shelf& shelf : shelves_)
        if (textures_[shelf.texture] == page.texture && shelf.layer == page.layer)
            for (const Span& span : shelf.free)
                if (span.x + span.width < kPageSize) gaps += span.width * shelf.height;
    return gaps;
}

void TexturePages::Recycle() {
    for (const Freed& freed : state_->freed) {
        auto& spans = shelves_[freed.shelf].free;
        // The free spans stay sorted by x, so only the direct neighbours can touch the returned
        // one.
        auto next = std::ranges::find_if(spans, [&](const Span& s) { return s.x > freed.span.x; });
        auto here = spans.insert(next, freed.span);
        auto after = here + 1;
        // For example, 10 to 30 returns between 0 to 10 and 30 to 2048. The right neighbour makes
        // it 10 to 2048, then the left one makes it 0 to 2048. The right one goes first, as
        // erasing it leaves `here` valid.
        if (after != spans.end() && here->x + here->width == after->x) {
            here->width += after->width;
            spans.erase(after);
        }
        if (here != spans.begin() && (here - 1)->x + (here - 1)->width == here->x) {
            (here - 1)->width += here->width;
            spans.erase(here);
        }
    }
    state_->freed.clear();
    for (Gpu::Texture texture : state_->freedTextures) gpu_.Destroy(texture);
    state_->freedTextures.clear();
}

}  // namespace morvo
