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

// What a pack tells of itself before its texts
struct LanguagePackInfo {
    std::optional<std::string> Title, Author, Code, Appli, Version, Scale;
};
LanguagePackInfo GetLanguagePackInfo(std::string_view pack);

}  // namespace Language

// The texts of the game in another language, as a translator writes them: a number of the template
// and its translation on each line, with commas between. The template tells where in the game's
// text files each number stands.
class LanguagePack {
  public:
    // Throws for a pack of another game or one that cannot be read. `japanese` is the template with
    // the Japanese texts. A line of `formats` names a file that can be translated and the codes of
    // the characters between its lines and between its cells. What the pack lacks is taken from a
    // second pack, `more`.
    LanguagePack(std::string_view pack, std::string_view english, std::string_view japanese,
                 std::string_view formats = "text,10,9", std::string_view more = {});

    // Translates a text file.
    Bytes Convert(std::string_view file, Bytes data) const;
    PackTexts Find(int id) const;  // null: it is not translated

    std::string code = "en-US", title = "English", author;
    int scale = 100;                           // the size of its letters, in percent
    std::vector<std::string> folders;          // in which files of this language lie, best first
    Translations programTexts, programLabels;  // of the program itself

  private:
    struct Record {
        std::vector<std::string> from;  // one for each cell
        PackTexts to;                   // null: no translation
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
    std::map<std::string, std::map<int, std::vector<Position>>, std::less<>> lines_;  // by file
    std::map<std::string, Format, std::less<>> formats_;
};

namespace Language {
const LanguagePack* GetLoadedPack();  // null: the texts that come with the program are shown
// Shows the texts of a pack, whatever the player has chosen; without `data` those of the program.
// What it lacks is taken from a second one. Throws for a pack that cannot be used; then all is as
// it was.
void LoadLanguagePack(const std::optional<Bytes>& data,
                      const std::optional<Bytes>& partialData = {});
}  // namespace Language

}  // namespace morvo
