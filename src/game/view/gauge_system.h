#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Gauges above people and buildings.
class GaugeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static void updateDispInfo(Entity& entity);  // puts it where its parent is
};

}  // namespace game
