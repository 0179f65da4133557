#pragma once
#include "game/ecs/system.h"

namespace game {

// Lets time run faster for a while.
class HighSpeedModeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) { io(state_, usedTimeMillis_, chargingFinishTimeMillis_); }

  private:
    int state_ = 0;
    int64_t usedTimeMillis_ = 0;
    int64_t chargingFinishTimeMillis_ = 0;
};

}  // namespace game
