#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct PositionComponent;
struct SpeedComponent;

// Flight and impact of arrows, spells and thrown things.
class ProjectileSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    Subset* flying_ = nullptr;
    Entities landed_;
};

// Of the picture of a shot: along its path, as the eye sees it.
int AngleOfFlight(World& world, const SpeedComponent& speed, float climb);
void DrawTrail(World& world, const PositionComponent& p, Vector3 before);

}  // namespace game
