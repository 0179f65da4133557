// The table records that components name by id.
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/resident_component.h"

namespace game {

MapChipData& MapChipComponent::GetData() const { return Data::mapChipData.Get(dataId); }
MapChipData& ConstructionComponent::GetData() const { return Data::mapChipData.Get(mapChipDataId); }
MaterialData& MaterialComponent::GetData() const { return Data::materialData.Get(dataId); }
AreaData& AreaComponent::GetData() const { return Data::areaData.Get(dataId); }
MonsterData& MonsterComponent::data() const { return Data::monsterData.Get(dataId); }
HouseData& LandComponent::houseData() const { return Data::houseData.Get(houseId); }

HouseData* ResidentComponent::houseData() const {
    return isLivingHouse() ? &land->land().houseData() : nullptr;
}

bool ConstructionComponent::IsParent(const Entity& entity) const {
    const CellComponent* cell = entity.findCell();
    return cell && cell->xi == parentXi && cell->yi == parentYi;
}

}  // namespace game
