#pragma once
#include <atomic>
#include <span>

#include "game/data/data_types.h"
#include "game/data/table.h"

namespace morvo {
class JarInflater;
}

namespace game {
struct AreaData;
struct BalloonData;
struct CampaignData;
struct CharaData;
struct CollectionData;
struct DungeonData;
struct EggData;
struct EquipData;
struct EventData;
struct EventMessageData;
struct ExchangeData;
struct ExpData;
struct FacilityData;
struct GachaChipData;
struct GachaEquipData;
struct GachaFriendData;
struct GachaItemData;
struct GachaJobData;
struct GuerrillaData;
struct HintsData;
struct HouseData;
struct ItemData;
struct ItemGroupData;
struct JobData;
struct JobGroupData;
struct ManualData;
struct MapChipData;
struct MaterialData;
struct MaterialShopData;
struct MissionData;
struct MonsterData;
struct NameData;
struct PvPBattleData;
struct RankData;
struct ResearchData;
struct SkillData;
struct SlotData;
struct SpecialBossData;
struct StringData;
struct SurveyData;
struct TalkData;
struct TerrainData;
struct TreasureData;
struct TrophyData;
struct TutorialData;
struct ValuableData;
struct VehicleData;
struct WallData;
struct WarehouseData;

// The master data: 49 tables, read once at boot, alive for the whole process. To use the records of
// a table, include its own header, too.
struct Data {
    static constexpr int num = 49;

    static Table<SkillData> skillData;
    static Table<GachaFriendData> gachaFriendData;
    static Table<GuerrillaData> guerrillaData;
    static Table<PvPBattleData> pvPBattleData;
    static Table<HintsData> hintsData;
    static Table<SurveyData> surveyData;
    static Table<RankData> rankData;
    static Table<MonsterData> monsterData;
    static Table<AreaData> areaData;
    static Table<GachaItemData> gachaItemData;
    static Table<FacilityData> facilityData;
    static Table<TalkData> talkData;
    static Table<GachaJobData> gachaJobData;
    static Table<TutorialData> tutorialData;
    static Table<MapChipData> mapChipData;
    static Table<EventMessageData> eventMessageData;
    static Table<SlotData> slotData;
    static Table<CollectionData> collectionData;
    static Table<ItemData> itemData;
    static Table<TrophyData> trophyData;
    static Table<TerrainData> terrainData;
    static Table<MaterialData> materialData;
    static Table<CharaData> charaData;
    static Table<SpecialBossData> specialBossData;
    static Table<ExchangeData> exchangeData;
    static Table<TreasureData> treasureData;
    static Table<JobGroupData> jobGroupData;
    static Table<WallData> wallData;
    static Table<WarehouseData> warehouseData;
    static Table<GachaEquipData> gachaEquipData;
    static Table<DungeonData> dungeonData;
    static Table<EventData> eventData;
    static Table<ManualData> manualData;
    static Table<CampaignData> campaignData;
    static Table<ExpData> expData;
    static Table<ItemGroupData> itemGroupData;
    static Table<JobData> jobData;
    static Table<HouseData> houseData;
    static Table<EquipData> equipData;
    static Table<ValuableData> valuableData;
    static Table<NameData> nameData;
    static Table<BalloonData> balloonData;
    static Table<GachaChipData> gachaChipData;
    static Table<ResearchData> researchData;
    static Table<StringData> stringData;
    static Table<EggData> eggData;
    static Table<MaterialShopData> materialShopData;
    static Table<VehicleData> vehicleData;
    static Table<MissionData> missionData;

    // All tables in the order in which they are loaded.
    static std::span<BaseTable* const> Tables();
    // The table of a data-type code; null for any other number.
    static BaseTable* GetData(int dataType);

    // Reads the 49 entries of an archive and counts each table that is done. Throws an error that
    // names table, line and column where a cell is wrong.
    static void Load(const JarInflater& jar, std::atomic<int>& count);
    // Every record takes the values of a new game.
    static void InitAllData();
};

}  // namespace game
