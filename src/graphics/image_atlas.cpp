#include "graphics/image_atlas.h"

namespace morvo {

ImageAtlasManager& ImageAtlasManager::GetInstance() {
    static ImageAtlasManager manager;
    return manager;
}

void ImageAtlasManager::CreateImageAtlas(int id, int, int, Image::Format, Image::Filter) {
    if (enable_) atlases_[id];
}

void ImageAtlasManager::ImageToAtlas(int id, int size, std::span<const Ref<Image>>,
                                     const std::string* hint) {
    CreateImageAtlas(id, size, size);
    if (ImageAtlas* atlas = GetAtlas(id); atlas && hint) atlas->SetHint(*hint);
}

ImageAtlas* ImageAtlasManager::GetAtlas(int id) {
    auto found = atlases_.find(id);
    return found == atlases_.end() ? nullptr : &found->second;
}

}  // namespace morvo
