#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/skill_system.h"
#include "game/data/balloon_flags.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"

// Work on building sites.
namespace game {

// The builder would stand on the roof of what is being finished.
static void StepOut(Entity& e, const Entity* site) {
    Location at = At(e);
    bool isSite = IsAlive(site) && site->hasConstruction();
    const Entity* building = isSite ? site : MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    if (!IsAlive(building)) return;
    int type = (isSite ? site->construction().GetData() : building->mapChip().GetData()).type;
    if (type == MapChipData::TYPE_BUILDING || type == MapChipData::TYPE_BARRIER)
        StepBeside(e, *building);
}

void Ai::UpdateConstruct(Entity& e) {
    enum { kBegin, kWalking, kArrived, kWorking, kLeaving };
    AIComponent& ai = e.ai();
    Entity* site = ai.subject;
    switch (ai.phase) {
        case kBegin: {
            if (!IsAlive(site)) return AISystem::ToNextStateImmediate(e, 0);
            AISystem::ShowWornEquipment(e);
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
            SkillSystem::UseActivitySkillIfSatisfyConditions(
                e, SkillData::TYPE_BUILD_SKIP, [=](const SkillData&) {
                    if (IsAlive(site) && site->hasConstruction())
                        ConstructionSystem::CompleteConstructionImmediately(*site);
                });
            if (const EquipData* hammer = DataCache::hammer()) {
                AISystem::ChangeWeaponImage(e, hammer);
                AnimationSet::ChangeAnimation(e, hammer->motion, false);
            }
            if (Random::Hits(30)) Plan(e).Say(BalloonFlags::ConstructionStart);
            ai.work1 = 0;
            ai.phase = kWorking;
            return;
        case kWorking: {
            if (Hits(ai.work1++) && IsAlive(site)) ShowHammerBlow(e);
            if (!ConstructionSystem::ProgressConstruction(site, e)) return;
            StepOut(e, site);
            ConstructionSystem::DetachWorker(site, e);
            AISystem::ShowWornEquipment(e);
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
    }
}

void Ai::ExitConstruct(Entity& e) {
    if (Entity* site = e.ai().subject; IsAlive(site) && site->hasConstruction())
        ConstructionSystem::DetachWorker(site, e);
    AISystem::ShowWornEquipment(e);
}

}  // namespace game
