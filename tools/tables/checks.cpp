#include "checks.h"

#include <algorithm>
#include <map>

#include "game/data/area_data.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/column.h"
#include "game/data/data.h"
#include "game/data/dungeon_data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/rank_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/slot_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/survey_data.h"
#include "game/data/terrain_data.h"
#include "game/data/traits.h"
#include "game/data/treasure_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "script_lines.h"
#include "sheets.h"

// What the rules expect of the tables. Whoever breaks it would see a crash or an endless loop much
// later, or a thing that nobody can ever get.
namespace game {
namespace {

using Chip = MapChipData;

class Checks {
  public:
    explicit Checks(Sheets& sheets) : sheets_(sheets) {}
    void Run() {
        Columns();
        FixedRecords();
        Chips();
        Facilities();
        Lands();
        People();
        Goods();
        Prizes();
        Steps();
        Stories();
    }

  private:
    void Columns();
    void FixedRecords();
    void Chips();
    void Facilities();
    void Lands();
    void People();
    void Goods();
    void Prizes();
    void Lottery(const BaseTable& table, const BaseGacha& gacha, const Ints& rankRates,
                 const BaseTable& prizes, int usualRank, bool forces);
    void Steps();
    void Stories();

    void Script(const BaseTable& table, int id, const Column& column, const Ints2& lines);
    void Exists(const BaseTable& table, int id, std::string_view column, int dataType, int to) {
        const BaseTable& other = *Data::GetData(dataType);
        if (to != -1 && !other.Find(to))
            Wrong(table, id, column, fmt::format("there is no {} {}", other.name, to));
    }
    void Wrong(const BaseTable& table, int id, std::string_view column, std::string_view text) {
        sheets_.Complain(table, id, column, text);
    }
    void Missing(const BaseTable& table, std::string_view what) {
        sheets_.Complain(fmt::format("{}: there has to be {}", table.name, what));
    }
    void EveryId(const BaseTable& table, int first, int last) {
        for (int id = first; id <= last; id++)
            if (!table.Find(id)) return Missing(table, fmt::format("a record {}", id));
    }
    template <class T, class Test>
    void Some(const Table<T>& table, std::string_view what, Test test) {
        for (const T& record : table)
            if (test(record)) return;
        Missing(table, what);
    }

    Sheets& sheets_;
};

// All that follows from what the columns mean.
void Checks::Columns() {
    for (const BaseTable* table : Data::Tables())
        for (int id = 0; id < table->size(); id++) {
            const BaseData* record = (*table)[id];
            if (!record) continue;
            for (const Column& column : table->columns()) {
                const Meaning& meaning = column.meaning;
                auto exists = [&](int to) {
                    Exists(*table, id, column.name, meaning.dataType, to);
                };
                if (meaning.kind == Meaning::Record) {
                    if (auto* field = std::get_if<int BaseData::*>(&column.field))
                        exists((*record).**field);
                    else if (auto* list = std::get_if<Ints BaseData::*>(&column.field))
                        for (int to : (*record).**list) exists(to);
                } else if (meaning.kind == Meaning::First) {
                    if (auto* rows = std::get_if<Ints2 BaseData::*>(&column.field))
                        for (const Ints& row : (*record).**rows)
                            if (!row.empty()) exists(row[0]);
                    if (auto* grids = std::get_if<Ints3 BaseData::*>(&column.field))
                        for (const Ints2& grid : (*record).**grids)
                            for (const Ints& row : grid)
                                if (!row.empty()) exists(row[0]);
                } else if (meaning.kind == Meaning::Term || meaning.kind == Meaning::Command) {
                    Script(*table, id, column,
                           (*record).*std::get<Ints2 BaseData::*>(column.field));
                }
            }
        }
}

void Checks::Script(const BaseTable& table, int id, const Column& column, const Ints2& lines) {
    bool picks = false;
    for (const Ints& line : lines) {
        if (line.empty()) continue;  // told already when it was read
        const Ints* operands = OperandsOf(column.meaning.kind, line[0]);
        for (size_t i = 0; operands && i < operands->size(); i++)
            if ((*operands)[i] >= 0) Exists(table, id, column.name, (*operands)[i], line[i + 1]);
        if (column.meaning.kind != Meaning::Command) continue;
        if (line[0] == Script::RandomPickupBegin) picks = true;
        if (line[0] == Script::RandomPickupEnd) picks = false;
        if (picks && (line[0] == Script::Delay || line[0] == Script::CameraScroll))
            Wrong(table, id, column.name, "nothing may wait between the ends of a random choice");
    }
    if (picks) Wrong(table, id, column.name, "a random choice has to end");
}

// Records that the rules name by number or look for by type.
void Checks::FixedRecords() {
    EveryId(Data::mapChipData, 0, 4);
    EveryId(Data::jobData, 0, 32);
    EveryId(Data::charaData, 2, 3);
    EveryId(Data::rankData, 1, 99);
    EveryId(Data::expData, 0, 1000);
    EveryId(Data::areaData, 0, 99);
    EveryId(Data::eventMessageData, 0, 6);
    EveryId(Data::pvPBattleData, 1, 1);
    for (const BaseTable* table : std::initializer_list<const BaseTable*>{
             &Data::tutorialData, &Data::balloonData, &Data::campaignData, &Data::trophyData,
             &Data::itemGroupData, &Data::manualData, &Data::warehouseData})
        EveryId(*table, 0, 0);
    for (const BaseTable* table :
         std::initializer_list<const BaseTable*>{&Data::campaignData, &Data::trophyData})
        EveryId(*table, 0, table->size() - 1);
    for (int id : {9, 10, 70}) EveryId(Data::itemData, id, id);
    for (int id : {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,  13,  14,
                   15, 16, 17, 18, 19, 21, 24, 25, 26, 27, 28, 56, 57,  58,  60,
                   75, 76, 81, 82, 83, 85, 86, 87, 94, 95, 96, 98, 174, 175, 176})
        EveryId(Data::eventData, id, id);

    for (auto [type, what] :
         std::map<int, const char*>{{Chip::TYPE_SIDE, "SIDE"},
                                    {Chip::TYPE_LAND, "LAND"},
                                    {Chip::TYPE_MATERIAL, "MATERIAL"},
                                    {Chip::TYPE_TOWNHALL_BOUNDARY, "TOWNHALL_BOUNDARY"},
                                    {Chip::TYPE_LAND_BOUNDARY, "LAND_BOUNDARY"},
                                    {Chip::TYPE_CONSTRUCTION, "CONSTRUCTION"},
                                    {Chip::TYPE_HIDE, "HIDE"},
                                    {Chip::TYPE_BURNMARK, "BURNMARK"}})
        Some(Data::mapChipData, fmt::format("one of type {}", what),
             [type = type](const Chip& chip) { return chip.type == type; });
    for (auto [category, what] :
         std::map<int, const char*>{{Chip::CATEGORY_GATE, "GATE"},
                                    {Chip::CATEGORY_TOWN_HALL, "TOWN_HALL"},
                                    {Chip::CATEGORY_WASTELAND, "WASTELAND"},
                                    {Chip::CATEGORY_TOWNHALL_BOUNDARY, "TOWNHALL_BOUNDARY"},
                                    {Chip::CATEGORY_SIGNBOARD, "SIGNBOARD"},
                                    {Chip::CATEGORY_CONSTRUCTION_RESERVED, "CONSTRUCTION_RESERVED"},
                                    {Chip::CATEGORY_LOG_BRIDGE, "LOG_BRIDGE"},
                                    {Chip::CATEGORY_DUNGEON_TOLLIVER, "DUNGEON_TOLLIVER"},
                                    {Chip::CATEGORY_WASTELAND_GUIDE, "WASTELAND_GUIDE"},
                                    {Chip::CATEGORY_EXPEDITION_HUT, "EXPEDITION_HUT"}})
        Some(Data::mapChipData, fmt::format("one of category {}", what),
             [category = category](const Chip& chip) { return chip.category == category; });
    Some(Data::mapChipData, "ground: type TERRAIN, category GROUND", [](const Chip& chip) {
        return chip.type == Chip::TYPE_TERRAIN && chip.category == Chip::CATEGORY_GROUND;
    });
    Some(Data::mapChipData, "a BRIDGE with NO_DESTRUCT, the pier", [](const Chip& chip) {
        return chip.type == Chip::TYPE_BRIDGE && chip.Check(Chip::FLAG_NO_DESTRUCT);
    });
    for (int type = EquipData::TYPE_SHIELD - 1; type <= EquipData::TYPE_ACCESSORY; type++)
        Some(Data::equipData, fmt::format("an EMPTY piece of type {}", type),
             [type](const EquipData& equip) {
                 bool isWeapon = equip.category == EquipData::CATEGORY_WEAPON;
                 return equip.Check(EquipData::FLAG_EMPTY) &&
                        (type < EquipData::TYPE_SHIELD ? isWeapon : equip.type == type);
             });
    for (int type = ItemData::TYPE_COIN_COPPER; type <= ItemData::TYPE_ITEM_TICKET; type++)
        Some(Data::itemData, fmt::format("a coin or ticket of type {}", type),
             [type](const ItemData& item) { return item.type == type; });
    for (int flag : {SkillData::FLAG_FOR_BOW_NORMAL_ATTACK, SkillData::FLAG_FOR_GUN_NORMAL_ATTACK})
        Some(Data::skillData, "one for shots with bows, and one for guns",
             [flag](const SkillData& skill) { return skill.Check(flag); });
}

void Checks::Chips() {
    bool hasHall = false;
    for (const Chip& chip : Data::mapChipData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::mapChipData, chip.id, column, text);
        };
        int to = chip.relatedDataType == Chip::RELATED_DATA_FACILITY  ? DataTypes::Facility
                 : chip.relatedDataType == Chip::RELATED_DATA_TERRAIN ? DataTypes::Terrain
                                                                      : -1;
        if (to != -1) Exists(Data::mapChipData, chip.id, "relatedDataId", to, chip.relatedDataId);
        bool isGround = chip.layer == Chip::LAYER_BOTTOM && chip.type == Chip::TYPE_TERRAIN;
        if (isGround && (chip.sizeWidth != 1 || chip.sizeHeight != 1))
            wrong("sizeWidth", "ground is one cell large");
        if (isGround && (chip.movementCost < 1 || chip.movementCost > 5))
            wrong("movementCost", "people walk on ground of 1 to 5");
        if (chip.GetMaxDir() > 1 && chip.sizeWidth != chip.sizeHeight &&
            chip.type != Chip::TYPE_BRIDGE)
            wrong("rotation", "what can be turned has to be square");
        if (chip.category != Chip::CATEGORY_TOWN_HALL) continue;
        const FacilityData& hall = chip.facilityData();
        bool founds = chip.Check(Chip::FLAG_PLACABLE) && chip.Check(Chip::FLAG_NO_CONSTRUCTION) &&
                      chip.Check(Chip::FLAG_OUT_TERRITORY_OK) && chip.Check(Chip::FLAG_INIT_FIND);
        if (!founds)
            wrong("flag",
                  "a town hall founds a town with all of PLACABLE NO_CONSTRUCTION "
                  "OUT_TERRITORY_OK INIT_FIND");
        if (hall.initNum < 1) wrong("initNum", "a new game needs a town hall");
        for (int cost : hall.minCosts)
            if (cost != 0) wrong("minCosts", "nobody could pay for the first town hall");
        if (chip.sizeWidth != 2 || chip.sizeHeight != 2) wrong("sizeWidth", "it is 2 x 2 cells");
        hasHall = true;
    }
    if (!hasHall) Missing(Data::mapChipData, "a town hall");
}

void Checks::Facilities() {
    for (const FacilityData& facility : Data::facilityData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::facilityData, facility.id, column, text);
        };
        if (facility.maxCosts.size() < facility.minCosts.size())
            wrong("maxCosts", "shorter than minCosts");
        if (facility.maxLvupCosts.size() < facility.minLvupCosts.size())
            wrong("maxLvupCosts", "shorter than minLvupCosts");
        if (facility.recoveryRates.size() < 3) wrong("recoveryRates", "HP, MP and Energy");
        if (facility.prices.size() < 2) wrong("prices", "for customers and for the player");
        int kinds = 0;
        for (int cost : facility.minCosts) kinds += cost > 0;
        if (kinds > 2) wrong("minCosts", "at most two kinds of material");
        if (facility.type == Chip::CATEGORY_WAREHOUSE)
            Exists(Data::facilityData, facility.id, "dataId", DataTypes::Warehouse,
                   facility.dataId);
        if (facility.type == Chip::CATEGORY_STAMINA_PUMP)
            for (auto [capacity, seconds] :
                 {std::pair(facility.minProductCapacity, facility.minProductTimeSeconds),
                  std::pair(facility.maxProductCapacity, facility.maxProductTimeSeconds)})
                if (capacity < 1 || capacity > seconds * 1000)
                    wrong("minProductCapacity", "between 1 and 1000 a second");
        if (facility.Check(FacilityData::FLAG_NO_LVUP) || facility.levelupItemGroupId == -1)
            continue;
        const ItemGroupData* group = Data::itemGroupData.Find(facility.levelupItemGroupId);
        if (group && group->items.size() < size_t(FacilityData::MAX_LEVEL))
            wrong("levelupItemGroupId", "needs a list for each of 100 levels");
    }
    for (const RankData& rank : Data::rankData) {
        if (rank.id < 1) continue;
        if (rank.staminaPumpCapacity < 1 ||
            rank.staminaPumpCapacity > rank.staminaProductTimeSeconds * 1000)
            Wrong(Data::rankData, rank.id, "staminaPumpCapacity", "between 1 and 1000 a second");
        if (rank.maxWarehouseNums.size() < 10)
            Wrong(Data::rankData, rank.id, "maxWarehouseNums", "one number for each of 10 kinds");
    }
}

// Areas, their monsters, dungeons and chests.
void Checks::Lands() {
    auto hasMonsters = [](int terrain, int level) {
        for (const MonsterData& monster : Data::monsterData)
            if (monster.type == MonsterData::TYPE_MONSTER && monster.terrain == terrain &&
                monster.areaLevelMin <= level && level <= monster.areaLevelMax)
                return true;
        return false;
    };
    for (const AreaData& area : Data::areaData) {
        if (area.id < 9 && area.initState == AreaData::STATE_UNPLAYABLE)
            Wrong(Data::areaData, area.id, "initState", "the first land must not be deep water");
        if (!hasMonsters(area.terrain, area.level))
            Wrong(Data::areaData, area.id, "level",
                  fmt::format("no monster lives on terrain {} at level {}", area.terrain,
                              area.level));
        if (area.secretChipId != -1 && Data::mapChipData.Find(area.secretChipId) &&
            Data::mapChipData[area.secretChipId]->sizeWidth > 2)
            Wrong(Data::areaData, area.id, "secretChipId", "larger than 2 x 2 cells");
    }
    for (const MonsterData& monster : Data::monsterData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::monsterData, monster.id, column, text);
        };
        int to = monster.dropDataType == MonsterData::DROP_DATA_TYPE_MATERIAL ? DataTypes::Material
                 : monster.dropDataType == MonsterData::DROP_DATA_TYPE_TREASURE
                     ? DataTypes::Treasure
                     : -1;
        if (to != -1) Exists(Data::monsterData, monster.id, "dropDataId", to, monster.dropDataId);
        if (monster.parameters.size() != std::size(MonsterData::PARAM_IDS))
            wrong("parameters", "seven rows: HP MP Attack Defense Agility Luck Dexterity");
        if (monster.allyExpRate < 1) wrong("allyExpRate", "above 0");
    }
    for (const DungeonData& dungeon : Data::dungeonData) {
        auto table = [&](const char* column, const Ints3& grids, int atLeast) {
            bool some = false;
            if (!grids.empty())
                for (const Ints& row : grids[0]) some |= row.size() > 1 && row[1] > 0;
            if (atLeast > 0 && !some)
                Wrong(Data::dungeonData, dungeon.id, column, "nothing in it has a chance");
        };
        table("enemyTable", dungeon.enemyTable, dungeon.minEnemyHitCount);
        table("treasureTable", dungeon.treasureTable, dungeon.minTreasureHitCount);
        if (dungeon.minEnemyHitCount + dungeon.minTreasureHitCount > 17)
            Wrong(Data::dungeonData, dungeon.id, "minEnemyHitCount", "there are only 17 places");
        if (dungeon.distance < 1) Wrong(Data::dungeonData, dungeon.id, "distance", "above 0");
    }
    for (const SpecialBossData& boss : Data::specialBossData) {
        const Chip* chip = Data::mapChipData.Find(boss.chipId);
        if (!chip || (chip->category != Chip::CATEGORY_DUNGEON_TOLLIVER &&
                      chip->category != Chip::CATEGORY_DUNGEON_MORVO))
            Wrong(Data::specialBossData, boss.id, "chipId", "is no special dungeon");
        Some(Data::treasureData, fmt::format("one of group {}", boss.rewardGroupId),
             [&](const TreasureData& treasure) { return treasure.group == boss.rewardGroupId; });
    }
    for (int week = 0; week < 7; week++)
        for (int rank = 0; rank < 7; rank++)
            Some(Data::treasureData, fmt::format("a SCORE_RANKING of week {}, rank {}", week, rank),
                 [&](const TreasureData& treasure) {
                     return treasure.Check(TreasureData::FLAG_SCORE_RANKING) &&
                            treasure.week == week && treasure.rank == rank;
                 });
    Some(Data::treasureData, "a PVP_REWARD", [](const TreasureData& treasure) {
        return treasure.Check(TreasureData::FLAG_PVP_REWARD);
    });
}

void Checks::People() {
    int kings = 0;
    for (const JobData& job : Data::jobData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::jobData, job.id, column, text);
        };
        for (auto [column, pictures] :
             {std::pair("imgHeads", &job.imgHeads), std::pair("imgBodys", &job.imgBodys),
              std::pair("imgHands", &job.imgHands), std::pair("imgFoots", &job.imgFoots)})
            if (pictures->size() < 2) wrong(column, "one of a man and one of a woman");
        if (job.parameters.size() != std::size(JobData::PARAM_IDS))
            wrong("parameters", "13 rows, HP to Love");
        for (const Ints& row : job.parameters)
            if (row.size() < 4) wrong("parameters", "top level, needed experience, value, gain");
        kings += job.isKing();
    }
    if (kings != 1) Missing(Data::jobData, "one KING");
    for (int group : {6, 11})
        Some(Data::jobData, fmt::format("one of group {}", group),
             [group](const JobData& job) { return job.group == group; });
}

void Checks::Goods() {
    int inBattle = 0;
    for (const ItemData& item : Data::itemData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::itemData, item.id, column, text);
        };
        bool ofTowns = item.category == ItemData::CATEGORY_ITEM || item.IsCoinItem();
        if (ofTowns && !item.IsRequiredSelectTownWhenGet())
            wrong("flag", "what towns store needs SELECT_TOWN_WHEN_GET");
        if (item.prices.size() < 2)
            wrong("prices", "for customers and for the player");
        else if (item.category == ItemData::CATEGORY_ITEM && item.prices[1] < 1)
            wrong("prices", "the player pays at least 1");
        if (item.Check(ItemData::FLAG_BOSS_BATTLE_USEABLE) && ++inBattle > 4)
            wrong("flag", "the battle has room for four BOSS_BATTLE_USEABLE");
        if (item.type == ItemData::TYPE_REVIEW || item.type == ItemData::TYPE_SHARE)
            Exists(Data::itemData, item.id, "relatedDataId", DataTypes::Event, item.relatedDataId);
    }
    for (const EquipData& equip : Data::equipData) {
        if (equip.parameters.size() != std::size(JobData::PARAM_IDS))
            Wrong(Data::equipData, equip.id, "parameters", "13 rows, HP to Love");
        if (equip.Check(EquipData::FLAG_BUILD | EquipData::FLAG_TORCH |
                        EquipData::FLAG_FISHING_ROD | EquipData::FLAG_WASTELAND_RESTORING |
                        EquipData::FLAG_BUTTERFLY_NET) &&
            (equip.motion == 0 || equip.img == 0))
            Wrong(Data::equipData, equip.id, "motion", "a tool needs a motion and a picture");
    }
    for (const MissionData& mission : Data::missionData) {
        int to = mission.condType == MissionData::TYPE_MONSTAER_DEFEAT ? DataTypes::Monster
                 : mission.condType == MissionData::TYPE_MATERIAL_GET  ? DataTypes::Material
                 : mission.condType == MissionData::TYPE_ITEM_GET      ? DataTypes::Item
                                                                       : -1;
        if (to != -1) Exists(Data::missionData, mission.id, "condTarget", to, mission.condTarget);
    }
    for (int type = MaterialData::TYPE_GRASS; type <= MaterialData::TYPE_EGG; type++)
        Some(Data::materialData, fmt::format("one of type {}", type),
             [type](const MaterialData& material) {
                 return material.type == type && material.imgs.size() >= 2;
             });
}

// A draw is repeated until it meets a prize: each group needs one for every rank that may come.
void Checks::Lottery(const BaseTable& table, const BaseGacha& gacha, const Ints& rankRates,
                     const BaseTable& prizes, int usualRank, bool forces) {
    auto needs = [&](int group, int rank) {
        for (int id = 0; id < prizes.size(); id++)
            if (BaseData* prize = prizes[id])
                if (dynamic_cast<IGroup&>(*prize).group == group &&
                    dynamic_cast<IRank&>(*prize).rank == rank)
                    return;
        Wrong(table, gacha.id, "rankRates",
              fmt::format("no {} of group {} has rank {}", prizes.name, group, rank));
    };
    for (const Ints& row : gacha.GroupRateTable()) {
        if (row[1] < 1) continue;
        needs(row[0], usualRank);
        for (size_t i = 0; i < rankRates.size(); i++)
            if (rankRates[i] > 0) needs(row[0], int(i) + 3);
    }
    if (forces)
        for (const Ints& row : gacha.GroupSRankExtraRateTable())
            if (row[1] > 0) needs(row[0], 6);
}

void Checks::Prizes() {
    auto ready = [&](auto& table) {
        for (auto& gacha : table) {
            try {
                gacha.NewGame();
            } catch (const std::exception& e) {
                Wrong(table, gacha.id, "groupRateTable", e.what());
            }
        }
        for (int month = 1; month <= 12; month++)
            for (int day : {1, 15, 31})
                Some(table, fmt::format("one for month {}, day {}", month, day),
                     [=](const BaseGacha& gacha) { return gacha.IsDuring(month, day); });
    };
    ready(Data::gachaFriendData);
    auto all = [&](auto& table, const BaseTable& prizes, int usualRank) {
        ready(table);
        for (auto& gacha : table) {
            Lottery(table, gacha, gacha.rankRates, prizes, usualRank, true);
            for (auto& friends : Data::gachaFriendData)
                Lottery(table, gacha, friends.rankRates, prizes, usualRank, false);
        }
    };
    all(Data::gachaJobData, Data::jobData, 3);
    all(Data::gachaEquipData, Data::equipData, 2);
    all(Data::gachaChipData, Data::mapChipData, 2);
    all(Data::gachaItemData, Data::itemData, 2);

    int places = 0;
    for (const SlotData& slot : Data::slotData) places += slot.rate;
    if (places < 80) Missing(Data::slotData, "80 places on the wheel, all rates together");
}

void Checks::Steps() {
    for (const ResearchData& research : Data::researchData) {
        int kinds = 0;
        for (size_t i = 0; i < research.minCosts.size(); i++) {
            kinds += research.minCosts[i] > 0;
            if (research.minCosts[i] > 0 &&
                (research.maxCosts.size() <= i || research.maxCosts[i] < 1))
                Wrong(Data::researchData, research.id, "maxCosts", "above 0 where minCosts are");
        }
        if (kinds < 1 || kinds > 2)
            Wrong(Data::researchData, research.id, "minCosts", "one or two kinds of material");
    }
    for (const SurveyData& survey : Data::surveyData)
        if (survey.minHearts < 1 || survey.maxHearts < 1)
            Wrong(Data::surveyData, survey.id, "minHearts", "above 0");
    EveryId(Data::pvPBattleData, 1, Data::pvPBattleData.size() - 1);
    for (const PvPBattleData& rank : Data::pvPBattleData)
        if (rank.levelUpBorder < 1 || rank.levelDownBorder < 1)
            Wrong(Data::pvPBattleData, rank.id, "levelUpBorder", "both borders are above 0");
    for (const CampaignData& campaign : Data::campaignData)
        if (campaign.periodOfTime < 1)
            Wrong(Data::campaignData, campaign.id, "periodOfTime", "a day or more");
    for (const ValuableData& valuable : Data::valuableData)
        if (valuable.isShopItem() && valuable.coinPrice < 1 && valuable.buyTerm.empty())
            Wrong(Data::valuableData, valuable.id, "coinPrice", "the shop would give it away");
}

void Checks::Stories() {
    const EventData* opening = Data::eventData.Find(21);
    if (opening && !opening->onceLimit)
        Wrong(Data::eventData, 21, "onceLimit", "the opening would begin again and again");
    for (const EventData& event : Data::eventData) {
        if (event.id >= 100 && event.id < 174 && event.termScript.empty())
            Wrong(Data::eventData, event.id, "termScript", "without terms it never happens");
        if (!event.termScript.empty() && !event.onceLimit)
            Wrong(Data::eventData, event.id, "onceLimit", "it would happen in every frame");
        // Who runs an event that runs the first one again never ends.
        List<int> calls{event.id};
        for (size_t i = 0; i < calls.size(); i++)
            if (const EventData* called = Data::eventData.Find(calls[i]))
                for (const Ints& line : called->execScript)
                    if (line.size() > 1 && line[0] == Script::Event) {
                        if (line[1] == event.id)
                            Wrong(Data::eventData, event.id, "execScript", "it runs itself");
                        if (std::find(calls.begin(), calls.end(), line[1]) == calls.end())
                            calls.push_back(line[1]);
                    }
    }
    for (const TutorialData& step : Data::tutorialData) {
        if (step.endTermScript.empty())
            Wrong(Data::tutorialData, step.id, "endTermScript", "without it the step never starts");
        if (step.explains.size() < 2)
            Wrong(Data::tutorialData, step.id, "explains", "two texts: before and after a touch");
    }
    for (int bit = 0; bit < 50; bit++) {
        if (bit == 31) continue;
        auto situation = BalloonFlags(int64_t(1) << bit);
        Some(Data::balloonData, fmt::format("something to say in situation {}", bit),
             [=](const BalloonData& balloon) { return balloon.CheckFlag(situation); });
    }
}

}  // namespace

void Check(Sheets& sheets) { Checks(sheets).Run(); }

}  // namespace game
