#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/ai/senses.h"
#include "game/ai/states.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_ids.h"

// Work on building sites.
namespace game {
namespace {

enum Site : int32_t { kBegin, kWalking, kArrived, kWorking, kLeaving };

void TakeInHand(Entity& e, const EquipData* tool) {
    e.human().imgIds[HumanComponent::IMG_WEAPON] = tool ? tool->img : -2;
    AnimationSet::SetHumanImgs(e);
}
void TakeWeapon(Entity& e) {
    TakeInHand(e, e.hasEquip() ? Data::equipData.Find(e.equip().dataIds[0]) : nullptr);
}

void Hammer(Entity& e, const Entity& site) {
    constexpr int kEvery = 19, kBlow = 11;
    if (e.ai().work1++ % kEvery != kBlow) return;
    const PositionComponent& p = site.position();
    e.world().CreateEffect({p.x - 10, p.y + 25, p.z + 10}, EffectIds::ATTACK_HIT_07);
}

}  // namespace

void Ai::UpdateConstruct(Entity& e) {
    AIComponent& ai = e.ai();
    Entity* site = ai.subject;
    switch (ai.phase) {
        case kBegin: {
            if (!IsAlive(site)) return AISystem::ToNextStateImmediate(e, 0);
            TakeWeapon(e);
            const PositionComponent& p = site->position();
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .WalkTo(int(p.x), int(p.z))
                .Turn(Direction::DOWN)
                .Phase(kArrived);
            ai.phase = kWalking;
            return;
        }
        case kArrived:
            if (const EquipData* hammer = DataCache::hammer()) {
                TakeInHand(e, hammer);
                AnimationSet::ChangeAnimation(e, hammer->motion, false);
            }
            ai.work1 = 0;
            ai.phase = kWorking;
            return;
        case kWorking: {
            if (IsAlive(site)) Hammer(e, *site);
            if (!ConstructionSystem::ProgressConstruction(site, e)) return;
            ConstructionSystem::DetachWorker(site, e);
            TakeWeapon(e);
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
                .Say(BalloonFlags::ConstructionEnd)
                .Wait(10);
            Location here = At(e);
            if (!e.world().system<TownSystem>().IsTownTerritory(here.x, here.y))
                ai.nextState = HumanComponent::STATE_GO_TOWN;
            AISystem::ToNextState(e, 0);
            ai.phase = kLeaving;
            return;
        }
        default:
            return;
    }
}

void Ai::ExitConstruct(Entity& e) {
    if (Entity* site = e.ai().subject; IsAlive(site) && site->hasConstruction())
        ConstructionSystem::DetachWorker(site, e);
    TakeWeapon(e);
}

}  // namespace game
