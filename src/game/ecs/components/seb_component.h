#pragma once
#include "game/common/save_fields.h"
#include "game/ecs/layer_list.h"

namespace game {

// The sprite of an entity.
struct SebComponent {
    int res = 0;  // resource set; −1: a screen effect, which draws itself
    int id = 0;   // the sprite in the set
    int frame = 0;
    LayerList layers = {-1};  // in drawing order; a single −1 means all

    int layer() const { return layers[0]; }
    void SetLayer(int layer) { layers = {layer}; }
    void InitLayers() { SetLayer(-1); }
    void Saved(auto& io) { io(Byte(res), Short(id), UnsignedByte(frame), ByteList(layers)); }
};

}  // namespace game
