#include "game/combat/dispatch_area_select_system.h"

#include "game/ai/senses.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/town/town_system.h"

namespace game {

int DispatchAreaSelectSystem::GetDispatchRange(const Entity& explorer) {
    int range = explorer.human().job().dispatchExploreRange;
    const SkillData* farsighted = FindSkill(explorer, SkillData::TYPE_DISPATCH_RANGE_EXPAND);
    return farsighted ? range + farsighted->value : range;
}

bool DispatchAreaSelectSystem::IsExplorableChip(World& world, int xi, int yi) {
    return MapSystem::GetMapChip(world, xi, yi, false) &&
           !world.system<TownSystem>().IsTownTerritory(xi, yi) &&
           world.system<AreaSystem>().GetAreaState(xi, yi) != AreaData::STATE_UNPLAYABLE;
}

}  // namespace game
