#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "graphics/image.h"
#include "graphics/texture_pages.h"

namespace morvo {

// A group of pictures that should lie together on one of the texture pages. One that had to go to
// another page is drawn all the same.
class ImageAtlas {
  public:
    struct Info {
        int totalPixels = 0, usedPixels = 0, fragmentPixels = 0;  // of the page, of the group, gaps
        int totalImages = 0, atlasImages = 0;                     // of the group, on this page
    };

    Ref<Image> GetImage() const;  // the page; null while no picture is in use
    Info GetAtlasInfo() const;
    std::vector<uint8_t> GetPng() const;
    // Lines: the number of columns of the page, the first free row below the group in each, the
    // number of pictures, their name, place and size. A place of -1 is none on this page.
    std::string GetHint() const;
    // Returned by GetHint until the group has pictures.
    void SetHint(std::string hint) { hint_ = std::move(hint); }
    void Compaction();     // places its pictures anew, the highest first
    void AtlasToImages();  // removes all pictures from the group
    // The highest first, then the widest; those without a group come last.
    static void SortForAtlas(std::span<Ref<Image>> images);

  private:
    friend class ImageAtlasManager;

    std::vector<Ref<Image>> Images() const;
    std::optional<TextureRegion> FindPage() const;  // on which most of its pictures lie
    static bool LiesOn(const Image& image, const std::optional<TextureRegion>& page);

    std::vector<std::weak_ptr<Image>> images_;
    std::string hint_ = "0\n0";
};

class ImageAtlasManager {
  public:
    static ImageAtlasManager& GetInstance();

    void SetEnable(bool enable) { enable_ = enable; }  // of groups made from now on
    bool IsEnable() const { return enable_; }
    void CreateImageAtlas(int id, int width, int height,
                          Image::Format format = Image::Format::Default,
                          Image::Filter filter = Image::Filter::Default);
    Image::Result ImageToAtlas(int id, const Ref<Image>& image);
    void AtlasToImage(const Image& image);  // removes it from its group
    // Makes a group; pictures that have no room there go to further groups, `max` in all.
    void ImageToAtlas(int id, int size, std::span<const Ref<Image>> images,
                      const std::string* hint) {
        ImageToAtlas(id, 1, size, images, hint);
    }
    void ImageToAtlas(int id, int max, int size, std::span<const Ref<Image>> images,
                      const std::string* hint);
    int GetAtlasCount() const { return atlases_.empty() ? 0 : atlases_.rbegin()->first + 1; }
    ImageAtlas* GetAtlas(int id);  // null: no such group
    void Compaction(int id = -1);  // -1: all
    void Dispose();
    void Dispose(int id);
    void SavePng();  // for developers: pages and layouts, into "atlas/" of the data folder

  private:
    std::map<int, ImageAtlas> atlases_;
    bool enable_ = true;
};

}  // namespace morvo
