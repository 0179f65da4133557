/*
 * Defines the static tables of Data from the GAME_TABLES list and fills them from tab-separated
 * texts in an archive. Data::Load fetches the texts, ReadRecords turns each line into a record
 * with the help of the table's columns, and Table::Set receives the finished list. Once all tables
 * are loaded, FollowLanguage is registered with Language. It opens the archive again, and
 * LoadTableTexts then copies just the text columns into the records that already exist.
 */
#include "game/data/data.h"

#include <array>
#include <stdexcept>

#include "base/text.h"
#include "game/data/area_data.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/chara_data.h"
#include "game/data/collection_data.h"
#include "game/data/column.h"
#include "game/data/dungeon_data.h"
#include "game/data/egg_data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/event_message_data.h"
#include "game/data/exchange_data.h"
#include "game/data/exp_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/guerrilla_data.h"
#include "game/data/hints_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/manual_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/material_shop_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/name_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/rank_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/slot_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/string_array_stream.h"
#include "game/data/string_data.h"
#include "game/data/survey_data.h"
#include "game/data/table_texts.h"
#include "game/data/talk_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/data/trophy_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "game/data/vehicle_data.h"
#include "game/data/wall_data.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/save_stream.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"
#include "language/language_choice.h"

namespace game {
namespace {

// The cast is unchecked, so the record must really be a T. Make stores this function in a
// Table<T>, which lets code that knows only the BaseTable save its records.
template <class T>
void Write(BaseData& record, SaveWriter& out) {
    static_cast<T&>(record).Saved(out);
}

template <class T>
void Read(BaseData& record, SaveReader& in) {
    static_cast<T&>(record).Saved(in);
}

// Lets ReadRecords create the right record through table.make() without knowing its type.
template <class T>
std::unique_ptr<BaseData> New() {
    return std::make_unique<T>();
}

// A table that the save leaves out gets null in place of its writer and reader. The function must
// stay constexpr because the tables below are constinit.
template <class T>
constexpr Table<T> Make(const char* name, int dataType, bool saved) {
    return {name,
            dataType,
            ColumnsOf<T>,
            New<T>,
            saved ? Write<T> : nullptr,
            saved ? Read<T> : nullptr};
}

}  // namespace

// The stringified name also gives the file name: Skill is read from Skill.txt. With constinit the
// tables are ready before dynamic initialization starts, so initializers of other static objects
// can refer to them.
#define X(name, accessor, code, saved) \
    constinit Table<name##Data> Data::accessor = Make<name##Data>(#name, code, saved);
GAME_TABLES(X)
#undef X

std::span<BaseTable* const> Data::Tables() {
// The position in this array is the loading order and not the data-type code: entry 1 is
// gachaFriendData, whose code is 36.
#define X(name, accessor, ...) &accessor,
    static BaseTable* const tables[num] = {GAME_TABLES(X)};
#undef X
    return tables;
}

BaseTable* Data::GetData(int dataType) {
    static const auto byType = [] {
        // The array starts uninitialized, so the codes in GAME_TABLES must fill 0 to num - 1
        // without a gap. A duplicate code would overwrite one entry and leave another unset; a
        // code of num or more would write past the end.
        std::array<BaseTable*, num> tables;
        for (BaseTable* table : Tables()) tables[table->dataType] = table;
        return tables;
    }();
    return dataType >= 0 && dataType < num ? byType[dataType] : nullptr;
}

namespace {

// The member pointer's type decides how the cell is parsed. Columns must stand in the same order
// as the cells of a row. An array cell that yields no value becomes an empty list.
void Read(BaseData& record, const Column& column, StringArrayStream& cells) {
    std::visit(
        [&]<class Member>(Member member) {
            // A column without a field still has to use up its cell, or the columns after it would
            // read the wrong ones.
            if constexpr (std::is_same_v<Member, std::monostate>)
                cells.skip();
            else if constexpr (std::is_same_v<Member, int BaseData::*>)
                record.*member = cells.GetInt();
            else if constexpr (std::is_same_v<Member, bool BaseData::*>)
                record.*member = cells.GetBool();
            else if constexpr (std::is_same_v<Member, std::string BaseData::*>)
                record.*member = cells.GetString();
            else if constexpr (std::is_same_v<Member, Texts BaseData::*>)
                record.*member = cells.GetStringArray().value_or(Texts());
            else if constexpr (std::is_same_v<Member, Ints BaseData::*>)
                record.*member = cells.GetIntArray().value_or(Ints());
            else if constexpr (std::is_same_v<Member, Ints2 BaseData::*>)
                record.*member = cells.GetIntDoubleArray().value_or(Ints2());
            else
                record.*member = cells.GetIntTripleArray().value_or(Ints3());
        },
        column.field);
}

using Records = List<std::unique_ptr<BaseData>>;

Records ReadRecords(const BaseTable& table, std::string_view text) {
    Records records;
    std::span<const Column> columns = table.columns();
    StringArrayStream cells("");
    // Empty lines are skipped but still counted, so the line number in an error matches the text.
    for (int line = 1; !text.empty(); line++) {
        // The last line may lack its newline. find then returns npos, which is cut down to the
        // size, and remove_prefix below is limited in the same way: "a\nb" gives the rows "a" and
        // "b".
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view row = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (row.empty()) continue;
        cells.Init(row, "\t");
        auto record = table.make();
        const char* name = "";
        try {
            for (const Column& column : columns) {
                // Remembered outside the try block so that the handler can name the column that
                // failed.
                name = column.name;
                Read(*record, column, cells);
            }
            if (record->id < 0) throw std::invalid_argument(fmt::format("{} is no id", record->id));
        } catch (const std::exception& e) {
            throw std::runtime_error(
                fmt::format("{}.txt, line {}, {}: {}", table.name, line, name, e.what()));
        }
        records.push_back(std::move(record));
    }
    return records;
}

// texts[i] belongs to Tables()[i]. All files are fetched before the first one is parsed, so a
// missing file throws while the tables are still unchanged.
std::array<morvo::Bytes, Data::num> ReadTexts(const JarInflater& jar) {
    std::array<morvo::Bytes, Data::num> texts;
    for (size_t i = 0; i < Data::num; i++) {
        std::string name = Data::Tables()[i]->name + std::string(".txt");
        auto text = jar.GetData(name);
        if (!text) throw std::runtime_error(fmt::format("the archive has no {}", name));
        texts[i] = std::move(*text);
    }
    return texts;
}

// Both records must belong to the table of these columns. Numbers, flags and number lists are left
// alone, so values that changed during play survive a new language.
void CopyTexts(const BaseData& from, BaseData& to, std::span<const Column> columns) {
    for (const Column& column : columns) {
        if (auto text = std::get_if<std::string BaseData::*>(&column.field))
            to.*(*text) = from.*(*text);
        if (auto texts = std::get_if<Texts BaseData::*>(&column.field))
            to.*(*texts) = from.*(*texts);
    }
}

// If the asset can't be read, the archive is built from empty bytes. An exception from
// LoadTableTexts also keeps the translate table from being read.
void FollowLanguage() {
    JarInflater jar(AssetReader::GetData("xls.dat").value_or(morvo::Bytes()));
    LoadTableTexts(jar);
    Language::ReadTranslateTable(jar);
}

}  // namespace

// Set runs only after the whole text was read, so a wrong cell leaves this table as it was.
void Data::Load(BaseTable& table, std::string_view text) { table.Set(ReadRecords(table, text)); }

void Data::Load(const JarInflater& jar, std::atomic<int>& count) {
    auto texts = ReadTexts(jar);
    // count rises once a table is in place, so from 0 it ends at 49. After an error the tables
    // before the failing one stay loaded.
    for (size_t i = 0; i < num; i++, count++) Load(*Tables()[i], morvo::AsText(texts[i]));
    Language::RegistTranslateTable(FollowLanguage);
}

void LoadTableTexts(const JarInflater& jar) {
    auto texts = ReadTexts(jar);
    std::array<Records, Data::num> translated;  // read all tables before changing anything
    for (size_t i = 0; i < Data::num; i++)
        translated[i] = ReadRecords(*Data::Tables()[i], morvo::AsText(texts[i]));
    // Ids that the loaded table lacks are ignored. The records are changed in place, so pointers
    // to them, such as those in DataCache, remain valid.
    for (size_t i = 0; i < Data::num; i++)
        for (const auto& record : translated[i])
            if (BaseData* kept = Data::Tables()[i]->Find(record->id))
                CopyTexts(*record, *kept, Data::Tables()[i]->columns());
}

// Includes the tables that the save leaves out. An id without a record gives null and is skipped.
void Data::InitAllData() {
    for (BaseTable* table : Tables())
        for (int id = 0; id < table->size(); id++)
            if (BaseData* record = (*table)[id]) record->NewGame();
}

}  // namespace game
