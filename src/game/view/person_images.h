#pragma once
#include "base/list.h"
#include "game/ecs/layer_list.h"

namespace game::AnimationSet {

// What the layers of a person with these pictures show who faces that way (Dir); `set` is a
// HumanResourceSet::Type.
void SetImgIds(LayerList& imgIds, int set, const List<int>& imgs, int dir);

}  // namespace game::AnimationSet
