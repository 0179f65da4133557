#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct PositionComponent;
struct SpeedComponent;

// Moves arrows, spells and thrown things, and reports where they land.
class ProjectileSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* flying_ = nullptr;
    Entities landed_;
};

// The angle of a shot's picture on the screen, along its path.
int AngleOfFlight(World& world, const SpeedComponent& speed, float climb);
void DrawTrail(World& world, const PositionComponent& p, Vector3 before);

}  // namespace game
