#pragma once
#include "game/ecs/system.h"

namespace game {

// Building sites.
class ConstructionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) { io(frame_); }

  private:
    int frame_ = 0;
};

}  // namespace game
