/*
 * Measures the processor's share of drawing: recording quads, sorting them and merging them into
 * batches. One benchmark sends whole frames through Graphics to a Gpu that only notes how many
 * batches arrive. The other two sort the same order keys, once with QuadList and once with
 * std::stable_sort.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/mesh_manager.h"
#include "graphics/quad_list.h"
#include "graphics/renderer.h"

using namespace morvo;

namespace {

// A graphics processor that draws nothing.
class NoGpu : public Gpu {
  public:
    int MaxTextureSize() const override { return 4096; }
    // Textures and targets take their numbers from one counter, so no two are equal and the first
    // is 1.
    Texture CreateTexture(int, int, int) override { return ++last_; }
    void Upload(Texture, int, int, int, int, int, const uint32_t*) override {}
    Texture CreateTarget(int, int) override { return ++last_; }
    void Destroy(Texture) override {}
    void SetTarget(Texture) override {}
    void Clear(uint32_t) override {}
    void Draw(std::span<const Vertex> vertices, std::span<const Batch> batches) override {
        benchmark::DoNotOptimize(vertices.data());
        drawCalls = batches.size();
    }
    void ReadPixels(Texture, int, int, int, int, uint32_t*) override {}
    void Blur(Texture, float, int) override {}

    size_t drawCalls = 0;

  private:
    Texture last_ = 0;
};

constexpr int quads = 5000;

// A full screen of a town: ground, houses and people with their depths, some with another colour or
// translucent.
void DrawTown(Graphics& g, const std::vector<Ref<Image>>& pictures) {
    MeshManager& order = g.GetMeshManager();
    g.BeginGLRender(true);
    for (int i = 0; i < quads; i++) {
        // The large factors scatter the quads in a fixed pattern: quad 1 lands at (239, 409). The
        // greatest product, 4999 * 104729, still fits in an int.
        int x = i * 7919 % 480, y = i * 104729 % 640;
        order.SetDepth(y);
        // A quad gets at most one of the two modes, because i % 64 == 1 implies i % 16 == 1. Each
        // mode is popped right after its quad, so it does not reach the next one.
        if (i % 16 == 0) g.PushRenderMode(Graphics::OP_ADD, 128, 127);
        if (i % 64 == 1) g.PushBlendMode(Graphics::BLEND_LIGHT, -1);
        g.DrawImage(pictures[size_t(i) % pictures.size()], float(x), float(y));
        if (i % 64 == 1) g.PopBlendMode();
        if (i % 16 == 0) g.PopRenderMode();
    }
    g.EndGLRender(false);
}

void RecordSortAndMerge(benchmark::State& state) {
    NoGpu gpu;
    Renderer::Init(gpu);
    std::vector<Ref<Image>> pictures;
    for (int i = 0; i < 500; i++) pictures.push_back(Image::CreateImage(32, 32));
    Graphics g;
    for (auto _ : state) {
        g.BeginPaint(480, 640);
        DrawTown(g, pictures);
        g.EndPaint();
    }
    state.counters["draw calls"] = double(gpu.drawCalls);
    pictures.clear();
    Renderer::Shutdown();
}
BENCHMARK(RecordSortAndMerge)->Unit(benchmark::kMicrosecond);

// Only the sorting, compared with the standard library.
std::vector<int64_t> Orders() {
    std::vector<int64_t> orders;
    // The pairs of i % 3 and depth repeat after 1920 quads, so 5000 quads contain equal keys and
    // the sort has ties to handle.
    for (int i = 0; i < quads; i++) orders.push_back(DrawOrder(i % 3, i * 104729 % 640));
    return orders;
}

void SortByDepth(benchmark::State& state) {
    auto orders = Orders();
    QuadList list;
    for (auto _ : state) {
        list.Clear();
        for (int64_t order : orders) list.Add({}, order);
        list.Sort();
    }
    // Checked once, after the timed loop. Items with equal order must also rise by quad.
    bool sorted = std::is_sorted(list.Items().begin(), list.Items().end(), [](auto& a, auto& b) {
        return std::pair(a.order, a.quad) < std::pair(b.order, b.quad);
    });
    if (!sorted) state.SkipWithError("not in order");
}
BENCHMARK(SortByDepth)->Unit(benchmark::kMicrosecond);

void SortByDepthPlain(benchmark::State& state) {
    struct Quad {
        int64_t order;
        Gpu::Vertex corners[4];
    };
    auto orders = Orders();
    std::vector<Quad> list;
    for (auto _ : state) {
        list.clear();
        for (int64_t order : orders) list.push_back({order, {}});
        std::stable_sort(list.begin(), list.end(),
                         [](const Quad& a, const Quad& b) { return a.order < b.order; });
    }
}
BENCHMARK(SortByDepthPlain)->Unit(benchmark::kMicrosecond);

}  // namespace
