/*
 * Turns a folder of tab-separated sheets into the records of the data tables, and writes a table
 * out as lines of text. Collect first splits each file into sections, heads and rows and converts
 * only the balance numbers. Finish then registers the id and key of each row and converts the
 * cells after that, so a cell can use a key from a later row or file. Faults are collected with
 * their sheet and row instead of ending the work, and a word without a meaning counts as 0. Sheets
 * keeps the origins, keys and balance numbers for later questions.
 */
#include "sheets.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>
#include <deque>
#include <fstream>
#include <optional>

#include "game/data/column.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "script_lines.h"

namespace game {
namespace {

using Text = std::string_view;

// The pieces are views, so the text must outlive them. There is one piece more than there are
// separators: "a;b;" gives "a", "b" and "", and an empty text gives one empty piece. Callers can
// therefore use the first piece without a test.
std::vector<Text> Split(Text text, char separator) {
    std::vector<Text> pieces;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

// Removes spaces only. A line of nothing but tabs is therefore not blank for Collect and counts as
// a continuation row without content.
Text Trim(Text text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
}

// Several spaces in a row separate like one. No word is empty, so callers may look at its first
// character.
std::vector<Text> Words(Text text) {
    std::vector<Text> words;
    for (Text word : Split(text, ' '))
        if (!word.empty()) words.push_back(word);
    return words;
}

// The whole text must be a number: "12" and "-0.5" pass, but "12a", "+5" and " 5" give nothing.
std::optional<double> Digits(Text text) {
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

// Works on UTF-8 bytes. The lead bytes e3 to e9 cover U+3000 to U+9FFF, with kana and the common
// kanji. Later bytes of a character are at most bf and cannot match by accident. Half-width kana
// start with ef bd or ef be and need a search of their own.
bool IsJapanese(Text text) {  // from kana on, including half-width letters
    for (size_t i = 0; i + 2 < text.size(); i++)
        if (uint8_t(text[i]) >= 0xe3 && uint8_t(text[i]) <= 0xe9) return true;
    return text.find("\xef\xbd") != text.npos || text.find("\xef\xbe") != text.npos;
}

BaseTable* TableNamed(Text name) {
    for (BaseTable* table : Data::Tables())
        if (name == table->name) return table;
    return nullptr;
}

using Lines = std::vector<Text>;  // a cell with its continuations, one for each row of the sheet

// A column of a sheet: a column of a table or one of its items, in one language.
struct Head {
    BaseTable* table = nullptr;
    // Null if the head names no column; its cells are then ignored.
    const Column* column = nullptr;
    // The index among the named places of the column, or -1 if a cell sets the whole column.
    int place = -1;
    bool english = false;
};

struct Row {
    // The row where the record starts. Faults in its continuation rows are reported with this
    // number, too.
    int row = 0;
    // The id stays text because "*" marks a row of defaults and a leading ".." the end of a range.
    // The key may be empty.
    std::string id, key;
    std::vector<Lines> cells;
};

}  // namespace

// Reads the sheets one after the other. The rows are converted later, when all keys are known.
class SheetReader {
  public:
    SheetReader(Sheets& sheets, Sheets::Language language) : sheets_(sheets), language_(language) {}

    void Collect(const std::filesystem::path& path);
    void Finish();

  private:
    struct Section {
        std::string sheet;
        std::vector<BaseTable*> tables;
        std::vector<Head> heads;
        std::vector<Row> rows;
    };
    void Wrong(Text text) { Wrong("", text); }
    // Uses the record name that Make has set, so this form belongs to the conversion of cells.
    void Wrong(const Column& column, Text text) {
        Wrong(fmt::format("{} of '{}' ", column.name, name_), text);
    }
    void Wrong(std::string what, Text text) {
        what += fmt::format("({}, row {}): {}", sheet_, row_, text);
        sheets_.faults_.push_back({sheet_, row_, std::move(what)});
    }
    void ReadHeads(Section& section, const std::vector<Text>& names);
    void ReadRow(Section& section, const std::vector<Text>& cells);
    void ReadNumber(const std::vector<Text>& cells);
    void Name(Section& section, Row& row, int id);

    const Lines& CellOf(const Row& row, size_t head) const;
    std::unique_ptr<BaseData> Make(const Section& section, const Row& row, BaseTable& table,
                                   int id);
    void Fill(BaseData& record, const Column& column, const Lines& lines, int place);
    void FillText(BaseData& record, const Column& column, const Section& section, const Row& row);

    // isFirst is true for the first word of a list. A column of the kind First accepts its names
    // and keys only there.
    int Number(const Column& column, Text text, bool isFirst);
    double Sum(const Column& column, Text text, bool isFirst);
    double Atom(const Column& column, Text text, bool isFirst);
    Ints ScriptLine(const Column& column, Text text);
    Ints Numbers(const Column& column, Text text);
    Ints2 Rows(const Column& column, Text text);

    Sheets& sheets_;
    Sheets::Language language_;
    // The cells of all rows are views into these texts. A deque leaves its strings in place when
    // it grows; a vector could move short strings together with their characters and break the
    // views.
    std::deque<std::string> files_;
    std::vector<Section> sections_;
    std::map<int, List<std::unique_ptr<BaseData>>> records_;  // by data type

    // The current place, for error messages and for cells that use another column of their row.
    std::string sheet_, name_;
    int row_ = 0;
    // The int columns of the current row by name, and its id. std::less<> allows a search with a
    // string_view.
    std::map<std::string, int, std::less<>> values_;
    const Row* defaults_ = nullptr;
};

void SheetReader::Collect(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    files_.emplace_back(std::istreambuf_iterator<char>(in), std::istreambuf_iterator<char>());
    sheet_ = path.stem().string();
    bool hasHeads = false, isBalance = false;
    row_ = 0;
    for (Text line : Split(files_.back(), '\n')) {
        // Counted before any line is skipped, so that the numbers in messages match the file.
        row_++;
        // The file is read in binary mode, so the '\r' of a Windows line end would otherwise stick
        // to the last cell.
        if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
        if (Trim(line).empty() || line[0] == '#') continue;
        std::vector<Text> cells = Split(line, '\t');
        if (line[0] == '@') {
            sections_.push_back({sheet_, {}, {}, {}});
            hasHeads = false;
            // A balance sheet needs no table of that name. Its section stays without rows, because
            // its lines go to ReadNumber.
            isBalance = Trim(cells[0]) == "@Balance";
            for (Text name : Words(cells[0].substr(1)))
                if (BaseTable* table = TableNamed(name))
                    sections_.back().tables.push_back(table);
                else if (!isBalance)
                    Wrong(fmt::format("there is no table '{}'", name));
        } else if (isBalance) {
            // The first line after '@Balance' is a heading and is not read as a number.
            if (hasHeads) ReadNumber(cells);
            hasHeads = true;
        } else if (sections_.empty() || sections_.back().sheet != sheet_) {
            // A section of the file before must not continue in this one, hence the comparison of
            // the sheet names. The rest of the file is skipped, which gives one fault instead of
            // one for each line.
            Wrong("a line '@TABLE' must tell first what follows");
            return;
        } else if (!hasHeads) {
            ReadHeads(sections_.back(), cells);
            hasHeads = true;
        } else {
            ReadRow(sections_.back(), cells);
        }
    }
}

void SheetReader::ReadNumber(const std::vector<Text>& cells) {
    auto value = cells.size() > 1 ? Digits(Trim(cells[1])) : std::nullopt;
    if (!value) return Wrong(fmt::format("'{}' needs a number beside it", cells[0]));
    // If a name comes twice, the later value counts.
    sheets_.numbers_[std::string(cells[0])] = *value;
}

// A head has the form TABLE.column.place, where the table and the place may be left out.
// "TABLE.name.en" takes the column "name" of that table and marks its cells as English.
void SheetReader::ReadHeads(Section& section, const std::vector<Text>& names) {
    for (Text name : names) {
        Head head;
        std::vector<Text> parts = Split(name, '.');
        std::vector<BaseTable*> tables = section.tables;
        if (BaseTable* table = TableNamed(parts[0]); table && parts.size() > 1) {
            tables = {table};
            parts.erase(parts.begin());
        }
        // The first table with such a column wins. If a later table of the section has the same
        // column, it needs a head of its own with the table name in front.
        for (BaseTable* table : tables)
            for (const Column& column : table->columns())
                if (!head.column && parts[0] == column.name) head = {table, &column};
        for (size_t i = 1; head.column && i < parts.size(); i++) {
            const auto& places = head.column->meaning.places;
            auto place = std::find_if(places.begin(), places.end(), [&](const NamedValue& value) {
                return value.name == parts[i];
            });
            if (parts[i] == "en")
                head.english = true;
            else if (place != places.end())
                head.place = int(place - places.begin());
            else
                head.column = nullptr;
        }
        if (!head.column && name != "id" && name != "key" && !name.empty() && name[0] != '#')
            Wrong(fmt::format("there is no column '{}'", name));
        // Heads without a column are stored as well, since cells find their head by index.
        section.heads.push_back(head);
    }
    if (names.size() < 2 || names[0] != "id" || names[1] != "key")
        Wrong("the first two columns must be 'id' and 'key'");
}

void SheetReader::ReadRow(Section& section, const std::vector<Text>& cells) {
    // A row may be shorter than the heads; the missing cells count as empty.
    if (cells.size() > section.heads.size())
        return Wrong(
            fmt::format("{} cells, but only {} columns", cells.size(), section.heads.size()));
    Text key = cells.size() > 1 ? Trim(cells[1]) : "";
    bool continues = cells[0].empty() && key.empty();
    if (continues && section.rows.empty()) return Wrong("the row has no id");
    if (!continues) {
        section.rows.push_back({row_, std::string(Trim(cells[0])), std::string(key), {}});
        // One entry for each head, so later code can use the index of any head without a check.
        section.rows.back().cells.resize(section.heads.size());
    }
    // A cell in a continuation row also counts if the cell above it is empty.
    for (size_t i = 2; i < cells.size(); i++)
        if (!cells[i].empty()) section.rows.back().cells[i].push_back(cells[i]);
}

// The row and the defaults belong to the same section and so have the same number of cells.
const Lines& SheetReader::CellOf(const Row& row, size_t head) const {
    if (row.cells[head].empty() && defaults_) return defaults_->cells[head];
    return row.cells[head];
}

// Registers the row, so that other rows can use its key.
void SheetReader::Name(Section& section, Row& row, int id) {
    std::string name;
    for (size_t i = 0; i < section.heads.size(); i++) {
        const Head& head = section.heads[i];
        if (!head.column || row.cells[i].empty()) continue;
        Text column = head.column->name;
        // An English name replaces one in another language, wherever it stands in the row.
        if ((column == "name" || column == "title") && (head.english || name.empty()))
            name = row.cells[i][0];
    }
    if (name.empty()) name = row.key.empty() ? std::to_string(id) : row.key;
    for (BaseTable* table : section.tables) {
        int type = table->dataType;
        // The row gets the same id in all tables of the section. If the id is taken, the first
        // origin stays and the message points to it.
        auto [place, isNew] =
            sheets_.origins_.insert({{type, id}, {section.sheet, row.row, row.key, name}});
        if (!isNew)
            Wrong(fmt::format("{} {} is '{}' already ({}, row {})", table->name, id,
                              place->second.name, place->second.sheet, place->second.row));
        // A key must be unique only within its data type. Empty keys are not registered, so rows
        // without a key never clash.
        if (!row.key.empty() && !sheets_.ids_.insert({{type, row.key}, id}).second)
            Wrong(fmt::format("'{}' is the key of another {}, too", row.key, table->name));
    }
}

void SheetReader::Finish() {
    for (Section& section : sections_) {
        sheet_ = section.sheet;
        for (Row& row : section.rows) {
            row_ = row.row;
            Text id = row.id;
            if (id == "*") continue;
            if (id.substr(0, 2) == "..") id.remove_prefix(2);
            auto number = Digits(id);
            // The range is tested before the conversion, because converting a double that does not
            // fit into int is undefined. The last test refuses fractions such as 2.5.
            if (!number || *number < 0 || *number > 32767 || *number != int(*number)) {
                Wrong(fmt::format("'{}' is no id from 0 to 32767", row.id));
                // The empty id makes the second pass skip this row.
                row.id.clear();
            } else {
                Name(section, row, int(*number));
            }
        }
    }
    for (Section& section : sections_) {
        sheet_ = section.sheet;
        defaults_ = nullptr;
        for (const Row& row : section.rows) {
            row_ = row.row;
            // Serves the rows below it until another "*" row or the end of the section. Two such
            // rows do not add up.
            if (row.id == "*") defaults_ = &row;
            if (row.id == "*" || row.id.empty()) continue;
            bool isLast = row.id[0] == '.';
            int id = int(*Digits(Text(row.id).substr(isLast ? 2 : 0)));
            // Cleared for each row, not for each table, so a cell of a later table can use an int
            // column of an earlier one.
            values_.clear();
            for (BaseTable* table : section.tables) {
                auto& records = records_[table->dataType];
                auto record = Make(section, row, *table, id);
                // A range starts at the record that was added last for this data type. Otherwise
                // first equals id and the loop below does not run.
                int first = isLast && !records.empty() ? records.back()->id : id;
                // The values between the last row and this one are interpolated.
                for (int between = first + 1; between < id; between++) {
                    // Made from the cells of the last row but with its own id. Columns that are
                    // not interpolated thus follow the last row, and formulas with "id" are
                    // calculated for this record.
                    auto middle = Make(section, row, *table, between);
                    // With 10 at id 1 and 40 at id 4, id 2 gets 10 + 30 * 1 / 3 = 20, and id 3
                    // gets 30.
                    auto ease = [&](int from, int to) {
                        return from + int(std::lround(double(to - from) * (between - first) /
                                                      (id - first)));
                    };
                    // Each round adds a record and also raises the distance by one, so this stays
                    // the record at the start of the range: one from the end for first + 1, two
                    // for first + 2.
                    const BaseData& from = *records[records.size() - size_t(between - first)];
                    for (const Column& column : table->columns()) {
                        // A value halfway between two record ids or two sets of bits would mean
                        // something unrelated, so only plain columns are interpolated. The first
                        // column is the id, which is set already.
                        if (column.meaning.kind != Meaning::Plain ||
                            &column == &table->columns()[0])
                            continue;
                        if (auto* field = std::get_if<int BaseData::*>(&column.field)) {
                            (*middle).** field = ease(from.**field, (*record).**field);
                        } else if (auto* list = std::get_if<Ints BaseData::*>(&column.field)) {
                            Ints& items = (*middle).**list;
                            // Items beyond the shorter list keep the value of the last row.
                            for (size_t i = 0; i < items.size() && i < (from.**list).size(); i++)
                                items[i] = ease((from.**list)[i], items[i]);
                        }
                    }
                    records.push_back(std::move(middle));
                }
                records.push_back(std::move(record));
            }
        }
    }
    // A table without rows is set as well, with an empty list.
    for (BaseTable* table : Data::Tables()) table->Set(std::move(records_[table->dataType]));
}

// Goes by the order of the table's columns, not of the sheet. A cell can use an int column that
// comes earlier in the table, wherever that stands in the sheet.
std::unique_ptr<BaseData> SheetReader::Make(const Section& section, const Row& row,
                                            BaseTable& table, int id) {
    auto record = table.make();
    const Origin* origin = sheets_.OriginOf(table.dataType, id);
    // An interpolated record has no origin of its own, so its faults carry the name of the row
    // that ends the range.
    if (origin) name_ = origin->name;
    values_["id"] = id;
    for (const Column& column : table.columns()) {
        bool isText = std::holds_alternative<std::string BaseData::*>(column.field) ||
                      std::holds_alternative<Texts BaseData::*>(column.field);
        if (&column == &table.columns()[0]) {
            record->id = id;
        } else if (isText) {
            FillText(*record, column, section, row);
        } else {
            // Sets the default and creates the named places, which the cells for single places
            // need. A cell for the whole column clears the list again, so its head must stand
            // before the heads of the places.
            Fill(*record, column, {}, -1);
            for (size_t i = 2; i < section.heads.size(); i++) {
                const Head& head = section.heads[i];
                if (head.column != &column) continue;
                const Lines& lines = CellOf(row, i);
                if (!lines.empty()) Fill(*record, column, lines, head.place);
            }
        }
        if (auto* field = std::get_if<int BaseData::*>(&column.field))
            values_[column.name] = (*record).**field;
    }
    return record;
}

void SheetReader::FillText(BaseData& record, const Column& column, const Section& section,
                           const Row& row) {
    Lines japanese, english;
    for (size_t i = 2; i < section.heads.size(); i++)
        if (section.heads[i].column == &column)
            (section.heads[i].english ? english : japanese) = CellOf(row, i);
    // Lines are compared by position: a third Japanese line needs a third English one. This is
    // checked whichever language is read.
    for (size_t i = 0; i < japanese.size(); i++)
        if (IsJapanese(japanese[i]) && i >= english.size())
            Wrong(column, fmt::format("'{}' has no English", japanese[i]));
    for (Text text : english)
        if (IsJapanese(text)) Wrong(column, fmt::format("'{}' is not English", text));
    // The choice is made for the whole cell, not line by line. Without any English line the other
    // language is used.
    const Lines& lines = language_ == Sheets::English && !english.empty() ? english : japanese;
    if (auto* field = std::get_if<std::string BaseData::*>(&column.field)) {
        if (lines.size() > 1) Wrong(column, "one text is enough here");
        if (!lines.empty()) record.** field = lines[0];
    } else {
        auto& texts = record.*std::get<Texts BaseData::*>(column.field);
        texts.assign(lines.begin(), lines.end());
    }
}

// Sets a field from the lines of a cell. Without lines it gets the default value.
void SheetReader::Fill(BaseData& record, const Column& column, const Lines& lines, int place) {
    // Only the first line of a cell counts. An empty cell in a record column gives -1, because 0
    // is a valid id.
    if (auto* number = std::get_if<int BaseData::*>(&column.field)) {
        if (lines.empty())
            record.** number = column.meaning.kind == Meaning::Record ? -1 : 0;
        else
            record.** number = Number(column, lines[0], true);
    } else if (auto* flag = std::get_if<bool BaseData::*>(&column.field)) {
        if (!lines.empty() && lines[0] != "yes" && lines[0] != "no")
            Wrong(column, fmt::format("'{}' is neither yes nor no", lines[0]));
        record.** flag = !lines.empty() && lines[0] == "yes";
    } else if (auto* list = std::get_if<Ints BaseData::*>(&column.field)) {
        if (place >= 0) return void((record.**list)[place] = Number(column, lines[0], true));
        (record.**list).clear();
        // The lines form one list: "1 2" above "3" gives 1, 2, 3. If places are missing at the
        // end, they become 0.
        for (Text line : lines)
            for (int value : Numbers(column, line)) (record.**list).push_back(value);
        (record.**list).resize(std::max((record.**list).size(), column.meaning.places.size()));
    } else if (auto* table = std::get_if<Ints2 BaseData::*>(&column.field)) {
        Ints2& rows = record.**table;
        if (place >= 0) {
            rows[place] = Numbers(column, lines[0]);
        } else {
            rows.clear();
            for (Text line : lines)
                for (Ints& row : Rows(column, line)) rows.push_back(std::move(row));
            rows.resize(std::max(rows.size(), column.meaning.places.size()));
        }
        // Without named places the rows keep their own lengths, as script lines must, whose length
        // depends on the code.
        if (column.meaning.places.empty()) return;
        // If a table has a row for each ability, all rows get the width of the widest one.
        size_t width = 2;
        // The rows "5" and "1 2 3" become 5 0 0 and 1 2 3.
        for (const Ints& row : rows) width = std::max(width, row.size());
        for (Ints& row : rows) row.resize(width);
    } else if (auto* grids = std::get_if<Ints3 BaseData::*>(&column.field)) {
        for (Text line : lines) {
            // Each line is one grid. "x3 1 2;3 4" adds the grid with the rows 1 2 and 3 4 three
            // times.
            int count = 1;
            std::vector<Text> words = Words(line);
            if (!words.empty() && words[0][0] == 'x' && Digits(words[0].substr(1))) {
                count = int(*Digits(words[0].substr(1)));
                line = Trim(line).substr(words[0].size());
            }
            (record.**grids).insert((record.**grids).end(), size_t(count), Rows(column, line));
        }
    }
}

// "Item herring_pie 3 >=": a word and the values that must follow it.
Ints SheetReader::ScriptLine(const Column& column, Text text) {
    // As a term, the example above gives four values: the code of Item, the id of herring_pie, 3,
    // and 1 for ">=", which is the index in kComparers. Spaces separate the words, so a formula
    // here must not contain any.
    std::vector<Text> words = Words(text);
    if (words.empty()) return {};
    Ints values{Number(column, words[0], true)};
    const Ints* operands = OperandsOf(column.meaning.kind, values[0]);
    // The number of words must match exactly. A line that fails gives an empty list, not a part of
    // one.
    if (!operands || words.size() != operands->size() + 1) {
        Wrong(column, operands ? fmt::format("{} words follow '{}', not {}", operands->size(),
                                             words[0], words.size() - 1)
                               : fmt::format("'{}' means nothing here", words[0]));
        return {};
    }
    for (size_t i = 0; i < operands->size(); i++) {
        // Each operand gets a column of its own, so its word is looked up by the meaning of the
        // operand, while messages still show the name of the real column.
        Column operand{column.name, {}, {}};
        if ((*operands)[i] >= 0) operand.meaning = {Meaning::Record, (*operands)[i], {}, {}};
        if ((*operands)[i] == PointType) operand.meaning.names = ValueNames<Param::Id>();
        if ((*operands)[i] == Comparer) {
            auto comparer = std::find(std::begin(kComparers), std::end(kComparers), words[i + 1]);
            if (comparer == std::end(kComparers))
                Wrong(column, fmt::format("'{}' does not compare", words[i + 1]));
            values.push_back(int(comparer - kComparers));
        } else {
            values.push_back(Number(operand, words[i + 1], true));
        }
    }
    return values;
}

Ints SheetReader::Numbers(const Column& column, Text text) {
    if (column.meaning.kind == Meaning::Term || column.meaning.kind == Meaning::Command)
        return ScriptLine(column, text);
    Ints values;
    for (Text word : Words(text)) values.push_back(Number(column, word, values.empty()));
    return values;
}

Ints2 SheetReader::Rows(const Column& column, Text text) {
    Ints2 rows;
    // "-" stands for no rows at all, for example to override a default. An empty text would give
    // one empty row, since Split returns at least one piece.
    if (Trim(text) == "-") return rows;
    for (Text row : Split(text, ';')) rows.push_back(Numbers(column, row));
    return rows;
}

int SheetReader::Number(const Column& column, Text text, bool isFirst) {
    if (column.meaning.kind == Meaning::Bits) {
        int bits = 0;
        // Each word goes straight to Atom, so formulas do not work here. The step through int64_t
        // allows 2147483648 for the top bit, which does not fit when a double is converted to int
        // directly.
        for (Text word : Words(text)) bits |= int(int64_t(Atom(column, word, true)));
        return bits;
    }
    // Rounded once at the end: 1/2*4 gives 2, while rounding each step would give 4.
    double value = std::round(Sum(column, Trim(text), isFirst));
    if (std::abs(value) <= INT_MAX) return int(value);
    Wrong(column, fmt::format("'{}' is too large", text));
    return 0;
}

// 2*wood+10: products are calculated before sums, from left to right. % is the remainder.
double SheetReader::Sum(const Column& column, Text text, bool isFirst) {
    // Splits at the last operator of the weakest kind, so the left part is calculated first:
    // 10-3-2 is (10-3)-2 = 5. At the start of the text a minus is a sign, so write -3*2, not 2*-3.
    // A key that contains an operator cannot be used in a formula.
    for (Text operators : {"+-", "*/%"}) {
        size_t at = text.find_last_of(operators);
        if (at == text.npos || at == 0) continue;
        double left = Sum(column, text.substr(0, at), isFirst);
        double right = Sum(column, text.substr(at + 1), isFirst);
        switch (text[at]) {
            case '+':
                return left + right;
            case '-':
                return left - right;
            case '*':
                return left * right;
            case '%':
                // A divisor of 0 gives 0 here and in the division below. The remainder has the
                // sign of the left side: -7%4 is -3.
                return right != 0 ? std::fmod(left, right) : 0;
            default:
                return right != 0 ? left / right : 0;
        }
    }
    return Atom(column, text, isFirst);
}

// The first meaning that fits wins: a number, a word or key of the column, a key with its table in
// front, a balance number, and last a column of the same row. With id 3, "10*id+5" gives 35.
double SheetReader::Atom(const Column& column, Text text, bool isFirst) {
    if (auto value = Digits(text)) return *value;
    const Meaning& meaning = column.meaning;
    if (isFirst || meaning.kind != Meaning::First) {
        for (const NamedValue& named : meaning.names)
            if (!named.name.empty() && named.name == text) return named.value;
        if (meaning.dataType != -1)
            if (int id = sheets_.IdOf(meaning.dataType, std::string(text)); id != -1) return id;
    }
    // This form works in any column, even in one without a data type.
    if (size_t dot = text.find('.'); dot != text.npos) {
        BaseTable* table = TableNamed(text.substr(0, dot));
        int id = table ? sheets_.IdOf(table->dataType, std::string(text.substr(dot + 1))) : -1;
        if (id != -1) return id;
    }
    if (auto number = sheets_.numbers_.find(std::string(text)); number != sheets_.numbers_.end())
        return number->second;
    if (auto value = values_.find(text); value != values_.end()) return value->second;
    // The message follows from what the column expects. The result 0 lets the conversion go on and
    // find further faults.
    if (meaning.dataType != -1 && isFirst)
        Wrong(column,
              fmt::format("there is no {} '{}'", Data::GetData(meaning.dataType)->name, text));
    else if (!meaning.names.empty() && isFirst)
        Wrong(column, fmt::format("'{}' is not one of its words", text));
    else
        Wrong(column, fmt::format("'{}' is not a number", text));
    return 0;
}

Sheets::Sheets(const std::filesystem::path& folder, Language language) {
    SheetReader reader(*this, language);
    std::vector<std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".tsv") paths.push_back(entry.path());
    // A directory is listed in no fixed order. Sorting decides which of two equal ids counts as
    // the first, which balance number is the last, and where a range at the start of a file
    // begins.
    std::sort(paths.begin(), paths.end());
    for (const auto& path : paths) reader.Collect(path);
    reader.Finish();
}

void Sheets::Complain(const BaseTable& table, int id, std::string_view column,
                      std::string_view text) {
    const Origin* origin = OriginOf(table.dataType, id);
    // A record without a row of its own, such as an interpolated one, is reported under the name
    // of its table, with row 0 and its id.
    Origin none{table.name, 0, "", std::to_string(id)};
    if (!origin) origin = &none;
    faults_.push_back({origin->sheet, origin->row,
                       fmt::format("{} of '{}' ({}, row {}): {}", column, origin->name,
                                   origin->sheet, origin->row, text)});
}

const Origin* Sheets::OriginOf(int dataType, int id) const {
    auto found = origins_.find({dataType, id});
    return found != origins_.end() ? &found->second : nullptr;
}

// An unknown name gives 0, which the caller cannot tell from a number that is 0.
double Sheets::Number(const std::string& name) const {
    auto found = numbers_.find(name);
    return found != numbers_.end() ? found->second : 0;
}

// -1 means that there is no such key; 0 would be a valid id.
int Sheets::IdOf(int dataType, const std::string& key) const {
    auto found = ids_.find({dataType, key});
    return found != ids_.end() ? found->second : -1;
}

namespace {

void Put(std::string& out, int value) { out += fmt::format("{}\t", value); }
// Texts from the sheets contain no tabs or line feeds, since Collect splits at both, so nothing is
// escaped.
void Put(std::string& out, const std::string& text) { out += text + '\t'; }
void Put(std::string& out, bool value) { Put(out, value ? 0 : 1); }
template <class T>
void Put(std::string& out, const List<T>& items) {
    // The count comes first, so a reader knows where a list ends. Nested lists repeat this: {{1,
    // 2}, {3}} becomes 2 2 1 2 1 3. The cast is needed because size_t converts equally well to int
    // and to bool.
    Put(out, int(items.size()));
    for (const T& item : items) Put(out, item);
}

}  // namespace

std::string Write(const BaseTable& table) {
    std::string out;
    // Records come out in the order of their ids, one line each. Ids without a record leave no
    // line.
    for (int id = 0; id < table.size(); id++) {
        const BaseData* record = table[id];
        if (!record) continue;
        for (const Column& column : table.columns())
            std::visit(
                [&]<class Member>(Member member) {
                    // A column without a field still writes a 0, so the columns after it keep
                    // their position.
                    if constexpr (std::is_same_v<Member, std::monostate>)
                        Put(out, 0);
                    else
                        Put(out, record->*member);
                },
                column.field);
        // Each value ends with a tab; the last one becomes the end of the line.
        out.back() = '\n';
    }
    return out;
}

}  // namespace game
