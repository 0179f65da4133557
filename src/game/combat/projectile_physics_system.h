#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Shots that fly by weight. Nothing steers them: the speed of the start brings them down on their
// goal.
class ProjectilePhysicsSystem final : public BaseSystem {
  public:
    static constexpr float G = 9.81f;  // of speed, with every update
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    // What flies already goes on as it does.
    static Entity& Fire(Entity& e, Vector3 arrivalPos, float speed, Entity* parent);

    // ---- The same in seconds, of which a shot of this kind takes twenty updates
    static Entity& ShootFixedTime(Entity& e, Vector3 startPos, Vector3 targetPos, float time,
                                  Entity* parent);
    static Entity& Shoot(Entity& e, Vector3 startPos, Vector3 targetPos, float speed,
                         Entity* parent);
    static Entity& ShootFixedSpeedInPlaneDirection(Entity& e, Vector3 startPos, Vector3 targetPos,
                                                   float speed, Entity* parent) {
        return Shoot(e, startPos, targetPos, speed, parent);
    }
    // The speed at the start: across and up, as a length, and its angle in degrees
    static Vector2D<float> CalcVectorXYFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static float CalcVectorFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static float CalcAngleFromTime(Vector3 startPos, Vector3 targetPos, float time);
    static Vector3 ConvertVectorToVector3(float v0, float angle, Vector3 startPos,
                                          Vector3 targetPos);

  private:
    Subset* flying_ = nullptr;
};

}  // namespace game
