#pragma once
#include "game/ecs/system.h"

namespace game {

// Characters of friends who stay for a while.
class OwnerPlayerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) { io(frame_); }

  private:
    int frame_ = 0;
};

}  // namespace game
