// Functions that find the table records of components by id.
#include "game/common/clock.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/equip_data.h"
#include "game/data/exp_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/treasure_component.h"

namespace game {
namespace {

// The same for eggs and monsters.
int RateOf(const auto& creature) {
    // A level that needs 0 experience gives 0 percent instead of a division by zero.
    int most = creature.expMax();
    return most ? int(std::clamp<int64_t>(int64_t(creature.exp) * 100 / most, 0, 100)) : 0;
}
// Carries the surplus from level to level. Example: level 3 with 50 exp gains 100; if level 3
// needs 80 and level 4 needs 120, then 150 - 80 leaves 70 at level 4, and the result is 1.
int Climb(auto& creature, int maxLevel, int add) {
    int before = creature.level;
    if (before >= maxLevel) return 0;
    int64_t exp = int64_t(creature.exp) + add;
    // expMax() depends on the current level. The body runs before level++, so it subtracts the
    // need of the level being left, and the condition then reads that of the new one.
    for (; creature.level < maxLevel && exp >= creature.expMax(); creature.level++)
        exp -= creature.expMax();
    // At the highest level the rest is dropped. Below it, exp is less than expMax() here, so it
    // fits an int again.
    creature.exp = creature.level == maxLevel ? 0 : int(exp);
    return creature.level - before;
}

}  // namespace

MapChipData& MapChipComponent::GetData() const { return Data::mapChipData.Get(dataId); }
MapChipData& ConstructionComponent::GetData() const { return Data::mapChipData.Get(mapChipDataId); }
MaterialData& MaterialComponent::GetData() const { return Data::materialData.Get(dataId); }
AreaData& AreaComponent::GetData() const { return Data::areaData.Get(dataId); }
MonsterData& MonsterComponent::data() const { return Data::monsterData.Get(dataId); }
HouseData& LandComponent::houseData() const { return Data::houseData.Get(houseId); }
// `size` is used directly as an index, so it must lie within the capacities of the house.
int LandComponent::capacity() const { return houseData().capacity[size]; }

TreasureData& TreasureComponent::GetData() const { return Data::treasureData.Get(dataId); }

int EggComponent::expMax() const { return Data::expData.Get(level).exp; }
int EggComponent::expRate() const { return RateOf(*this); }
void EggComponent::AddExp(int add) { Climb(*this, maxLevel(), add); }
const EggData& EggComponent::data() const { return Data::eggData.Get(dataId); }
const MonsterData* EggComponent::monsterData() const {
    return Data::monsterData.Find(monsterDataId);
}
int64_t EggComponent::remainingHatchTimeMillis() const {
    // hatchTimeMillis is a point in time, not a duration: 5000 with the clock at 3000 leaves 2000.
    // Once that point has passed the result stays 0.
    return isGrowing() ? std::max<int64_t>(hatchTimeMillis - AppData::GetTimeMillis(), 0) : 0;
}

int MonsterComponent::expMax() const { return Data::expData.Get(level).exp; }
int MonsterComponent::expRate() const { return RateOf(*this); }
int MonsterComponent::AddExp(int add) { return Climb(*this, maxLevel, add); }

BaseData* ProductComponent::GetData() const {
    // dataType selects the table and dataId the record in it. Either lookup may fail, and both
    // failures end as null.
    BaseTable* table = Data::GetData(dataType);
    return table ? table->Find(dataId) : nullptr;
}
ItemData* ProductComponent::itemData() const {
    // The type is checked first because the same dataId can also exist in another table.
    return dataType == DataTypes::Item ? Data::itemData.Find(dataId) : nullptr;
}
EquipData* ProductComponent::equipData() const {
    return dataType == DataTypes::Equip ? Data::equipData.Find(dataId) : nullptr;
}
std::string ProductComponent::name() const {
    // The cast of a null record is null too, so a missing record and one without a name both give
    // an empty string.
    auto* named = GetData<IName>();
    return named ? named->name : "";
}
int ProductComponent::GetPrice(SellTarget target) const {
    auto* priced = GetData<IPrice>();
    return priced ? priced->GetPrice(target) : 0;
}

HouseData* ResidentComponent::houseData() const {
    // The plot is dereferenced only after isLivingHouse has found it alive.
    return isLivingHouse() ? &land->land().houseData() : nullptr;
}

bool ConstructionComponent::IsParent(const Entity& entity) const {
    // Compares cells, not entities: whatever stands at the parent's cell counts as the parent.
    const CellComponent* cell = entity.findCell();
    return cell && cell->xi == parentXi && cell->yi == parentYi;
}

}  // namespace game
