#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/list.h"
#include "base/ref.h"

namespace morvo {

class ImagePieces;
class ImageTasks;
struct TextureRegion;

// One picture: where its pixels come from, and its place among the textures while it is in use.
// It loads on its first draw and may be unloaded and loaded again at any time. A picture that
// cannot be decoded is drawn as a marked box and named once in the log.
class Image : public std::enable_shared_from_this<Image> {
  public:
    enum class Format { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };

    // The encoded bytes (PNG or JPEG) stay in memory and are decoded when first drawn.
    static Ref<Image> Create(std::vector<uint8_t> encoded, Format format = Format::Default,
                             Filter filter = Filter::Default);
    // Decodes at once; throws for a damaged picture.
    static Ref<Image> Load(std::span<const uint8_t> encoded, Format format = Format::Default,
                           Filter filter = Filter::Default);
    static Ref<Image> CreateImage(int width, int height, Format format = Format::Default,
                                  Filter filter = Filter::Default);

    // A part of a texture as it is at the moment, to be drawn at once.
    static Ref<Image> FromTexture(const TextureRegion& region);

    Image();
    ~Image();
    Image(const Image&) = delete;

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    const std::string& GetName() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    // The size at which it is drawn whole, where that is not its own
    void SetStandardResolution(int width, int height) {
        standardWidth_ = width, standardHeight_ = height;
    }
    void SetPlaceholder(bool on) { placeholder_ = on; }  // a fault once it is drawn
    int ImageAtlasId = -1;                               // the group it belongs to
    // Pieces that it is put together from, given by the resource set
    void LoadOptimize(std::span<const uint8_t> data, const List<Ref<Image>>& pictures);

    void Use();
    void Unuse();
    void Dispose();
    bool IsDisposed() const { return disposed_; }

    // Unloads the picture when it was not drawn for so many repaints (-1: the general number).
    void SetExpiration(bool yes, int validateFrames = -1);
    static void UnuseExpirationImages();  // once after each repaint
    static void SetSourceImageValidateFrames(int frames);
    static void SetSourceImageMaxCount(int count);
    static void SetSourceImageMaxPixels(int pixels);

    // Pixels are 0xAARRGGBB, rows from the top; what lies outside is transparent or left alone.
    std::vector<int32_t> GetARGBPixels(int x, int y, int width, int height);
    void SetARGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels);
    int32_t GetARGBPixel(int x, int y);
    void Clear(int32_t color);
    void Resize(int width, int height);
    void Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight);
    std::vector<uint8_t> EncodeToPNG();

  private:
    friend class Graphics;
    friend class Offscreen;

    void CheckUse() {
        if (!region_) Use();
    }
    int StandardWidth() const { return standardWidth_ > 0 ? standardWidth_ : width_; }
    int StandardHeight() const { return standardHeight_ > 0 ? standardHeight_ : height_; }
    const ImagePieces* GetPieces() const { return pieces_.get(); }
    ImageTasks& Tasks();
    Image& Grayscale();
    void LoadPixels();
    void BeginChange();
    bool HasAlpha() const { return format_ != Format::RGB24 && format_ != Format::RGB565; }
    void FillAlpha();  // of a format without any
    void Touched();    // the pixels changed and have no other source any more
    static void ApplyLimits(const Image* newest);

    std::string name_;
    int width_ = 0, height_ = 0, standardWidth_ = 0, standardHeight_ = 0;
    Format format_ = Format::Default;
    Filter filter_ = Filter::Default;
    std::vector<uint8_t> source_;   // encoded
    std::vector<uint32_t> pixels_;  // kept where nothing else can bring them back
    std::shared_ptr<TextureRegion> region_;
    std::unique_ptr<ImageTasks> tasks_;  // only of offscreens
    std::unique_ptr<ImagePieces> pieces_;
    Ref<Image> gray_;
    int validateFrames_ = -1, lastUse_ = 0;
    bool disposed_ = false, exempt_ = false, isTarget_ = false, placeholder_ = false;
};

}  // namespace morvo
