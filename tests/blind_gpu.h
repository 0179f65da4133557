#pragma once

#include <vector>

#include "host/gpu.h"

// Draws nothing, but stores the vertices of the last picture. Tests that need no pixels are ten
// times as fast with it.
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
