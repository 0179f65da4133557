#include "game/town/land_system.h"

#include "game/ecs/components/land_component.h"
#include "game/ecs/world.h"

namespace game {

Entity* LandSystem::GetLandHits(World& world, int xi, int yi) {
    for (Entity& land : world.GetSubSet(ComponentType::Land)) {
        const LandComponent& plot = land.land();
        if (xi >= plot.xi && yi >= plot.yi && xi < plot.xi + plot.width &&
            yi < plot.yi + plot.height)
            return &land;
    }
    return nullptr;
}

}  // namespace game
