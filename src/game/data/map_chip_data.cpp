/*
 * Answers questions about a map chip by following its links to other records. The path goes from
 * the chip to a facility or a terrain, and from the facility on to a wall or, for farms, to a
 * terrain. Since the lookups return references, callers need no null test on them. Stock, price
 * and crafting calls are passed straight on to the facility, and the First methods search the chip
 * table itself.
 */
#include "game/data/map_chip_data.h"

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/terrain_data.h"
#include "game/data/wall_data.h"

namespace game {

FacilityData& MapChipData::facilityData() const {
    if (relatedDataType == RELATED_DATA_FACILITY && relatedDataId != -1)
        return Data::facilityData.Get(relatedDataId);
    return FacilityData::nullData();
}

const TerrainData& MapChipData::terrainData() const {
    // A farm is linked to a facility, so its terrain id is the facility's dataId. When that is -1,
    // the direct link below is tried.
    if (category == CATEGORY_FARM && facilityData().dataId != -1)
        return Data::terrainData.Get(facilityData().dataId);
    if (relatedDataType == RELATED_DATA_TERRAIN && relatedDataId != -1)
        return Data::terrainData.Get(relatedDataId);
    return TerrainData::nullData();
}

const WallData& MapChipData::wallData() const {
    int wall = facilityData().wall;
    return wall == -1 ? WallData::nullData() : Data::wallData.Get(wall);
}

int MapChipData::harvestHpMax() const { return relatedDataId == -1 ? 0 : terrainData().hp; }

int MapChipData::GetMaxHp(int limitLevel) const {
    if (relatedDataId == -1) return 0;
    // limitLevel has no effect on a dungeon, whose hit points come from the terrain.
    return category == CATEGORY_DUNGEON ? terrainData().hp : facilityData().GetMaxHp(limitLevel);
}

const std::string& MapChipData::GetExplain() const {
    // Static, because the method returns a reference and an ordinary local string would be gone by
    // then.
    static const std::string remove = "施設を撤去します", replace = "施設を入れ替えます";
    if (category == CATEGORY_DESTRUCT) return remove;
    if (category == CATEGORY_REPLACE) return replace;
    return facilityData().explain;
}

int MapChipData::GetMaxDir() const {
    // A rotation value other than these two counts as one direction.
    return rotation == ROTATION_2_WAY ? 2 : rotation == ROTATION_4_WAY ? 4 : 1;
}

MapChipData* MapChipData::FirstDataTypeOf(int type) {
    return Data::mapChipData.First([=](const MapChipData& chip) { return chip.type == type; });
}

int MapChipData::FirstIdTypeOf(int type) {
    MapChipData* chip = FirstDataTypeOf(type);
    return chip ? chip->id : -1;
}

MapChipData* MapChipData::FirstDataCategoryOf(int category) {
    return Data::mapChipData.First(
        [=](const MapChipData& chip) { return chip.category == category; });
}

MapChipData* MapChipData::FirstDataFlagOf(int flag) {
    return Data::mapChipData.First([=](const MapChipData& chip) { return chip.Check(flag); });
}

// Both conditions must hold in the same record, so two separate searches by type and by category
// could not replace this one.
int MapChipData::FirstIdOf(int type, int category) {
    MapChipData* chip = Data::mapChipData.First(
        [=](const MapChipData& chip) { return chip.type == type && chip.category == category; });
    return chip ? chip->id : -1;
}

int MapChipData::stock() const { return facilityData().stock(); }
void MapChipData::AddStock(int value) { facilityData().AddStock(value); }
void MapChipData::SubStock(int value) { facilityData().SubStock(value); }
int MapChipData::GetPrice(SellTarget target) const { return facilityData().GetPrice(target); }
int MapChipData::CraftTimeSec() const { return facilityData().craftTimeSeconds; }
int MapChipData::CraftTermStudioLevel() const { return facilityData().craftTermStudioLevel; }
int MapChipData::CraftTermIntelligence() const { return facilityData().craftTermIntelligence; }
bool MapChipData::IsCraftable() const { return facilityData().Check(FacilityData::FLAG_CRAFTABLE); }

void MapChipData::NewGame() {
    // Chips without the flag are not touched here, so they keep the state they already have.
    if (Check(FLAG_INIT_FIND)) Find(true);
}

}  // namespace game
