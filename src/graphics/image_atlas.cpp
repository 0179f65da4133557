/*
 * Keeps groups of pictures that should share a texture page, and finds out afterwards whether they
 * do. A group holds weak pointers and stores no page: FindPage counts the pictures on each page
 * whenever the answer is needed. The manager maps ids to groups, and Image::ImageAtlasId is the
 * other half of that membership, so both have to change together. SetImageAtlasId does this for
 * one picture: it leaves the old group, stores the id and joins the new group, which answers Over
 * if the picture lies on another page than the group.
 */
#include "graphics/image_atlas.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "graphics/renderer.h"
#include "io/storage.h"

namespace morvo {

// --- One group

std::vector<Ref<Image>> ImageAtlas::Images() const {
    // Takes strong references, so the pictures stay alive while the caller works with the list.
    // Expired and disposed ones are left out, so the list can be shorter than images_.
    std::vector<Ref<Image>> images;
    for (const auto& weak : images_)
        if (auto image = weak.lock(); image && !image->IsDisposed()) images.push_back(image);
    return images;
}

// False if there is no page or the picture has no region, so callers can pass on the result of
// FindPage unchecked.
bool ImageAtlas::LiesOn(const Image& image, const std::optional<TextureRegion>& page) {
    const TextureRegion* region = image.region_.get();
    return page && region && region->texture == page->texture && region->layer == page->layer;
}

// The comparison is strict from zero on: a page without pictures of the group is not chosen, and
// of two equal pages the one with the lower index wins.
std::optional<TextureRegion> ImageAtlas::FindPage() const {
    auto images = Images();
    const TexturePages& pages = Renderer::Get().pages;
    std::optional<TextureRegion> best;
    int64_t most = 0;
    for (int i = 0; i < pages.GetPageCount(); i++) {
        TextureRegion page = pages.GetPage(i);
        auto count = std::ranges::count_if(images, [&](auto& m) { return LiesOn(*m, page); });
        if (count > most) most = count, best = page;
    }
    return best;
}

Ref<Image> ImageAtlas::GetImage() const {
    auto page = FindPage();
    return page ? Image::FromTexture(*page) : nullptr;
}

ImageAtlas::Info ImageAtlas::GetAtlasInfo() const {
    Info info;
    auto page = FindPage();
    for (const auto& image : Images()) {
        info.totalImages++;
        if (!LiesOn(*image, page)) continue;
        info.atlasImages++;
        info.usedPixels += image->GetWidth() * image->GetHeight();
    }
    // Without a page LiesOn was false for all pictures, so the result contains just totalImages.
    if (!page) return info;
    info.totalPixels = page->width * page->height;
    info.fragmentPixels = Renderer::Get().pages.GetGapPixels(*page);
    return info;
}

std::vector<uint8_t> ImageAtlas::GetPng() const {
    auto page = GetImage();
    if (!page) return {};
    auto copy = Image::CreateImage(page->GetWidth(), page->GetHeight(), Image::Format::ARGB32);
    // The temporary Graphics is destroyed at the end of this statement, before the copy is
    // encoded.
    copy->GetGraphics()->DrawImage(page, 0, 0);
    return copy->EncodeToPNG();
}

std::string ImageAtlas::GetHint() const {
    auto images = Images();
    if (images.empty()) return hint_;
    auto page = FindPage();
    // One entry for each pixel column of the page. A picture of 2 x 3 pixels at (1, 0) on a page
    // of width 4 gives 0, 4, 4, 0: its height plus one row of distance.
    std::vector<int> heights(page ? size_t(page->width) : 0);
    std::string lines;
    int count = 0;
    for (const auto& image : images) {
        int w = image->GetWidth(), h = image->GetHeight(), x = -1, y = -1;
        if (LiesOn(*image, page)) {
            x = image->region_->x, y = image->region_->y;
            for (int column = x; column < x + w; column++)
                heights[size_t(column)] = std::max(heights[size_t(column)], y + h + 1);
        }
        // A picture without a name still raises the columns above, but it gets no line. That is
        // why count is kept separately instead of using images.size().
        if (image->GetName().empty()) continue;
        lines += fmt::format("\n{},{},{},{},{}", image->GetName(), x, y, w, h);
        count++;
    }
    std::string hint = fmt::format("{}", heights.size());
    for (size_t x = 0; x < heights.size(); x++) hint += fmt::format("\n{},{}", x, heights[x]);
    return hint + fmt::format("\n{}", count) + lines;
}

// The order matters: all pictures give up their places before Recycle, and they are used again in
// sorted order, highest first. The strong references in the list keep them alive in between.
void ImageAtlas::Compaction() {
    auto images = Images();
    SortForAtlas(images);
    // Pictures without a region have no place to give up, and those of an offscreen are left where
    // they are.
    std::erase_if(images, [](const auto& image) { return !image->region_ || image->isTarget_; });
    for (const auto& image : images) image->Unuse();
    Renderer::Get().pages.Recycle();
    for (const auto& image : images) image->Use();
}

void ImageAtlas::AtlasToImages() {
    for (const auto& image : Images()) image->ImageAtlasId = -1;
    images_.clear();
}

// One pixel of height weighs as much as 100 of width: 300 x 10 gives 1300 and comes before 50 x 12
// with 1250. Null and pictures without a group get 0, and the stable sort keeps the order of equal
// ones.
void ImageAtlas::SortForAtlas(std::span<Ref<Image>> images) {
    std::ranges::stable_sort(images, std::greater(), [](const Ref<Image>& image) {
        return image && image->ImageAtlasId != -1 ? image->GetWidth() + 100 * image->GetHeight()
                                                  : 0;
    });
}

// --- All of them

ImageAtlasManager& ImageAtlasManager::GetInstance() {
    static ImageAtlasManager manager;
    return manager;
}

// The size, format and filter have no effect, because the pages belong to the renderer. An
// existing group is emptied first, so that its pictures do not keep the id, and then replaced,
// which also resets its hint.
void ImageAtlasManager::CreateImageAtlas(int id, int, int, Image::Format, Image::Filter) {
    if (!enable_) return;
    atlases_[id].AtlasToImages();
    atlases_[id] = {};
}

void ImageAtlasManager::Dispose() {
    for (auto& [id, atlas] : atlases_) atlas.AtlasToImages();
    atlases_.clear();
}
void ImageAtlasManager::Dispose(int id) {
    if (ImageAtlas* atlas = GetAtlas(id)) atlas->AtlasToImages();
    atlases_.erase(id);
}

ImageAtlas* ImageAtlasManager::GetAtlas(int id) {
    auto found = atlases_.find(id);
    return found == atlases_.end() ? nullptr : &found->second;
}

// The picture joins the group even if the result is Over. It is counted itself: if a group has one
// picture on page 1 and gets one on page 0, the tie goes to page 0 and the new picture succeeds.
// Failure leaves the groups as they were.
Image::Result ImageAtlasManager::ImageToAtlas(int id, const Ref<Image>& image) {
    if (!enable_ || !image->GetRegion()) return Image::Result::Failure;
    ImageAtlas& atlas = atlases_[id];
    // Removes the picture if it is already there, so that it is not counted twice, and expired
    // entries as well.
    std::erase_if(atlas.images_, [&](const auto& other) {
        auto held = other.lock();
        return !held || held == image;
    });
    atlas.images_.push_back(image);
    return ImageAtlas::LiesOn(*image, atlas.FindPage()) ? Image::Result::Success
                                                        : Image::Result::Over;
}

// Looks for the group by the picture's current id and leaves that id unchanged, so a caller has to
// set the new id after this call.
void ImageAtlasManager::AtlasToImage(const Image& image) {
    if (ImageAtlas* atlas = GetAtlas(image.ImageAtlasId))
        std::erase_if(atlas->images_, [&](auto& other) { return other.lock().get() == &image; });
}

Image::Result Image::SetImageAtlasId(int id) {
    ImageAtlasManager& manager = ImageAtlasManager::GetInstance();
    if (!manager.IsEnable()) return Result::Failure;
    manager.AtlasToImage(*this);
    ImageAtlasId = id;
    return id == -1 ? Result::Success : manager.ImageToAtlas(id, shared_from_this());
}

void ImageAtlasManager::ImageToAtlas(int id, int max, int size, std::span<const Ref<Image>> images,
                                     const std::string* hint) {
    if (!GetAtlas(id)) CreateImageAtlas(id, size, size);
    if (ImageAtlas* atlas = GetAtlas(id); atlas && hint) atlas->SetHint(*hint);
    // A copy, because the list is sorted and shrinks while the pictures find their groups.
    std::vector<Ref<Image>> left(images.begin(), images.end());
    std::erase(left, nullptr);
    for (const auto& image : left) {
        AtlasToImage(*image);
        // The id has to be set before sorting, since SortForAtlas gives pictures with the id −1 no
        // size.
        image->ImageAtlasId = id;
    }
    ImageAtlas::SortForAtlas(left);
    // With id 5 and max 3 this tries the groups 5, 6 and 7. Only pictures with the result Over go
    // on to the next group; those still left at the end stay in the last one.
    for (int end = id + std::max(max, 1); id < end && !left.empty(); id++)
        std::erase_if(left, [&](const Ref<Image>& image) {
            return image->SetImageAtlasId(id) != Image::Result::Over;
        });
}

void ImageAtlasManager::Compaction(int id) {
    for (auto& [other, atlas] : atlases_)
        if (enable_ && (id == -1 || id == other)) atlas.Compaction();
}

void ImageAtlasManager::SavePng() {
    constexpr int kFolder = Storage::MEDIA_DATAFOLDER;
    // Removes the files of earlier calls, which could belong to groups that no longer exist.
    Storage::Delete(kFolder, "atlas/");
    auto write = [](const std::string& name, const std::string& text) {
        Storage::Write(kFolder, name, std::vector<uint8_t>(text.begin(), text.end()));
    };
    for (const auto& [id, atlas] : atlases_) {
        if (atlas.Images().empty()) continue;
        std::string name = fmt::format("atlas/ImageAtlas{}", id), over;
        Storage::Write(kFolder, name + ".png", atlas.GetPng());
        write(name + ".txt", atlas.GetHint());
        auto page = atlas.FindPage();
        for (const auto& image : atlas.Images())
            if (!ImageAtlas::LiesOn(*image, page))
                over += (over.empty() ? "" : "\n") + image->GetName();
        if (!over.empty()) write(name + "_over.txt", over);
    }
}

}  // namespace morvo
