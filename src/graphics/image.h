#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "base/ref.h"

namespace morvo {

// One picture: where its pixels come from, and its place among the textures while it is in use.
// It loads on its first draw and may be unloaded and loaded again at any time.
class Image {
  public:
    enum class Format { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };

    // The encoded bytes stay in memory and are decoded when first drawn.
    static Ref<Image> Create(std::vector<uint8_t> encoded, Format format = Format::Default,
                             Filter filter = Filter::Default);
    // Decodes at once; throws for a damaged picture.
    static Ref<Image> Load(std::span<const uint8_t> encoded, Format format = Format::Default,
                           Filter filter = Filter::Default);
    static Ref<Image> CreateImage(int width, int height, Format format = Format::Default,
                                  Filter filter = Filter::Default);

    Image();
    ~Image();
    Image(const Image&) = delete;

    int GetWidth() const;
    int GetHeight() const;
    const std::string& GetName() const;
    void SetName(std::string name);

    void Use();
    void Unuse();
    void Dispose();
    bool IsDisposed() const;
    // Unloads the picture when it was not drawn for so many repaints (-1: the general number).
    void SetExpiration(bool yes, int validateFrames = -1);
    static void UnuseExpirationImages();
    static void SetSourceImageValidateFrames(int frames);
    static void SetSourceImageMaxCount(int count);
    static void SetSourceImageMaxPixels(int pixels);

    // Pixels are 0xAARRGGBB, rows from the top.
    std::vector<int32_t> GetARGBPixels(int x, int y, int width, int height);
    void SetARGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels);
    int32_t GetARGBPixel(int x, int y);
    void Clear(int32_t color);
    void Resize(int width, int height);
    void Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight);
    std::vector<uint8_t> EncodeToPNG();

  private:
    struct State;
    std::unique_ptr<State> state_;
    friend class Graphics;
    friend class Offscreen;
};

}  // namespace morvo
