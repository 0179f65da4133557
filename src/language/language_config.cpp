/*
 * Reads a configuration into one entry for each language code and answers queries about a code.
 * `language` must be set before Load, which uses it to pick the sections for this build. Load
 * fills the list of entries and a global flag; a query takes the best entry, then fills its gaps
 * from the global flag and the built-in defaults. A priority of −1 and the flag Empty mean "not
 * set" on this path, so that the next source is asked.
 */
#include "language/language_config.h"

#include <algorithm>
#include <regex>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/language.h"
#include "language/translations.h"

namespace morvo {

std::optional<int> LanguageConfig::TryReadInt(std::string_view value) {
    std::string text = Lower(value);
    try {
        return text.empty() ? -1 : ParseInt(text);
    } catch (const FormatException&) {
        return {};
    }
}

std::optional<int> LanguageConfig::TryReadFlag(std::string_view value) {
    if (value.empty()) return Empty;
    int flags = 0;
    // One unknown name makes the whole value invalid. "switch|disable" gives 1 | 4 = 5.
    for (const std::string& name : StringUtil::Split(value, "|", true)) {
        std::string flag = Lower(name);
        if (flag == "switch")
            flags |= Switch;
        else if (flag == "create")
            flags |= Create;
        else if (flag == "disable")
            flags |= Disable;
        else
            return {};
    }
    return flags;
}

// [global settings] and [language settings] can contain the language of a build: "ja", "en" or
// "mu". Sections for other builds are skipped.
void LanguageConfig::Load(std::string_view file) {
    enum { Skip, Program, Global, Languages } section = Skip;
    bool opened[4] = {};
    std::string build = language == 0 ? "ja" : language == 1 ? "en" : "mu";
    std::regex header(R"(\[\s*(?:config|(global|language)\s*settings\s*.?(ja|en|mu)?)\s*\])",
                      std::regex::icase);
    settings_.clear();
    flag_ = Empty;
    int number = 0;
    for (const std::string& text : StringUtil::ToLines(file, true)) {
        number++;
        std::string line(Trim(text));
        if (line.empty() || line[0] == ';') continue;
        if (std::smatch name; std::regex_search(line, name, header)) {
            std::string kind = Lower(name.str(1)), own = Lower(name.str(2));
            auto target = kind.empty() ? Program : kind == "global" ? Global : Languages;
            // A section for this build is always read, a general one only if no section of its
            // kind was opened before. For "ja", "[global settings]" after "[global settings ja]"
            // is skipped; in the opposite order both are read.
            bool open = target == Program || own == build || (own.empty() && !opened[target]);
            section = open ? target : Skip;
            opened[section] = true;
            continue;
        }
        if (section == Skip) continue;
        size_t equals = line.find('=');
        std::string key = Lower(line.substr(0, equals));
        // Without "=", `equals` is npos. The minimum turns this into substr(size), which is empty
        // instead of out of range.
        std::string value(Trim(line.substr(std::min(equals, line.size() - 1) + 1)));
        auto read = [&](auto tryRead) {
            if (auto number = tryRead(value)) return *number;
            std::ranges::replace(line, '\t', ' ');
            throw FormatException(
                fmt::format("Failed to load language setting.\r\n{}:{}", number, line));
        };
        if (equals == line.npos) read([](auto&) { return std::optional<int>(); });
        if (section == Program) {
            if (key == "version") version = read(TryReadInt);
        } else if (section == Global) {
            if (key == "flag") flag_ = read(TryReadFlag);
        } else if (key == "code") {
            bool off = value.find('!') != value.npos;
            std::erase(value, '!');
            settings_.push_back({Lower(value), -1, off ? Disable : Empty});
        } else if (!settings_.empty() && key == "priority") {
            settings_.back().priority = read(TryReadInt) * 100;
        } else if (!settings_.empty() && key == "flag") {
            // A "!" in the code has already set Disable, so further flags are added to it: 4 | 1 =
            // 5. Empty must be replaced, because its bits would hide the new ones.
            int flags = read(TryReadFlag);
            settings_.back().flag =
                settings_.back().flag == Empty ? flags : settings_.back().flag | flags;
        }
    }
    // The steps of 100 leave room for the position. With three entries the first gains 3, so its
    // priority 2 becomes 203; without priorities they end at 2, 1 and 0.
    for (size_t i = 0; i < settings_.size(); i++)  // equal ones keep the order of the file
        settings_[i].priority += int(settings_.size() - i);
}

// The defaults if neither the file nor its global settings have a value. `base` is "ja", "fr" …
LanguageConfig::Settings LanguageConfig::Usual(std::string_view base) const {
    constexpr int kAll = Switch | Create;
    if (language < -1 || language > 1) return {};
    bool any = language == -1;  // then the current language comes first
    bool own = base == (any ? Language::Japanese() ? "ja" : "en" : language == 0 ? "ja" : "en");
    bool known = base == "ja" || base == "en";
    if (!enable) return {{}, own && any ? 200 : 0, own ? 0 : Disable};
    // With an archive, an "en" build gives "en" 200 with Switch and Create, "ja" 100 with Disable,
    // and "fr" 0 with Switch and Create.
    if (own) return {{}, 200, language == 0 ? Empty : kAll};
    if (any) return {{}, known ? 100 : 0, kAll};
    if (language == 0) return {{}, 0, Disable};
    return {{}, known ? 100 : 0, known ? Disable : kAll};
}

LanguageConfig::Settings LanguageConfig::GetLanguageSettings(std::string_view code) const {
    std::string full = Lower(code), base = full.substr(0, full.find('-'));
    Settings result{full, -1, Empty};
    // The base is searched first, so that an entry for the full code replaces it as a whole.
    // Fields of the two are not merged.
    for (const std::string& wanted : {base, full})
        for (const Settings& settings : settings_)
            if (settings.code == wanted) result = settings;
    if (result.flag == Empty) result.flag = flag_;
    Settings usual = Usual(base);
    if (result.priority == -1) result.priority = std::max(usual.priority, 0);
    if (result.flag == Empty) result.flag = usual.flag == Empty ? 0 : usual.flag;
    return result;
}

}  // namespace morvo
