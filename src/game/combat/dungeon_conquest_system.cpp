#include "game/combat/dungeon_conquest_system.h"

#include "game/data/job_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"

namespace game {

bool DungeonConquestSystem::CanJoin(const Entity& member, bool isFriend) {
    const HumanComponent& human = member.human();
    return (isFriend || human.job().group != 0) &&
           member.ai().state != HumanComponent::STATE_DOWN &&
           !human.Check(HumanComponent::FLAG_CONQUEST | HumanComponent::FLAG_SURVEY);
}

}  // namespace game
