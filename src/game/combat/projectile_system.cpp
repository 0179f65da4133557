/*
 * Moves shots along a parabola whose height depends on the frame count, so y is written directly
 * while only x and z are given a speed. A shot that no longer climbs and is not above its goal is
 * set onto the goal and queued. After the walk, Update reports the queued shots as
 * ProjectileImpact and takes off their projectile component. The angle and trail helpers also
 * serve ProjectilePhysicsSystem.
 */
#include "game/combat/projectile_system.h"

#include <cmath>

#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/view/effect_factories.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "graphics/easing.h"
#include "graphics/graph.h"

namespace game {

int AngleOfFlight(World& world, const SpeedComponent& speed, float climb) {
    // Turns the world speed into screen directions, where a climb counts against down. With vx 4,
    // vz 2 and climb 1, across is 2 and down is 3 - 1 = 2.
    float across = speed.vx - speed.vz, down = (speed.vx + speed.vz) / 2 - climb;
    const auto* render = world.findSystem<RenderSystem>();
    bool fromSide = render && render->viewType == RenderSystem::Side;
    float angle = fromSide ? FastMath::Atan2(-across, down) - 5 : FastMath::Atan2(across, down);
    return int(down < 0 ? angle + 180 : angle) + 90;
}

// The effect stands at the shot's world position but holds the other end of the trail in screen
// coordinates, in value1 and value2.
void DrawTrail(World& world, const PositionComponent& p, Vector3 before) {
    Pos from = AppData::ToScreenPos(world, before.x, before.y, before.z, false);
    world.CreateEffect({.at = {p.x, p.y, p.z},
                        .type = EffectComponent::TYPE_TRAIL,
                        .value1 = from.x,
                        .value2 = from.y,
                        .res = 0,
                        .maxFrame = 10});
}

namespace {

// Moves a shot for one update. True: it has landed.
bool Fly(Entity& e, ProjectileComponent& flight, PositionComponent& p, SpeedComponent& speed) {
    int height = flight.maxHeight, length = flight.maxFrame, frame = flight.frame;
    auto heightAt = [&](int f) {
        return flight.start.y + float(Easing::Parabola(height, length, f));
    };
    Vector3 way{flight.end.x - flight.start.x, flight.end.y - flight.start.y,
                flight.end.z - flight.start.z};
    float distance = std::hypot(way.x, way.y, way.z);
    // The share of the way covered in one update, or 0 if start and goal coincide. A way of (30,
    // 0, 40) is 50 long, so speed 10 gives 0.2 and thus vx 6 and vz 8.
    float rapid = distance > 0 ? float(flight.speed) / distance : 0;
    p.y = heightAt(frame);
    float climb = heightAt(frame + 1) - p.y;
    speed.vx = way.x * rapid;
    speed.vz = way.z * rapid;
    if (ModifyAnimationComponent* turn = e.findModifyAnimation())
        turn->angle = AngleOfFlight(e.world(), speed, climb);

    // A length below 1 lands at once. Otherwise the shot flies on while it climbs, in its first
    // frame, or while above the goal; if the goal is higher than the peak, it lands as soon as the
    // climb ends.
    if (length >= 1) {
        flight.frame++;
        if (climb > 0 || frame == 0 || p.y > flight.end.y) {
            // Frame 0 has no earlier height to draw a trail from.
            if (frame > 0 && e.hasAttack())
                DrawTrail(e.world(), p, {p.x - speed.vx, heightAt(frame - 1), p.z - speed.vz});
            return false;
        }
    }
    p.Set(flight.end.x, flight.end.y, flight.end.z);
    speed = {};
    e.RemoveModifyAnimation();
    return true;
}

}  // namespace

void ProjectileSystem::Init(World& world) {
    using namespace ComponentType;
    flying_ = &world.GetSubSet(Filter::And(Projectile, Position, Speed));
}

void ProjectileSystem::Update(int) {
    flying_->Each(
        [&](Entity& e, ProjectileComponent& flight, PositionComponent& p, SpeedComponent& speed) {
            if (Fly(e, flight, p, speed)) landed_.push_back(&e);
        });
    // The exchange empties landed_ before any listener runs, so shots queued meanwhile are not
    // mixed into this pass.
    for (Entity* e : std::exchange(landed_, {})) {
        world_.Send(EventType::ProjectileImpact, e);
        // A listener may have destroyed the shot or already taken its projectile component.
        if (IsAlive(e) && e->hasProjectile()) e->RemoveProjectile();
    }
}

}  // namespace game
