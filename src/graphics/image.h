#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/list.h"
#include "base/ref.h"
#include "graphics/color_f.h"

namespace morvo {

class Graphics;
class ImagePieces;
class ImageTasks;
struct TextureRegion;

// A picture. It knows the source of its pixels, and its place in the textures while it is in use.
// It is loaded when it is first drawn. It can be unloaded and loaded again at any time. A picture
// that cannot be decoded is drawn as a box with a cross and logged once.
class Image : public std::enable_shared_from_this<Image> {
  public:
    enum class Format { Default = -1, ARGB4444 = 2, RGB24 = 3, ARGB32 = 5, RGB565 = 7 };
    enum class Filter { Default = -1, Point = 0, Bilinear = 1, Trilinear = 2 };
    enum class Result { Success, Failure, Over };  // of joining a group; Over: no space
    enum {
        ALPHATYPE_OPAQUE,
        ALPHATYPE_ALPHATEST,    // some pixels are transparent
        ALPHATYPE_TRANSPARENT,  // some are half transparent
        ALPHATYPE_OPATRANS,     // both opaque and half transparent pixels
    };

    // The encoded data (PNG or JPEG) stays in memory. It is decoded when the picture is first
    // drawn.
    static Ref<Image> Create(std::vector<uint8_t> encoded, Format format = Format::Default,
                             Filter filter = Filter::Default);
    // Decodes immediately. Throws if the picture is damaged.
    static Ref<Image> Load(std::span<const uint8_t> encoded, Format format = Format::Default,
                           Filter filter = Filter::Default);
    static Ref<Image> CreateImage(int width, int height, Format format = Format::Default,
                                  Filter filter = Filter::Default);
    // Calls `create` in one of the next frames. Until then the picture is empty. All pictures
    // together use only a few milliseconds of each frame.
    static Ref<Image> CreateAsyncImage(std::function<Ref<Image>()> create);
    static void CreateWaitingImages();  // call it after each repaint

    // A part of a texture with its current contents. Draw it immediately.
    static Ref<Image> FromTexture(const TextureRegion& region);

    Image();
    ~Image();
    Image(const Image&) = delete;
    static std::span<Image* const> All();  // without disposed ones
    static bool IsAlphaFormat(Format format) {
        return format != Format::RGB24 && format != Format::RGB565;
    }
    static int GetPowerOf2Value(int value) {  // the smallest one that is not less
        return value < 1 ? value : int(std::bit_ceil(unsigned(value)));
    }

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    const std::string& GetName() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    // The size at which the whole picture is drawn, if it is not its own
    void SetStandardResolution(int width, int height) {
        standardWidth_ = width, standardHeight_ = height;
    }
    void SetPlaceholder(bool on) { placeholder_ = on; }  // drawing it is logged as an error
    int ImageAtlasId = -1;                               // the group it belongs to
    Result SetImageAtlasId(int id);                      // joins another group; −1: none
    // The source of the encoded data, used each time when the picture has to be decoded again
    void SetSource(std::function<std::vector<uint8_t>()> load);
    void SetSource(std::vector<uint8_t> encoded) { source_ = std::move(encoded), load_ = nullptr; }
    // The parts of a picture that consists of several ones. The resource set provides them
    void LoadOptimize(std::span<const uint8_t> data, const List<Ref<Image>>& pictures);
    bool HasOptimize() const { return pieces_ != nullptr; }

    int RenderQueue = 0;  // added to that of the context
    // Its place in the textures; null if there is nothing to show.
    const TextureRegion* GetRegion();

    void Use();
    void Unuse();
    void Dispose();
    bool IsDisposed() const { return disposed_; }

    // Unloads the picture if it was not drawn for this many repaints (−1: the default number).
    void SetExpiration(bool yes, int validateFrames = -1);
    bool IsExpiration() const { return !exempt_; }
    static void UnuseExpirationImages();  // call it after each repaint
    static void SetSourceImageValidateFrames(int frames);
    static void SetSourceImageMaxCount(int count);
    static void SetSourceImageMaxPixels(int pixels);

    // Draws over the contents of the picture. The picture changes with EndPaint or when the context
    // is destroyed. Null for the picture of an offscreen.
    std::unique_ptr<Graphics> GetGraphics();
    // For touch areas inside the picture. `regist` is called whenever the picture is drawn on the
    // screen, with the distance between both positions. This ends when the contents of the picture
    // are drawn again.
    void AddTouchTask(std::function<void(float right, float down)> regist);

    // Pixels are 0xAARRGGBB; rows start at the top. Pixels outside are read as transparent and are
    // not written. With RGB all pixels are opaque.
    std::vector<int32_t> GetARGBPixels(int x, int y, int width, int height);
    std::vector<int32_t> GetRGBPixels(int x, int y, int width, int height);
    std::vector<ColorF> GetPixels(int x, int y, int width, int height);
    void SetARGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels);
    void SetRGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels);
    void SetPixels(int x, int y, int width, int height, std::span<const ColorF> pixels);
    int32_t GetARGBPixel(int x, int y) { return GetARGBPixels(x, y, 1, 1)[0]; }
    int32_t GetRGBPixel(int x, int y) { return GetRGBPixels(x, y, 1, 1)[0]; }
    ColorF GetPixel(int x, int y) { return ArgbToColor(GetARGBPixel(x, y)); }
    void SetARGBPixel(int x, int y, int32_t argb) { SetARGBPixels(x, y, 1, 1, {&argb, 1}); }
    void SetRGBPixel(int x, int y, int32_t rgb) { SetRGBPixels(x, y, 1, 1, {&rgb, 1}); }
    void SetPixel(int x, int y, const ColorF& color) { SetPixels(x, y, 1, 1, {&color, 1}); }
    // A mix of the nearest four pixels. (0.5, 0.5) is the middle of the first pixel.
    ColorF GetPixelBilinear(float x, float y);
    int32_t GetARGBPixelBilinear(float x, float y) { return ColorToArgb(GetPixelBilinear(x, y)); }
    int32_t GetRGBPixelBilinear(float x, float y) { return ColorToRgb(GetPixelBilinear(x, y)); }
    // In the stored format, bytes r g b a. After many changes one call of Apply is enough.
    std::vector<uint32_t> GetNativePixels(int x, int y, int width, int height);
    void SetNativePixels(int x, int y, int width, int height, std::span<const uint32_t> pixels);
    void Apply();

    void Clear(int32_t color);
    void Clear(int x, int y, int width, int height, int32_t color);
    void EraseColor(int32_t color) { Clear(color); }
    void EraseColor(int r, int g, int b, int a);
    // Changes the size, either smoothly or with the same sharp squares
    void Resize(int width, int height, Filter filter = Filter::Bilinear);
    void Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight,
                Filter filter = Filter::Bilinear);
    std::vector<uint8_t> EncodeToPNG();

    void SetFilterMode(Filter filter);                    // soft edges at scales like 1.5
    void SetWrapMode(bool repeat) { repeats_ = repeat; }  // repeats it beyond its edges

    void SetAlpha(int alpha);  // for all pixels, 0 to 255
    int GetAlpha() const { return alpha_; }
    int GetAlphaType();
    void SetAlphaType(int type) { alphaType_ = type; }
    // A colour that is transparent while this is enabled. Otherwise no pixel is transparent.
    void SetTransparentColor(int32_t rgb) { transparentColor_ = rgb & 0xFFFFFF; }
    int32_t GetTransparentColor() const { return transparentColor_; }
    void SetTransparentEnabled(bool enabled);

  private:
    friend class Graphics;
    friend class ImageAtlas;
    friend class Material;
    friend class Offscreen;

    void CheckUse() {
        if (!region_) Use();
    }
    int StandardWidth() const { return standardWidth_ > 0 ? standardWidth_ : width_; }
    int StandardHeight() const { return standardHeight_ > 0 ? standardHeight_ : height_; }
    const ImagePieces* GetPieces() const { return pieces_.get(); }
    ImageTasks& Tasks();
    Image& Grayscale();
    void Copy(Image& from);
    void Forget();
    void LoadPixels();
    bool HasSource() const { return load_ || !source_.empty(); }
    void BeginChange();
    bool HasAlpha() const { return IsAlphaFormat(format_); }
    void FillAlpha();  // for formats without alpha
    static void ApplyLimits(const Image* newest);

    std::string name_;
    int width_ = 0, height_ = 0, standardWidth_ = 0, standardHeight_ = 0;
    Format format_ = Format::Default;
    Filter filter_ = Filter::Default;
    std::vector<uint8_t> source_;   // encoded
    std::vector<uint32_t> pixels_;  // only stored if they could not be loaded again
    std::shared_ptr<TextureRegion> region_;
    std::unique_ptr<ImageTasks> tasks_;  // only for offscreens
    std::unique_ptr<ImagePieces> pieces_;
    Ref<Image> gray_;
    int validateFrames_ = -1, lastUse_ = 0;
    bool disposed_ = false, exempt_ = false, isTarget_ = false, placeholder_ = false;
    bool repeats_ = false;
    int alpha_ = 255, alphaType_ = -1;  // −1: not measured yet
    int32_t transparentColor_ = 0;
    size_t place_ = 0;                            // index in the list of all pictures
    std::function<std::vector<uint8_t>()> load_;  // loads the source if it is not stored
};

}  // namespace morvo
