#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// What residents, visitors and monsters decide and do.
class AISystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // Leaves the state that the character is in and enters another.
    static void ChangeState(Entity& entity, int state, int phase);
    static bool CanMoveInAir(const Entity& entity);  // rides something that flies

    void Saved(auto& io) { io(frame_); }

  private:
    int frame_ = 0;
};

}  // namespace game
