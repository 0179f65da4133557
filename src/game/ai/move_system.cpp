/*
 * Moves everything that has both a position and a speed, using the subset that Init looks up, so
 * Init has to come before the first Update.
 */
#include "game/ai/move_system.h"

#include "game/ecs/components/position_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/world.h"

namespace game {

void MoveSystem::Init(World& world) {
    movers_ = &world.GetSubSet(Filter::And(ComponentType::Position, ComponentType::Speed));
}

void MoveSystem::Update(int) {
    movers_->Each([](Entity&, PositionComponent& p, SpeedComponent& speed) {
        p.x += speed.vx, p.y += speed.vy, p.z += speed.vz;
        const PositionComponent* parent = IsAlive(p.parent) ? p.parent->findPosition() : nullptr;
        // Replaces the sum above, so an entity's own speed has no effect while its parent has a
        // position.
        if (parent) p.Set(parent->x + p.offsetX, parent->y + p.offsetY, parent->z + p.offsetZ);
    });
}

}  // namespace game
