/*
 * Lists the texts in which two language versions of the same data differ, and where they stand, as
 * templates for language packs. MakeTemplates compares the files cell by cell and hands the
 * differing cells, then the built-in texts, to Templates. That class merges repeated texts and
 * writes its list once per language. Both lists come from the same sequence, so a text has the
 * same number and places in both.
 */
#include "templates.h"

#include <map>
#include <set>
#include <tuple>

#include "base/string_util.h"
#include "base/text.h"
#include "io/checksum.h"
#include "language/builtin_texts.h"
#include "language/translations.h"

namespace game {
namespace {

struct Text {
    std::string file, japanese, english, places;
};

class Templates {
  public:
    // A text that occurs again in the same file with the same translation gets no second entry,
    // just another place: rows 3 and 7, cell 1, become "3-1&7-1".
    void Add(const std::string& file, size_t line, size_t cell, const std::string& japanese,
             const std::string& english) {
        auto [known, isNew] = known_.try_emplace({file, japanese, english}, texts_.size());
        if (isNew) texts_.push_back({file, japanese, english});
        std::string& places = texts_[known->second].places;
        places += fmt::format("{}{}-{}", places.empty() ? "" : "&", line, cell);
    }

    // The number of a text stays the same when other texts are added or removed. Otherwise existing
    // translations would be lost.
    std::string Write(std::string Text::*language) const {
        constexpr int kNumbers = 1'000'000'000;
        std::set<int> taken;
        std::string out;
        for (const Text& text : texts_) {
            // The English text is not part of the checksum, so rewording it keeps the number.
            // Entries that differ only in English start at the same number, and the later one
            // moves up to the next free one.
            uint64_t sum = morvo::CRC64::GetValue(morvo::AsBytes(text.file + text.japanese));
            auto id = int(sum % kNumbers);
            while (!taken.insert(id).second) id++;
            out += fmt::format("{},{},{},{}\n", id, text.file, text.places, text.*language);
        }
        return out;
    }

  private:
    std::vector<Text> texts_;
    std::map<std::tuple<std::string, std::string, std::string>, size_t> known_;
};

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    return morvo::StringUtil::Split(text, separator, false, false, false);
}

}  // namespace

Entries MakeTemplates(const Entries& japanese, const Entries& english) {
    std::map<std::string, std::string_view> tables;
    for (const auto& [name, bytes] : japanese) tables[name] = morvo::AsText(bytes);
    Templates templates;
    std::string formats;
    for (const auto& [name, bytes] : english) {
        std::string file = name.substr(0, name.rfind('.'));
        formats += fmt::format("{}{},10,9", formats.empty() ? "" : "\n", file);
        auto table = tables.find(name);
        auto rows = Split(morvo::AsText(bytes), "\n");
        auto from = table == tables.end() ? rows : Split(table->second, "\n");
        // Rows and cells are matched by position; `at` throws if the Japanese table is shorter.
        for (size_t row = 0; row < rows.size(); row++) {
            auto cells = Split(rows[row], "\t"), original = Split(from.at(row), "\t");
            // In files that are not tables, the first cell is the Japanese text.
            if (table == tables.end()) original.assign(cells.size(), cells.at(0));
            for (size_t i = 0; i < cells.size(); i++)
                if (cells[i] != original.at(i)) templates.Add(file, row, i, original[i], cells[i]);
        }
    }
    auto addOwn = [&](const morvo::BuiltinText* texts, size_t count, size_t cell) {
        for (size_t i = 0; i < count; i++) {
            std::string from = texts[i].japanese, to = texts[i].english;
            // A line break inside a text would split its line in the output.
            for (std::string* text : {&from, &to}) morvo::ReplaceAll(*text, "\n", "<br>");
            templates.Add("lib.language", i, cell, from, to);
        }
    };
    // Both lists count from 0 under the same file name; the cell, 0 or 1, keeps their places
    // apart.
    addOwn(morvo::builtinTexts, morvo::builtinTextCount, 0);
    addOwn(morvo::builtinSoftLabels, morvo::builtinSoftLabelCount, 1);
    return {{"language_pack_template_en.txt", morvo::ToBytes(templates.Write(&Text::english))},
            {"language_pack_template_ja.txt", morvo::ToBytes(templates.Write(&Text::japanese))},
            {"language_pack_format.txt", morvo::ToBytes(formats)}};
}

}  // namespace game
