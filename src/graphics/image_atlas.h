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

// A group of pictures that should be on the same texture page. A picture that is on another page
// can still be drawn.
class ImageAtlas {
  public:
    struct Info {
        int totalPixels = 0, usedPixels = 0, fragmentPixels = 0;  // of the page, of the group, gaps
        int totalImages = 0, atlasImages = 0;                     // of the group, on this page
    };

    Ref<Image> GetImage() const;  // the page; null while no picture is in use
    Info GetAtlasInfo() const;
    std::vector<uint8_t> GetPng() const;
    // The lines contain: the number of columns of the page; for each column the first free row
    // below the group; the number of pictures; and for each picture its name, position and size.
    // The position −1 means that it is not on this page.
    std::string GetHint() const;
    // GetHint returns this until the group has pictures.
    void SetHint(std::string hint) { hint_ = std::move(hint); }
    void Compaction();     // places its pictures again, highest first
    void AtlasToImages();  // removes all pictures from the group
    // Sorts by height, then by width, largest first. Pictures without a group come last.
    static void SortForAtlas(std::span<Ref<Image>> images);

  private:
    friend class ImageAtlasManager;

    std::vector<Ref<Image>> Images() const;
    std::optional<TextureRegion> FindPage() const;  // the page with most of its pictures
    static bool LiesOn(const Image& image, const std::optional<TextureRegion>& page);

    std::vector<std::weak_ptr<Image>> images_;
    std::string hint_ = "0\n0";
};

class ImageAtlasManager {
  public:
    static ImageAtlasManager& GetInstance();

    void SetEnable(bool enable) { enable_ = enable; }  // for groups that are created later
    bool IsEnable() const { return enable_; }
    void CreateImageAtlas(int id, int width, int height,
                          Image::Format format = Image::Format::Default,
                          Image::Filter filter = Image::Filter::Default);
    Image::Result ImageToAtlas(int id, const Ref<Image>& image);
    void AtlasToImage(const Image& image);  // removes it from its group
    // Creates a group. Pictures that do not fit go into more groups, up to `max` groups.
    void ImageToAtlas(int id, int size, std::span<const Ref<Image>> images,
                      const std::string* hint) {
        ImageToAtlas(id, 1, size, images, hint);
    }
    void ImageToAtlas(int id, int max, int size, std::span<const Ref<Image>> images,
                      const std::string* hint);
    int GetAtlasCount() const { return atlases_.empty() ? 0 : atlases_.rbegin()->first + 1; }
    ImageAtlas* GetAtlas(int id);  // null: there is none
    void Compaction(int id = -1);  // -1: all
    void Dispose();
    void Dispose(int id);
    void SavePng();  // for developers: writes pages and layouts into "atlas/" of the data folder

  private:
    std::map<int, ImageAtlas> atlases_;
    bool enable_ = true;
};

}  // namespace morvo
