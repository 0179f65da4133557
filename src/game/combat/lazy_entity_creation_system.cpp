/*
 * Stores each wish for a person or monster as a closure and runs them all in Update, in the order
 * they were queued. A closure creates the entity, gives up quietly if that yields null, and
 * otherwise sets its looks and adds an effect. The descriptions are copied into the closures, so
 * the caller's own may end before Update, but anything they point to must last until then.
 */
#include "game/combat/lazy_entity_creation_system.h"

#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

namespace game {
namespace {

constexpr ColorComponent kShadow{0, 0, 0, 128};  // for monsters under the mist

void Appear(Entity& e, int effectId) {
    e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    const PositionComponent& p = e.position();
    e.world().CreateEffect({p.x, p.y + 20, p.z}, effectId);
}

// Links the two in both directions: the aura's position has the monster as parent, and the
// monster's cell lists the aura as a child. The monster also starts on patrol.
void GiveAura(Entity& monster) {
    const PositionComponent& p = monster.position();
    Entity& aura = monster.world().CreateEffect({p.x, p.y, p.z}, EffectIds::MONSTER_AURA, true);
    aura.position().parent = &monster;
    aura.position().offsetY = 30;
    monster.cell().children.push_back(&aura);
    AISystem::ChangeState(monster, MonsterComponent::STATE_PATROL, 0);
}

}  // namespace

void LazyEntityCreationSystem::EnqueueHumanCreation(const NewHuman& human, int dir, int animSet) {
    queue_.push_back([this, human, dir, animSet] {
        Entity* e = world_.CreateHuman(human);
        if (!e) return;
        e->direction().dir = dir;
        // The flags must be set before the next check, which reads FLAG_POW from the new person
        // and not from the description.
        e->human().FlagOn(human.flag);
        if (e->human().Check(HumanComponent::FLAG_POW)) e->AddColor(kShadow);
        AnimationSet::ChangeAnimation(*e, animSet, false);
        Appear(*e, EffectIds::SMOKE);
    });
}

void LazyEntityCreationSystem::EnqueueEnemyMonsterCreation(const NewMonster& monster, Index area) {
    queue_.push_back([this, monster, area] {
        Entity* e = world_.CreateEnemyMonster(monster, nullptr, area);
        if (!e) return;
        Appear(*e, EffectIds::PUFF);
        if (e->monster().Check(MonsterComponent::FLAG_BOSS)) {
            e->AddColor(kShadow);
            world_.system<BossConquestSystem>().AddConquest(*e);
        }
        if (e->monster().isAura()) GiveAura(*e);
    });
}

void LazyEntityCreationSystem::EnqueueAllyMonsterCreation(const NewMonster& monster) {
    queue_.push_back([this, monster] {
        if (Entity* e = world_.CreateAllyMonster(monster)) Appear(*e, EffectIds::PUFF);
    });
}

// Also creates what is queued while it runs. If one cannot be created, the others still are.
void LazyEntityCreationSystem::Update(int) {
    // A running closure may add to the queue and move its storage. So the loop uses an index and
    // reads the size anew each turn, and the closure is moved out of the queue before it is
    // called.
    for (size_t i = 0; i < queue_.size(); i++)
        if (auto create = std::exchange(queue_[i], {})) create();
    queue_.clear();
}

}  // namespace game
