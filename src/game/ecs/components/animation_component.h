#pragma once
#include "game/common/save_fields.h"

namespace game {

struct AnimationComponent {
    int rate = 1;             // frames per update
    int backupBehavior = -1;  // shown after an animation that plays once

    void Saved(auto& io) { io(Byte(rate), Short(backupBehavior)); }
};

}  // namespace game
