#include "game/ai/ai_system.h"

#include "game/data/data.h"
#include "game/data/vehicle_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"

namespace game {

void AISystem::ChangeState(Entity& entity, int state, int phase) {
    AIComponent& ai = entity.ai();
    ai.state = state;
    ai.phase = phase;
}

bool AISystem::CanMoveInAir(const Entity& entity) {
    const HumanComponent* human = entity.findHuman();
    if (!human || !human->Check(HumanComponent::FLAG_HORSE) || !entity.hasAI()) return false;
    const VehicleData* vehicle =
        Data::vehicleData.Find(entity.ai().bi.Get(BKI::VEHICLE_DATA_ID, -1));
    return vehicle && vehicle->Check(VehicleData::FLAG_AIR_MOVEMENT);
}

}  // namespace game
