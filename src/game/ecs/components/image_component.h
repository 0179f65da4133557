#pragma once
#include "game/common/save_fields.h"
#include "game/ecs/layer_list.h"

namespace game {

// Pictures that replace those of the sprite. One value goes for all layers, several for one each;
// −1 keeps what the sprite has, −2 as picture or set hides the layer.
struct ImageComponent {
    LayerList texIds = {-1};
    LayerList resIds = {-1};
    LayerNumbers<7> texUList = {-1}, texVList = {-1}, texWList = {-1}, texHList = {-1};  // source

    void Saved(auto& io) {
        io(ByteList(resIds), ShortList(texIds), ShortList(texUList), ShortList(texVList),
           ShortList(texWList), ShortList(texHList));
    }
};

}  // namespace game
