#include "game/view/fukidashi_system.h"

#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/fukidashi_component.h"
#include "game/ecs/components/position_component.h"

namespace game {

void FukidashiSystem::updateDispInfo(Entity& entity) {
    const FukidashiComponent& fukidashi = entity.fukidashi();
    if (!IsAlive(fukidashi.parent)) return;
    const PositionComponent& parent = fukidashi.parent->position();
    entity.position().Set(float(int(parent.x) + fukidashi.offX),
                          float(int(parent.y) + fukidashi.offY),
                          float(int(parent.z) + fukidashi.offZ));
    if (entity.hasCell() && fukidashi.parent->hasCell())
        entity.ChangeCell(fukidashi.parent->cell().xi, fukidashi.parent->cell().yi);
}

}  // namespace game
