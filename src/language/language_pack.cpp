#include "language/language_pack.h"

#include <algorithm>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/pack_template.h"

namespace morvo {

namespace {

constexpr const char* programFile = "lib.language";

std::string Unquote(std::string text) {
    text = std::string(Trim(text));
    if (text.size() < 2 || text.front() != '"' || text.back() != '"') return text;
    text = text.substr(1, text.size() - 2);
    ReplaceAll(text, "\"\"", "\"");
    return text;
}

struct Line {
    std::string key, value;
};
std::vector<Line> ReadLines(std::string_view pack) {
    std::vector<Line> lines;
    for (const std::string& line : StringUtil::ToLines(pack))
        if (size_t comma = line.find(','); comma != line.npos)
            lines.push_back({Unquote(line.substr(0, comma)), Unquote(line.substr(comma + 1))});
    return lines;
}

// The product that a pack is for, whatever is said about it
int FirstNumber(std::string_view text) {
    size_t begin = std::min(text.find_first_of("0123456789"), text.size());
    size_t end = std::min(text.find_first_not_of("0123456789", begin), text.size());
    return begin == end ? -1 : ParseInt(text.substr(begin, end - begin));
}

std::optional<int> ToRecord(std::string_view key) {
    if (!key.starts_with('#')) return {};
    try {
        return ParseInt(key.substr(1));
    } catch (const FormatException&) {
        return {};  // a comment
    }
}

std::vector<std::string> SplitKeeping(std::string_view text, char separator) {
    std::vector<std::string> cells;
    while (true) {
        size_t end = text.find(separator);
        cells.emplace_back(text.substr(0, end));
        if (end == text.npos) return cells;
        text.remove_prefix(end + 1);
    }
}

std::string CleanCode(std::string code) {
    std::erase_if(code, [](char c) { return !(c == '-' || (c | 32) >= 'a') || (c | 32) > 'z'; });
    size_t dash = code.find('-');
    for (size_t i = 0; i < code.size(); i++)
        if (code[i] != '-') code[i] = char(i < dash ? code[i] | 32 : code[i] & ~32);
    return code;
}

}  // namespace

LanguagePack::Info LanguagePack::ReadInfo(std::string_view pack) {
    Info info;
    for (Line& line : ReadLines(pack)) {
        std::string key = Lower(line.key);
        if (!key.starts_with('@')) break;
        if (key == "@title") info.Title = line.value;
        if (key == "@author") info.Author = line.value;
        if (key == "@language") info.Code = CleanCode(line.value);
        if (key == "@appli") info.Appli = line.value;
        if (key == "@version") info.Version = line.value;
        if (key == "@scale") info.Scale = line.value;
    }
    return info;
}

LanguagePack::LanguagePack(std::string_view pack, std::string_view english,
                           std::string_view japanese) {
    std::map<int, int> programRecords;  // of the program's own texts
    int last = -1;
    for (const TemplateLine& line : ReadTemplate(english)) {
        if (line.id) last = *line.id;
        if (last < 0) continue;
        records_[last].from.push_back(line.text);
        if (!line.id) continue;
        for (auto [row, segment] : line.places) lines_[line.file][row].push_back({segment, last});
    }
    for (auto& [file, rows] : lines_)
        for (auto& [row, places] : rows)
            std::stable_sort(places.begin(), places.end(),
                             [](auto& a, auto& b) { return a.segment < b.segment; });

    Record* record = nullptr;
    bool ours = false;
    for (const Line& line : ReadLines(pack)) {
        if (line.key == "@title") title = line.value;
        if (line.key == "@author") author = line.value;
        if (line.key == "@language") code = CleanCode(line.value);
        if (line.key == "@appli") ours = FirstNumber(line.value) == Config::PID;
        if (line.key == "@scale") {
            std::string percent = line.value.substr(0, line.value.find('%'));
            scale = Lower(percent) == "auto" ? -1 : ParseInt(percent);
        }
        if (auto id = ToRecord(line.key)) {
            auto found = records_.find(*id);
            record = found == records_.end() ? nullptr : &found->second;
            if (record) record->to = std::make_shared<std::vector<std::string>>(1, line.value);
        } else if (line.key.empty() && record) {
            record->to->push_back(line.value);
        }
    }
    auto find = [&](int id) {
        auto found = records_.find(id);
        return found == records_.end() ? nullptr : found->second.to;
    };
    for (auto& [id, changed] : records_) ResolveFormulas(changed.to, find);
    if (!ours) throw FormatException("The language packs for different applications.");

    std::string base = code.substr(0, code.find('-'));
    folders = {code};
    if (code == "zh-SG") folders.push_back("zh-CN");
    if (code == "zh-HK" || code == "zh-MO") folders.push_back("zh-TW");
    if (base != code) folders.push_back(base);

    Translations::Rows rows;
    for (const TemplateLine& line : ReadTemplate(japanese)) {
        if (!line.id || line.file != programFile) continue;
        auto found = records_.find(*line.id);
        if (found != records_.end() && found->second.to)
            rows.push_back({line.text, found->second.to->front()});
    }
    programTexts = Translations(rows, true);
}

Bytes LanguagePack::Convert(std::string_view file, Bytes data) const {
    std::string name = Lower(file.substr(file.rfind('/') + 1));
    if (!name.ends_with(".txt")) return data;
    auto rows = lines_.find(name.substr(0, name.size() - 4));
    if (rows == lines_.end()) return data;
    std::string text(data.begin(), data.end());
    auto lines = SplitKeeping(text, '\n');
    for (const auto& [row, places] : rows->second) {
        if (row < 0 || size_t(row) >= lines.size()) continue;
        auto cells = SplitKeeping(lines[size_t(row)], '\t');
        // From the back, since a translation may have more or fewer cells
        for (auto place = places.rbegin(); place != places.rend(); ++place) {
            const Record& record = records_.at(place->record);
            if (!record.to || place->segment < 0 || size_t(place->segment) > cells.size()) continue;
            auto from = cells.begin() + place->segment;
            auto to = from + std::min(long(record.from.size()), cells.end() - from);
            cells.insert(cells.erase(from, to), record.to->begin(), record.to->end());
        }
        lines[size_t(row)] = fmt::to_string(fmt::join(cells, "\t"));
    }
    text = fmt::to_string(fmt::join(lines, "\n"));
    return {text.begin(), text.end()};
}

}  // namespace morvo
