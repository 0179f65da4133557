/*
 * Lists the game's tables once, so that other code can generate declarations from the same rows.
 * The caller defines X, expands GAME_TABLES(X) and undefines X again. Data uses the rows for its
 * record types, its static tables and their loading order, and the enum below takes the codes from
 * them. A new row also needs a matching Data::num, a struct called name##Data and a text file with
 * the row's name in the archive.
 */
#pragma once

// All tables in loading order: name, accessor, data-type code, and whether the game save contains
// their changed values.
#define GAME_TABLES(X)                           \
    X(Skill, skillData, 0, true)                 \
    X(GachaFriend, gachaFriendData, 36, false)   \
    X(Guerrilla, guerrillaData, 43, false)       \
    X(PvPBattle, pvPBattleData, 40, false)       \
    X(Hints, hintsData, 37, false)               \
    X(Survey, surveyData, 46, true)              \
    X(Rank, rankData, 4, false)                  \
    X(Monster, monsterData, 6, true)             \
    X(Area, areaData, 8, false)                  \
    X(GachaItem, gachaItemData, 1, false)        \
    X(Facility, facilityData, 13, true)          \
    X(Talk, talkData, 14, false)                 \
    X(GachaJob, gachaJobData, 12, false)         \
    X(Tutorial, tutorialData, 16, true)          \
    X(MapChip, mapChipData, 18, true)            \
    X(EventMessage, eventMessageData, 23, false) \
    X(Slot, slotData, 44, false)                 \
    X(Collection, collectionData, 48, true)      \
    X(Item, itemData, 24, true)                  \
    X(Trophy, trophyData, 25, true)              \
    X(Terrain, terrainData, 26, false)           \
    X(Material, materialData, 27, false)         \
    X(Chara, charaData, 29, false)               \
    X(SpecialBoss, specialBossData, 42, true)    \
    X(Exchange, exchangeData, 45, true)          \
    X(Treasure, treasureData, 32, false)         \
    X(JobGroup, jobGroupData, 31, false)         \
    X(Wall, wallData, 2, false)                  \
    X(Warehouse, warehouseData, 3, false)        \
    X(GachaEquip, gachaEquipData, 28, false)     \
    X(Dungeon, dungeonData, 34, false)           \
    X(Event, eventData, 5, true)                 \
    X(Manual, manualData, 7, false)              \
    X(Campaign, campaignData, 38, true)          \
    X(Exp, expData, 9, false)                    \
    X(ItemGroup, itemGroupData, 10, false)       \
    X(Job, jobData, 11, true)                    \
    X(House, houseData, 15, true)                \
    X(Equip, equipData, 17, true)                \
    X(Valuable, valuableData, 35, true)          \
    X(Name, nameData, 19, false)                 \
    X(Balloon, balloonData, 21, false)           \
    X(GachaChip, gachaChipData, 20, false)       \
    X(Research, researchData, 33, true)          \
    X(String, stringData, 22, false)             \
    X(Egg, eggData, 41, false)                   \
    X(MaterialShop, materialShopData, 39, true)  \
    X(Vehicle, vehicleData, 47, false)           \
    X(Mission, missionData, 30, true)

// The number of a table in rewards, prizes and other tables. Together with the id it identifies any
// record.
namespace game::DataTypes {

// The code is independent of the row's place: GachaFriend stands second but becomes 36. The codes
// must cover 0 to Data::num - 1 exactly once, because Data::GetData uses them as array indexes.
// The enum itself would accept a duplicate without an error.
#define X(name, accessor, code, saved) name = code,
// An unscoped enum converts to int by itself, so DataTypes::Skill can be passed straight to
// Data::GetData.
enum : int { GAME_TABLES(X) };
#undef X

}  // namespace game::DataTypes
