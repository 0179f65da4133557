#include "game/economy/stamina_system.h"

#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"

namespace game {

int StaminaSystem::AddStamina(int value) {
    for (Entity& town : world_.GetSubSet(ComponentType::Town))
        if (value > 0) value = AddStamina(value, town);
    return value;
}

int StaminaSystem::AddStamina(int value, Entity& town) {
    for (Entity* store :
         world_.system<WarehouseSystem>().SearchEmptyWarehouses(&town, Param::Stamina)) {
        if (value < 1) return value;
        if (store != town.town().townhall)  // the hall comes last
            value = WarehouseSystem::AddMaterialToWarehouse(*store, Param::Stamina, value);
    }
    return value < 1 ? value : Param::AddValue(town.town().townhall, Param::Stamina, value);
}

}  // namespace game
