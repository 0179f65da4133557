#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Covers with smoke what the realm has not reached yet.
class MapHideSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    // Over one cell; who asks for it hangs it on the ground there.
    static Entity& CreateHideSmoke(World& world, int xi, int yi, int areaState);
    static Entity* GetSmoke(const Entity* chip);  // over what lies or stands on a cell; or null
};

}  // namespace game
