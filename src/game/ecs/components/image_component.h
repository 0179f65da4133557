#pragma once
#include "base/list.h"
#include "game/ecs/save_fields.h"

namespace game {

// Pictures that replace those of the sprite. One value goes for all layers, several for one each;
// −1 keeps what the sprite has, −2 as picture or set hides the layer.
struct ImageComponent {
    List<int> texIds = {-1};
    List<int> resIds = {-1};
    List<int> texUList = {-1}, texVList = {-1}, texWList = {-1}, texHList = {-1};  // source

    void Saved(auto& io) {
        io(Bytes(resIds), Shorts(texIds), Shorts(texUList), Shorts(texVList), Shorts(texWList),
           Shorts(texHList));
    }
};

}  // namespace game
