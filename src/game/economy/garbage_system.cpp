/*
 * Counts down the frames left to each entity with a garbage component and destroys the entity when
 * none are left.
 */
#include "game/economy/garbage_system.h"

#include "game/ecs/components/garbage_component.h"
#include "game/ecs/world.h"

namespace game {

void GarbageSystem::Init(World& world) {
    subset_ = &world.GetSubSet(Filter::And(ComponentType::Garbage));
}

void GarbageSystem::Update(int) {
    subset_->Each([](Entity& entity, GarbageComponent& garbage) {
        if (--garbage.frame <= 0) entity.Destroy();
    });
}

}  // namespace game
