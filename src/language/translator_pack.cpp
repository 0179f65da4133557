/*
 * Writes the game's texts as a CSV pack for translators. MakeLangPackTemplate writes a head of @
 * lines, then goes through the template and takes the cells from the loaded pack, from the library
 * or from the template itself. The full pack is stored as text.txt before OptimizeLanguagePack
 * shortens it, and the result is returned with a file name. NameElement splits a name from its
 * number, which the optimizer uses to find related names.
 */
#include "language/translator_pack.h"

#include <algorithm>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/asset_reader.h"
#include "io/storage.h"
#include "language/language.h"
#include "language/language_pack.h"
#include "language/pack_template.h"
#include "language/translations.h"

namespace morvo {

namespace {

// Removes the position of a text in its box, because translators do not need it.
std::string WithoutPlace(std::string text) {
    while (true) {
        // One tag goes in a round, so repeated ones disappear as well: "<po=1,2>Hi</po>" becomes
        // "Hi" after two rounds.
        size_t end = text.find('>');
        if (text.starts_with("<po=") && end != text.npos)
            text.erase(0, end + 1);
        else if (text.ends_with("</po>"))
            text.resize(text.size() - 5);
        else
            return text;
    }
}

void AddLine(std::string& pack, const std::string& key, std::string value) {
    ReplaceAll(value, "\"", "\"\"");
    // The line break comes before a line, not after it, so the pack does not end with an empty
    // line.
    if (!pack.empty()) pack += '\n';
    pack += key.empty() ? fmt::format(",\"{}\"", value) : fmt::format("\"{}\",\"{}\"", key, value);
}

std::string FileName(bool japanese, std::string footer, const std::string& code) {
    // The footer of a pack found in the archive comes first. Otherwise Japanese gives ja, en-us
    // gives none, and another code is used itself, so pt-BR ends in _pt_BR.
    if (footer.empty() && japanese) footer = "ja";
    if (footer.empty() && Lower(code) != "en-us") footer = code;
    std::string name = Config::OUTPUT_CSV_NAME;
    if (!footer.empty()) name += "_" + footer;
    std::ranges::replace(name, '-', '_');
    // The cast is needed because isalnum must not get a negative value.
    std::erase_if(name, [](char c) { return !isalnum(uint8_t(c)) && c != '_'; });
    return name + ".csv";
}

}  // namespace

NameElement::NameElement(int id, const std::string& source) : Id(id) {
    // Code points are needed because a Roman numeral such as Ⅱ has several bytes in UTF-8. "Potion
    // Ⅱ" gives "Potion " and "Ⅱ"; a text of number characters alone has an empty Text.
    std::u32string all = ToCodePoints(source);
    auto isNumber = [](char32_t c) {
        return c == '+' || c == '-' || (c >= '0' && c <= '9') || (c >= U'Ⅰ' && c <= U'Ⅹ');
    };
    size_t length = all.size();
    while (length > 0 && isNumber(all[length - 1])) length--;
    Text = FromCodePoints(all.substr(0, length));
    Footer = FromCodePoints(all.substr(length));
}

Language::Library Language::ReadLibrary(std::span<const Bytes> parts) {
    constexpr size_t kRows = 1000;
    if (parts.size() > 2) throw FormatException("a library of texts has two parts");
    List<std::string> columns[2] = {List<std::string>(kRows), List<std::string>(kRows)};
    // The number before the comma is the row in which a text and its translation meet, so the two
    // parts can have different orders.
    for (size_t part = 0; part < parts.size(); part++)
        for (std::string& line : StringUtil::ToLines(Trim(AsText(parts[part])), true)) {
            std::erase(line, '\r');
            size_t comma = line.find(',');
            if (comma == line.npos) throw FormatException("library of texts: " + line);
            std::string text = line.substr(comma + 1);
            text.erase(0, text.find_first_not_of('"'));
            text.erase(text.find_last_not_of('"') + 1);
            columns[part][size_t(ParseInt(line.substr(0, comma)))] = text;
        }
    Library library;
    // Rows that have only one of the two are left out, so a single part gives an empty library.
    for (size_t row = 0; row < kRows; row++)
        if (!columns[0][row].empty() && !columns[1][row].empty())
            library.emplace_back(columns[0][row], columns[1][row]);
    return library;
}

Language::TranslatorPack Language::MakeLangPackTemplate(bool japanese, int version, bool separate,
                                                        Library library) {
    const LanguagePack* loaded = GetLoadedPack();
    const LanguagePack* shown = Config::DEBUG ? loaded : nullptr;
    const char* name = japanese ? "language_pack_template_ja.txt" : "language_pack_template_en.txt";
    auto data = AssetReader::GetData(name);
    if (!data) throw MorvoException(fmt::format("{} is missing", name));
    std::string source = StringUtil::GetString(AsText(*data)), text;
    std::erase(source, '\r');

    AddLine(text, "@title", shown ? shown->title : japanese ? "日本語" : "English");
    AddLine(text, "@language", shown ? shown->code : japanese ? "ja-JP" : "en-US");
    AddLine(text, "@scale", "auto");
    AddLine(text, "@appli", fmt::format("{} - Do not change", Config::PID));
    // A version of 105 is written as 1.05.
    AddLine(text, "@version",
            fmt::format("{}.{:02} - Do not change", version / 100, version % 100));
    AddLine(text, "@author", "Your Name");

    bool taken = false;  // the whole record, including the following cells
    for (const TemplateLine& line : ReadTemplate(source)) {
        std::string key = line.id ? fmt::format("#{:05}", *line.id) : "";
        // The cells of the loaded pack were all written at the line with the number, so the
        // template's following cells must not be added again.
        if (taken && key.empty()) continue;
        PackTexts translated = shown && line.id ? shown->Find(*line.id) : nullptr;
        taken = translated && !translated->empty();
        if (taken) {
            for (const std::string& cell : *translated) AddLine(text, std::exchange(key, ""), cell);
            continue;
        }
        std::string cell = line.text;
        auto known = std::ranges::find(library, cell, &Library::value_type::first);
        if (line.file == "lib.language" && !japanese && !Config::DEBUG && known != library.end()) {
            cell = known->second;
            // An entry is used once. If the library has the same text twice, with "Yes" and then
            // "OK", the first line gets "Yes" and the second "OK".
            library.erase(known);
        }
        cell = WithoutPlace(cell);
        if (!cell.empty()) AddLine(text, key, cell);
    }
    Storage::Write(Storage::MEDIA_DATAFOLDER, "text.txt", ToBytes(text));

    // If the optimizer throws, these values remain and the full pack is returned.
    OptimizedPack optimized{.fileFooter = "", .originalText = text, .copyText = ""};
    try {
        optimized = OptimizeLanguagePack(text, source, separate && japanese && !loaded);
    } catch (const std::exception& error) {
        if (Config::DEBUG) throw;
        Log::Info("language pack", error);  // the pack can be used as it is
    }
    std::string file = FileName(japanese, optimized.fileFooter, shown ? shown->code : "en-US");
    Log::Info(fmt::format("OUTPUT_NAME    file[{}]", file));
    return {file, optimized.originalText, optimized.copyText};
}

}  // namespace morvo
