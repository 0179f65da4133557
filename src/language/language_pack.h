#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"
#include "language/pack_formulas.h"
#include "language/translations.h"

namespace morvo {

namespace Language {

// The information at the start of a pack
struct LanguagePackInfo {
    std::optional<std::string> Title, Author, Code, Appli, Version, Scale;
};
LanguagePackInfo GetLanguagePackInfo(std::string_view pack);

}  // namespace Language

// The texts of the game in another language, written by a translator. Each line has a number of the
// template and its translation, separated by commas. The template tells the place of each number in
// the game's text files.
class LanguagePack {
  public:
    // Throws if the pack is for another game or cannot be read. `japanese` is the template with the
    // Japanese texts. Each line of `formats` contains a file that can be translated, and the codes
    // of the separators between its lines and its cells. Missing texts are taken from a second
    // pack, `more`.
    LanguagePack(std::string_view pack, std::string_view english, std::string_view japanese,
                 std::string_view formats = "text,10,9", std::string_view more = {});

    // Translates a text file.
    Bytes Convert(std::string_view file, Bytes data) const;
    PackTexts Find(int id) const;  // null: it is not translated

    std::string code = "en-US", title = "English", author;
    int scale = 100;                   // size of the letters in percent
    std::vector<std::string> folders;  // folders with files for this language, best one first
    Translations programTexts, programLabels;  // for the program itself

  private:
    struct Record {
        std::vector<std::string> from;  // one text for each cell
        PackTexts to;                   // null: not translated
    };
    struct Position {
        int segment;
        int record;
    };
    struct Format {
        char line, cell;
    };
    int FittingScale(const std::vector<int>& texts) const;

    std::map<int, Record> records_;
    std::map<std::string, std::map<int, std::vector<Position>>, std::less<>> lines_;  // index: file
    std::map<std::string, Format, std::less<>> formats_;
};

namespace Language {
const LanguagePack* GetLoadedPack();  // null: the texts of the program are used
// Uses the texts of a pack, without checking the player's choice. Without `data` it uses the texts
// of the program. Missing texts are taken from a second pack. Throws if the pack cannot be used;
// then nothing has changed.
void LoadLanguagePack(const std::optional<Bytes>& data,
                      const std::optional<Bytes>& partialData = {});
}  // namespace Language

}  // namespace morvo
