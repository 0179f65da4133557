/*
 * Starts and steps shots on a falling arc. A launch turns start, goal and time into a starting
 * speed, and each update then takes G off the upward speed until the shot has come down to the
 * goal's height. The code here changes a position only on landing, when the shot is put exactly on
 * its goal. Landed shots are gathered during the walk, reported afterwards as ProjectileImpact,
 * and then lose their projectile component.
 */
#include "game/combat/projectile_physics_system.h"

#include <algorithm>
#include <cmath>

#include "game/combat/projectile_system.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {
namespace {

constexpr float kDegrees = 57.29578f;  // of a radian
constexpr float kUpdates = 20;         // a second

Vector3 At(const PositionComponent& p) { return {p.x, p.y, p.z}; }

Entity& Launch(Entity& e, Vector3 velocity, const ProjectileComponent& flight) {
    e.speed() = {velocity.x, velocity.y, velocity.z};
    return e.AddProjectile(flight);
}

// True: it has landed.
bool Fly(Entity& e, ProjectileComponent& flight, PositionComponent& p, SpeedComponent& speed) {
    // Gravity comes off first, so the angle and the landing test below both see the speed of this
    // update.
    speed.vy -= ProjectilePhysicsSystem::G;
    if (ModifyAnimationComponent* turn = e.findModifyAnimation())
        turn->angle = AngleOfFlight(e.world(), speed, speed.vy);
    bool justFired = flight.frame++ == 0;
    // The first update is exempt: a level shot with a time of 1 starts at 4.905 upwards, is at
    // -4.905 after gravity, and would otherwise land before it had flown.
    if (speed.vy <= 0 && !justFired && p.y <= flight.end.y) {
        p.Set(flight.end.x, flight.end.y, flight.end.z);
        speed = {};
        return true;
    }
    // Adding G back gives the speed before this update's gravity, so the trail reaches back over
    // the step before it.
    DrawTrail(e.world(), p,
              At(p) - Vector3{speed.vx, speed.vy + ProjectilePhysicsSystem::G, speed.vz});
    return false;
}

}  // namespace

void ProjectilePhysicsSystem::Init(World& world) {
    using namespace ComponentType;
    flying_ = &world.GetSubSet(Filter::And(Projectile, Position, Speed));
}

void ProjectilePhysicsSystem::Update(int) {
    Entities landed;
    flying_->Each(
        [&](Entity& e, ProjectileComponent& flight, PositionComponent& p, SpeedComponent& speed) {
            if (Fly(e, flight, p, speed)) landed.push_back(&e);
        });
    // The event goes out after the walk, because listeners and the removal below can change the
    // set being walked. The projectile component is still there for listeners to read.
    for (Entity* e : landed) {
        world_.Send(EventType::ProjectileImpact, e);
        if (!IsAlive(e)) continue;
        e->RemoveProjectile();
        e->AddGarbage({1});
    }
}

// Aims higher than the goal, because the shot falls on its way.
Entity& ProjectilePhysicsSystem::Fire(Entity& e, Vector3 to, float speed, Entity* parent) {
    if (e.hasProjectile()) return e;
    Vector3 from = At(e.position());
    // Counted in updates, and at least 1, so that a goal at distance 0 does not divide by zero
    // below.
    float time = std::max(Vector3::Distance(from, to) / speed, 1.f);
    // A distance of 100 at speed 10 takes 10 updates, so the aim is raised by 4.905 * 100 = 490.5,
    // and a level shot starts with 49.05 upwards.
    Vector3 aim = to + Vector3{0, G / 2 * time * time, 0};
    e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Rotate, .loop = true});
    return Launch(e, (aim - from) * (1 / time),
                  {.start = from, .end = to, .speed = int(speed), .parent = parent});
}

Vector2D<float> ProjectilePhysicsSystem::CalcVectorXYFromTime(Vector3 from, Vector3 to,
                                                              float time) {
    // Time must be above 0, as both parts divide by it. A level shot over 30 in a time of 2 gives
    // 15 across and 9.81 up.
    return {std::hypot(to.x - from.x, to.z - from.z) / time, G / 2 * time + (to.y - from.y) / time};
}

float ProjectilePhysicsSystem::CalcVectorFromTime(Vector3 from, Vector3 to, float time) {
    auto [across, up] = CalcVectorXYFromTime(from, to, time);
    return std::hypot(across, up);
}
float ProjectilePhysicsSystem::CalcAngleFromTime(Vector3 from, Vector3 to, float time) {
    auto [across, up] = CalcVectorXYFromTime(from, to, time);
    return std::atan2(up, across) * kDegrees;
}
// Turns a length and an angle in degrees, as the two methods above give them, back into a vector;
// from and to supply only the horizontal direction.
Vector3 ProjectilePhysicsSystem::ConvertVectorToVector3(float v0, float angle, Vector3 from,
                                                        Vector3 to) {
    Vector3 way =
        Vector3{to.x - from.x, 0, to.z - from.z}.Normalized() * (v0 * std::cos(angle / kDegrees));
    return {way.x, v0 * std::sin(angle / kDegrees), way.z};
}

// The entity is not moved to from, which serves only for the speed and the flight record.
Entity& ProjectilePhysicsSystem::ShootFixedTime(Entity& e, Vector3 from, Vector3 to, float time,
                                                Entity* parent) {
    if (e.hasProjectile()) return e;
    auto [across, up] = CalcVectorXYFromTime(from, to, time);
    Vector3 way = Vector3{to.x - from.x, 0, to.z - from.z}.Normalized() * across;
    return Launch(
        e, Vector3{way.x, up, way.z} * (1 / kUpdates),
        {.start = from, .end = to, .speed = int(std::hypot(across, up)), .parent = parent});
}

Entity& ProjectilePhysicsSystem::Shoot(Entity& e, Vector3 from, Vector3 to, float speed,
                                       Entity* parent) {
    float time = std::hypot(to.x - from.x, to.z - from.z) / speed;
    time = std::max(time, 1 / kUpdates);  // if the goal is straight above
    return ShootFixedTime(e, from, to, time, parent);
}

}  // namespace game
