#pragma once

#include "host/gpu.h"

// A real GPU that draws only while it is awake. Searching for one picture among thousands is five
// times as fast with it. What was drawn only once, for instance the background of a window, can be
// missing in this picture.
struct DrowsyGpu final : morvo::Gpu {
    int MaxTextureSize() const override { return gpu->MaxTextureSize(); }
    Texture CreateTexture(int width, int height, int layers) override {
        return gpu->CreateTexture(width, height, layers);
    }
    void Upload(Texture texture, int layer, int x, int y, int width, int height,
                const uint32_t* pixels) override {
        gpu->Upload(texture, layer, x, y, width, height, pixels);
    }
    Texture CreateTarget(int width, int height) override {
        return gpu->CreateTarget(width, height);
    }
    void Destroy(Texture texture) override { gpu->Destroy(texture); }
    void SetTarget(Texture target) override { gpu->SetTarget(target); }
    void Clear(uint32_t color) override {
        if (awake) gpu->Clear(color);
    }
    void Draw(std::span<const Vertex> vertices, std::span<const Batch> batches) override {
        changes++;
        if (awake) gpu->Draw(vertices, batches);
    }
    void ReadPixels(Texture target, int x, int y, int width, int height,
                    uint32_t* pixels) override {
        gpu->ReadPixels(target, x, y, width, height, pixels);
    }
    void Blur(Texture target, float spread, int iterations) override {
        if (awake) gpu->Blur(target, spread, iterations);
    }

    morvo::Gpu* gpu = nullptr;
    bool awake = false;
};
