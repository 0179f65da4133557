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

// Where the pictures of each group lie in its texture, kept from one start to the next. The
// pictures of this game share textures without it (texture_pages.h).
class ImageAtlasUtil {
  public:
    struct Hint {
        struct ImageInfo {
            std::string name_;
            int x_, y_, w_, h_;
        };
        Hint(int index, std::string text);  // throws where the text is damaged
        int imgSize() const { return int(heightPointList_.size()); }

        std::string text_;
        int atlasIndex_;
        std::vector<std::array<int, 2>> heightPointList_;
        std::vector<ImageInfo> imgInfoList_;
    };
    using LoadList = std::vector<std::array<int, 2>>;
    using Images = std::span<const Ref<Image>>;

    // Whether the saved groups were made of the same list, which is kept for the next Save.
    static bool Load(std::span<const uint8_t> dat, const LoadList& list);
    static Bytes Save();
    static bool Check(int size, Images imgs);
    static bool Check(const Hint& hint, Images imgs);
    static bool SetHint();  // makes the groups; false: there are none
    static std::vector<std::pair<Ref<Image>, int>> GetImgList(Images imgs);
    static int GetAtlasIndex(std::string_view name);  // −1: in none

  private:
    static inline std::vector<Hint> hints_;
    static inline LoadList loadList_;
};

namespace AppData {
void InitImageAtlas(bool clearHint);  // pictures of the game are not grouped, whatever it says
Bytes SerializeImageAtlas();          // how many groups there are, their ids and hints
}  // namespace AppData

}  // namespace game
