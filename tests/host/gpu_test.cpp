/*
 * Draws small squares with GlGpu into an offscreen context and reads single pixels back to check
 * blending, orientation, clipping and blur. Square builds the vertices, a Batch says how they are
 * drawn, and Screen::At fetches the result. The context must be open before a GlGpu is made.
 */
#include <doctest/doctest.h>

#include <cstdlib>

#include "host/desktop/gl_gpu.h"
#include "host/desktop/offscreen_context.h"

using namespace morvo;

namespace {

constexpr uint32_t Rgba(int r, int g, int b, int a) {
    // Red is in the lowest byte and alpha in the highest, so opaque red is 0xFF0000FF. Alpha is
    // converted before the shift because 255 << 24 does not fit into an int.
    return uint32_t(r | g << 8 | b << 16) | uint32_t(a) << 24;
}

// The corners run clockwise from the upper left. The texture coordinates go from 0 to texels,
// counted in texels and not as a fraction of the texture.
std::vector<Gpu::Vertex> Square(float x, float y, float size, float texels, uint32_t color,
                                uint32_t mix = 0) {
    return {{x, y, 0, 0, 0, color, mix},
            {x + size, y, texels, 0, 0, color, mix},
            {x + size, y + size, texels, texels, 0, color, mix},
            {x, y + size, 0, texels, 0, color, mix}};
}

struct Screen {
    uint32_t At(int x, int y, Gpu::Texture target = 0) {
        uint32_t pixel = 0;
        gpu.ReadPixels(target, x, y, 1, 1, &pixel);
        return pixel;
    }
    // The comma operator opens the context first, then makes the GlGpu that needs it.
    GlGpu gpu = (OpenOffscreenContext(), GlGpu(8, 8));
};

// Drivers may round the last bit up or down.
bool IsNear(uint32_t a, uint32_t b) {
    // Compares byte by byte, as a difference in the whole number would weigh alpha far more than
    // red.
    for (int shift = 0; shift < 32; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 1) return false;
    return true;
}

}  // namespace

TEST_CASE("colours are mixed by the blend mode") {
    Screen screen;
    using Blend = Gpu::Blend;
    // Drawn over 100, 100, 100; colours are multiplied with their alpha.
    struct {
        // Over keeps the part of the background that alpha leaves free: 100 + 100 * (1 - 128 /
        // 255) is about 150. A colour with alpha 0 therefore adds light: 200 * 128 / 255 + 100 is
        // about 200. Subtract stops at 0. The mix colour replaces the texel's colour by its own
        // alpha but keeps the texel's alpha, so a transparent texel stays invisible.
        uint32_t texel, color, mix;
        Blend blend;
        uint32_t result;
    } cases[] = {
        {Rgba(200, 0, 0, 255), ~0u, 0, Blend::Over, Rgba(200, 0, 0, 255)},
        {Rgba(100, 0, 0, 128), ~0u, 0, Blend::Over, Rgba(150, 50, 50, 255)},
        {Rgba(100, 0, 0, 128), ~0u, 0, Blend::Replace, Rgba(100, 0, 0, 128)},
        {Rgba(200, 100, 0, 255), Rgba(128, 128, 128, 0), 0, Blend::Over, Rgba(200, 150, 100, 255)},
        {Rgba(60, 0, 200, 255), ~0u, 0, Blend::Subtract, Rgba(40, 100, 0, 255)},
        {Rgba(200, 0, 0, 255), ~0u, Rgba(0, 0, 200, 255), Blend::Over, Rgba(0, 0, 200, 255)},
        {Rgba(100, 0, 0, 128), ~0u, Rgba(0, 255, 0, 128), Blend::Replace, Rgba(50, 64, 0, 128)},
        {0, ~0u, Rgba(0, 255, 0, 255), Blend::Over, Rgba(100, 100, 100, 255)},
    };
    for (const auto& c : cases) {
        Gpu::Texture texture = screen.gpu.CreateTexture(1, 1, 1);
        screen.gpu.Upload(texture, 0, 0, 0, 1, 1, &c.texel);
        screen.gpu.Clear(Rgba(100, 100, 100, 255));
        Gpu::Batch batch{.texture = texture, .blend = c.blend, .quads = 1};
        screen.gpu.Draw(Square(0, 0, 8, 1, c.color, c.mix), {&batch, 1});
        // The square covers the whole 8 x 8 screen, so any pixel would do.
        uint32_t result = screen.At(3, 3);
        CAPTURE(c.result);
        CAPTURE(result);
        CHECK(IsNear(result, c.result));
        screen.gpu.Destroy(texture);
    }
}

TEST_CASE("the origin of textures, targets and clips is their upper left corner") {
    Screen screen;
    uint32_t red = Rgba(255, 0, 0, 255), green = Rgba(0, 255, 0, 255), none = 0;
    uint32_t texels[] = {red, green, green, green};
    Gpu::Texture texture = screen.gpu.CreateTexture(2, 2, 1);
    screen.gpu.Upload(texture, 0, 0, 0, 2, 2, texels);
    Gpu::Texture target = screen.gpu.CreateTarget(8, 8);
    screen.gpu.SetTarget(target);
    // The square shows 2 x 2 texels on 4 x 4 pixels, so each texel is 2 pixels wide and high. Row
    // 0 is cut off by top, and column 3 by right, which is exclusive.
    Gpu::Batch batch{.texture = texture, .top = 1, .right = 3, .quads = 1};
    screen.gpu.Draw(Square(0, 0, 4, 2, ~0u), {&batch, 1});
    CHECK(screen.At(0, 0, target) == none);  // clipped
    CHECK(screen.At(0, 1, target) == red);
    CHECK(screen.At(2, 1, target) == green);
    CHECK(screen.At(0, 3, target) == green);
    CHECK(screen.At(3, 1, target) == none);

    // A drawn target can be used as a texture.
    screen.gpu.SetTarget(0);
    screen.gpu.Clear(none);
    Gpu::Batch copy{.texture = target, .quads = 1};
    screen.gpu.Draw(Square(0, 0, 8, 8, ~0u), {&copy, 1});
    // If the copy were upside down, the empty row 6 of the target would appear here.
    CHECK(screen.At(0, 1) == red);
    CHECK(screen.At(0, 0) == none);
}

TEST_CASE("blur spreads a point but keeps its total brightness") {
    OpenOffscreenContext();
    GlGpu gpu(64, 64);
    std::vector<uint32_t> pixels(64 * 64);
    gpu.Clear(Rgba(0, 0, 0, 255));
    Gpu::Batch batch{.quads = 1};
    // The white square covers the pixels 24 to 39 in both directions, so 31 is next to its centre,
    // 20 lies 4 pixels outside and 0 is out of reach of the blur.
    gpu.Draw(Square(24, 24, 16, 1, ~0u), {&batch, 1});
    gpu.Blur(0, 1, 2);
    gpu.ReadPixels(0, 0, 0, 64, 64, pixels.data());
    auto red = [&](int x, int y) { return int(pixels[y * 64 + x] & 255); };
    CHECK(red(31, 31) > red(24, 31));
    CHECK(red(20, 31) > 0);
    CHECK(red(0, 31) == 0);
    int sum = 0;
    for (uint32_t pixel : pixels) sum += int(pixel & 255);
    // Rounding and the blur's steps may change the sum by less than a tenth.
    CHECK(std::abs(sum - 16 * 16 * 255) < 16 * 16 * 255 / 10);
}
