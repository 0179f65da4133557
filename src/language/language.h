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

// Texts are looked up by their Japanese source text. All of this belongs to the UI thread.
namespace Language {

enum { JAPANESE, ENGLISH };

void Init();    // chooses the language of the machine
void Update();  // once per update: forgets translations that were not used for a while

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

// The text in the current language, or the text itself. With tabCheck each piece between tabs is
// translated on its own.
std::string TranslateText(std::string_view text, bool tabCheck = true);
// The same without a copy; the result stays until the next update.
std::string_view Find(std::string_view text);
// Translated, with <0>, <1> … filled from the tab-separated pieces of arg, translated as well.
std::string LT(std::string_view text, std::string_view arg = {});
std::string LT(std::string_view text, int64_t arg);
std::string LT(std::string_view text, const std::exception& error);
// The same with a list of arguments. Use it for names given by players, which may contain tabs.
std::string LT(std::string_view text, const List<std::string>& args);
template <class First, class Second, class... Rest>
std::string LT(std::string_view text, const First& first, const Second& second,
               const Rest&... rest) {
    return LT(text, List<std::string>{fmt::format("{}", first), fmt::format("{}", second),
                                      fmt::format("{}", rest)...});
}
std::string TranslateSoftLabel(std::string_view label);

// Whether a text has Japanese letters while another language is used, unless the player typed them
bool IsForeign(std::string_view text);
void AddPlayerText(std::string_view typed);

// Rows of a Japanese text and its translation, as "text.txt" and "softkey.txt" hold them.
using Rows = std::vector<std::vector<std::string>>;
Rows ReadRows(std::string_view file, bool escapes);
void SetTextTable(const Rows& rows);
void SetSoftLabelTable(const Rows& rows);
void ClearTextTable();
void ClearSoftLabelTable();

void LoadTranslateTable();  // both, from the archive of the language in use

// Language packs: files of translations that come with the game, or one that the player has added
struct PackFile {
    std::string title, file, code;  // "a.csv", or "a.csv,b.csv" where a second one completes it
};
const std::vector<PackFile>& GetSystemLanguagePackFiles();
// "*Japanese", "*English", a file of the language archive, or the place that `data` came from
bool SetLanguagePack(const std::string& file, std::optional<Bytes> data = {}, bool save = false);
std::string GetLanguagePackFile();
std::optional<std::string> GetTitle(std::string_view code);  // as its speakers call a language
std::optional<std::string> GetCustomLanguagePackLocation();
std::vector<std::string> GetLanguagePackFolders();
bool GetUseResourceLanguage();
// Of this thread: whether files of the language pack are preferred.
void SetUseResourceLanguage(bool on);
bool IsLanguageSwitch();
bool IsLanguageCreate();
int GetFontScale();  // percent
// A text file of an archive, a text and a label, as the language pack translates them
Bytes ConvertLanguagePack(std::string_view file, Bytes data);
const std::string* FindInPack(std::string_view text);
const std::string* FindLabelInPack(std::string_view label);

// Called when translations have changed: texts must be laid out again.
inline void (*onChange)() = nullptr;

}  // namespace Language

}  // namespace morvo
