#pragma once

#include <vector>

#include "host/gpu.h"

// Draws nothing, but keeps what the last picture consists of. Ten times as fast for tests that need
// no pixels.
struct BlindGpu final : morvo::Gpu {
    int MaxTextureSize() const override { return 4096; }
    Texture CreateTexture(int, int, int) override { return ++textures; }
    void Upload(Texture, int, int, int, int, int, const uint32_t*) override {}
    Texture CreateTarget(int, int) override { return ++textures; }
    void Destroy(Texture) override {}
    void SetTarget(Texture) override {}
    void Clear(uint32_t) override {}
    void Draw(std::span<const Vertex> v, std::span<const Batch> b) override {
        changes++;
        vertices.assign(v.begin(), v.end());
        batches.assign(b.begin(), b.end());
    }
    void ReadPixels(Texture, int, int, int, int, uint32_t*) override {}
    void Blur(Texture, float, int) override {}

    Texture textures = 0;
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
};
