#pragma once
#include "game/common/save_fields.h"

namespace game {

struct AnimationComponent {
    int rate = 1;             // frames with each update
    int backupBehavior = -1;  // shown again when an animation that plays once has ended

    void Saved(auto& io) { io(Byte(rate), Short(backupBehavior)); }
};

}  // namespace game
