#include "graphics/image.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "graphics/image_pieces.h"
#include "graphics/image_tasks.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

std::vector<Image*> loaded;  // all that hold a place among the textures
int generalFrames = 0, maxCount = 0, maxPixels = 0;

// A box with a cross, as large as the picture says it is
Pixels MarkedBox(std::span<const uint8_t> encoded) {
    AreaSize size;
    try {
        size = GetAreaSize(encoded);
    } catch (const std::exception&) {
    }
    if (size.width < 1 || size.height < 1 || size.width > 256 || size.height > 256) size = {24, 24};
    Pixels box{size.width, size.height, {}};
    for (int y = 0; y < size.height; y++)
        for (int x = 0; x < size.width; x++) {
            bool edge = x == 0 || y == 0 || x == size.width - 1 || y == size.height - 1;
            int across = x * size.height / size.width;
            bool cross = across == y || across == size.height - 1 - y;
            box.data.push_back(SwapRedAndBlue(edge || cross ? 0xFF8F2F55 : 0xFFF3EDDA));
        }
    return box;
}

}  // namespace

Image::Image() = default;
Image::~Image() { std::erase(loaded, this); }

Ref<Image> Image::Create(std::vector<uint8_t> encoded, Format format, Filter filter) {
    auto image = std::make_shared<Image>();
    image->format_ = format;
    image->filter_ = filter;
    image->source_ = std::move(encoded);
    try {
        AreaSize size = GetAreaSize(image->source_);
        image->width_ = size.width;
        image->height_ = size.height;
    } catch (const std::exception&) {  // told when it is drawn
    }
    return image;
}

Ref<Image> Image::Load(std::span<const uint8_t> encoded, Format format, Filter filter) {
    Pixels pixels = DecodePicture(encoded);
    auto image = CreateImage(pixels.width, pixels.height, format, filter);
    image->pixels_ = std::move(pixels.data);
    image->FillAlpha();
    return image;
}

Ref<Image> Image::FromTexture(const TextureRegion& region) {
    auto image = std::make_shared<Image>();
    image->width_ = region.width, image->height_ = region.height;
    image->region_ = std::make_shared<TextureRegion>(region);
    image->isTarget_ = true;
    return image;
}

Ref<Image> Image::CreateImage(int width, int height, Format format, Filter filter) {
    if (width < 1 || height < 1 || width > kLargestPicture || height > kLargestPicture)
        throw std::invalid_argument(fmt::format("picture of {} x {} pixels", width, height));
    auto image = std::make_shared<Image>();
    image->format_ = format;
    image->filter_ = filter;
    image->width_ = width;
    image->height_ = height;
    image->pixels_.resize(size_t(width) * size_t(height));
    image->FillAlpha();
    image->exempt_ = true;
    return image;
}

void Image::LoadOptimize(std::span<const uint8_t> data, const List<Ref<Image>>& pictures) {
    pieces_ = std::make_unique<ImagePieces>(data, pictures);
}

ImageTasks& Image::Tasks() {
    if (!tasks_) tasks_ = std::make_unique<ImageTasks>();
    return *tasks_;
}

// --- In and out of the textures

void Image::LoadPixels() {
    if (!pixels_.empty() || source_.empty()) return;
    Pixels pixels;
    try {
        pixels = DecodePicture(source_);
    } catch (const std::exception& error) {
        ReportOnce(fmt::format("{}: {}", name_, error.what()));
        pixels = MarkedBox(source_);
    }
    width_ = pixels.width;
    height_ = pixels.height;
    pixels_ = std::move(pixels.data);
    FillAlpha();
}

void Image::FillAlpha() {
    if (HasAlpha()) return;
    for (uint32_t& pixel : pixels_) pixel |= 0xFF000000;
}

void Image::Use() {
    if (region_ || disposed_) return;
    LoadPixels();
    if (pixels_.empty()) return;
    region_ = Renderer::Get().pages.Place(width_, height_, pixels_.data());
    if (placeholder_) Renderer::Get().fault = "nobody drew picture " + name_;
    lastUse_ = Renderer::Get().frame;
    if (!source_.empty()) std::vector<uint32_t>().swap(pixels_);
    loaded.push_back(this);
    ApplyLimits(this);
}

void Image::Unuse() {
    if (isTarget_) return;
    region_.reset();
    gray_.reset();
    std::erase(loaded, this);
}

void Image::Dispose() {
    isTarget_ = false;
    Unuse();
    disposed_ = true;
    width_ = height_ = 0;
    source_.clear();
    pixels_.clear();
    pieces_.reset();
    tasks_.reset();
}

void Image::SetExpiration(bool yes, int validateFrames) {
    exempt_ = !yes;
    validateFrames_ = validateFrames;
}

// Textures come in blocks of 64 MB: dropping pictures that nobody set a time for saves nothing
// while all fit into two, and closing a menu would wait for the whole town to be decoded again.
void Image::UnuseExpirationImages() {
    bool isRoomy = Renderer::Get().pages.GetPageCount() <= 2 * TexturePages::kPagesInTexture;
    int now = Renderer::Get().frame, usual = isRoomy ? 0 : generalFrames;
    for (size_t i = loaded.size(); i-- > 0;) {
        Image& image = *loaded[i];
        int frames = image.validateFrames_ == -1 ? usual : image.validateFrames_;
        if (frames > 0 && !image.exempt_ && now - image.lastUse_ > frames) image.Unuse();
    }
}
void Image::SetSourceImageValidateFrames(int frames) { generalFrames = frames; }
void Image::SetSourceImageMaxCount(int count) { maxCount = count; }
void Image::SetSourceImageMaxPixels(int pixels) { maxPixels = pixels; }

// Drops what was not drawn for longest until the limits hold; the newest stays.
void Image::ApplyLimits(const Image* newest) {
    if (maxCount < 1 && maxPixels < 1) return;
    auto area = [](const Image& image) { return int64_t(image.width_) * image.height_; };
    auto isOver = [&] {
        int64_t pixels = 0;
        for (const Image* image : loaded) pixels += area(*image);
        return (maxCount > 0 && int(loaded.size()) > maxCount) ||
               (maxPixels > 0 && pixels > maxPixels);
    };
    int now = Renderer::Get().frame;
    while (loaded.size() > 1 && isOver()) {
        Image* oldest = nullptr;
        int64_t best = INT64_MIN;
        for (Image* image : loaded) {
            int64_t score = int64_t(now - image->lastUse_) * 1000 - area(*image) / 100;
            if (image != newest && score > best) best = score, oldest = image;
        }
        oldest->Unuse();
    }
}

// --- Pixels

void Image::BeginChange() {
    if (isTarget_) throw std::logic_error("only drawing changes the picture of an offscreen");
    LoadPixels();
}

void Image::Touched() {
    FillAlpha();
    source_.clear();
    gray_.reset();
    if (region_) Renderer::Get().pages.Update(*region_, 0, 0, width_, height_, pixels_.data());
}

std::vector<int32_t> Image::GetARGBPixels(int x, int y, int width, int height) {
    std::vector<int32_t> result(size_t(std::max(width, 0)) * size_t(std::max(height, 0)));
    if (isTarget_ && region_) {
        pixels_.resize(size_t(width_) * size_t(height_));
        Renderer::Get().gpu.ReadPixels(region_->texture, 0, 0, width_, height_, pixels_.data());
        for (uint32_t& p : pixels_)  // divided by alpha again
            if (uint32_t a = p >> 24) {
                auto channel = [&](int shift) {
                    return std::min(255u, ((p >> shift & 255) * 255 + a / 2) / a) << shift;
                };
                p = a << 24 | channel(16) | channel(8) | channel(0);
            }
    } else {
        LoadPixels();
    }
    for (int row = std::max(0, -y); row < height && y + row < height_; row++)
        for (int column = std::max(0, -x); column < width && x + column < width_; column++)
            result[size_t(row) * size_t(width) + size_t(column)] = int32_t(
                SwapRedAndBlue(pixels_[size_t(y + row) * size_t(width_) + size_t(x + column)]));
    if (isTarget_) pixels_.clear();
    return result;
}

int32_t Image::GetARGBPixel(int x, int y) { return GetARGBPixels(x, y, 1, 1)[0]; }

void Image::SetARGBPixels(int x, int y, int width, int height, std::span<const int32_t> pixels) {
    if (pixels.size() < size_t(width) * size_t(height))
        throw std::invalid_argument(
            fmt::format("{} pixels for {} x {}", pixels.size(), width, height));
    BeginChange();
    for (int row = std::max(0, -y); row < height && y + row < height_; row++)
        for (int column = std::max(0, -x); column < width && x + column < width_; column++)
            pixels_[size_t(y + row) * size_t(width_) + size_t(x + column)] =
                SwapRedAndBlue(uint32_t(pixels[size_t(row) * size_t(width) + size_t(column)]));
    Touched();
}

void Image::Clear(int32_t color) {
    BeginChange();
    std::fill(pixels_.begin(), pixels_.end(), SwapRedAndBlue(uint32_t(color)));
    Touched();
}

void Image::Resize(int width, int height) { Resize(width, height, 0, 0, width_, height_); }

// Each new pixel takes the one in the middle of what it covers: pictures stay made of squares.
void Image::Resize(int width, int height, int srcX, int srcY, int srcWidth, int srcHeight) {
    if (width < 1 || height < 1 || width > kLargestPicture || height > kLargestPicture)
        throw std::invalid_argument(fmt::format("picture of {} x {} pixels", width, height));
    BeginChange();
    auto from = GetARGBPixels(srcX, srcY, srcWidth, srcHeight);
    if (from.empty()) return;
    Unuse();
    source_.clear();
    pixels_.resize(size_t(width) * size_t(height));
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            int u = (2 * x + 1) * srcWidth / (2 * width),
                v = (2 * y + 1) * srcHeight / (2 * height);
            pixels_[size_t(y) * size_t(width) + size_t(x)] =
                SwapRedAndBlue(uint32_t(from[size_t(v) * size_t(srcWidth) + size_t(u)]));
        }
    width_ = width;
    height_ = height;
}

std::vector<uint8_t> Image::EncodeToPNG() {
    Pixels png{width_, height_, {}};
    for (int32_t pixel : GetARGBPixels(0, 0, width_, height_))
        png.data.push_back(SwapRedAndBlue(uint32_t(pixel)));
    return EncodePng(png);
}

Image& Image::Grayscale() {
    if (gray_) return *gray_;
    auto pixels = GetARGBPixels(0, 0, width_, height_);
    for (int32_t& p : pixels) {
        int gray = ((p >> 16 & 255) + (p >> 8 & 255) + (p & 255)) / 3;
        p = int32_t(uint32_t(p) & 0xFF000000) | gray << 16 | gray << 8 | gray;
    }
    if (width_ < 1) return *this;
    gray_ = CreateImage(width_, height_, Format::ARGB32, filter_);
    gray_->SetStandardResolution(standardWidth_, standardHeight_);
    gray_->SetARGBPixels(0, 0, width_, height_, pixels);
    gray_->Use();
    return *gray_;
}

}  // namespace morvo
