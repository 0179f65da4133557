/*
 * Reads and changes the pixels of a picture on the CPU and keeps its copy on the texture page
 * equal to them. Reading goes through GetNativePixels, which the ARGB, RGB and ColorF variants
 * convert. A change runs from BeginChange, which loads pixels_, through the writing to Apply,
 * which forgets everything derived from the old contents and uploads the new ones. Pictures of an
 * offscreen are different: they live on the GPU, are read back from there and refuse changes.
 * GetGraphics leads to the other way of changing a picture, which is drawing.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "graphics/graphics_state.h"
#include "graphics/image.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

std::vector<int32_t> ToArgb(std::span<const ColorF> colors) {
    std::vector<int32_t> pixels;
    for (const ColorF& color : colors) pixels.push_back(ColorToArgb(color));
    return pixels;
}

// The colour of transparent pixels must have no effect on the result.
ColorF Mix(std::span<const int32_t> argb, int width, int height, float x, float y) {
    // The middle of a pixel is at .5, so x = 1.0 lies between the columns 0 and 1 and takes half
    // of each.
    float left = std::floor(x - 0.5f), top = std::floor(y - 0.5f);
    ColorF sum;
    for (int corner = 0; corner < 4; corner++) {
        float column = left + float(corner & 1), row = top + float(corner >> 1);
        float share = (1 - std::abs(x - 0.5f - column)) * (1 - std::abs(y - 0.5f - row));
        // Limited only after the shares are known, so beyond the border the pixels of the edge are
        // repeated.
        int u = std::clamp(int(column), 0, width - 1), v = std::clamp(int(row), 0, height - 1);
        ColorF c = ArgbToColor(argb[size_t(v) * size_t(width) + size_t(u)]);
        sum.a += share * c.a;
        // Colours are weighted by alpha and divided by the sum below. Half opaque red and half
        // transparent green gives red 0.5 / 0.5 = 1, green 0 and alpha 0.5.
        sum.r += share * c.a * c.r, sum.g += share * c.a * c.g, sum.b += share * c.a * c.b;
    }
    // If all four pixels are transparent there is nothing to divide by.
    if (sum.a > 0) sum.r /= sum.a, sum.g /= sum.a, sum.b /= sum.a;
    return sum;
}

}  // namespace

// Has to come before any write to pixels_, which need not be in memory until then.
void Image::BeginChange() {
    if (isTarget_) throw std::logic_error("only drawing changes the picture of an offscreen");
    LoadPixels();
}

// Ends each change of pixels_. The file data, the loader, the gray version and the alpha type
// belong to the old contents and would bring them back or describe them wrongly.
void Image::Apply() {
    FillAlpha();
    if (HasSource()) exempt_ = true;  // its current contents could not be loaded again
    source_.clear();
    load_ = nullptr;
    gray_.reset();
    alphaType_ = -1;
    // Uploads the whole picture, even after a small change. Without a region there is nothing on a
    // page to update.
    if (region_) Renderer::Get().pages.Update(*region_, 0, 0, width_, height_, pixels_.data());
}

// --- Reading

std::vector<uint32_t> Image::GetNativePixels(int x, int y, int width, int height) {
    // Pixels outside the picture stay 0, which is transparent. The result has the requested size
    // in any case, with negative sizes counted as 0.
    std::vector<uint32_t> result(size_t(std::max(width, 0)) * size_t(std::max(height, 0)));
    if (isTarget_ && region_) {
        pixels_.resize(size_t(width_) * size_t(height_));
        Renderer::Get().gpu.ReadPixels(region_->texture, 0, 0, width_, height_, pixels_.data());
        for (uint32_t& p : pixels_)  // divided by their alpha
            if (uint32_t a = p >> 24) {
                auto channel = [&](int shift) {
                    // Undoes the multiplication by alpha, with rounding: 64 at alpha 128 gives
                    // (16320 + 64) / 128 = 128. Pixels with alpha 0 are skipped above, as there is
                    // nothing to divide by.
                    return std::min(255u, ((p >> shift & 255) * 255 + a / 2) / a) << shift;
                };
                p = a << 24 | channel(16) | channel(8) | channel(0);
            }
    } else {
        LoadPixels();
    }
    // Starts at the first column and row inside the picture: with x = −2 the result's column 2
    // receives the picture's column 0.
    for (int row = std::max(0, -y); row < height && y + row < height_; row++)
        for (int column = std::max(0, -x); column < width && x + column < width_; column++)
            result[size_t(row) * size_t(width) + size_t(column)] =
                pixels_[size_t(y + row) * size_t(width_) + size_t(x + column)];
    // For an offscreen pixels_ was just a buffer. The next call has to read the GPU again, because
    // drawing may have changed the picture.
    if (isTarget_) pixels_.clear();
    return result;
}

std::vector<int32_t> Image::GetARGBPixels(int x, int y, int width, int height) {
    std::vector<int32_t> result;
    for (uint32_t pixel : GetNativePixels(x, y, width, height))
        result.push_back(int32_t(SwapRedAndBlue(pixel)));
    return result;
}
std::vector<int32_t> Image::GetRGBPixels(int x, int y, int width, int height) {
    auto pixels = GetARGBPixels(x, y, width, height);
    for (int32_t& pixel : pixels) pixel |= int32_t(0xFF000000);
    return pixels;
}
std::vector<ColorF> Image::GetPixels(int x, int y, int width, int height) {
    std::vector<ColorF> colors;
    for (int32_t pixel : GetARGBPixels(x, y, width, height)) colors.push_back(ArgbToColor(pixel));
    return colors;
}

ColorF Image::GetPixelBilinear(float x, float y) {
    // Reads just the 2 x 2 pixels that matter, and Mix gets the position relative to them. With x
    // = 3.0 in a wide picture left is 2 and the relative position 1.0, midway between the columns
    // 2 and 3.
    int left = std::clamp(int(x - 0.5f), 0, std::max(width_ - 2, 0));
    int top = std::clamp(int(y - 0.5f), 0, std::max(height_ - 2, 0));
    int width = std::min(2, width_), height = std::min(2, height_);
    // An empty picture counts as white.
    if (width < 1 || height < 1) return {1, 1, 1, 1};
    return Mix(GetARGBPixels(left, top, width, height), width, height,
               std::clamp(x - float(left), 0.f, 2.f), std::clamp(y - float(top), 0.f, 2.f));
}

// --- Writing

void Image::SetNativePixels(int x, int y, int width, int height, std::span<const uint32_t> pixels) {
    // Checked before BeginChange, so a wrong call changes nothing. Extra pixels are ignored, and
    // so are those that fall outside the picture. Callers have to call Apply afterwards, as
    // SetARGBPixels does; until then the texture page shows the old contents.
    if (width < 0 || height < 0 || pixels.size() < size_t(width) * size_t(height))
        throw std::invalid_argument(
            fmt::format("{} pixels for {} x {}", pixels.size(), width, height));
    BeginChange();
    for (int row = std::max(0, -y); row < height && y + row < height_; row++)
        for (int column = std::max(0, -x); column < width && x + column < width_; column++)
            pixels_[size_t(y + row) * size_t(width_) + size_t(x + column)] =
                pixels[size_t(row) * size_t(width) + size_t(column)];
}

void Image::SetARGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels) {
    std::vector<uint32_t> native;
    for (int32_t pixel : pixels) native.push_back(SwapRedAndBlue(uint32_t(pixel)));
    SetNativePixels(x, y, width, height, native);
    Apply();
}
void Image::SetRGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels) {
    std::vector<int32_t> opaque(pixels.begin(), pixels.end());
    // The input has no alpha, so its top byte is replaced by 255.
    for (int32_t& pixel : opaque) pixel |= int32_t(0xFF000000);
    SetARGBPixels(x, y, width, height, opaque);
}
void Image::SetPixels(int x, int y, int width, int height, std::span<const ColorF> pixels) {
    SetARGBPixels(x, y, width, height, ToArgb(pixels));
}

void Image::Clear(int32_t color) { Clear(0, 0, width_, height_, color); }
void Image::Clear(int x, int y, int width, int height, int32_t color) {
    // Without the limit a negative size would become a huge count. SetNativePixels still rejects
    // such a size with an exception.
    size_t count = size_t(std::max(width, 0)) * size_t(std::max(height, 0));
    SetARGBPixels(x, y, width, height, std::vector<int32_t>(count, color));
}
void Image::EraseColor(int r, int g, int b, int a) { Clear(Graphics::GetColorOfRGB(r, g, b, a)); }

void Image::Resize(int width, int height, Filter filter) {
    Resize(width, height, 0, 0, width_, height_, filter);
}

// The colour of each new pixel is that of the middle of the area that it covers.
void Image::Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight,
                   Filter filter) {
    if (width < 1 || height < 1 || width > kLargestPicture || height > kLargestPicture)
        throw std::invalid_argument(fmt::format("picture of {} x {} pixels", width, height));
    BeginChange();
    // A copy of the old area, because pixels_ is overwritten below. Parts of the area outside the
    // picture are transparent.
    auto from = GetARGBPixels(srcX, srcY, srcWidth, srcHeight);
    if (from.empty()) return;
    // The place on the page has the old size, so it is given up before the size changes.
    Unuse();
    pixels_.resize(size_t(width) * size_t(height));
    float stepX = float(srcWidth) / float(width), stepY = float(srcHeight) / float(height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            // Integer form of (x + 0.5) * srcWidth / width. From 4 to 2 columns it takes the
            // columns 1 and 3, and the result stays below srcWidth.
            int u = (2 * x + 1) * srcWidth / (2 * width);
            int v = (2 * y + 1) * srcHeight / (2 * height);
            int32_t pixel = from[size_t(v) * size_t(srcWidth) + size_t(u)];
            // Other filters mix the four pixels around the same point, even if the new pixel
            // covers a larger area.
            if (filter != Filter::Point)
                pixel = ColorToArgb(Mix(from, srcWidth, srcHeight, (float(x) + 0.5f) * stepX,
                                        (float(y) + 0.5f) * stepY));
            pixels_[size_t(y) * size_t(width) + size_t(x)] = SwapRedAndBlue(uint32_t(pixel));
        }
    // Set before Apply, which uploads width_ x height_ pixels.
    width_ = width;
    height_ = height;
    Apply();
}

std::vector<uint8_t> Image::EncodeToPNG() {
    return EncodePng({width_, height_, GetNativePixels(0, 0, width_, height_)});
}

// --- Drawing modes

void Image::SetFilterMode(Filter filter) {
    filter_ = filter;
    // Batches take smooth from the region, so a region that is already in use has to follow the
    // new mode.
    if (region_) region_->smooth = filter > Filter::Point;
}

// Tries the cheap answers first: the alpha of the whole picture, the stored result, the file data.
// Only then are all pixels examined. The result is kept until Apply resets it to −1.
int Image::GetAlphaType() {
    if (alpha_ == 0) return ALPHATYPE_ALPHATEST;
    if (alpha_ < 255) return ALPHATYPE_TRANSPARENT;
    if (alphaType_ == -1 && !source_.empty()) alphaType_ = morvo::GetAlphaType(source_);
    if (alphaType_ != -1) return alphaType_;
    bool clear = false, translucent = false, opaque = false;
    for (uint32_t pixel : GetNativePixels(0, 0, width_, height_)) {
        // Alpha 0 to 2 counts as clear, 3 to 254 as translucent and 255 as opaque. The conditional
        // selects the flag that is set.
        uint32_t alpha = pixel >> 24;
        (alpha == 255 ? opaque : alpha < 3 ? clear : translucent) = true;
    }
    // Translucent pixels decide before clear ones: clear and opaque pixels alone give ALPHATEST,
    // but one translucent pixel among them gives OPATRANS.
    alphaType_ = translucent ? (opaque ? ALPHATYPE_OPATRANS : ALPHATYPE_TRANSPARENT)
                 : clear     ? ALPHATYPE_ALPHATEST
                             : ALPHATYPE_OPAQUE;
    return alphaType_;
}

// Replaces the alpha of all pixels instead of multiplying it, so differences between them are lost
// and setting 255 later does not bring them back.
void Image::SetAlpha(int alpha) {
    alpha = std::clamp(alpha, 0, 255);
    if (alpha == alpha_) return;
    BeginChange();
    for (uint32_t& pixel : pixels_) pixel = (pixel & 0xFFFFFF) | uint32_t(alpha) << 24;
    Apply();
    alpha_ = alpha;
}

void Image::SetTransparentEnabled(bool enabled) {
    BeginChange();
    bool hadAlpha = HasAlpha();
    if (enabled != hadAlpha) format_ = enabled ? Format::ARGB32 : Format::RGB24;
    // Pixels of the transparent colour lose their alpha but keep their colour bits. With enabled
    // false the pixels are not touched here.
    for (uint32_t& pixel : pixels_)
        if (enabled && int32_t(SwapRedAndBlue(pixel) & 0xFFFFFF) == transparentColor_)
            pixel &= 0xFFFFFF;
    Apply();
}

// --- Drawing into it

std::unique_ptr<Graphics> Image::GetGraphics() {
    if (isTarget_) return nullptr;
    CheckUse();
    if (!region_) return nullptr;
    auto state = std::make_unique<Graphics::State>();
    Renderer& renderer = Renderer::Get();
    state->isGui = false;
    state->image = this;
    // A strong reference, so the picture exists at least as long as the state that draws into it.
    state->picture = shared_from_this();
    // Drawing goes to a separate target of the same size, not to the region on the page.
    state->pictureTarget = renderer.pages.CreateTarget(width_, height_);
    // Remembered and put back after BeginPaint, so that the Graphics that was current before
    // remains current.
    Graphics* outer = Graphics::current_;
    std::unique_ptr<Graphics> g(new Graphics(std::move(state)));
    g->BeginPaint(width_, height_, g->state_->pictureTarget->texture);
    Graphics::current_ = outer;
    float w = float(width_), h = float(height_);
    // The target starts with the present contents of the picture. Replace copies them with their
    // alpha instead of blending them, and SendNow puts them before anything the caller draws.
    g->state_->AddUpright(0, 0, w, h, *region_, {0, 0, w, h}, {{{~0u, 0, Gpu::Blend::Replace}}, 1});
    g->state_->SendNow();
    return g;
}

}  // namespace morvo
