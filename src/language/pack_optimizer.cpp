/*
 * Shortens a language pack and writes it again as CSV text. The template gives the source texts by
 * number, the pack gives the translations, and both meet in a map of records. Names that differ
 * only in their closing number become formulas first; then packs in language.dat that fit the
 * machine's locale replace translations of equal source texts. At the end the records are written
 * in order of their number, into one pack or two.
 */
#include <algorithm>
#include <charconv>
#include <map>

#include "base/compat_plugin.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"
#include "language/pack_template.h"
#include "language/translations.h"
#include "language/translator_pack.h"

namespace morvo {

namespace {

struct Record {
    std::string file;
    std::vector<std::string> from, to;  // one for each cell; quotes in `to` are doubled
    const Record* reference = nullptr;  // the record whose translation it uses
    bool isOther = false;               // translated by another program
};
using Records = std::map<int, Record>;

// Takes off one outer pair of quotes and leaves doubled quotes inside as they are, so the text can
// later be written between quotes without escaping it again.
std::string WithoutQuotes(std::string cell) {
    if (cell.size() < 2 || cell.front() != '"' || cell.back() != '"') return cell;
    return cell.substr(1, cell.size() - 2);
}

// A line without a number adds a cell to the record before it. Such lines at the very start are
// dropped, and a number that appears twice starts its record anew.
Records MakeRecords(std::string_view source) {
    Records records;
    Record* last = nullptr;
    for (const TemplateLine& line : ReadTemplate(source)) {
        if (line.id) {
            last = &records[*line.id];
            *last = {.file = line.file, .from = {}, .to = {}};
        }
        if (last) last->from.push_back(line.text);
    }
    return records;
}

int CountCharacters(const std::vector<std::string>& texts) {
    int count = 0;
    for (const std::string& text : texts) count += CountCodePoints(text);
    return count;
}

// Finds texts that differ from an earlier one only in the number at the end. Returns how many
// characters need no translation any more.
int ReferToNames(Records& records) {
    int saved = 0;
    std::map<std::string, NameElement> names;
    for (auto& [id, record] : records) {
        if (record.from.size() != 1 || record.to.size() != 1) continue;
        NameElement name(id, record.from[0]);
        if (name.Text.empty()) continue;
        // The records come by rising number, so the first owner of a name has the lowest one. Only
        // later records become references; a reference therefore points to a record with its own
        // translation, and there are no chains.
        auto [known, isNew] = names.try_emplace(name.Text, name);
        if (isNew) continue;
        const NameElement& first = known->second;
        saved += CountCharacters(record.to);
        // With "Sword+2" as number 12, "Sword+3" becomes =MID(#00012,1,-2)&'+3', where the 2 is
        // the length of "+2" in code points. Two equal texts without a number at the end give just
        // =#00012.
        record.to[0] = first.Footer.empty() && name.Footer.empty()
                           ? fmt::format("=#{:05}", first.Id)
                           : fmt::format("=MID(#{:05},1,-{})&'{}'", first.Id,
                                         ToCodePoints(first.Footer).size(), name.Footer);
        record.reference = &records.at(first.Id);
    }
    return saved;
}

// The value of a line like "@title" at the start. Empty if there is none
std::pair<size_t, size_t> FindValue(std::string_view pack, std::string_view key) {
    // In "@title","English" the key is at 1 and the comma at 8, so the result is 10 and 17. A
    // value that exists begins after a comma, never at 0, so callers can take 0 as absent.
    size_t at = pack.find(key), comma = pack.find(',', at);
    if (at == pack.npos || comma == pack.npos) return {};
    size_t begin = comma + 1 + (pack.substr(comma + 1).starts_with('"') ? 1 : 0);
    return {begin, std::min(pack.find_first_of("\"\r\n", begin), pack.size())};
}

// The program's pack for this machine. A pack for its country is preferred to one for its language
std::string FindPack(const JarInflater& archive, const std::string& folder) {
    std::string locale = Lower(JLocale::GetDefault().ToString()), found;
    int best = 0;
    for (const std::string& name : archive.GetFiles()) {
        if (!name.starts_with(folder + "/") || !name.ends_with(".csv")) continue;
        auto data = archive.GetData(name).value();
        std::string_view pack = AsText(data);
        auto [begin, end] = FindValue(pack, "@language");
        std::string code = Lower(pack.substr(begin, end - begin));
        // On a machine with fr-ca, a pack for fr-ca counts 2, one for fr counts 1 and one for
        // fr-fr counts 0. Among equals the first in the archive stays.
        int fits = code == locale ? 2 : code == locale.substr(0, locale.find('-')) ? 1 : 0;
        if (fits > best) best = fits, found = name;
    }
    return found;
}

// Returns the same number as ReferToNames.
int TakeFrom(const JarInflater& archive, const std::string& folder, Records& records,
             std::string& head, std::string& footer) {
    std::string name = FindPack(archive, folder);
    if (name.empty()) return 0;
    auto source = archive.GetData(folder + "/language_pack_template_ja.txt");
    if (!source) throw MorvoException(folder + " has no language_pack_template_ja.txt");
    std::string pack = StringUtil::GetString(AsText(archive.GetData(name).value()));
    for (const char* key : {"@title", "@language", "@author"}) {
        auto [from, fromEnd] = FindValue(pack, key);
        auto [to, toEnd] = FindValue(head, key);
        if (to && from) head.replace(to, toEnd - to, pack, from, fromEnd - from);
    }
    // A name that ends in _fr.csv gives the footer fr. Without an underscore `word` is the whole
    // stem, and the footer keeps its earlier value.
    std::string stem = name.substr(0, name.size() - 4), word = stem.substr(stem.rfind('_') + 1);
    if (word.size() < stem.size() && !word.empty() && std::ranges::all_of(word, isalpha))
        footer = word;

    Records other = MakeRecords(StringUtil::GetString(AsText(*source)));
    // Translations with formulas are left out, because their numbers belong to the other program's
    // records and would mean different texts here.
    for (auto& [id, to] : Language::ReadLangPackRecords(pack))
        if (auto found = other.find(id); found != other.end())
            if (std::ranges::none_of(to, [](auto& text) { return text.starts_with('='); }))
                found->second.to = to;
    // Numbers can differ between programs, so a record is recognised by its file and all of its
    // source cells. The pointers lead into `other`, which must outlive this map.
    std::map<std::pair<std::string, std::vector<std::string>>, const Record*> translated;
    for (const auto& [id, record] : other)
        if (!record.to.empty()) translated.try_emplace({record.file, record.from}, &record);
    int saved = 0;
    for (auto& [id, record] : records) {
        auto found = translated.find({record.file, record.from});
        // A reference keeps its formula and so follows the new translation of the record it points
        // to.
        if (record.reference || found == translated.end()) continue;
        saved += CountCharacters(record.to);
        record.to = found->second->to;
        record.isOther = true;
    }
    return saved;
}

}  // namespace

// Lines with other keys, such as @title, are ignored and do not end the current record. If a
// number comes twice, its cells are added to the earlier ones.
std::map<int, std::vector<std::string>> Language::ReadLangPackRecords(std::string_view pack) {
    std::map<int, std::vector<std::string>> records;
    std::vector<std::string>* last = nullptr;
    for (std::string& line : StringUtil::ToLines(pack)) {
        std::erase(line, '\r');
        size_t comma = line.find(',');
        if (comma == line.npos) continue;
        std::string key = WithoutQuotes(line.substr(0, comma));
        if (key.starts_with('#')) {
            int id = 0;
            const char *begin = key.data() + 1, *end = key.data() + key.size();
            // The whole rest must be a number: #00012 gives 12, while #12a or a number too large
            // for an int skips the line.
            if (auto [at, error] = std::from_chars(begin, end, id);
                error != std::errc() || at != end)
                continue;
            if (id < 0) throw IllegalFileException(fmt::format("a text with the number {}", id));
            last = &records[id];
        }
        if (last && (key.empty() || key.starts_with('#')))
            last->push_back(WithoutQuotes(line.substr(comma + 1)));
    }
    return records;
}

Language::OptimizedPack Language::OptimizeLanguagePack(std::string_view data,
                                                       std::string_view templateSource,
                                                       bool separate) {
    std::string head(data.substr(0, data.find("\n\"#"))), footer;
    Records records = MakeRecords(templateSource);
    for (auto& [id, to] : Language::ReadLangPackRecords(data)) records[id].to = to;
    // This must come before ReferToNames, which keeps pointers to records and must refer only to
    // translated ones.
    std::erase_if(records, [](const auto& record) { return record.second.to.empty(); });
    if (records.empty()) throw FormatException("a language pack without texts");
    int before = 0;
    for (const auto& [id, record] : records) before += CountCharacters(record.to);
    int after = before - ReferToNames(records);

    if (auto packed = AssetReader::GetData("language.dat")) {
        JarInflater archive(std::move(*packed));
        std::vector<std::string> folders;
        for (const std::string& name : archive.GetFiles())
            if (size_t slash = name.rfind('/'); slash != name.npos)
                if (std::string folder = name.substr(0, slash);
                    std::ranges::find(folders, folder) == folders.end())
                    folders.push_back(folder);
        for (const std::string& folder : folders)
            after -= TakeFrom(archive, folder, records, head, footer);
    }

    std::string original = head, copy;
    for (const auto& [id, record] : records) {
        // A formula has to be in the same pack as the record it refers to, so that record decides
        // where it goes.
        const Record& source = record.reference ? *record.reference : record;
        std::string& pack = separate && source.isOther ? copy : original;
        std::string key = fmt::format("\"#{:05}\"", id);
        for (const std::string& text : record.to)
            pack += fmt::format("\n{},\"{}\"", std::exchange(key, ""), text);
    }
    if (!copy.empty()) copy = head + copy;
    // The lengths of new formulas are not counted. 2000 characters before and 1500 after give 25%;
    // max prevents a division by zero if all texts are empty.
    Log::Info(fmt::format("言語パックの最適化:{} => {} 文字 (-{}%)", before, after,
                          (before - after) * 100 / std::max(before, 1)));
    return {footer, original, copy};
}

}  // namespace morvo
