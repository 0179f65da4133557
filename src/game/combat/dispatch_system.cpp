#include "game/combat/dispatch_system.h"

#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"

namespace game {

bool DispatchSystem::CanDispatch(const Entity& resident) {
    int state = resident.ai().priorityState;
    return state != HumanComponent::STATE_LOOKOUT && state != HumanComponent::STATE_TRANSPORT &&
           !resident.human().Check(HumanComponent::FLAG_SURVEY);
}

}  // namespace game
