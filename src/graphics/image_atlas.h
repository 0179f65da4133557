#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>

#include "graphics/image.h"

namespace morvo {

// A group of pictures that the content wants together. All pictures share the same few textures
// anyway, so a group only keeps its number and layout text.
class ImageAtlas {
  public:
    const std::string& GetHint() const { return hint_; }
    void SetHint(std::string hint) { hint_ = std::move(hint); }

  private:
    std::string hint_ = "0\n0";
};

class ImageAtlasManager {
  public:
    static ImageAtlasManager& GetInstance();

    void SetEnable(bool enable) { enable_ = enable; }
    void CreateImageAtlas(int id, int width, int height,
                          Image::Format format = Image::Format::Default,
                          Image::Filter filter = Image::Filter::Default);
    void ImageToAtlas(int id, int size, std::span<const Ref<Image>> images,
                      const std::string* hint);
    int GetAtlasCount() const { return atlases_.empty() ? 0 : atlases_.rbegin()->first + 1; }
    ImageAtlas* GetAtlas(int id);  // null: no such group
    void Dispose() { atlases_.clear(); }

  private:
    std::map<int, ImageAtlas> atlases_;
    bool enable_ = true;
};

}  // namespace morvo
