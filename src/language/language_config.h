#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/config.h"

namespace morvo {

// Reads "config.inf" of the language archive. It contains the available languages and their order.
class LanguageConfig {
  public:
    enum Flag { Switch = 1, Create = 2, Disable = 4, Empty = 255 };  // Empty: not set
    struct Settings {
        std::string code;
        int priority = -1;
        int flag = Empty;

        bool Check(int flags) const { return (flag & flags) != 0; }
    };

    void Load(std::string_view file);  // throws if a line cannot be read
    // The settings of "fr-FR", or else of "fr". Missing values come from the global settings, or
    // else from the defaults for the program's language.
    Settings GetLanguageSettings(std::string_view code) const;

    // No value: the text is not a number or flag. An empty text gives −1 or Empty.
    static std::optional<int> TryReadInt(std::string_view value);
    static std::optional<int> TryReadFlag(std::string_view value);

    bool enable = false;              // there is a language archive
    int language = Config::LANGUAGE;  // language of this build; −1: any
    int version = 0;

  private:
    Settings Usual(std::string_view base) const;

    std::vector<Settings> settings_;
    int flag_ = Empty;
};

namespace Language {
LanguageConfig::Settings GetSettings();  // for the current language
}

}  // namespace morvo
