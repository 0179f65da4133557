/*
 * Joins a translator's pack with the templates and puts the translations into the game's text
 * files. The constructor does the work in a fixed order: the English template creates the numbered
 * records and their places, the packs fill in translations, formulas are resolved, position tags
 * are copied, and then the scale and the program's own texts are derived. Convert and Find only
 * read the finished records. A record whose translation is null keeps its original text in the
 * files.
 */
#include "language/language_pack.h"

#include <algorithm>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_ex.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/pixel_font.h"
#include "language/language.h"
#include "language/pack_template.h"

namespace morvo {

namespace {

constexpr const char* kProgramFile = "lib.language";

// The text between quotes, or else the text with its spaces
std::string Unquote(std::string_view text) {
    // Trimmed only to look for the quotes: a text without them is returned with its outer spaces.
    std::string_view inner = Trim(text);
    if (inner.size() < 2 || inner.front() != '"' || inner.back() != '"') return std::string(text);
    return std::string(inner.substr(1, inner.size() - 2));
}

// Spreadsheet programs mark the encoding at the start of the file.
std::string Decode(std::string_view file) {
    // The order matters: the UTF-32LE mark begins with the UTF-16LE mark, so it has to be tested
    // first. The marks with zero bytes need an explicit length, or they would end at the first
    // zero.
    constexpr struct {
        std::string_view mark;
        const char* encoding;
    } kMarks[] = {{"\xEF\xBB\xBF", "UTF-8"},
                  {{"\xFF\xFE\0\0", 4}, "UTF-32LE"},
                  {{"\0\0\xFE\xFF", 4}, "UTF-32BE"},
                  {"\xFF\xFE", "UTF-16LE"},
                  {"\xFE\xFF", "UTF-16BE"}};
    for (const auto& [mark, encoding] : kMarks)
        if (file.starts_with(mark)) return JString::New(file.substr(mark.size()), encoding);
    return StringUtil::GetString(file);
}

struct Line {
    std::string key, value;
};
std::vector<Line> ReadLines(std::string_view pack) {
    std::vector<Line> lines;
    for (std::string& line : StringUtil::ToLines(Decode(pack))) {
        std::erase(line, '\r');
        // Only the first comma separates, so a translation can contain commas: `#12,"a, b"` gives
        // the key "#12" and the value "a, b". Lines without a comma are dropped.
        if (size_t comma = line.find(','); comma != line.npos)
            lines.push_back({std::string(Trim(Unquote(line.substr(0, comma)))),
                             Unquote(line.substr(comma + 1))});
    }
    return lines;
}

// Quotes inside a text are written twice or more often.
std::string WithSingleQuotes(std::string text) {
    // Each run of quotes shrinks to one, however long it is: `say ""hi""` becomes `say "hi"`.
    auto end =
        std::unique(text.begin(), text.end(), [](char a, char b) { return a == '"' && b == '"'; });
    text.erase(end, text.end());
    return text;
}

// The first part of a text that has only these letters. There can be other words around it.
std::string_view FirstOf(std::string_view text, const char* letters) {
    // If none of the letters occurs, the whole text is removed and the result is empty. With
    // digits, "App 12 v3" gives "12".
    text.remove_prefix(std::min(text.find_first_of(letters), text.size()));
    return text.substr(0, text.find_first_not_of(letters));
}
// The number of the game that a pack is for
int FirstNumber(std::string_view text) {
    std::string_view digits = FirstOf(text, "0123456789");
    return digits.empty() ? -1 : ParseInt(digits);
}

std::optional<int> ToRecord(std::string_view key) {
    if (!key.starts_with('#')) return {};
    try {
        return ParseInt(key.substr(1));
    } catch (const FormatException&) {
        return {};  // a comment
    }
}

// Empty cells are kept, and there is at least one cell. The indexes from the template stay valid,
// and joining the cells gives the same text again.
std::vector<std::string> SplitKeeping(std::string_view text, char separator) {
    std::vector<std::string> cells;
    while (true) {
        size_t end = text.find(separator);
        cells.emplace_back(text.substr(0, end));
        if (end == text.npos) return cells;
        text.remove_prefix(end + 1);
    }
}

int Width(std::string_view text) {
    const PixelFont& font = PixelFont::Get(12, false);
    int width = 0;
    while (!text.empty()) width += font.Find(NextCodePoint(text)).advance;
    return width;
}

// Packs do not contain <po=…>, the position of a text in its box. So it is copied from the
// original.
std::string WithPlace(std::string text, std::string_view original) {
    // Without ">" find gives npos, and npos + 1 is 0, so the place is empty and nothing is copied.
    // A place that the text already has is removed first, so that it is not doubled.
    if (original.starts_with("<po="))
        if (auto place = original.substr(0, original.find('>') + 1); !place.empty()) {
            while (text.starts_with(place)) text.erase(0, place.size());
            text.insert(0, place);
        }
    if (original.ends_with("</po>") && !text.ends_with("</po>")) text += "</po>";
    return text;
}

int ReadScale(std::string_view value) {
    std::string percent = Lower(value.substr(0, value.find('%')));
    try {
        // −1 asks the constructor to measure the texts. "90%" gives 90, and an unreadable value
        // 100.
        return percent == "auto" ? -1 : ParseInt(percent);
    } catch (const FormatException&) {
        return 100;
    }
}

std::string CleanCode(std::string code) {
    // Keeps only letters and dashes. `c | 32` turns a capital letter into a small one, so one
    // range covers both.
    std::erase_if(code, [](char c) { return !(c == '-' || (c | 32) >= 'a') || (c | 32) > 'z'; });
    size_t dash = code.find('-');
    if (dash != code.rfind('-')) return code;  // "zh-Hant-TW"
    // Without a dash, `dash` is npos and all letters become small. "EN-us" becomes "en-US".
    for (size_t i = 0; i < code.size(); i++)
        if (code[i] != '-') code[i] = char(i < dash ? code[i] | 32 : code[i] & ~32);
    return code;
}

}  // namespace

Language::LanguagePackInfo Language::GetLanguagePackInfo(std::string_view pack) {
    LanguagePackInfo info;
    for (Line& line : ReadLines(pack)) {
        std::string key = Lower(line.key);
        // The information has to be at the start: the first key without "@" ends the search, even
        // if more such lines follow.
        if (!key.starts_with('@')) break;
        if (key == "@title") info.Title = line.value;
        if (key == "@author") info.Author = line.value;
        if (key == "@language") info.Code = CleanCode(line.value);
        if (key == "@appli") info.Appli = line.value;
        if (key == "@version")
            if (auto version = FirstOf(line.value, "0123456789."); !version.empty())
                info.Version = version;
        if (key == "@scale") info.Scale = line.value;
    }
    // A title found for the code takes precedence over the one in the pack.
    if (auto title = GetTitle(info.Code.value_or(""))) info.Title = title;
    return info;
}

LanguagePack::LanguagePack(std::string_view pack, std::string_view english,
                           std::string_view japanese, std::string_view formats,
                           std::string_view more) {
    for (const std::string& line : StringUtil::ToLines(formats, true)) {
        // "text,10,9" means that lines of "text" end with a line feed and cells with a tab.
        auto parts = StringUtil::Split(line, ",");
        formats_[Lower(parts[0])] = {char(ParseInt(parts[1])), char(ParseInt(parts[2]))};
    }
    std::vector<int> texts;
    int last = -1;
    // A line with a number starts a record; lines without one add further original cells to it.
    // Their count later tells Convert how many cells to replace.
    for (const TemplateLine& line : ReadTemplate(english)) {
        if (line.id) records_[last = *line.id] = {};
        if (line.id && line.file == "text") texts.push_back(last);
        if (last < 0) continue;
        records_[last].from.push_back(line.text);
        if (!line.id) continue;
        for (auto [row, segment] : line.places) lines_[line.file][row].push_back({segment, last});
    }
    for (auto& [file, rows] : lines_)
        for (auto& [row, places] : rows)
            std::ranges::stable_sort(places,
                                     [](auto& a, auto& b) { return a.segment < b.segment; });

    bool ours = false;
    scale = -1;
    // `more` is read first, so that the values of `pack` overwrite it. A translated record is
    // replaced with all its cells, not cell by cell.
    for (std::string_view input : {more, pack}) {
        Record* record = nullptr;
        for (const Line& line : ReadLines(input)) {
            if (line.key == "@title") title = line.value;
            if (line.key == "@author") author = line.value;
            if (line.key == "@language") code = CleanCode(line.value);
            if (line.key == "@appli") ours = FirstNumber(line.value) == Config::PID;
            if (line.key == "@scale") scale = ReadScale(line.value);
            if (auto id = ToRecord(line.key)) {
                auto found = records_.find(*id);
                // For a number that is not in the template the record becomes null, so its
                // continuation lines are ignored too and do not end up in the previous record.
                record = found == records_.end() ? nullptr : &found->second;
                if (record)
                    record->to =
                        std::make_shared<std::vector<std::string>>(1, WithSingleQuotes(line.value));
            } else if (line.key.empty() && record) {
                record->to->push_back(WithSingleQuotes(line.value));
            }
        }
    }
    // If a text refers to another one without a translation, it has none either.
    auto find = [this](int id) {
        // Three results: a translation, an empty list for a known number without one, and null for
        // an unknown number. A plain reference takes over the empty list, which becomes null
        // below.
        PackTexts found = Find(id);
        return found || !records_.contains(id) ? found
                                               : std::make_shared<PackTexts::element_type>();
    };
    // Goes through the numbers in ascending order, so a reference to a lower number gets its
    // resolved text.
    for (auto& [id, changed] : records_) ResolveFormulas(changed.to, find);
    for (auto& [id, placed] : records_) {
        if (placed.to && placed.to->empty()) placed.to = nullptr;
        if (!placed.to) continue;
        // A plain reference shares its list with the other record. Without this copy, the place of
        // one record would also be written into the text of the other.
        placed.to = std::make_shared<std::vector<std::string>>(*placed.to);
        for (std::string& text : *placed.to) text = WithPlace(text, placed.from[0]);
    }
    if (scale == -1) scale = FittingScale(texts);
    // Limited before the reduction for Thai: 250 becomes 200, and then 200 * 85 / 100 = 170.
    scale = scale <= 0 ? 100 : std::min(scale, 200);
    if (code.starts_with("th")) scale = scale * 85 / 100;  // Thai letters are high
    if (!ours) throw FormatException("The language packs for different applications.");

    if (title.empty()) title = code;
    std::string base = code.substr(0, code.find('-'));
    // From the most specific to the most general: "zh-HK" gives "zh-HK", "zh-TW", "zh".
    folders = {code};
    if (code == "zh-SG") folders.push_back("zh-CN");
    if (code == "zh-HK" || code == "zh-MO") folders.push_back("zh-TW");
    if (base != code) folders.push_back(base);

    Translations::Rows own, labels;
    // The same number connects the Japanese text with its translation. front() needs a filled
    // list, which holds because empty ones became null above.
    for (const TemplateLine& line : ReadTemplate(japanese)) {
        if (!line.id || line.file != kProgramFile) continue;
        auto found = records_.find(*line.id);
        if (found == records_.end() || !found->second.to) continue;
        for (auto [row, cell] : line.places)
            (cell == 1 ? labels : own).push_back({line.text, found->second.to->front()});
    }
    programTexts = Translations(own, true);
    programLabels = Translations(labels, true);
}

// The size in percent at which the letters of this language need as much space as the English ones.
// It is the average of about twenty texts.
int LanguagePack::FittingScale(const std::vector<int>& texts) const {
    std::vector<const Record*> longer;
    for (int id : texts) {
        const Record& record = records_.at(id);
        // Only texts with one cell on both sides can be compared.
        if (record.from.size() != 1 || !record.to || record.to->size() != 1) continue;
        size_t length = ToCodePoints(record.from[0]).size();
        if (length >= 50 && length < 200) longer.push_back(&record);
    }
    int sum = 0, count = 0;
    // 100 texts give steps of 5 and so 20 samples; below 40 texts each one is used. Texts with a
    // width of 0 are left out, as they would divide by zero.
    for (size_t i = 0; i < longer.size(); i += std::max<size_t>(longer.size() / 20, 1))
        if (int width = Width(longer[i]->to->front()))
            sum += 100 * Width(longer[i]->from[0]) / width, count++;
    int percent = count ? sum / count : 100;
    // A width of 120 against 150 gives 80. From 96 on the size stays at 100, so shorter
    // translations do not enlarge the letters.
    return percent >= 96 ? 100 : percent;
}

PackTexts LanguagePack::Find(int id) const {
    auto found = records_.find(id);
    return found == records_.end() ? nullptr : found->second.to;
}

Bytes LanguagePack::Convert(std::string_view file, Bytes data) const {
    if (!file.ends_with(".txt")) return data;
    std::string name = Lower(file.substr(file.rfind('/') + 1));
    // The check for ".txt" above guarantees that there is a dot.
    name.resize(name.rfind('.'));
    auto rows = lines_.find(name);
    auto format = formats_.find(name);
    if (rows == lines_.end() || format == formats_.end()) return data;
    auto [lineEnd, cellEnd] = format->second;
    std::string text = StringUtil::GetString(AsText(data));
    auto lines = SplitKeeping(text, lineEnd);
    for (const auto& [row, places] : rows->second) {
        if (row < 0 || size_t(row) >= lines.size()) continue;
        auto cells = SplitKeeping(lines[row], cellEnd);
        // Starts with the last place, because a translation can have more or fewer cells
        for (auto place = places.rbegin(); place != places.rend(); ++place) {
            const Record& record = records_.at(place->record);
            // A segment equal to the number of cells is allowed and appends the translation to the
            // line.
            if (!record.to || place->segment < 0 || size_t(place->segment) > cells.size()) continue;
            auto from = cells.begin() + place->segment;
            auto to = from + std::min(long(record.from.size()), cells.end() - from);
            // With the cells a, b, c, segment 1 and one original cell, the translation x, y gives
            // a, x, y, c.
            cells.insert(cells.erase(from, to), record.to->begin(), record.to->end());
        }
        lines[row] = fmt::to_string(fmt::join(cells, std::string(1, cellEnd)));
    }
    text = fmt::to_string(fmt::join(lines, std::string(1, lineEnd)));
    return {text.begin(), text.end()};
}

}  // namespace morvo
