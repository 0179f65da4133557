#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

namespace morvo {

// Texts are looked up by their Japanese source text. All of this belongs to the UI thread.
namespace Language {

enum { JAPANESE, ENGLISH };

void Init();    // takes the language of the machine
void Update();  // once per update: forgets what was not looked up for a while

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
template <class First, class Second, class... Rest>
std::string LT(std::string_view text, const First& first, const Second& second,
               const Rest&... rest) {
    std::string arg = fmt::format("{}\t{}", first, second);
    ((arg += fmt::format("\t{}", rest)), ...);
    return LT(text, std::string_view(arg));
}
std::string TranslateSoftLabel(std::string_view label);

// Rows of a Japanese text and its translation, as "text.txt" and "softkey.txt" hold them.
using Rows = std::vector<std::vector<std::string>>;
Rows ReadRows(std::string_view file, bool escapes);
void SetTextTable(const Rows& rows);
void SetSoftLabelTable(const Rows& rows);
void ClearTextTable();
void ClearSoftLabelTable();

// A text entry of an archive with the texts of the language pack in use.
std::vector<uint8_t> ConvertLanguagePack(std::string_view file, std::vector<uint8_t> data);
std::vector<std::string> GetLanguagePackFolders();
bool GetUseResourceLanguage();
void SetUseResourceLanguage(bool on);  // of this thread
bool IsLanguageSwitch();
bool IsLanguageCreate();

}  // namespace Language

}  // namespace morvo
