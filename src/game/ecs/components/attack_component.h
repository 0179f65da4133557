#pragma once
#include "game/game.h"

namespace game {

// The skill that a projectile carries.
struct AttackComponent {
    int skillDataId = -1;

    void Saved(auto& io) { io(skillDataId); }
};

}  // namespace game
