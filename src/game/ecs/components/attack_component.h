#pragma once
#include "game/game.h"

namespace game {

// The skill whose effect a projectile has.
struct AttackComponent {
    int skillDataId = -1;

    void Saved(auto& io) { io(skillDataId); }
};

}  // namespace game
