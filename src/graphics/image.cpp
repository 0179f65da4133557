/*
 * Keeps pictures as encoded data or raw pixels and places them in the renderer's textures when
 * they are needed. GetRegion leads through Use and LoadPixels to the texture pages and stamps the
 * frame of the last use; expiry and the limits on count and pixels read that stamp to choose what
 * to unload. Unuse gives up only the place in the textures, so a later GetRegion can place the
 * picture again, while Dispose is final. The lists of existing, loaded and waiting pictures are
 * shared by all instances.
 */
#include "graphics/image.h"

#include <algorithm>
#include <deque>
#include <stdexcept>

#include "base/config.h"
#include "base/log.h"
#include "graphics/image_pieces.h"
#include "graphics/image_tasks.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

std::vector<Image*> loaded;  // all pictures with a place in the textures
int generalFrames = 0, maxCount = 0, maxPixels = 0;

std::vector<Image*>& Everyone() {
    static auto* all = new std::vector<Image*>;  // exists until the program ends
    return *all;
}

// Pictures that still have to be created
struct Waiting {
    std::weak_ptr<Image> image;
    std::function<Ref<Image>()> create;
};
std::deque<Waiting> waiting;
// The time is checked only between two pictures, so a single slow one can exceed it.
constexpr int kCreatingMs = 10;  // per frame

// A box with a cross, in the size that the picture's header contains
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
            // Maps the column to a row on the diagonal, so that the cross also fits boxes that are
            // not square: with 48 x 24, x = 10 gives row 5.
            int across = x * size.height / size.width;
            bool cross = across == y || across == size.height - 1 - y;
            box.data.push_back(SwapRedAndBlue(edge || cross ? 0xFF8F2F55 : 0xFFF3EDDA));
        }
    return box;
}

}  // namespace

Image::Image() : place_(Everyone().size()) { Everyone().push_back(this); }
Image::~Image() {
    std::erase(loaded, this);
    Forget();
}
std::span<Image* const> Image::All() { return Everyone(); }
// Moves the last picture into the gap, which avoids shifting the rest but changes the order of
// All(). The check on place_ makes a second call harmless, as when the destructor runs after
// Dispose.
void Image::Forget() {
    auto& all = Everyone();
    if (place_ >= all.size() || all[place_] != this) return;
    all[place_] = all.back();
    all[place_]->place_ = place_;
    all.pop_back();
}

Ref<Image> Image::Create(std::vector<uint8_t> encoded, Format format, Filter filter) {
    auto image = std::make_shared<Image>();
    image->format_ = format;
    image->filter_ = filter;
    image->source_ = std::move(encoded);
    try {
        AreaSize size = GetAreaSize(image->source_);
        image->width_ = size.width;
        image->height_ = size.height;
    } catch (const std::exception&) {  // it is logged when it is drawn
    }
    return image;
}

Ref<Image> Image::Load(std::span<const uint8_t> encoded, Format format, Filter filter) {
    Pixels pixels = DecodePicture(encoded);
    // CreateImage would turn Default into RGB24, and FillAlpha would then make all pixels opaque.
    if (format == Format::Default) format = Format::ARGB32;
    auto image = CreateImage(pixels.width, pixels.height, format, filter);
    image->pixels_ = std::move(pixels.data);
    image->FillAlpha();
    return image;
}

Ref<Image> Image::FromTexture(const TextureRegion& region) {
    auto image = std::make_shared<Image>();
    image->width_ = region.width, image->height_ = region.height;
    image->region_ = std::make_shared<TextureRegion>(region);
    // There are no pixels or source to rebuild the region from, so this flag keeps Unuse from
    // dropping it.
    image->isTarget_ = true;
    return image;
}

Ref<Image> Image::CreateImage(int width, int height, Format format, Filter filter) {
    if (width < 1 || height < 1 || width > kLargestPicture || height > kLargestPicture)
        throw std::invalid_argument(fmt::format("picture of {} x {} pixels", width, height));
    auto image = std::make_shared<Image>();
    image->format_ = format == Format::Default ? Format::RGB24 : format;
    image->filter_ = filter;
    image->width_ = width;
    image->height_ = height;
    image->pixels_.resize(size_t(width) * size_t(height));
    image->FillAlpha();
    // Without a source, expiry would dispose of the picture and lose its pixels.
    // SetExpiration(true) allows that for temporary ones.
    image->exempt_ = true;
    return image;
}

Ref<Image> Image::CreateAsyncImage(std::function<Ref<Image>()> create) {
    auto image = std::make_shared<Image>();
    // The queue holds only a weak pointer, so a picture that nobody keeps is skipped and its
    // function is not called.
    waiting.push_back({image, std::move(create)});
    return image;
}

void Image::CreateWaitingImages() {
    int64_t end = Renderer::Now() + kCreatingMs;
    while (!waiting.empty() && Renderer::Now() < end) {
        // Taken out of the queue before the function runs, so one that throws is not tried again,
        // and one that queues further pictures does not disturb this entry.
        Waiting next = std::move(waiting.front());
        waiting.pop_front();
        auto image = next.image.lock();
        if (!image || image->disposed_) continue;
        try {
            if (auto made = next.create()) image->Copy(*made);
        } catch (const std::exception& error) {
            ReportOnce(fmt::format("CreateAsyncImage: {}", error.what()));
        }
    }
}

// Everything except its place in the textures
void Image::Copy(Image& from) {
    // Gives up the old region first; otherwise Use would return early and the old contents would
    // still be drawn.
    Unuse();
    name_ = from.name_;
    width_ = from.width_, height_ = from.height_;
    standardWidth_ = from.standardWidth_, standardHeight_ = from.standardHeight_;
    format_ = from.format_, filter_ = from.filter_;
    source_ = from.source_, load_ = from.load_;
    // A target has its contents only in the texture, so they have to be read back.
    pixels_ = from.isTarget_ ? from.GetNativePixels(0, 0, width_, height_) : from.pixels_;
    if (from.pieces_) pieces_ = std::make_unique<ImagePieces>(*from.pieces_);
    alpha_ = from.alpha_, alphaType_ = from.alphaType_, transparentColor_ = from.transparentColor_;
    validateFrames_ = from.validateFrames_, exempt_ = from.exempt_;
    repeats_ = from.repeats_, placeholder_ = from.placeholder_;
    ImageAtlasId = from.ImageAtlasId, RenderQueue = from.RenderQueue;
}

void Image::SetSource(std::function<std::vector<uint8_t>()> load) {
    // LoadPixels calls load_ only while source_ is empty.
    source_.clear();
    load_ = std::move(load);
}

void Image::LoadOptimize(std::span<const uint8_t> data, const List<Ref<Image>>& pictures) {
    pieces_ = std::make_unique<ImagePieces>(data, pictures);
}

void Image::AddTouchTask(std::function<void(float right, float down)> regist) {
    Tasks().AddTouch(std::move(regist));
}

ImageTasks& Image::Tasks() {
    if (!tasks_) tasks_ = std::make_unique<ImageTasks>();
    return *tasks_;
}

// --- In and out of the textures

void Image::LoadPixels() {
    if (!pixels_.empty() || !HasSource()) return;
    std::vector<uint8_t> loaded;
    std::span<const uint8_t> encoded = source_;
    Pixels pixels;
    try {
        // `loaded` owns the bytes that `encoded` points to, so it must outlive the try block for
        // MarkedBox. If load_ throws, `encoded` stays empty.
        if (source_.empty()) encoded = loaded = load_();
        pixels = DecodePicture(encoded);
    } catch (const std::exception& error) {
        ReportOnce(fmt::format("{}: {}", name_, error.what()));
        pixels = MarkedBox(encoded);
    }
    width_ = pixels.width;
    height_ = pixels.height;
    pixels_ = std::move(pixels.data);
    FillAlpha();
}

void Image::FillAlpha() {
    // Format::Default counts as having alpha, so this changes only RGB24 and RGB565.
    if (HasAlpha()) return;
    for (uint32_t& pixel : pixels_) pixel |= 0xFF000000;
}

void Image::Use() {
    if (region_ || disposed_) return;
    LoadPixels();
    // An async picture that is not created yet ends here, and GetRegion returns null.
    if (pixels_.empty()) return;
    region_ = Renderer::Get().pages.Place(width_, height_, pixels_.data());
    // Default is -1 and Point is 0, so only Bilinear and Trilinear are smooth.
    region_->smooth = filter_ > Filter::Point;
    if (placeholder_) Renderer::Get().fault = "a picture that was not drawn yet: " + name_;
    lastUse_ = Renderer::Get().frame;
    // The swap also frees the memory, which clear() would not do. Pictures without a source keep
    // their pixels, since nothing else could restore them.
    if (HasSource()) std::vector<uint32_t>().swap(pixels_);
    loaded.push_back(this);
    if (Config::COUNT_ENABLE) Config::createImageArea_ += width_ * height_;
    ApplyLimits(this);
}

const TextureRegion* Image::GetRegion() {
    CheckUse();
    lastUse_ = Renderer::Get().frame;
    return region_.get();
}

void Image::Unuse() {
    if (isTarget_) return;
    region_.reset();
    gray_.reset();
    std::erase(loaded, this);
}

void Image::Dispose() {
    // Must come before Unuse, which returns at once for targets and would leave the region in
    // place.
    isTarget_ = false;
    Unuse();
    disposed_ = true;
    width_ = height_ = 0;
    source_.clear();
    load_ = nullptr;
    pixels_.clear();
    pieces_.reset();
    tasks_.reset();
    Forget();
}

void Image::SetExpiration(bool yes, int validateFrames) {
    exempt_ = !yes;
    validateFrames_ = validateFrames;
}

void Image::UnuseExpirationImages() {
    int now = Renderer::Get().frame;
    for (size_t i = loaded.size(); i-- > 0;) {
        Image& image = *loaded[i];
        int frames = image.validateFrames_ == -1 ? generalFrames : image.validateFrames_;
        // Fewer than 1 frame turns expiry off. With 30 frames and a last use in frame 100, the
        // picture stays in frame 130 and goes in frame 131.
        if (frames < 1 || image.exempt_ || now - image.lastUse_ <= frames) continue;
        if (image.HasSource())
            image.Unuse();
        else
            image.Dispose();  // it was marked as temporary
    }
}
void Image::SetSourceImageValidateFrames(int frames) { generalFrames = frames; }
void Image::SetSourceImageMaxCount(int count) { maxCount = count; }
void Image::SetSourceImageMaxPixels(int pixels) { maxPixels = pixels; }

// Unloads the pictures that were not drawn for the longest time, until the limits are met. `newest`
// stays.
void Image::ApplyLimits(const Image* newest) {
    // A limit below 1 is switched off; with both off there is nothing to do.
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
            // One frame without use weighs as much as 100000 pixels, and size counts against
            // unloading. A picture of 1000 x 1000 unused for 12 frames scores 2000, one of 10 x 10
            // unused for 3 frames scores 2999 and goes first.
            int64_t score = int64_t(now - image->lastUse_) * 1000 - area(*image) / 100;
            if (image != newest && score > best) best = score, oldest = image;
        }
        // The loop needs at least two entries, so one of them differs from `newest` and `oldest`
        // is set here.
        if (Config::USE_UNUSE_CHECK && oldest->lastUse_ + 1 >= now)
            Log::Info("[" + oldest->name_ + "] use-unuse");  // it will be loaded again soon
        oldest->Unuse();
    }
}

// The grey copy is made once and kept until Unuse drops it together with the region.
Image& Image::Grayscale() {
    if (gray_) return *gray_;
    auto pixels = GetARGBPixels(0, 0, width_, height_);
    for (int32_t& p : pixels) {
        // A plain average of the three channels: 0xFF8F2F55 gives (143 + 47 + 85) / 3 = 91, so the
        // pixel becomes 0xFF5B5B5B with its alpha unchanged.
        int gray = ((p >> 16 & 255) + (p >> 8 & 255) + (p & 255)) / 3;
        p = int32_t(uint32_t(p) & 0xFF000000) | gray << 16 | gray << 8 | gray;
    }
    // CreateImage throws for sizes below 1, so an empty picture stands for its own grey copy.
    if (width_ < 1) return *this;
    gray_ = CreateImage(width_, height_, Format::ARGB32, filter_);
    // Without this, a picture with a standard resolution would change its drawn size when it turns
    // grey.
    gray_->SetStandardResolution(standardWidth_, standardHeight_);
    gray_->SetARGBPixels(0, 0, width_, height_, pixels);
    gray_->Use();
    return *gray_;
}

}  // namespace morvo
