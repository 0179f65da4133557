#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Edit mode: chooses where explorers go.
class DispatchAreaSelectSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    // Whoever goes somewhere looks at all cells nearer than this.
    static int GetDispatchRange(const Entity& explorer);
    static bool IsExplorableChip(World& world, int xi, int yi);
};

}  // namespace game
