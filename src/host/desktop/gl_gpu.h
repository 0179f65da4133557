#pragma once

#include <unordered_map>
#include <vector>

#include "host/gpu.h"

namespace morvo {

// The graphics processor, used through OpenGL ES 3. The picture of the window is a normal texture.
// It stays from frame to frame and can be read, and panels over it do not change it.
class GlGpu : public Gpu {
  public:
    GlGpu(int width, int height);  // needs an active context

    int MaxTextureSize() const override { return maxTextureSize_; }
    Texture CreateTexture(int width, int height, int layers) override;
    void Upload(Texture texture, int layer, int x, int y, int width, int height,
                const uint32_t* pixels) override;
    Texture CreateTarget(int width, int height) override;
    void Destroy(Texture texture) override;
    void SetTarget(Texture target) override;
    void Clear(uint32_t color) override;
    void Draw(std::span<const Vertex> vertices, std::span<const Batch> batches) override;
    void ReadPixels(Texture target, int x, int y, int width, int height, uint32_t* pixels) override;
    void Blur(Texture target, float spread, int iterations) override;

    void ResizeScreen(int width, int height);
    void Copy(Texture from, Texture to);  // both are targets; stretched if the sizes differ
    void ShowInWindow(Texture picture, int windowHeight, float scale);
    void Flush();  // for each frame that no window shows; else drivers keep its vertices

  private:
    struct Store {
        int width = 0, height = 0;
        uint32_t framebuffer = 0;  // of targets
    };
    enum ProgramKind { PLAIN, SHARP, SMOOTH, BLUR, PROGRAMS };

    const Store& Find(Texture texture) const;
    void ReserveQuads(size_t count);
    void BlurPass(Texture from, const Store& to, float offset);

    int maxTextureSize_ = 0;
    std::unordered_map<Texture, Store> stores_;
    Texture white_ = 0, screen_ = 0;
    Store target_;
    uint32_t programs_[PROGRAMS] = {}, vertexArray_ = 0, buffers_[2] = {}, linear_ = 0;
    size_t quads_ = 0;
};

}  // namespace morvo
