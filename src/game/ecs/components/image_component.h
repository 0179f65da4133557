#pragma once
#include "game/common/save_fields.h"
#include "game/ecs/layer_list.h"

namespace game {

// Pictures that replace those of the sprite. A single value is for all layers; several are for one
// each. −1 keeps the value of the sprite. −2 as picture or set hides the layer.
struct ImageComponent {
    LayerList texIds = {-1};
    LayerList resIds = {-1};
    // The part of the picture: position and size.
    LayerNumbers<7> texUList = {-1}, texVList = {-1}, texWList = {-1}, texHList = {-1};

    void Saved(auto& io) {
        io(ByteList(resIds), ShortList(texIds), ShortList(texUList), ShortList(texVList),
           ShortList(texWList), ShortList(texHList));
    }
};

}  // namespace game
