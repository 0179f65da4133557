#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Plots of land, their houses and who lives there.
class LandSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static Entity* GetLandHits(World& world, int xi, int yi);  // the plot of a cell, or null
};

}  // namespace game
