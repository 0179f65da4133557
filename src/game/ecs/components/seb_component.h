#pragma once
#include "game/common/save_fields.h"
#include "game/ecs/layer_list.h"

namespace game {

// The sprite that an entity is drawn from.
struct SebComponent {
    int res = 0;  // resource set; −1 on screen effects, which draw themselves
    int id = 0;   // its sprite set
    int frame = 0;
    LayerList layers = {-1};  // in drawing order; −1 alone means all

    int layer() const { return layers[0]; }
    void SetLayer(int layer) { layers = {layer}; }
    void InitLayers() { SetLayer(-1); }
    void Saved(auto& io) { io(Byte(res), Short(id), UnsignedByte(frame), ByteList(layers)); }
};

}  // namespace game
