#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: lays out a plot of land.
class LandPlaceSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Saved(auto& io) { io(createdLandsNum_); }

  private:
    int createdLandsNum_ = 0;
};

}  // namespace game
