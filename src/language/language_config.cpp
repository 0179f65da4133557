#include "language/language_config.h"

#include <algorithm>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/translations.h"

namespace morvo {

namespace {

int ReadFlags(std::string_view value, std::string_view line) {
    if (value.empty()) return LanguageConfig::Empty;
    int flags = 0;
    for (const std::string& name : StringUtil::Split(value, "|", true)) {
        std::string flag = Lower(name);
        if (flag == "switch")
            flags |= LanguageConfig::Switch;
        else if (flag == "create")
            flags |= LanguageConfig::Create;
        else if (flag == "disable")
            flags |= LanguageConfig::Disable;
        else
            throw FormatException(fmt::format("config.inf: \"{}\"", line));
    }
    return flags;
}

}  // namespace

// [global settings] and [language settings] may name the language of a build, "ja", "en" or "mu";
// sections for another one are skipped.
void LanguageConfig::Load(std::string_view file) {
    enum { Skip, Other, Global, Languages } section = Skip;
    bool opened[4] = {};
    std::string build = Config::LANGUAGE == 0 ? "ja" : Config::LANGUAGE == 1 ? "en" : "mu";
    settings_.clear();
    flag_ = Empty;
    for (const std::string& text : StringUtil::ToLines(file)) {
        std::string line(Trim(text));
        if (line.empty() || line[0] == ';') continue;
        if (line[0] == '[') {
            std::string name = Lower(line);
            std::erase_if(name,
                          [](char c) { return c == ' ' || c == '[' || c == ']' || c == ':'; });
            auto target = name.starts_with("globalsettings")     ? Global
                          : name.starts_with("languagesettings") ? Languages
                                                                 : Other;
            bool own = name.ends_with("settings" + build);
            bool open = target == Other || own || (name.ends_with("settings") && !opened[target]);
            section = open ? target : Skip;
            opened[section] = true;
            continue;
        }
        if (section == Skip || section == Other) continue;
        size_t equals = line.find('=');
        if (equals == line.npos) throw FormatException(fmt::format("config.inf: \"{}\"", line));
        std::string key = Lower(line.substr(0, equals)), value(Trim(line.substr(equals + 1)));
        if (section == Global) {
            if (key == "flag") flag_ = ReadFlags(value, line);
        } else if (key == "code") {
            bool off = value.find('!') != value.npos;
            std::erase(value, '!');
            settings_.push_back({Lower(value), -1, off ? Disable : Empty});
        } else if (!settings_.empty() && key == "priority") {
            settings_.back().priority = value.empty() ? -100 : ParseInt(value) * 100;
        } else if (!settings_.empty() && key == "flag") {
            int flags = ReadFlags(value, line);
            settings_.back().flag =
                settings_.back().flag == Empty ? flags : settings_.back().flag | flags;
        }
    }
    for (size_t i = 0; i < settings_.size(); i++)  // equal ones keep the order of the file
        settings_[i].priority += int(settings_.size() - i);
}

LanguageConfig::Settings LanguageConfig::GetLanguageSettings(std::string_view code) const {
    std::string full = Lower(code), base = full.substr(0, full.find('-'));
    Settings result{full, -1, Empty};
    for (const std::string& wanted : {base, full})
        for (const Settings& settings : settings_)
            if (settings.code == wanted) result = settings;
    if (result.flag == Empty) result.flag = flag_;
    bool japanese = base == "ja";
    if (result.priority == -1) result.priority = enable && japanese ? 200 : 0;
    if (result.flag == Empty) result.flag = japanese ? 0 : Disable;
    return result;
}

}  // namespace morvo
