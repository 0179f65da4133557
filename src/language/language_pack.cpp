#include "language/language.h"

namespace morvo {

namespace {
thread_local bool useResourceLanguage = true;
}

std::vector<uint8_t> Language::ConvertLanguagePack(std::string_view, std::vector<uint8_t> data) {
    return data;
}
std::vector<std::string> Language::GetLanguagePackFolders() { return {}; }
bool Language::GetUseResourceLanguage() { return useResourceLanguage; }
void Language::SetUseResourceLanguage(bool on) { useResourceLanguage = on; }
bool Language::IsLanguageSwitch() { return false; }
bool Language::IsLanguageCreate() { return false; }

}  // namespace morvo
