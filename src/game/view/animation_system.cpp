/*
 * Moves sprite animations on by one step per update. Update first lets the loaded sprite sets
 * advance their own pictures, then walks the entities that Init selected, adds each one's rate to
 * its frame and wraps it at the end of the cycle. Init has to run before Update, which uses
 * subset_ without a check.
 */
#include "game/view/animation_system.h"

#include "game/common/resource_sets.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

void AnimationSystem::Init(World& world) {
    subset_ = &world.GetSubSet(Filter::And(ComponentType::Seb, ComponentType::Animation));
}

bool AnimationSystem::NeedsUpdate(int) { return true; }  // some things also move during a pause

void AnimationSystem::Update(int) {
    ResourceManager* sets[AppData::RSRES_END];
    for (int i = 0; i < AppData::RSRES_END; i++) {
        sets[i] = AppData::GetResourceManager(i);
        if (enabled() && sets[i])
            for (const Ref<Seb>& seb : sets[i]->seb)
                if (seb) seb->Frame();
    }
    subset_->Each([&](Entity& entity, SebComponent& sprite, AnimationComponent& animation) {
        if (!enabled()) {
            // While the system is disabled, only entities with a ModifyAnimationComponent of type
            // None go on.
            const auto* movement = entity.findModifyAnimation();
            if (!movement || movement->type != ModifyAnimationComponent::Type::None) return;
        }
        if (sprite.res < 0 || sprite.res >= AppData::RSRES_END || !sets[sprite.res] ||
            sprite.id < 0 || size_t(sprite.id) >= sets[sprite.res]->seb.size())
            return;
        const Ref<Seb>& seb = sets[sprite.res]->seb[sprite.id];
        sprite.frame += animation.rate;
        if (!seb || sprite.frame < seb->GetMaxFrame()) return;
        // Keeps the overshoot: with 12 frames, 13 becomes 1. The lower bound of 1 prevents a
        // division by zero.
        sprite.frame %= std::max(seb->GetMaxFrame(), 1);
        // The exchange resets the backup to -1 before the change, so it is used once.
        if (animation.backupBehavior != -1)
            AnimationSet::ChangeAnimation(entity, std::exchange(animation.backupBehavior, -1),
                                          false);
    });
}

}  // namespace game
