#include <climits>
#include <set>

#include "checks.h"
#include "game/data/column.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/talk_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/data/valuable_data.h"
#include "game/town/define.h"
#include "script_lines.h"
#include "sheets.h"

// Checks that the player can get everything in the tables: it must be known from the start, made,
// bought, drawn in a lottery, or given by another table. There is no shop for diamonds, so
// SHOP_SALE does not count.
namespace game {
namespace {

using Records = std::set<std::pair<int, int>>;  // data type, id

void CollectGiven(const BaseTable& table, Records& given) {
    for (int id = 0; id < table.size(); id++) {
        const BaseData* record = table[id];
        if (!record) continue;
        for (const Column& column : table.columns()) {
            int type = column.meaning.dataType;
            if (column.meaning.kind == Meaning::Record) {
                if (auto* one = std::get_if<int BaseData::*>(&column.field))
                    given.insert({type, (*record).**one});
                else if (auto* some = std::get_if<Ints BaseData::*>(&column.field))
                    for (int to : (*record).**some) given.insert({type, to});
            } else if (column.meaning.kind == Meaning::First) {
                if (auto* grids = std::get_if<Ints3 BaseData::*>(&column.field))
                    for (const Ints2& grid : (*record).**grids)
                        for (const Ints& row : grid)
                            if (!row.empty()) given.insert({type, row[0]});
            } else if (column.meaning.kind == Meaning::Command) {
                for (const Ints& line : (*record).*std::get<Ints2 BaseData::*>(column.field)) {
                    const Ints* operands =
                        line.empty() ? nullptr : OperandsOf(Meaning::Command, line[0]);
                    if (operands && !operands->empty() && (*operands)[0] >= 0)
                        given.insert({(*operands)[0], line[1]});
                }
            }
        }
    }
}

// Whether a lottery can draw this group and rank. Rank D is drawn if all other ranks fail.
bool IsDrawn(const auto& lotteries, int group, int rank) {
    for (const BaseGacha& gacha : lotteries)
        for (const Ints& row : gacha.GroupRateTable())
            if (row[0] == group && row[1] > 0 &&
                (rank == 2 || (rank >= 3 && size_t(rank - 3) < gacha.rankRates.size() &&
                               gacha.rankRates[rank - 3] > 0)))
                return true;
    for (const BaseGacha& gacha : lotteries)
        for (const Ints& row : gacha.GroupSRankExtraRateTable())
            if (row[0] == group && rank == 6) return true;
    return false;
}

// Chests must be found after winning an area, in caves, with monsters or in the ground, or be given
// as prizes.
void CheckChests(Sheets& sheets) {
    Records given;
    for (const BaseTable* table : std::initializer_list<const BaseTable*>{
             &Data::areaData, &Data::dungeonData, &Data::surveyData})
        CollectGiven(*table, given);
    for (const MonsterData& monster : Data::monsterData)
        if (monster.dropDataType == MonsterData::DROP_DATA_TYPE_TREASURE)
            given.insert({DataTypes::Treasure, monster.dropDataId});
    auto isDug = [](const TreasureData& chest) {
        return Data::terrainData.First([&](const TerrainData& ground) {
            return ground.itemDropRate > 0 && ground.dropGroupId == chest.group;
        });
    };
    auto isWon = [](const TreasureData& chest) {
        return Data::specialBossData.First(
            [&](const SpecialBossData& boss) { return boss.rewardGroupId == chest.group; });
    };
    for (const TreasureData& chest : Data::treasureData)
        if (!chest.Check(TreasureData::FLAG_SCORE_RANKING | TreasureData::FLAG_PVP_REWARD) &&
            !given.contains({DataTypes::Treasure, chest.id}) && !isDug(chest) && !isWon(chest))
            sheets.Complain(Data::treasureData, chest.id, "group", "nobody ever finds this chest");
}

// Rare things must be sold or told of, or be in a chest for certain. Most chests with them are
// found only a few times, so a small chance would leave some players without.
void CheckRareThings(Sheets& sheets) {
    Records given;
    CollectGiven(Data::eventData, given);
    for (const TreasureData& chest : Data::treasureData)
        if (chest.valuableRate >= 100) given.insert({DataTypes::Valuable, chest.valuableId});
    for (const ValuableData& valuable : Data::valuableData)
        if (!valuable.isShopItem() && !given.contains({DataTypes::Valuable, valuable.id}))
            sheets.Complain(Data::valuableData, valuable.id, "flag",
                            "unlucky players never get it");
}

// People who retire or are dismissed never return, so others of their trade have to come.
void CheckTrades(Sheets& sheets) {
    std::set<int> invited;
    for (const ResearchData& research : Data::researchData)
        for (const Ints& line : research.effectScript)
            if (research.infiniteResearch() && line.size() > 1 && line[0] == Script::Job)
                invited.insert(line[1]);
    for (const JobData& job : Data::jobData)
        if (job.type == JobData::TYPE_RESIDENT && !job.isKing() && !invited.contains(job.id) &&
            !(job.saleCount > 0 && job.canRestock()) &&
            !IsDrawn(Data::gachaJobData, job.group, job.rank))
            sheets.Complain(Data::jobData, job.id, "saleCount", "who leaves is never replaced");
}

// Items that are exchanged for rare things must be available again and again. A single chest in the
// game is not enough.
void CheckSwaps(Sheets& sheets) {
    Records steady;
    for (const BaseTable* table : std::initializer_list<const BaseTable*>{
             &Data::materialShopData, &Data::missionData, &Data::slotData})
        CollectGiven(*table, steady);
    for (const ValuableData& valuable : Data::valuableData)
        for (const Ints& line : valuable.buyTerm) {
            if (line.size() < 2 || line[0] != Script::Item) continue;
            const ItemData& item = Data::itemData.Get(line[1]);
            if (!item.IsCraftable() && !IsDrawn(Data::gachaItemData, item.group, item.rank) &&
                !steady.contains({DataTypes::Item, item.id}))
                sheets.Complain(Data::valuableData, valuable.id, "buyTerm",
                                fmt::format("nobody ever has so many of '{}'", item.name));
        }
}

// Reports talks that are never used, and events that have no conditions and are never called.
void CheckStories(Sheets& sheets) {
    Records called;
    for (const BaseTable* table : Data::Tables()) CollectGiven(*table, called);
    for (const NamedValue& event : ValueNames<EventId, 256>())
        if (!event.name.empty()) called.insert({DataTypes::Event, event.value});
    for (const ItemData& item : Data::itemData)
        if (item.type == ItemData::TYPE_REVIEW || item.type == ItemData::TYPE_SHARE)
            called.insert({DataTypes::Event, item.relatedDataId});
    for (const TalkData& talk : Data::talkData)
        if (!called.contains({DataTypes::Talk, talk.id}))
            sheets.Complain(Data::talkData, talk.id, "text", "nobody ever says it");
    for (const EventData& event : Data::eventData)
        if (event.termScript.empty() && !called.contains({DataTypes::Event, event.id}))
            sheets.Complain(Data::eventData, event.id, "termScript",
                            "without terms, and without anything that calls it, it never happens");
}

// Buildings that are known from the start need people with the right skill before the first new
// area is won.
void CheckFirstWork(Sheets& sheets) {
    Records told;
    CollectGiven(Data::eventData, told);
    auto isDone = [&](int skill) {
        for (const JobData& job : Data::jobData)
            for (int id : job.skills)
                if (Data::skillData.Get(id).type == skill &&
                    (job.Check(JobData::FLAG_INIT_FIND) || told.contains({DataTypes::Job, job.id})))
                    return true;
        return false;
    };
    for (auto [work, skill] : {std::pair(MapChipData::CATEGORY_LAB, SkillData::TYPE_RESEARCH),
                               std::pair(MapChipData::CATEGORY_MINE, SkillData::TYPE_MINING)})
        for (const MapChipData& chip : Data::mapChipData)
            if (chip.category == work && chip.Check(MapChipData::FLAG_INIT_FIND) && !isDone(skill))
                sheets.Complain(Data::mapChipData, chip.id, "flag",
                                "nobody in the first land can work there");
}

// The highest rank of a town. Rare things from the shop and from events can raise the normal limit.
int FindTopRank() {
    int top = Define::DEFAULT_MAX_TOWN_RANK;
    for (const ValuableData& valuable : Data::valuableData) {
        if (valuable.bonusType != ValuableData::VALUABLE_TYPE_TOWN_RANK) continue;
        if (valuable.isShopItem() && !valuable.Check(ValuableData::FLAG_SELL_ONLY_ONCE))
            return INT_MAX;
        int pieces = valuable.isShopItem();
        for (const EventData& event : Data::eventData)
            for (const Ints& line : event.execScript)
                if (line.size() > 2 && line[0] == Script::Valuable && line[1] == valuable.id)
                    pieces += line[2];
        top += pieces * valuable.bonusMaxValue;
    }
    return top;
}

void CheckRanks(Sheets& sheets) {
    int top = FindTopRank();
    for (const BaseTable* table : Data::Tables())
        for (const Column& column : table->columns())
            for (int id = 0; column.meaning.kind == Meaning::Term && id < table->size(); id++) {
                if (!(*table)[id]) continue;
                for (const Ints& line : (*table)[id]->*std::get<Ints2 BaseData::*>(column.field))
                    if (line.size() > 1 && line[0] == Script::Rank && line[1] > top)
                        sheets.Complain(*table, id, column.name,
                                        fmt::format("towns end at rank {}", top));
            }
}

}  // namespace

void CheckReach(Sheets& sheets) {
    CheckFirstWork(sheets);
    CheckRanks(sheets);
    CheckChests(sheets);
    CheckRareThings(sheets);
    CheckTrades(sheets);
    CheckSwaps(sheets);
    CheckStories(sheets);
    Records given;
    for (const BaseTable* table : std::initializer_list<const BaseTable*>{
             &Data::eventData, &Data::researchData, &Data::slotData, &Data::campaignData,
             &Data::pvPBattleData, &Data::treasureData, &Data::areaData, &Data::exchangeData,
             &Data::materialShopData, &Data::missionData, &Data::trophyData, &Data::jobData,
             &Data::houseData, &Data::terrainData})
        CollectGiven(*table, given);

    auto check = [&](auto& table, auto isKnown) {
        for (auto& record : table)
            if (!isKnown(record) && !given.contains({table.dataType, record.id}))
                sheets.Complain(table, record.id, "flag", "there is no way to get it");
    };
    check(Data::mapChipData, [](const MapChipData& chip) {
        bool isSpecial = chip.facilityData().Check(FacilityData::FLAG_SPECIAL_FACILITY);
        return (!chip.Check(MapChipData::FLAG_PLACABLE) && !isSpecial) ||
               chip.category == MapChipData::CATEGORY_ENTRANCE ||  // the plot itself offers it
               chip.Check(MapChipData::FLAG_INIT_FIND) || chip.IsCraftable() ||
               IsDrawn(Data::gachaChipData, chip.group, chip.rank);
    });
    check(Data::equipData, [](const EquipData& equip) {
        return equip.Check(EquipData::FLAG_INIT_FIND | EquipData::FLAG_EMPTY) ||
               equip.IsCraftable() || IsDrawn(Data::gachaEquipData, equip.group, equip.rank);
    });
    check(Data::itemData, [](const ItemData& item) {
        return item.Check(ItemData::FLAG_INIT_FIND) || item.IsCraftable() ||
               IsDrawn(Data::gachaItemData, item.group, item.rank);
    });
    check(Data::skillData, [](const SkillData& skill) {
        return skill.Check(SkillData::FLAG_INIT_FIND | SkillData::FLAG_FOR_BOW_NORMAL_ATTACK |
                           SkillData::FLAG_FOR_GUN_NORMAL_ATTACK) ||
               skill.IsCraftable();
    });
    check(Data::jobData, [](const JobData& job) {
        return job.type != JobData::TYPE_RESIDENT || job.isKing() ||
               job.Check(JobData::FLAG_INIT_FIND) ||
               IsDrawn(Data::gachaJobData, job.group, job.rank);
    });
    check(Data::houseData,
          [](const HouseData& house) { return !house.Check(HouseData::FLAG_HIDE); });
}

}  // namespace game
