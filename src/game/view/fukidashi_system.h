#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Speech balloons.
class FukidashiSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static void updateDispInfo(Entity& entity);  // puts it where its parent is
};

}  // namespace game
