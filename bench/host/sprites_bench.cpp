/*
 * Compares the time for 3000 sprites drawn through GlGpu with the time through SDL's renderer, at
 * 1280 by 720. Ours and Library offer the same Draw and Read and take their positions from the
 * same function, so Run can measure either of them. Before it measures, it draws one frame both
 * ways and stops if the pictures differ.
 */
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "host/desktop/gl_gpu.h"
#include "host/desktop/offscreen_context.h"

using namespace morvo;

namespace {

constexpr int width = 1280, height = 720, sprites = 3000, edge = 32;

// A round sprite with a translucent edge.
std::vector<uint32_t> Sprite(bool premultiplied) {
    std::vector<uint32_t> pixels;
    for (int y = 0; y < edge; y++)
        for (int x = 0; x < edge; x++) {
            // The squared distance from the point (16, 16). Straight above it, y = 4 gives 144 and
            // is opaque, y = 2 gives 196 and is translucent, and y = 1 gives 225 and is empty.
            int distance = (x - 16) * (x - 16) + (y - 16) * (y - 16);
            uint32_t alpha = distance < 150 ? 255 : distance < 220 ? 128 : 0;
            // Premultiplied light shrinks with alpha: 128 * 200 / 255 is 100. Without it the light
            // stays 200, and the blend mode multiplies by alpha while drawing.
            uint32_t light = premultiplied ? alpha * 200 / 255 : 200;
            pixels.push_back(light | light << 8 | light << 16 | alpha << 24);
        }
    return pixels;
}

struct Place {
    int x, y;
};
Place At(int sprite, int frame) {
    // The remainder by the size minus the edge keeps the whole sprite on the screen. Sprite 1 in
    // frame 7 is at (438, 160).
    return {(sprite * 7919 + frame) % (width - edge), (sprite * 104729 + frame) % (height - edge)};
}

struct Ours {
    Ours() {
        auto pixels = Sprite(true);
        texture = gpu.CreateTexture(edge, edge, 1);
        gpu.Upload(texture, 0, 0, 0, edge, edge, pixels.data());
    }
    void Draw(int frame) {
        gpu.Clear(0xFFA0A0A0);
        vertices.clear();
        for (int i = 0; i < sprites; i++) {
            auto [x, y] = At(i, frame);
            for (auto [u, v] : {Place{0, 0}, {edge, 0}, {edge, edge}, {0, edge}})
                vertices.push_back({float(x + u), float(y + v), float(u), float(v), 0, ~0u, 0});
        }
        // All sprites share one texture, so a single batch covers the 12000 vertices.
        Gpu::Batch batch{.texture = texture, .quads = sprites};
        gpu.Draw(vertices, {&batch, 1});
    }
    std::vector<uint32_t> Read() {
        std::vector<uint32_t> pixels(width * height);
        gpu.ReadPixels(0, 0, 0, width, height, pixels.data());
        return pixels;
    }
    // Members are initialized before the body of the constructor runs, so the context has to be
    // opened here, ahead of GlGpu.
    GlGpu gpu = (OpenOffscreenContext(), GlGpu(width, height));
    Gpu::Texture texture = 0;
    std::vector<Gpu::Vertex> vertices;
};

// The renderer of the library, used as in its own sprite test.
struct Library {
    Library() {
        OpenOffscreenContext();
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
        // The new renderer makes its own context current. The destructor uses these two to bring
        // the earlier one back.
        before = SDL_GL_GetCurrentContext();
        beforeWindow = SDL_GL_GetCurrentWindow();
        window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
        renderer = SDL_CreateRenderer(window, -1, 0);
        if (!renderer) return;
        texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC,
                                    edge, edge);
        auto pixels = Sprite(false);
        SDL_UpdateTexture(texture, nullptr, pixels.data(), edge * 4);
        SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    }
    ~Library() {
        // This also frees the textures of the renderer, so the texture needs no call of its own.
        SDL_DestroyRenderer(renderer);
        SDL_DestroyWindow(window);
        SDL_GL_MakeCurrent(beforeWindow, before);
    }
    void Draw(int frame) {
        SDL_SetRenderDrawColor(renderer, 0xA0, 0xA0, 0xA0, 0xFF);
        SDL_RenderClear(renderer);
        for (int i = 0; i < sprites; i++) {
            auto [x, y] = At(i, frame);
            SDL_Rect place{x, y, edge, edge};
            SDL_RenderCopy(renderer, texture, nullptr, &place);
        }
        // SDL collects the copies. The flush hands them to the driver as part of Draw.
        SDL_RenderFlush(renderer);
    }
    std::vector<uint32_t> Read() {
        std::vector<uint32_t> pixels(width * height);
        SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ABGR8888, pixels.data(), width * 4);
        return pixels;
    }
    SDL_GLContext before = nullptr;
    SDL_Window *beforeWindow = nullptr, *window = nullptr;
    SDL_Renderer* renderer = nullptr;
    SDL_Texture* texture = nullptr;
};

bool IsSamePicture() {
    // The function ends the life of Ours before Library begins, so only one of the two exists at a
    // time. The loop below allows a difference of 4 in each colour for rounding and leaves out
    // alpha.
    std::vector<uint32_t> ours = [] {
        Ours o;
        o.Draw(7);
        return o.Read();
    }();
    Library library;
    if (!library.renderer) return false;
    library.Draw(7);
    std::vector<uint32_t> theirs = library.Read();
    for (size_t i = 0; i < ours.size(); i++)
        for (int shift = 0; shift < 24; shift += 8)
            if (std::abs(int(ours[i] >> shift & 255) - int(theirs[i] >> shift & 255)) > 4)
                return false;
    return true;
}

// The picture is read at the end of each frame. Otherwise the driver could postpone the work.
template <class Way>
void Run(benchmark::State& state) {
    if (!IsSamePicture()) return state.SkipWithError("the pictures differ");
    Way way;
    int frame = 0;
    for (auto _ : state) {
        way.Draw(frame++);
        benchmark::DoNotOptimize(way.Read());
    }
}

void Sprites3000(benchmark::State& state) { Run<Ours>(state); }
void Sprites3000Plain(benchmark::State& state) { Run<Library>(state); }
BENCHMARK(Sprites3000)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Sprites3000Plain)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
