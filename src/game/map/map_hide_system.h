#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Covers the land outside the realm with smoke.
class MapHideSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    // Creates smoke over one cell. The caller adds it to the ground there.
    static Entity& CreateHideSmoke(World& world, int xi, int yi, int areaState);
    static Entity* GetSmoke(const Entity* chip);  // over what lies or stands on a cell; or null
    static bool Covers(const Entity& thing);      // something loose, which would lie on the smoke
};

}  // namespace game
