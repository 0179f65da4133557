#include "print.h"

#include <algorithm>

#include "game/data/column.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "script_lines.h"
#include "sheets.h"

namespace game {
namespace {

std::string Joined(const std::vector<std::string>& parts, std::string_view between) {
    return fmt::to_string(fmt::join(parts, between));
}

// Converts numbers back to the words of the sheets.
class Words {
  public:
    explicit Words(const Sheets& sheets) : sheets_(sheets) {}

    std::string Of(const BaseData& record, const Column& column) const {
        return std::visit(
            [&]<class Member>(Member member) -> std::string {
                if constexpr (std::is_same_v<Member, std::monostate>)
                    return "";
                else
                    return Cell(column.meaning, record.*member);
            },
            column.field);
    }

    std::string Record(int dataType, int id) const {
        const Origin* origin = id == -1 ? nullptr : sheets_.OriginOf(dataType, id);
        return origin && !origin->key.empty() ? origin->key : std::to_string(id);
    }

  private:
    std::string Number(const Meaning& meaning, int value) const {
        std::vector<std::string> bits;
        if (meaning.kind == Meaning::Record || meaning.kind == Meaning::First)
            return Record(meaning.dataType, value);
        for (const NamedValue& named : meaning.names) {
            if (named.name.empty()) continue;
            if (meaning.kind == Meaning::Bits ? (value & named.value) != 0 : value == named.value)
                bits.push_back(std::string(named.name));
        }
        return bits.empty() ? std::to_string(value) : Joined(bits, " ");
    }
    std::string Cell(const Meaning& meaning, int value) const { return Number(meaning, value); }
    std::string Cell(const Meaning&, bool value) const { return value ? "yes" : "no"; }
    std::string Cell(const Meaning&, const std::string& text) const { return text; }
    std::string Cell(const Meaning&, const Texts& texts) const { return Joined(texts, " | "); }
    std::string Cell(const Meaning& meaning, const Ints& row) const {
        std::vector<std::string> words;
        if (meaning.kind == Meaning::Term || meaning.kind == Meaning::Command)
            return ScriptLine(meaning, row);
        for (size_t i = 0; i < row.size(); i++)
            if (!meaning.places.empty() && i < meaning.places.size()) {
                if (row[i] != 0)
                    words.push_back(fmt::format("{} {}", meaning.places[i].name, row[i]));
            } else {
                words.push_back(meaning.kind == Meaning::First && i > 0 ? std::to_string(row[i])
                                                                        : Number(meaning, row[i]));
            }
        return Joined(words, meaning.places.empty() ? " " : ", ");
    }
    std::string Cell(const Meaning& meaning, const Ints2& rows) const {
        std::vector<std::string> lines;
        for (size_t i = 0; i < rows.size(); i++) {
            bool isEmpty =
                std::all_of(rows[i].begin(), rows[i].end(), [](int n) { return n == 0; });
            if (meaning.places.empty())
                lines.push_back(Cell(meaning, rows[i]));
            else if (!isEmpty && i < meaning.places.size())
                lines.push_back(
                    fmt::format("{} {}", meaning.places[i].name, Cell(Meaning{}, rows[i])));
        }
        return Joined(lines, "; ");
    }
    std::string Cell(const Meaning& meaning, const Ints3& grids) const {
        std::vector<std::string> texts;
        for (const Ints2& grid : grids) {
            std::string text = grid.empty() ? "-" : Cell(meaning, grid);
            if (texts.empty() || texts.back() != text) texts.push_back(text);
        }
        return Joined(texts, " / ");
    }
    std::string ScriptLine(const Meaning& meaning, const Ints& line) const {
        if (line.empty()) return "";
        std::string text = Number(meaning, line[0]);
        const Ints* operands = OperandsOf(meaning.kind, line[0]);
        for (size_t i = 0; operands && i < operands->size(); i++) {
            int what = (*operands)[i], value = line[i + 1];
            text += ' ' + (what == Comparer    ? std::string(kComparers[value])
                           : what == PointType ? ParamName(value)
                           : what >= 0         ? Record(what, value)
                                               : std::to_string(value));
        }
        return text;
    }

    const Sheets& sheets_;
};

void Line(std::string_view what, std::string_view text) { fmt::print("  {:<28}{}\n", what, text); }

// A value at several levels: "1: 90   10: 135   50: 335".
template <class Value>
void Row(std::string_view what, std::initializer_list<int> levels, Value value) {
    std::string text;
    for (int level : levels) text += fmt::format("{:>4}: {:<8}", level, value(level));
    Line(what, text);
}

void Derived(const FacilityData& facility) {
    for (int row = 0; row < facility.costTypeNum(); row++)
        Row(fmt::format("{} at town rank", ParamName(row == 0 ? facility.GetFirstCostType()
                                                              : facility.GetSecondCostType())),
            {1, 5, 10, 30, 99}, [&](int rank) { return facility.GetCost(size_t(row), rank); });
    Row("HP at level", {1, 5, 10, 30, 100}, [&](int level) { return facility.GetMaxHp(level, 0); });
    FacilityData grown = facility;
    auto at = [&](int level) -> FacilityData& { return grown.level = level, grown; };
    if (!facility.Check(FacilityData::FLAG_NO_LVUP) && facility.maxLvupTimeSeconds > 0) {
        Row("seconds to level up", {1, 5, 10, 30, 99},
            [&](int level) { return at(level).GetLevelupTimeSeconds(0); });
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            if (size_t(type) < facility.minLvupCosts.size() && facility.minLvupCosts[type])
                Row(fmt::format("{} to level up", ParamName(type)), {1, 5, 10, 30, 99},
                    [&](int level) { return at(level).EnumerateLvupCost(0)[type]; });
    }
    if (facility.maxProductCapacity > 0)
        Row("made in a day", {1, 5, 10, 30, 99}, [&](int level) {
            return at(level).GetProductCapacity(0) * 300'000 /
                   std::max<int64_t>(at(level).GetProductTimeMillis(0), 1);
        });
}

void Derived(const JobData& job) {
    for (int id : JobData::PARAM_IDS)
        Row(fmt::format("{} at level", ParamName(id)), {1, 5, 10, 30, 60}, [&](int level) {
            return job.GetParamInitValue(id) + job.GetParamRaiseValue(id) * (level - 1);
        });
}

void Derived(const MonsterData& monster) {
    for (int id : MonsterData::PARAM_IDS)
        Row(fmt::format("{} at level", ParamName(id)), {1, 5, 20, 50, 200},
            [&](int level) { return monster.GetParameter(id, level); });
}

void Derived(const EquipData& equip) {
    for (int id : JobData::PARAM_IDS)
        if (equip.GetParamValue(id, 99) != 0)
            Row(fmt::format("{} at level", ParamName(id)), {1, 5, 10, 30, 99},
                [&](int level) { return equip.GetParamValue(id, level); });
}

void Derived(const ResearchData& research) {
    for (int i = 0; i < research.costTypeNum(); i++)
        Line(fmt::format("{} at first", ParamName(research.GetCostType(i))),
             std::to_string(research.GetCost(i)));
    Line("seconds at first", std::to_string(research.GetTimeSeconds()));
}

template <class T>
bool Derived(const BaseData& record) {
    auto* derived = dynamic_cast<const T*>(&record);
    if (derived) Derived(*derived);
    return derived != nullptr;
}

}  // namespace

std::string ParamName(int id) {
    for (const NamedValue& named : ValueNames<Param::Id>())
        if (named.value == id) return std::string(named.name);
    return std::to_string(id);
}

int PrintRecords(const Sheets& sheets, std::string_view tableName, std::string_view which) {
    for (BaseTable* table : Data::Tables()) {
        if (tableName != table->name) continue;
        int found = 0;
        for (int id = 0; id < table->size(); id++) {
            const BaseData* record = (*table)[id];
            const Origin* origin = sheets.OriginOf(table->dataType, id);
            std::string key = origin ? origin->key : "";
            if (!record || (!which.empty() && which != key && which != std::to_string(id)))
                continue;
            found++;
            fmt::print("{} {} {}{}\n", table->name, id, key,
                       origin ? fmt::format(" ({}, row {})", origin->sheet, origin->row) : "");
            for (const Column& column : table->columns()) {
                std::string text = Words(sheets).Of(*record, column);
                if (!text.empty() && text != "0" && text != "-1") Line(column.name, text);
            }
            Derived<FacilityData>(*record) || Derived<JobData>(*record) ||
                Derived<MonsterData>(*record) || Derived<EquipData>(*record) ||
                Derived<ResearchData>(*record);
        }
        if (found == 0) fmt::print("{} has no record '{}'\n", tableName, which);
        return found > 0 ? 0 : 1;
    }
    fmt::print("there is no table '{}'\n", tableName);
    return 1;
}

}  // namespace game
