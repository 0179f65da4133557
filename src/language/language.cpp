#include "language/language.h"
namespace morvo {
void Language::Init() {}
int Language::Get() { return {}; }
bool Language::Japanese() { return {}; }
bool Language::English() { return {}; }
std::string Language::GetLanguageCode() { return {}; }
std::string Language::GetFolder() { return {}; }
bool Language::IsJapaneseStyleTextLayout() { return {}; }
bool Language::IsJapaneseStyleCalendar() { return {}; }
bool Language::GetTranslateEnable() { return {}; }
void Language::SetTranslateEnable(bool) {}
std::string Language::TranslateText(std::string_view text, bool) { return std::string(text); }
std::string Language::LT(std::string_view text, std::string_view) { return std::string(text); }
std::string Language::LT(std::string_view, int64_t) { return {}; }
std::string Language::LT(std::string_view, const std::exception&) { return {}; }
std::string Language::TranslateSoftLabel(std::string_view) { return {}; }
void Language::SetTextTable(const Rows&) {}
void Language::SetSoftLabelTable(const Rows&) {}
void Language::ClearTextTable() {}
void Language::ClearSoftLabelTable() {}
std::vector<uint8_t> Language::ConvertLanguagePack(std::string_view, std::vector<uint8_t>) {
    return {};
}
std::vector<std::string> Language::GetLanguagePackFolders() { return {}; }
bool Language::GetUseResourceLanguage() { return {}; }
void Language::SetUseResourceLanguage(bool) {}
bool Language::IsLanguageSwitch() { return {}; }
bool Language::IsLanguageCreate() { return {}; }
std::string_view Language::Find(std::string_view text) { return text; }
}  // namespace morvo
