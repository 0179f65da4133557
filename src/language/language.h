#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// Texts are translated by their Japanese original. Use all of this only on the UI thread.
namespace Language {

enum { JAPANESE, ENGLISH };

void Init();    // selects the language of the machine
void Update();  // call it in each update; removes unused translations

int Get();
void Set(int language);
bool Japanese();
bool English();
std::string GetLanguageCode();
std::string GetFolder();
bool IsJapaneseStyleTextLayout();
bool IsJapaneseStyleCalendar();
bool IsUSA();
bool GetTranslateEnable();
void SetTranslateEnable(bool on);

// The text in the current language, or the text itself. With tabCheck the parts between tabs are
// translated separately.
std::string TranslateText(std::string_view text, bool tabCheck = true);
// The same without a copy. The result is valid until the next update.
std::string_view Find(std::string_view text);
// Translates a text and replaces <0>, <1> … by the parts of `arg`, which are separated by tabs and
// translated, too.
std::string LT(std::string_view text, std::string_view arg = {});
std::string LT(std::string_view text, int64_t arg);
std::string LT(std::string_view text, const std::exception& error);
// The same with a list of arguments. Use it for names chosen by players, because these can contain
// tabs.
std::string LT(std::string_view text, const List<std::string>& args);
template <class First, class Second, class... Rest>
std::string LT(std::string_view text, const First& first, const Second& second,
               const Rest&... rest) {
    return LT(text, List<std::string>{fmt::format("{}", first), fmt::format("{}", second),
                                      fmt::format("{}", rest)...});
}
std::string TranslateSoftLabel(std::string_view label);

// Whether a text has Japanese letters while another language is used. Texts typed by the player do
// not count
bool IsForeign(std::string_view text);
void AddPlayerText(std::string_view typed);

// Rows with a Japanese text and its translation, as in "text.txt" and "softkey.txt".
using Rows = std::vector<std::vector<std::string>>;
Rows ReadRows(std::string_view file, bool escapes);
void SetTextTable(const Rows& rows);
void SetSoftLabelTable(const Rows& rows);
void ClearTextTable();
void ClearSoftLabelTable();

void LoadTranslateTable();  // both files, from the archive of the current language

// Language packs: files with translations. They are included in the game, or the player has added
// them
struct PackFile {
    std::string title, file, code;  // "a.csv", or "a.csv,b.csv" if a second file completes it
};
const std::vector<PackFile>& GetSystemLanguagePackFiles();
// `file` is "*Japanese", "*English", a file of the language archive, or the place from which `data`
// comes
bool SetLanguagePack(const std::string& file, std::optional<Bytes> data = {}, bool save = false);
std::string GetLanguagePackFile();
std::optional<std::string> GetTitle(std::string_view code);  // name of a language in that language
std::optional<std::string> GetCustomLanguagePackLocation();
std::vector<std::string> GetLanguagePackFolders();
bool GetUseResourceLanguage();
// For this thread: whether files of the language pack are preferred.
void SetUseResourceLanguage(bool on);
bool IsLanguageSwitch();
bool IsLanguageCreate();
int GetFontScale();  // in percent
// Translate a text file of an archive, a text, and a label with the language pack
Bytes ConvertLanguagePack(std::string_view file, Bytes data);
const std::string* FindInPack(std::string_view text);
const std::string* FindLabelInPack(std::string_view label);

// Called after translations have changed, because the layout of texts must be updated.
inline void (*onChange)() = nullptr;

}  // namespace Language

}  // namespace morvo
