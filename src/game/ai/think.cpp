/*
 * Holds a person still for a short pause and then settles what comes next. Orders and duties go
 * first; only somebody without them is left to DecideNextState.
 */
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/states.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/speed_component.h"
#include "game/view/animation_set.h"

// People stand for a moment, then look for something to do.
namespace game {

void Ai::EnterThinking(Entity& e) {
    e.speed().vx = e.speed().vz = 0;
    e.ai().work1 = 0;
    AnimationSet::Show(e, AnimationSet::BEHAVIOR_EQUIP_WAIT);
}

void Ai::UpdateThinking(Entity& e) {
    constexpr int kMoment = 21;
    AIComponent& ai = e.ai();
    // The old value is compared, so 0 to 20 wait and the 22nd update goes on.
    if (ai.work1++ < kMoment) return;
    if (e.hasOwnerPlayer()) {  // a friend's character has nothing to do here
        if (ai.priorityState != HumanComponent::STATE_EXPLORE)
            return AISystem::ChangeState(e, HumanComponent::STATE_WANDER, 0);
    } else if (e.human().Check(HumanComponent::FLAG_CONQUEST)) {
        ai.priorityState = ai.nextState = HumanComponent::STATE_CONQUERING;
    } else if (ai.nextState == 0 && ai.priorityState == 0) {
        // This may set priorityState. If it is still 0 afterwards, no duty calls and the person
        // may choose freely.
        FollowDuty(e);
        if (ai.priorityState == 0) return AISystem::DecideNextState(e);
    }
    AISystem::ToNextStateImmediate(e, 0);
}

void Ai::ExitThinking(Entity& e) { e.ai().work1 = 0; }

}  // namespace game
