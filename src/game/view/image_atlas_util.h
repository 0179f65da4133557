// Part of the kit: this game does not call it.
#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/game.h"
#include "graphics/image.h"
#include "io/stream.h"

namespace game {

// Stores the places of pictures in shared textures for the next start. This game does not need that
// for its own pictures (texture_pages.h).
class ImageAtlasUtil {
  public:
    struct Hint {
        struct ImageInfo {
            std::string name_;
            int x_, y_, w_, h_;
        };
        Hint(int index, std::string text);  // throws if the text is damaged
        int imgSize() const { return int(heightPointList_.size()); }

        std::string text_;
        int atlasIndex_;
        std::vector<std::array<int, 2>> heightPointList_;
        std::vector<ImageInfo> imgInfoList_;
    };
    using LoadList = std::vector<std::array<int, 2>>;
    using Images = std::span<const Ref<Image>>;

    // Returns whether the saved groups were made from the same list. The list is stored for the
    // next Save.
    static bool Load(std::span<const uint8_t> dat, const LoadList& list);
    static Bytes Save();
    static bool Check(int size, Images imgs);
    static bool Check(const Hint& hint, Images imgs);
    static bool SetHint();  // creates the groups; false: there are none
    static std::vector<std::pair<Ref<Image>, int>> GetImgList(Images imgs);
    static int GetAtlasIndex(std::string_view name);  // −1: in no group

  private:
    static inline std::vector<Hint> hints_;
    static inline LoadList loadList_;
};

namespace AppData {
void InitImageAtlas(bool clearHint);  // ignores it: the pictures of the game have no groups
Bytes SerializeImageAtlas();          // the number of groups, their ids and hints
}  // namespace AppData

}  // namespace game
