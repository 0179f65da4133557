#pragma once

#include <cstdint>
#include <span>

namespace morvo {

// Everything that drawing needs from the graphics processor. All drawing uses quads. The renderer
// passes a list of vertices, and the batches into which it is divided. Rows count from the top.
// Pixels are bytes r g b a. In textures, targets and vertices the colours are multiplied with their
// alpha.
class Gpu {
  public:
    // A stack of pictures of the same size. 0 means no texture; as a target it means the window.
    using Texture = uint32_t;

    struct Vertex {
        float x, y;      // target pixels
        float u, v;      // texels
        float layer;     // of the texture
        uint32_t color;  // multiplies the texel; with alpha 0 it only adds light
        // Before that, the colour of the texel is mixed with this one; `a` of 255 parts.
        uint32_t mix;
        bool operator==(const Vertex&) const = default;
    };
    enum class Blend : uint8_t {
        Over,      // source + target * (1 - source alpha)
        Subtract,  // target - source; alpha as in Over
        Replace,
        Erase,  // target * (1 - source alpha)
    };
    struct Batch {
        Texture texture = 0;  // 0: plain white
        Blend blend = Blend::Over;
        bool smooth = false;  // sharp pixels with soft edges, for scales like 1.5
        // Clip area in target pixels. It may be larger than the target.
        int left = -32768, top = -32768, right = 32767, bottom = 32767;
        uint32_t firstQuad = 0, quads = 0;  // four vertices each, in the order of the outline

        bool operator==(const Batch&) const = default;
        bool SameState(const Batch& other) const {
            return texture == other.texture && blend == other.blend && smooth == other.smooth &&
                   left == other.left && top == other.top && right == other.right &&
                   bottom == other.bottom;
        }
    };

    virtual ~Gpu() = default;

    virtual int MaxTextureSize() const = 0;
    virtual Texture CreateTexture(int width, int height, int layers) = 0;
    virtual void Upload(Texture texture, int layer, int x, int y, int width, int height,
                        const uint32_t* pixels) = 0;
    // Creates a texture with one layer as a target for drawing. At first it is transparent.
    virtual Texture CreateTarget(int width, int height) = 0;
    virtual void Destroy(Texture texture) = 0;

    virtual void SetTarget(Texture target) = 0;
    virtual void Clear(uint32_t color) = 0;
    virtual void Draw(std::span<const Vertex> vertices, std::span<const Batch> batches) = 0;
    virtual void ReadPixels(Texture target, int x, int y, int width, int height,
                            uint32_t* pixels) = 0;
    virtual void Blur(Texture target, float spread, int iterations) = 0;

    // Increases with every change of a picture. If it is the same as before, nothing has to be
    // drawn again.
    uint64_t changes = 0;
};

}  // namespace morvo
