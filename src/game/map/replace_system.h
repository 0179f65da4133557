#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Two buildings change places, with all that belongs to them.
class ReplaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    // False, and nothing has changed, where one does not fit the other's place.
    bool ReplaceChip(Entity& first, Entity& second);
};

}  // namespace game
