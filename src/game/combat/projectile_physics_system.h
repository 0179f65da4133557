#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Shots that fall by gravity. Only the speed at the start decides where they
// land.
class ProjectilePhysicsSystem final : public BaseSystem {
  public:
    static constexpr float G = 9.81f;  // speed gained in each update
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // A shot that already flies is not changed.
    static Entity& Fire(Entity& e, Vector3 arrivalPos, float speed, Entity* parent);

    // ---- The same with times in seconds. One second is 20 updates.
    static Entity& ShootFixedTime(Entity& e, Vector3 startPos, Vector3 targetPos, float time,
                                  Entity* parent);
    static Entity& Shoot(Entity& e, Vector3 startPos, Vector3 targetPos, float speed,
                         Entity* parent);
    static Entity& ShootFixedSpeedInPlaneDirection(Entity& e, Vector3 startPos, Vector3 targetPos,
                                                   float speed, Entity* parent) {
        return Shoot(e, startPos, targetPos, speed, parent);
    }
    // The speed at the start, across and up; its length; its angle in degrees
    static Vector2D<float> CalcVectorXYFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static float CalcVectorFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static float CalcAngleFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static Vector3 ConvertVectorToVector3(float v0, float angle, Vector3 startPos,
                                          Vector3 targetPos);

  private:
    Subset* flying_ = nullptr;
};

}  // namespace game
