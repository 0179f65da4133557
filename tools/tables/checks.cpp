#include "checks.h"

#include <map>

#include "checker.h"
#include "game/data/area_data.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/column.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/rank_data.h"
#include "game/data/skill_data.h"
#include "game/data/tutorial_data.h"
#include "script_lines.h"

// Checks records that other records use, and records that the rules need.
namespace game {
namespace {

using Chip = MapChipData;

class Checks : Checker {
  public:
    using Checker::Checker;
    void Run() {
        Columns();
        FixedRecords();
    }

  private:
    void Columns();
    void Script(const BaseTable& table, int id, const Column& column, const Ints2& lines);
    void FixedRecords();
};

// Checks the values of all columns by their meaning.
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
        if (line.empty()) continue;  // the error was already reported when the line was read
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

// Records that the rules use by number or find by type.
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
    for (int id : {9, 10}) EveryId(Data::itemData, id, id);
    for (const NamedValue& event : ValueNames<EventId, 256>())
        if (!event.name.empty() && !Data::eventData.Find(event.value))
            Missing(Data::eventData, fmt::format("a record {}, {}", event.value, event.name));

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

}  // namespace

void CheckRecords(Sheets& sheets) { Checks(sheets).Run(); }

}  // namespace game
