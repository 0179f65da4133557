#include "game/view/gauge_system.h"

#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/position_component.h"

namespace game {

void GaugeSystem::updateDispInfo(Entity& entity) {
    const GaugeComponent& gauge = entity.gauge();
    if (!IsAlive(gauge.parent)) return;
    const PositionComponent& parent = gauge.parent->position();
    entity.position().Set(float(int(parent.x) + gauge.offX), float(int(parent.y) + gauge.offY),
                          float(int(parent.z) + gauge.offZ));
    if (entity.hasCell() && gauge.parent->hasCell())
        entity.ChangeCell(gauge.parent->cell().xi, gauge.parent->cell().yi);
}

}  // namespace game
